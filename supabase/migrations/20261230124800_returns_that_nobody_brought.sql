-- What a task had planned no longer was given back anew with each closing, also after somebody had corrected the return.
CREATE OR REPLACE FUNCTION public.lines_kept(p_task_id uuid, p_lines jsonb)
 RETURNS TABLE(asset_id uuid, event_type text, source_location text, target_location text)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query select asset_id, event_type, source_location, target_location
  from public.settled_materials left join (
    select asset_id, event_type, source_location, target_location, max(planned) as planned
    from public.lines_given(p_lines) group by 1, 2, 3, 4
  ) as given using (asset_id, event_type, source_location, target_location)
  where task_id = p_task_id
  group by 1, 2, 3, 4
  having sum(quantity) = coalesce(max(planned), 0);
end
$function$;

-- Of a return whose issue somebody had deleted or corrected to less, the next closing knew nothing, and the stock had
-- more than there was.
CREATE OR REPLACE FUNCTION public.missing_movements(p_task_id uuid, p_lines jsonb)
 RETURNS TABLE(id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, takes_back text, place integer)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query with kept as materialized (select * from public.lines_kept(p_task_id, p_lines)),
  wanted as (
    select * from public.lines_given(p_lines)
    where (asset_id, event_type, source_location, target_location) not in (select * from kept)
  ),
  -- Below zero where more was given back than taken.
  moved as (
    select now.asset_id, now.event_type, now.source_location, now.target_location, sum(now.quantity) as quantity
    from public.lines_moved(p_task_id) as now left join public.settled_materials as before using (movement_id)
    where not exists (
      select from kept
      where (kept.asset_id, kept.event_type, kept.source_location, kept.target_location)
        = (before.asset_id, before.event_type, before.source_location, before.target_location)
    )
    group by 1, 2, 3, 4
  )
  -- What was moved counts for the first of two equal lines before it counts for the second.
  select case when exists (select from public.inventory_events e where e.id = w.id) then gen_random_uuid() else w.id end,
    w.asset_id, w.event_type, w.source_location, w.target_location,
    w.planned - greatest(coalesce(m.quantity, 0), nullif(w.planned - w.quantity, 0)), w.reason, null, w.place
  from wanted w left join moved m using (asset_id, event_type, source_location, target_location)
  where w.planned > coalesce(m.quantity, 0)
  union all
  select gen_random_uuid(), m.asset_id,
    case when m.quantity < 0 then m.event_type else
      case sign(public.movement_effect(m.event_type, 1)) when -1 then 'returned' when 1 then 'issued' else m.event_type end
    end,
    case when m.quantity < 0 then m.source_location else m.target_location end,
    case when m.quantity < 0 then m.target_location else m.source_location end,
    abs(m.quantity - coalesce(max(w.planned), 0)), '', case when m.quantity > 0 then m.event_type end, -1
  from moved m left join wanted w using (asset_id, event_type, source_location, target_location)
  -- A deleted item takes nothing back, and an account to which somebody has moved the operation is none of the task's.
  where exists (select from public.assets a where a.id = m.asset_id and a.kind = 'goods')
  group by m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
  having m.quantity > coalesce(max(w.planned), 0) or m.quantity < 0 and count(w.planned) = 0;
end
$function$;
