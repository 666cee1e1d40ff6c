-- A return that was corrected to an issue still counted as given back, and one of other goods that are deleted by now as
-- one of those that it had been of: the next closing took too much, or too little.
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
    select e.id, coalesce(public.moved_item(e.asset_id, e.deleted_item), e.task_item_id) as item, coalesce(returned, e.event_type) as type,
      trim(case when returned is null then e.source_location else e.target_location end) as source,
      trim(case when returned is null then e.target_location else e.source_location end) as target,
      returned is not null as is_return, abs(e.quantity_change) as quantity, e.asset_name, e.created_at
    from public.inventory_events e, lateral (
      -- What somebody has corrected to go the same way again gives nothing back.
      select case when public.movement_effect(e.event_type, 1) = -public.movement_effect(e.takes_back, 1) then e.takes_back end
    ) as still (returned)
    where e.task_id = p_task_id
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
