-- Whoever made an item of his own under the id of one that another space had deleted wrote his figures into its past, and
-- its balance followed his movements once it was back. An id stays with the space that has used it, deleted or not.
create function public.keep_ids_apart()
returns trigger language plpgsql security definer set search_path = '' as $$
begin
  if exists (
    select from new_rows n join public.deleted_records gone on gone.entity_type = tg_argv[0] and gone.entity_id = n.id
    where gone.workspace_id <> n.workspace_id
  ) then
    raise unique_violation using message = 'duplicate id: a deleted record of another space has it';
  end if;
  return null;
end
$$;
revoke execute on function public.keep_ids_apart from public, anon, authenticated;

create trigger keep_ids_apart after insert on public.assets referencing new table as new_rows
  for each statement execute function public.keep_ids_apart('asset');
create trigger keep_ids_apart after insert on public.inventory_events referencing new table as new_rows
  for each statement execute function public.keep_ids_apart('inventory_event');
create trigger keep_ids_apart after insert on public.asset_sections referencing new table as new_rows
  for each statement execute function public.keep_ids_apart('asset_section');
create trigger remember_deleted before delete on public.asset_sections
  for each row execute function public.remember_deleted('asset_section');

-- This list has always kept the space that came first.
update public.deleted_records gone set workspace_id = d.workspace_id
from public.deleted_items d
where gone.entity_type = 'asset' and gone.entity_id = d.id and gone.workspace_id <> d.workspace_id;

CREATE OR REPLACE FUNCTION public.remember_deleted()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- With its whole space gone, nobody reads the history any more.
  if not exists (select from public.workspaces where id = old.workspace_id) then return old; end if;
  insert into public.deleted_records as known (entity_type, entity_id, workspace_id, is_money)
  values (tg_argv[0], old.id, old.workspace_id, public.is_money_record(tg_argv[0], old.id))
  on conflict (entity_type, entity_id) do update
    set is_money = excluded.is_money, deleted_at = now() where known.workspace_id = excluded.workspace_id;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_deleted_item()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  item constant jsonb := jsonb_build_object(
    'id', old.id, 'kind', old.kind, 'unit', left(old.unit, 100), 'category', left(old.category, 100)
  );
begin
  -- With its whole space gone, nobody reads of it any more.
  if not exists (select from public.workspaces where id = old.workspace_id) then return old; end if;
  insert into public.deleted_items as known values (old.id, old.workspace_id, to_jsonb(old))
  on conflict (id) do update set item = excluded.item, deleted_at = excluded.deleted_at
    where known.workspace_id = excluded.workspace_id;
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
$function$;

-- Movements from before may still name an id that another space has as well.
drop function public.shift_balances;

CREATE OR REPLACE FUNCTION public.shift_balances(p_workspace_id uuid, p_asset_ids uuid[], p_effects numeric[], p_moved_at timestamp with time zone DEFAULT NULL::timestamp with time zone)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform from public.assets where id = any (p_asset_ids) and workspace_id = p_workspace_id order by id for no key update;
  update public.assets a
  set quantity = a.quantity + shift.effect,
    updated_at = case when p_moved_at > a.updated_at then p_moved_at else clock_timestamp() end
  from (
    select asset_id, sum(effect) as effect from unnest(p_asset_ids, p_effects) as given (asset_id, effect)
    group by asset_id
  ) as shift
  where a.id = shift.asset_id and a.workspace_id = p_workspace_id;
  -- A correction may reach back to an item that is gone.
  if p_moved_at is null then
    update public.deleted_items d
    set item = d.item || jsonb_build_object('quantity', (d.item ->> 'quantity')::numeric + shift.effect)
    from (
      select asset_id, sum(effect) as effect from unnest(p_asset_ids, p_effects) as given (asset_id, effect)
      group by asset_id
    ) as shift
    where d.id = shift.asset_id and d.workspace_id = p_workspace_id;
  end if;
end
$function$;
revoke execute on function public.shift_balances from public, anon, authenticated;

CREATE OR REPLACE FUNCTION public.balance_deleted_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.shift_balances(
    workspace_id, array_agg(item_id), array_agg(-public.movement_effect(event_type, quantity_change))
  )
  from old_rows, public.moved_item(asset_id, deleted_item) as item_id where item_id is not null and quantity_change <> 0
  group by workspace_id;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.balance_changed_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.shift_balances(workspace_id, array_agg(asset_id), array_agg(effect))
  from (
    select workspace_id, asset_id, -public.movement_effect(event_type, quantity_change) as effect, quantity_change
    from (
      select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from old_rows
      except select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from new_rows
    ) as taken_back
    union all
    select workspace_id, asset_id, public.movement_effect(event_type, quantity_change), quantity_change
    from (
      select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from new_rows
      except select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from old_rows
    ) as given
  ) as changes
  where asset_id is not null and quantity_change <> 0
  group by workspace_id;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.balance_new_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  owed_before numeric;
begin
  perform public.shift_balances(
    workspace_id, array_agg(asset_id), array_agg(public.movement_effect(event_type, quantity_change)), max(created_at)
  )
  from new_rows where asset_id is not null and quantity_change <> 0
  group by workspace_id;

  select debt.quantity - sum(public.movement_effect(event_type, quantity_change)) into owed_before
  from new_rows join public.assets debt on debt.id = asset_id
  where debt.kind = 'debt' and debt.quantity <= -0.005
  group by debt.id having sum(public.movement_effect(event_type, quantity_change)) < 0
  limit 1;
  if owed_before >= 0.005 then raise exception 'Долг уже погашен частично. Обновите данные перед оплатой.'; end if;
  if found then raise exception 'Долг уже погашен. Обновите данные перед оплатой.'; end if;
  return null;
end
$function$;
