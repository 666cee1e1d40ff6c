-- A task remembers what it moved of an item that was deleted since: it neither asks for it again nor waits for it.
create or replace function public.moved_materials(p_task_id uuid)
 RETURNS TABLE(asset_id uuid, event_type text, source_location text, target_location text, asset_name text, quantity numeric)
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $$
  select
    item.id, planned.event_type, planned.source_location, planned.target_location,
    (array_agg(e.asset_name order by e.created_at desc))[1], sum(planned.quantity)
  from public.inventory_events e, lateral (
    select e.event_type, trim(e.source_location), trim(e.target_location), abs(e.quantity_change)
    where e.takes_back is null
    union all
    select e.takes_back, trim(e.target_location), trim(e.source_location), -abs(e.quantity_change)
    where e.takes_back is not null
  ) as planned (event_type, source_location, target_location, quantity), lateral (
    -- The mark in the note still names an item that was deleted since.
    select coalesce(e.asset_id, public.uuid_or_null(substr(e.note, 43, 36)))
  ) as item (id)
  where e.task_id = p_task_id
  group by item.id, planned.event_type, planned.source_location, planned.target_location
  having sum(planned.quantity) > 0
  order by min(e.created_at), min(e.asset_name);
$$;

create or replace function public.missing_movements(p_task_id uuid, p_lines jsonb)
 RETURNS TABLE(id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, takes_back text, place integer)
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $$
  with wanted as (
    select line.id, line.asset_id, line.event_type, route.source_location, route.target_location, line.quantity,
      line.reason, line.place,
      -- Two lines can say the same: what was moved counts for the first before it counts for the second.
      sum(line.quantity) over (
        partition by line.asset_id, line.event_type, route.source_location, route.target_location order by line.place
      ) as planned
    from jsonb_to_recordset(p_lines) as line (
      id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text,
      place integer
    ), lateral (
      select trim(coalesce(line.source_location, '')), trim(coalesce(line.target_location, ''))
    ) as route (source_location, target_location)
    where line.asset_id is not null
  ),
  moved as (select * from public.moved_materials(p_task_id))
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
  -- A deleted item takes nothing back.
  where exists (select from public.assets a where a.id = m.asset_id)
  group by m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
  having m.quantity > coalesce(max(w.planned), 0);
$$;

create or replace function public.settle_materials(p_task tasks, p_lines jsonb, OUT refusal text, OUT missing text)
 RETURNS record
 LANGUAGE plpgsql
 SET search_path TO ''
AS $$
declare
  mark constant text := 'task:' || p_task.id;
begin
  -- Before lines had marks of their own, one movement stood for them all.
  if exists (
    select from public.inventory_events
    where task_id = p_task.id and (note = mark or starts_with(note, mark || ' '))
  ) then
    return;
  end if;

  select format('Уточните, откуда и куда идёт «%s».', min(line ->> 'asset_name')),
    'Не указано, откуда и куда: ' || string_agg(line ->> 'asset_name', ', ')
  into refusal, missing
  from jsonb_array_elements(p_lines) as line where line ->> 'lacks_route' = 'true'
  having count(*) > 0;
  if refusal is not null then return; end if;

  -- In the order in which movements lock them.
  perform from public.assets
  where id in (
    select public.uuid_or_null(line ->> 'asset_id') from jsonb_array_elements(p_lines) as line
    union
    select m.asset_id from public.moved_materials(p_task.id) m
  )
  order by id for no key update;

  with lacking as (
    select line ->> 'asset_name' as name, '' as unit, 0 as have, coalesce(m.quantity, (line ->> 'quantity')::numeric) as need,
      false as is_known
    from jsonb_array_elements(p_lines) as line
      left join public.missing_movements(p_task.id, p_lines) m on m.place = (line ->> 'place')::integer
    where not exists (
      select from public.assets
      where id = public.uuid_or_null(line ->> 'asset_id') and workspace_id = p_task.workspace_id and kind = 'goods'
    )
      -- What was moved before its item was deleted lacks nothing.
      and (m.id is not null or not exists (
        select from public.moved_materials(p_task.id) as moved
        where moved.asset_id = public.uuid_or_null(line ->> 'asset_id')
      ))
    union all
    select a.name, a.unit, a.quantity + coalesce(sum(effect) filter (where effect > 0), 0),
      -sum(effect) filter (where effect < 0), true
    from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id,
      public.movement_effect(m.event_type, m.quantity) as effect
    group by a.id
    having sum(effect) < 0 and a.quantity + sum(effect) < 0
  )
  select
    (array_agg(case
      when is_known then format(
        'Нельзя уйти в минус: «%s» — на складе %s, пытаетесь списать %s. Уменьшите количество или оформите приход.',
        name, public.written_quantity(have), public.written_quantity(need)
      )
      else format('Не нашла «%s» на складе', name)
    end order by is_known, name))[1],
    'Не хватает: ' || string_agg(
      concat_ws(' ', name || ',', public.written_quantity(need - greatest(have, 0)), nullif(unit, '')), '; ' order by name
    )
  into refusal, missing from lacking;
  if refusal is not null then return; end if;

  insert into public.inventory_events (
    id, workspace_id, asset_id, asset_name, event_type, quantity_change, source_location, target_location, note,
    takes_back, user_id, created_at
  )
  select m.id, p_task.workspace_id, a.id, a.name, m.event_type, m.quantity, m.source_location, m.target_location,
    format(E'%s:%s\nПо задаче «%s»%s', mark, a.id, p_task.title, ': ' || nullif(trim(m.reason), '')), m.takes_back,
    auth.uid(), now() + row_number() over (order by m.place) * interval '1 microsecond'
  from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id;
end
$$;
