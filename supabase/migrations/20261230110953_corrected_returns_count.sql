-- A return whose places somebody had corrected no longer counted for its task, which then took too little.
CREATE OR REPLACE FUNCTION public.lines_moved(p_task_id uuid)
 RETURNS TABLE(movement_id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, asset_name text, created_at timestamp with time zone)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  -- The item may be deleted since.
  return query select e.id, coalesce(e.asset_id, e.task_item_id), planned.*, e.asset_name, e.created_at
  from public.inventory_events e, lateral (
    select e.event_type, trim(e.source_location), trim(e.target_location), abs(e.quantity_change)
    where e.takes_back is null
    union all
    -- Also when somebody has corrected its places, a return is one of what the task had moved.
    select e.takes_back, coalesce(taken.source, trim(e.target_location)), coalesce(taken.target, trim(e.source_location)),
      -abs(e.quantity_change)
    from (select) as this left join lateral (
      select trim(o.source_location) as source, trim(o.target_location) as target from public.inventory_events o
      where o.task_id = e.task_id and o.takes_back is null and o.event_type = e.takes_back
        and coalesce(o.asset_id, o.task_item_id) = coalesce(e.asset_id, e.task_item_id)
      order by (trim(o.source_location), trim(o.target_location)) = (trim(e.target_location), trim(e.source_location)) desc,
        o.created_at desc
      limit 1
    ) as taken on true
    where e.takes_back is not null
  ) as planned
  where e.task_id = p_task_id;
end
$function$;
