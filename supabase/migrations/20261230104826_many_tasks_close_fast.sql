-- What the closing of a task asks was planned anew at each call: an import that closes 500 tasks held up everybody for seconds.

create or replace function public.lines_moved(p_task_id uuid)
returns table (movement_id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, asset_name text, created_at timestamp with time zone)
language plpgsql stable set search_path = '' as $$
#variable_conflict use_column
begin
  -- The item may be deleted since.
  return query select e.id, coalesce(e.asset_id, e.task_item_id), planned.*, e.asset_name, e.created_at
  from public.inventory_events e, lateral (
    select e.event_type, trim(e.source_location), trim(e.target_location), abs(e.quantity_change)
    where e.takes_back is null
    union all
    select e.takes_back, trim(e.target_location), trim(e.source_location), -abs(e.quantity_change)
    where e.takes_back is not null
  ) as planned
  where e.task_id = p_task_id;
end
$$;

create or replace function public.moved_materials(p_task_id uuid)
returns table (asset_id uuid, event_type text, source_location text, target_location text, asset_name text, quantity numeric)
language plpgsql stable set search_path = '' as $$
#variable_conflict use_column
begin
  return query select asset_id, event_type, source_location, target_location,
    (array_agg(asset_name order by created_at desc))[1], sum(quantity)
  from public.lines_moved(p_task_id)
  group by asset_id, event_type, source_location, target_location
  having sum(quantity) > 0
  order by min(created_at), min(asset_name);
end
$$;

create or replace function public.lines_given(p_lines jsonb)
returns table (id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, place integer, planned numeric)
language plpgsql immutable set search_path = '' as $$
#variable_conflict use_column
begin
  return query select line.id, line.asset_id, line.event_type, route.source_location, route.target_location, line.quantity, line.reason,
    line.place, sum(line.quantity) over (
      partition by line.asset_id, line.event_type, route.source_location, route.target_location order by line.place
    )
  from jsonb_to_recordset(p_lines) as line (
    id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text,
    place integer
  ), lateral (
    select trim(coalesce(line.source_location, '')), trim(coalesce(line.target_location, ''))
  ) as route (source_location, target_location)
  where line.asset_id is not null;
end
$$;

create or replace function public.lines_kept(p_task_id uuid, p_lines jsonb)
returns table (asset_id uuid, event_type text, source_location text, target_location text)
language plpgsql stable set search_path = '' as $$
#variable_conflict use_column
begin
  return query select asset_id, event_type, source_location, target_location from (
    select asset_id, event_type, source_location, target_location, max(planned) as quantity
    from public.lines_given(p_lines) group by 1, 2, 3, 4
    intersect
    select asset_id, event_type, source_location, target_location, sum(quantity)
    from public.settled_materials where task_id = p_task_id group by 1, 2, 3, 4
  ) as same;
end
$$;

create or replace function public.missing_movements(p_task_id uuid, p_lines jsonb)
returns table (id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, takes_back text, place integer)
language plpgsql stable set search_path = '' as $$
#variable_conflict use_column
begin
  return query with kept as materialized (select * from public.lines_kept(p_task_id, p_lines)),
  wanted as (
    select * from public.lines_given(p_lines)
    where (asset_id, event_type, source_location, target_location) not in (select * from kept)
  ),
  moved as (
    select now.asset_id, now.event_type, now.source_location, now.target_location, sum(now.quantity) as quantity
    from public.lines_moved(p_task_id) as now left join public.settled_materials as before using (movement_id)
    where not exists (
      select from kept
      where (kept.asset_id, kept.event_type, kept.source_location, kept.target_location)
        = (before.asset_id, before.event_type, before.source_location, before.target_location)
    )
    group by 1, 2, 3, 4 having sum(now.quantity) > 0
  )
  -- What was moved counts for the first of two equal lines before it counts for the second.
  select case when exists (select from public.inventory_events e where e.id = w.id) then gen_random_uuid() else w.id end,
    w.asset_id, w.event_type, w.source_location, w.target_location,
    least(w.quantity, w.planned - coalesce(m.quantity, 0)), w.reason, null, w.place
  from wanted w left join moved m using (asset_id, event_type, source_location, target_location)
  where w.planned > coalesce(m.quantity, 0)
  union all
  select gen_random_uuid(), m.asset_id,
    case sign(public.movement_effect(m.event_type, 1)) when -1 then 'returned' when 1 then 'issued' else m.event_type end,
    m.target_location, m.source_location, m.quantity - coalesce(max(w.planned), 0), '', m.event_type, -1
  from moved m left join wanted w using (asset_id, event_type, source_location, target_location)
  -- A deleted item takes nothing back, and an account to which somebody has moved the operation is none of the task's.
  where exists (select from public.assets a where a.id = m.asset_id and a.kind = 'goods')
  group by m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
  having m.quantity > coalesce(max(w.planned), 0);
end
$$;

create or replace function public.told_materials(p_task_id uuid)
returns table (quantity numeric, asset_name text, event_type text)
language plpgsql stable set search_path = '' as $$
#variable_conflict use_column
begin
  if not exists (select from public.inventory_events where task_id = p_task_id) then return; end if;
  return query select m.quantity, m.asset_name, m.event_type from public.moved_materials(p_task_id) m;
  return query select sum(abs(e.quantity_change)), min(e.asset_name), e.event_type
    from public.inventory_events e
    where e.task_id = p_task_id and e.takes_back is not null and e.created_at > now()
      and e.asset_id not in (select m.asset_id from public.moved_materials(p_task_id) m where m.asset_id is not null)
    group by e.asset_id, e.event_type
    order by min(e.created_at);
end
$$;
