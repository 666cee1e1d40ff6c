-- What was deleted before past days knew of it counted from its first movement on where the assistant had made it: the
-- history tells that otherwise than of a form. Money was said in the currency of the books, so its balance stays as it is
-- unless those are kept in roubles.
with moved as (
  select (deleted_item ->> 'id')::uuid as id, sum(public.movement_effect(event_type, quantity_change)) as quantity
  from public.inventory_events where asset_id is null and deleted_item ? 'id' group by 1
), made as (
  select distinct on (d.id) d.id, l.created_at, r.deleted_at, case
    when (d.item ->> 'kind' = 'goods' or w.currency = 'RUB') and l.details ->> 'quantity' ~ '^[0-9]{1,15}([.][0-9]{1,15})?$'
    then greatest((l.details ->> 'quantity')::numeric + coalesce(moved.quantity, 0), 0)
  end as quantity
  from public.deleted_items d
  join public.workspaces w on w.id = d.workspace_id
  left join moved on moved.id = d.id
  join public.activity_log l on l.workspace_id = d.workspace_id and l.entity_type = 'doroz' and l.action = 'action_persisted'
    and l.title = 'CREATE_ASSET_DRAFT' and l.details ->> 'name' = d.item ->> 'name'
    and l.created_at < (d.item ->> 'created_at')::timestamptz
  left join public.deleted_records r on r.entity_type = 'asset' and r.entity_id::text = l.details ->> 'id'
  where not exists (select from public.deleted_records own where own.entity_type = 'asset' and own.entity_id = d.id)
    and not exists (
      select from public.activity_log a
      where a.workspace_id = d.workspace_id and a.entity_type = 'asset' and a.action = 'created'
        and a.title = d.item ->> 'name'
    )
  order by d.id, l.created_at desc
)
update public.deleted_items d
set item = d.item || jsonb_strip_nulls(jsonb_build_object('created_at', made.created_at, 'quantity', made.quantity)),
  deleted_at = coalesce(made.deleted_at, d.deleted_at)
from made where made.id = d.id;
