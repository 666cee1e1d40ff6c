-- Each return of a task was compared with all its movements: closing a task anew that had moved 5,000 materials held
-- everybody for a minute.
CREATE OR REPLACE FUNCTION public.lines_moved(p_task_id uuid)
 RETURNS TABLE(movement_id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, asset_name text, created_at timestamp with time zone)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query
  with moved as (
    -- The item may be deleted since.
    select e.id, coalesce(e.asset_id, e.task_item_id) as item, coalesce(e.takes_back, e.event_type) as type,
      trim(case when e.takes_back is null then e.source_location else e.target_location end) as source,
      trim(case when e.takes_back is null then e.target_location else e.source_location end) as target,
      e.takes_back is not null as is_return, abs(e.quantity_change) as quantity, e.asset_name, e.created_at
    from public.inventory_events e where e.task_id = p_task_id
  ),
  compared as (
    select *, bool_and(is_return) over (partition by item, type, source, target) as is_elsewhere,
      first_value(source) over newest as last_source, first_value(target) over newest as last_target
    from moved window newest as (partition by item, type order by is_return, created_at desc)
  )
  -- Also when somebody has corrected its places, a return is one of what the task had moved.
  select id, item, type, case when is_elsewhere then last_source else source end,
    case when is_elsewhere then last_target else target end, case when is_return then -quantity else quantity end,
    asset_name, created_at
  from compared;
end
$function$;
