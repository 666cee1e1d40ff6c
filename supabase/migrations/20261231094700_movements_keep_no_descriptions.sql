-- The texts of a deleted item were copied into each of its movements, however long they were. What the item was stands
-- whole in `deleted_items`; a movement needs no more than it shows.
create or replace function public.keep_deleted_item() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  item constant jsonb := jsonb_build_object(
    'id', old.id, 'kind', old.kind, 'unit', left(old.unit, 100), 'category', left(old.category, 100)
  );
begin
  -- With its whole space gone, nobody reads of it any more.
  if not exists (select from public.workspaces where id = old.workspace_id) then return old; end if;
  insert into public.deleted_items values (old.id, old.workspace_id, to_jsonb(old))
  on conflict (id) do update set item = excluded.item, deleted_at = excluded.deleted_at;
  -- To find no movements is far quicker than to change none.
  if not exists (select from public.inventory_events where asset_id = old.id) then return old; end if;
  if public.pause_triggers() then
    update public.inventory_events set deleted_item = item, asset_id = null where asset_id = old.id;
    perform public.resume_triggers();
  else
    update public.inventory_events set deleted_item = item where asset_id = old.id;
  end if;
  return old;
end
$$;

-- Days with such movements were too long to be read. For nobody is this a change of the movements.
alter table public.inventory_events disable trigger user;
update public.inventory_events set deleted_item = deleted_item - 'description'
where pg_column_size(deleted_item) > 1000
  -- Movements that were written before these bounds were set can't be changed any more.
  and created_at >= '0001-01-01' and created_at < '10000-01-01'
  and abs(quantity_change) < 1e18 and scale(quantity_change) <= 100;
alter table public.inventory_events enable trigger user;
