-- What a task brings to the stock is there for what it takes from it.
create or replace function public.settle_materials(p_task public.tasks, p_lines jsonb, out refusal text, out missing text)
language plpgsql set search_path = '' as $$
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
    select line ->> 'asset_name' as name, '' as unit, 0 as have, (line ->> 'quantity')::numeric as need, false as is_known
    from jsonb_array_elements(p_lines) as line
    where not exists (
      select from public.assets
      where id = public.uuid_or_null(line ->> 'asset_id') and workspace_id = p_task.workspace_id and kind = 'goods'
    )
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
