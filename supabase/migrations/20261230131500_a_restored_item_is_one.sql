-- An item that was written back under its own id counted twice on the days before, and its movements stayed apart from it.
create function public.restore_item()
returns trigger language plpgsql security definer set search_path = '' as $$
declare
  gone public.deleted_items;
begin
  if tg_when = 'AFTER' then
    update public.inventory_events set asset_id = new.id
    where workspace_id = new.workspace_id and asset_id is null and deleted_item ->> 'id' = new.id::text;
    return null;
  end if;
  delete from public.deleted_items where id = new.id and workspace_id = new.workspace_id returning * into gone;
  if not found then return new; end if;
  new.created_at := least(new.created_at, (gone.item ->> 'created_at')::timestamptz);
  -- Between the two moments there was nothing of it.
  new.corrections := coalesce(gone.item -> 'corrections', '[]') || jsonb_build_array(
    jsonb_build_object('at', gone.deleted_at, 'change', -(gone.item ->> 'quantity')::numeric),
    jsonb_build_object('at', clock_timestamp(), 'change', new.quantity)
  );
  return new;
end
$$;
revoke execute on function public.restore_item from public, anon, authenticated;

create trigger restore_item before insert on public.assets for each row execute function public.restore_item();
create trigger restore_movements after insert on public.assets for each row when (new.corrections <> '[]')
  execute function public.restore_item();

delete from public.deleted_items where id in (select id from public.assets);
