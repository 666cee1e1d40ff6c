-- Joining the halves of operations read every movement of the database, for each that was recorded.
CREATE OR REPLACE FUNCTION public.join_halves()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  ids constant uuid[] := array(select id from new_rows where task_id is null);
  -- Both sides of a money operation arrive in one request.
  is_of_money constant boolean := cardinality(ids) = 2 and not exists (
    select from new_rows join public.assets a on a.id = asset_id where task_id is null and a.kind = 'goods'
  );
  other_ids constant uuid[] := case when is_of_money then array[ids[2], ids[1]]
    else array(select public.id_of_other_half(id) from unnest(ids) as id) end;
begin
  with halves as not materialized (
    select e.*, a.kind, public.movement_effect(e.event_type, 1) as direction
    from public.inventory_events e join public.assets a on a.id = e.asset_id
    where e.task_id is null and e.other_half_id is null
  ),
  joined as (
    select one.id, other.id as other_id, abs(other.quantity_change) as amount, one.kind,
      public.part_of_operation(one.kind, one.direction, other.kind, other.direction) as part
    from unnest(ids || other_ids, other_ids || ids) as pair (id, other_id)
    join halves one on one.id = pair.id join halves other on other.id = pair.other_id
    where other.workspace_id = one.workspace_id and other.user_id = one.user_id and other.asset_id <> one.asset_id
      and (abs(other.quantity_change) = abs(one.quantity_change) or other.direction = one.direction or one.kind = 'goods')
  )
  update public.inventory_events e set half_of = joined.part, other_half_id = joined.other_id,
    -- The first half may have been corrected while the second still waited on its device.
    quantity_change = case when joined.kind = 'goods' and e.id = any (ids) and joined.other_id <> all (ids) then joined.amount
      else e.quantity_change
    end
  from joined where e.id = joined.id and joined.part is not null;
  update public.inventory_events e set note = e.note
  from new_rows
  where e.id = new_rows.id and new_rows.task_id is null and e.half_of is null
    and public.fold_text(left(new_rows.note, 50)) ~ '^\s*\[(перевод|погашение долга)\]';
  return null;
end
$function$;
