-- A file that closes 500 tasks with ten materials each held everybody for 25 seconds, and was refused in the end: each task
-- moved the balances anew, and each time they had to be found behind all that was written before. Tasks that close with one
-- statement now settle their materials together.
drop function public.settle_materials(public.tasks, jsonb);
drop function public.missing_movements(uuid, jsonb);
drop function public.lines_kept(uuid, jsonb);
drop function public.lines_given(jsonb);
drop function public.lines_moved(uuid);

CREATE OR REPLACE FUNCTION public.planned_materials(p_task tasks)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  kept jsonb;
begin
  begin
    kept := (regexp_match(p_task.description, '<!--zv:(.*?)-->'))[1]::jsonb;
  exception when others then return '[]';
  end;
  if kept is null then return '[]'; end if;
  kept := case
    when jsonb_typeof(kept) = 'array' then kept
    when jsonb_typeof(kept -> 'lines') = 'array' then kept -> 'lines'
    else jsonb_build_array(kept)
  end;
  return (
    with lines as materialized (
      select place, line.*, coalesce(
        -- By its id alone: in a newly imported stock the planner would read the whole space for each line.
        (select case when workspace_id = p_task.workspace_id then id end from public.assets where id = line.item_id),
        (select asset_id from public.settled_materials where task_id = p_task.id and asset_id = line.item_id limit 1)
      ) as known_id
      from jsonb_array_elements(kept) with ordinality as entries (entry, place), lateral (
        select public.uuid_or_null(entry ->> 'id'), trim(entry ->> 'n'), trim(coalesce(entry ->> 's', '')),
          trim(coalesce(entry ->> 't', '')), trim(coalesce(entry ->> 'r', '')),
          case when entry ->> 'op' in ('received', 'written_off', 'transferred') then entry ->> 'op' else 'issued' end,
          case when entry ->> 'qty' ~ '^[0-9]{1,15}([.][0-9]{1,15})?$' then (entry ->> 'qty')::numeric end
      ) as line (item_id, name, source, target, reason, op, quantity)
      where line.quantity > 0 and line.name <> ''
        -- Read from the task's words and never confirmed.
        and (line.item_id is not null or line.source <> '' or line.target <> '')
    )
    select coalesce(jsonb_agg(jsonb_build_object(
      'id', gen_random_uuid(), 'place', place, 'asset_id', coalesce(known_id, named.asset_id), 'asset_name', name,
      'event_type', op, 'quantity', quantity, 'source_location', source, 'target_location', target, 'reason', reason,
      'lacks_route', lower(source) = lower(target) or (source = '' and op <> 'received')
        or (target = '' and op <> 'written_off') or (reason = '' and op = 'written_off')
    ) order by place), '[]')
    from lines left join (
      select found.* from (select array_agg(distinct name) as names from lines where known_id is null) as unknown,
        lateral public.items_named(p_task.workspace_id, names) as found
      where names is not null
    ) as named using (name)
  );
end
$function$;

-- What the lines of each task say. Of two equal lines the second counts with the first.
create function public.lines_given(p_task_ids uuid[], p_lines jsonb[])
returns table (
  task_id uuid, id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric,
  reason text, place integer, planned numeric
)
language sql immutable set search_path = '' as $$
  select task.id, line.id, line.asset_id, line.event_type, route.source_location, route.target_location, line.quantity,
    line.reason, line.place, sum(line.quantity) over (
      partition by task.id, line.asset_id, line.event_type, route.source_location, route.target_location order by line.place
    )
  from unnest(p_task_ids, p_lines) as task (id, lines), jsonb_to_recordset(task.lines) as line (
    id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text,
    place integer
  ), lateral (
    select trim(coalesce(line.source_location, '')), trim(coalesce(line.target_location, ''))
  ) as route (source_location, target_location)
  where line.asset_id is not null;
$$;

CREATE OR REPLACE FUNCTION public.lines_moved(p_task_ids uuid[])
 RETURNS TABLE(movement_id uuid, task_id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, asset_name text, created_at timestamp with time zone)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query
  with moved as (
    -- The item may be deleted since.
    select e.id, e.task_id, coalesce(public.moved_item(e.asset_id, e.deleted_item), e.task_item_id) as item, coalesce(returned, e.event_type) as type,
      trim(case when returned is null then e.source_location else e.target_location end) as source,
      trim(case when returned is null then e.target_location else e.source_location end) as target,
      returned is not null as is_return, abs(e.quantity_change) as quantity, e.asset_name, e.created_at
    from unnest(p_task_ids) as task (id), lateral (
      -- Each by its id alone: of several the planner may read all movements.
      select * from public.inventory_events where task_id = task.id offset 0
    ) as e, lateral (
      -- What somebody has corrected to go the same way again gives nothing back.
      select case when public.movement_effect(e.event_type, 1) = -public.movement_effect(e.takes_back, 1) then e.takes_back end
    ) as still (returned)
  ),
  compared as (
    select *, bool_and(is_return) over (partition by task_id, item, type, source, target) as is_elsewhere,
      first_value(source) over newest as last_source, first_value(target) over newest as last_target
    from moved window newest as (partition by task_id, item, type order by is_return, created_at desc)
  )
  -- Also when somebody has corrected its places, a return is one of what the task had moved.
  select id, task_id, item, type, case when is_elsewhere then last_source else source end,
    case when is_elsewhere then last_target else target end, case when is_return then -quantity else quantity end,
    asset_name, created_at
  from compared;
end
$function$;

CREATE OR REPLACE FUNCTION public.lines_kept(p_task_ids uuid[], p_lines jsonb[])
 RETURNS TABLE(task_id uuid, asset_id uuid, event_type text, source_location text, target_location text)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query select task_id, asset_id, event_type, source_location, target_location
  from public.settled_materials left join (
    select task_id, asset_id, event_type, source_location, target_location, max(planned) as planned
    from public.lines_given(p_task_ids, p_lines) group by 1, 2, 3, 4, 5
  ) as given using (task_id, asset_id, event_type, source_location, target_location)
  where task_id = any (p_task_ids)
  group by 1, 2, 3, 4, 5
  having sum(quantity) = coalesce(max(planned), 0);
end
$function$;

CREATE OR REPLACE FUNCTION public.moved_materials(p_task_id uuid)
 RETURNS TABLE(asset_id uuid, event_type text, source_location text, target_location text, asset_name text, quantity numeric)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query select asset_id, event_type, source_location, target_location,
    (array_agg(asset_name order by created_at desc))[1], sum(quantity)
  from public.lines_moved(array[p_task_id])
  group by asset_id, event_type, source_location, target_location
  having sum(quantity) > 0
  order by min(created_at), min(asset_name);
end
$function$;

CREATE OR REPLACE FUNCTION public.missing_movements(p_task_ids uuid[], p_lines jsonb[])
 RETURNS TABLE(task_id uuid, id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, takes_back text, place integer)
 LANGUAGE plpgsql
 STABLE ROWS 10
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query with kept as materialized (select * from public.lines_kept(p_task_ids, p_lines)),
  wanted as (
    select * from public.lines_given(p_task_ids, p_lines)
    where (task_id, asset_id, event_type, source_location, target_location) not in (select * from kept)
  ),
  -- Below zero where more was given back than taken.
  moved as (
    select now.task_id, now.asset_id, now.event_type, now.source_location, now.target_location, sum(now.quantity) as quantity
    from public.lines_moved(p_task_ids) as now left join public.settled_materials as before using (movement_id)
    where not exists (
      select from kept
      where (kept.task_id, kept.asset_id, kept.event_type, kept.source_location, kept.target_location)
        = (before.task_id, before.asset_id, before.event_type, before.source_location, before.target_location)
    )
    group by 1, 2, 3, 4, 5
  )
  -- What was moved counts for the first of two equal lines before it counts for the second.
  select w.task_id, coalesce((select gen_random_uuid() from public.inventory_events e where e.id = w.id), w.id),
    w.asset_id, w.event_type, w.source_location, w.target_location,
    w.planned - greatest(coalesce(m.quantity, 0), nullif(w.planned - w.quantity, 0)), w.reason, null, w.place
  from wanted w left join moved m using (task_id, asset_id, event_type, source_location, target_location)
  where w.planned > coalesce(m.quantity, 0)
  union all
  select m.task_id, gen_random_uuid(), m.asset_id,
    case when m.quantity < 0 then m.event_type else
      case sign(public.movement_effect(m.event_type, 1)) when -1 then 'returned' when 1 then 'issued' else m.event_type end
    end,
    case when m.quantity < 0 then m.source_location else m.target_location end,
    case when m.quantity < 0 then m.target_location else m.source_location end,
    abs(m.quantity - coalesce(max(w.planned), 0)), '', case when m.quantity > 0 then m.event_type end, -1
  from moved m left join wanted w using (task_id, asset_id, event_type, source_location, target_location)
  -- A deleted item takes nothing back, and an account to which somebody has moved the operation is none of the task's.
  where exists (select from public.assets a where a.id = m.asset_id and a.kind = 'goods')
  group by m.task_id, m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
  having m.quantity > coalesce(max(w.planned), 0) or m.quantity < 0 and count(w.planned) = 0;
end
$function$;

CREATE FUNCTION public.settle_materials(p_task_ids uuid[], p_lines jsonb[], OUT refused_task_id uuid, OUT refusal text, OUT missing text)
 RETURNS record
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  ids uuid[];
  lines_of jsonb[];
begin
  select array_agg(id order by turn), array_agg(lines order by turn) into ids, lines_of
  from unnest(p_task_ids, p_lines) with ordinality as task (id, lines, turn), lateral (
    select count(*) as total, count(task_item_id) as marked from public.inventory_events where task_id = task.id
  ) as movements
  -- Before lines had marks of their own, one movement stood for them all.
  where marked = total and (lines <> '[]' or total > 0);
  if ids is null then return; end if;

  select task.id, format('Уточните, откуда и куда идёт «%s».', min(line ->> 'asset_name')),
    'Не указано, откуда и куда: ' || string_agg(line ->> 'asset_name', ', ')
  into refused_task_id, refusal, missing
  from unnest(ids, lines_of) with ordinality as task (id, lines, turn), jsonb_array_elements(lines) as line
  where line ->> 'lacks_route' = 'true'
  group by task.id, turn order by turn limit 1;
  if refusal is not null then return; end if;

  -- In the order in which movements lock them.
  perform from public.assets
  where id = any (array(
    select public.uuid_or_null(line ->> 'asset_id') from unnest(lines_of) as lines, jsonb_array_elements(lines) as line
    union
    select asset_id from public.lines_moved(ids)
  ))
  order by id for no key update;

  with lines as materialized (
    select task.id as task_id, turn, line ->> 'asset_name' as name, (line ->> 'quantity')::numeric as quantity,
      (line ->> 'place')::integer as place, public.uuid_or_null(line ->> 'asset_id') as item_id
    from unnest(ids, lines_of) with ordinality as task (id, lines, turn), jsonb_array_elements(lines) as line
  ),
  goods as materialized (
    select id, workspace_id from public.assets where id = any (array(select item_id from lines)) and kind = 'goods'
  ),
  wanted as materialized (
    select * from public.missing_movements(ids, lines_of)
  ),
  shifts as (
    select turn, asset_id, sum(effect) as effect, -sum(effect) filter (where effect < 0) as need
    from wanted join unnest(ids) with ordinality as task (task_id, turn) using (task_id),
      public.movement_effect(event_type, quantity) as effect
    group by 1, 2
  ),
  lacking as (
    select turn, line.name, '' as unit, 0 as have, coalesce(m.quantity, line.quantity) as need, false as is_known
    from lines as line join public.tasks t on t.id = task_id left join wanted m using (task_id, place)
    where t.id = any (ids) and (item_id is null or (item_id, t.workspace_id) not in (select id, workspace_id from goods))
      -- What was moved before its item was deleted lacks nothing.
      and (m.id is not null or item_id is null or (task_id, item_id) not in (
        select s.task_id, s.asset_id from public.settled_materials s where s.task_id = any (ids)
      ))
    union all
    -- First comes what is brought, then whoever takes least.
    select turn, name, unit, remains + need, need, true
    from (
      select turn, a.name, a.unit, need, effect,
        a.quantity + sum(effect) over (partition by a.id order by effect desc, turn) as remains
      from shifts join public.tasks t on t.id = ids[turn]
      join public.assets a on a.id = asset_id and a.workspace_id = t.workspace_id
    ) as one
    where effect < 0 and remains < 0
  ),
  refused as materialized (
    select ids[turn], (array_agg(case
      when is_known then format(
        'Нельзя уйти в минус: «%s» — на складе %s, пытаетесь списать %s. Уменьшите количество или оформите приход.',
        name, public.written_quantity(have), public.written_quantity(need)
      )
      else format('Не нашла «%s» на складе', name)
    end order by is_known, name))[1],
    'Не хватает: ' || string_agg(
      concat_ws(' ', name || ',', public.written_quantity(need - greatest(have, 0)), nullif(unit, '')), '; ' order by name
    )
    from lacking group by turn order by turn limit 1
  ),
  written as (
    insert into public.inventory_events (
      id, workspace_id, asset_id, asset_name, event_type, quantity_change, source_location, target_location, note,
      task_id, task_item_id, takes_back, user_id, created_at
    )
    select m.id, t.workspace_id, a.id, a.name, m.event_type, m.quantity, m.source_location, m.target_location,
      format('По задаче «%s»%s', t.title, ': ' || nullif(trim(m.reason), '')), t.id, a.id, m.takes_back,
      auth.uid(), now() + row_number() over (partition by t.id order by m.place) * interval '1 microsecond'
    from wanted m join public.assets a on a.id = m.asset_id join public.tasks t on t.id = m.task_id
    where not exists (select from refused)
  )
  select * into refused_task_id, refusal, missing from refused;
  if refusal is not null then return; end if;

  delete from public.settled_materials where task_id = any (ids)
    and (task_id, asset_id, event_type, source_location, target_location) not in (select * from public.lines_kept(ids, lines_of));
  insert into public.settled_materials
  select movement_id, task_id, asset_id, event_type, source_location, target_location, quantity
  from public.lines_moved(ids)
  on conflict do nothing;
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
  perform public.shift_balances(workspace_id, array_agg(asset_id), array_agg(effect), max(moved_at))
  from (
    select workspace_id, asset_id, sum(public.movement_effect(event_type, quantity_change)) as effect,
      max(created_at) as moved_at
    from new_rows where asset_id is not null and quantity_change <> 0
    group by 1, 2
  ) as moved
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

CREATE OR REPLACE FUNCTION public.finish_task(p_task_id uuid, p_outcome text, p_reason text, p_materials jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  is_editor constant boolean := public.may_edit_tasks(task.workspace_id);
  progress jsonb := public.task_progress(p_task_id);
  mine public.entity_assignees;
  materials record;
begin
  select * into mine from public.entity_assignees where entity_id = task.id and user_id = auth.uid();
  if not is_editor and (mine.status is distinct from 'accepted' or coalesce(p_outcome, mine.outcome) is null) then
    raise exception 'Недостаточно прав.';
  end if;
  if (progress ->> 'closed')::boolean then return progress; end if;
  -- No description has room for as many, and nobody waits for a request that its news would refuse in the end.
  if jsonb_array_length(p_materials) > 1500 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.';
  end if;

  if p_outcome is not null then
    progress := public.report_assignee_outcome(task.id, p_outcome, p_reason);
    if mine.outcome is null and trim(p_reason) <> '' then perform public.keep_reason(task, trim(p_reason)); end if;
    if (progress ->> 'remaining')::integer > 0 then
      if mine.outcome is null then
        perform public.tell_news_of_task(
          task, case p_outcome when 'done' then 'Исполнитель отчитался' else 'Исполнитель не справился' end,
          case p_outcome when 'done' then 'reported' else 'unresolved' end,
          jsonb_build_object('outcome', p_outcome, 'reason', p_reason, 'remaining', progress -> 'remaining')
        );
      end if;
      return progress;
    end if;
  end if;
  if p_materials is null or (not is_editor and (progress ->> 'remaining')::integer > 0) then return progress; end if;

  materials := public.settle_materials(
    array[task.id],
    -- Whoever may not write the stock moves what the task says, and nothing else.
    array[case when public.can_see_tab(task.workspace_id, 'resources') then p_materials else public.planned_materials(task) end]
  );
  if materials.refusal is not null then
    perform public.tell_missing_materials(task, materials.missing);
    return progress || jsonb_build_object('refusal', materials.refusal);
  end if;
  perform set_config('duroz.finished_task', task.id::text, true);
  perform public.close_task(task.id);
  perform set_config('duroz.finished_task', '', true);
  progress := public.task_progress(task.id);
  perform public.tell_closing(task, progress, coalesce(p_outcome, mine.outcome), p_reason);
  return progress;
end
$function$;


drop trigger finish_with_status on public.tasks;
drop trigger finish_when_created on public.tasks;
CREATE OR REPLACE FUNCTION public.finish_with_status()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  began constant timestamptz := clock_timestamp();
  ids uuid[];
  task_id uuid;
  lines jsonb[] := '{}';
  movements integer := 0;
  size integer := 0;
  materials record;
begin
  if tg_op = 'INSERT' then
    ids := array(select id from new_rows where status = 'done' and description like '%<!--zv:%');
  else
    ids := array(
      select id from new_rows as task join old_rows as before using (id)
      where task.status = 'done' and before.status <> 'done'
        and id::text is distinct from current_setting('duroz.finished_task', true)
    );
  end if;
  if ids = '{}' then return null; end if;

  foreach task_id in array ids loop
    -- 500 tasks with ten materials each have half of that. Names are looked up among all goods, which can take long.
    if movements > 10000 or size > 16000000 or clock_timestamp() > began + interval '5 seconds' then
      raise exception 'Слишком много данных за один раз. Выберите меньше записей.';
    end if;
    lines := lines || (select public.planned_materials(task) from public.tasks as task where id = task_id);
    movements := movements + jsonb_array_length(lines[cardinality(lines)]);
    size := size + pg_column_size(lines[cardinality(lines)]);
  end loop;
  materials := public.settle_materials(ids, lines);
  if materials.refusal is not null then
    raise exception '%', materials.refusal using detail = materials.refused_task_id;
  end if;
  insert into public.awaited_acts select unnest(ids) on conflict do nothing;
  if auth.uid() is not null then
    perform public.tell_closing(task, public.progress_of_assignees(id), null, null)
    from public.tasks as task where id = any (ids);
  end if;
  return null;
end
$function$;
create trigger finish_with_status after update on public.tasks referencing old table as old_rows new table as new_rows
  for each statement execute function public.finish_with_status();
create trigger finish_when_created after insert on public.tasks referencing new table as new_rows
  for each statement execute function public.finish_with_status();

CREATE OR REPLACE FUNCTION public.apply_exchange_import(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_plan jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  step jsonb;
  record uuid;
  records uuid[] := '{}';
  -- Levels and statuses are written at once, since each statement moves balances and tells the other devices.
  written_last jsonb := '{}';
  refused text;
begin
  for step in select jsonb_array_elements(p_plan) loop
    record := step ->> 'record_id';
    if step ->> 'action' = 'create' then
      record := public.create_exchange_record(p_workspace_id, p_entity, (step -> 'after') - 'quantity', p_source, auth.uid());
      written_last := written_last || jsonb_build_object(record, step #> '{after,quantity}');
    elsif step ->> 'action' = 'update' then
      begin
        perform public.change_exchange_record(p_entity, record, fields, p_source, auth.uid())
        from (select (step -> 'change') - '{quantity,status}'::text[] as fields) as change where fields <> '{}';
      exception when raise_exception then
        raise exception 'Строка %: %', cardinality(records) + 2, sqlerrm;
      end;
      written_last := written_last || jsonb_build_object(record, coalesce(step #> '{change,quantity}', step #> '{change,status}'));
    end if;
    records := records || record;
  end loop;
  insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
  select p_workspace_id, p_provider, p_source, p_entity, records[place], taken ->> 'external_id',
    coalesce(taken -> 'file_state', taken -> 'after')
  from jsonb_array_elements(p_plan) with ordinality as steps (taken, place)
  on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state;

  written_last := jsonb_strip_nulls(written_last);
  if p_entity = 'assets' then
    perform public.write_exchanged_levels(written_last, p_source, auth.uid());
  elsif written_last <> '{}' then
    update public.tasks set status = value from jsonb_each_text(written_last) where id = key::uuid;
  end if;
exception when raise_exception then
  get stacked diagnostics refused = pg_exception_detail;
  if public.uuid_or_null(refused) is null then raise; end if;
  raise exception 'Строка %: %', array_position(records, refused::uuid) + 1, sqlerrm;
end
$function$;

CREATE OR REPLACE FUNCTION public.progress_of_assignees(p_task_id uuid)
 RETURNS jsonb
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select jsonb_build_object(
    'state', case
      when t.status = 'done' then 'done'
      when t.status = 'blocked' then 'failed'
      when live.total > 0 and live.total = live.reported then 'ready'
      else 'waiting'
    end,
    'status', t.status,
    'closed', public.is_closed(t.status),
    'needs_finalize', not public.is_closed(t.status) and live.total > 0 and live.total = live.reported,
    'total', live.total,
    'reported', live.reported,
    'remaining', live.total - live.reported,
    'done', live.done,
    'failed', live.reported - live.done
  )
  from public.tasks t, (
    select count(*) as total, count(outcome) as reported, count(*) filter (where outcome = 'done') as done
    from public.entity_assignees where entity_id = p_task_id and status <> 'declined'
  ) as live
  where t.id = p_task_id;
$function$;

create or replace function public.task_progress(p_task_id uuid) returns jsonb language sql stable set search_path = '' as $$
  select public.progress_of_assignees(p_task_id)
    || jsonb_build_object('has_moved_stock', exists (select from public.told_materials(p_task_id)));
$$;

-- Whoever sees a task, also among those that it was given to.
create function public.readers_of_task(p_task public.tasks) returns uuid[] language sql stable set search_path = '' as $$
  select array(
    select public.people_of(p_task.workspace_id, 'tasks')
    union
    select user_id from public.entity_assignees
    where entity_id = p_task.id and user_id in (select public.people_of(p_task.workspace_id))
  );
$$;

CREATE OR REPLACE FUNCTION public.notify_workspace_members(p_workspace_id uuid, p_type text, p_title text, p_body text, p_entity_type text DEFAULT ''::text, p_entity_id uuid DEFAULT NULL::uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  titles constant text[] := array[
    'Исполнитель отчитался', 'Исполнитель не справился', 'Все отчитались по задаче', 'Задача выполнена',
    'Задача завершена', 'Задача не выполнена'
  ];
  author constant text := public.shown_name(auth.uid());
  task public.tasks;
begin
  if p_type is null or p_type not in ('task', 'comment') then
    raise exception 'Так можно сообщать только о задачах.';
  end if;
  if p_entity_id is null then
    if not public.can_edit_workspace(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
    perform public.notify_people(
      array(select public.people_of(p_workspace_id)), 'task', 'task', null, p_workspace_id, author, p_body, auth.uid()
    );
    return;
  end if;

  select * into task from public.tasks where id = p_entity_id and workspace_id = p_workspace_id;
  if not found or not public.can_discuss_task(p_entity_id) then raise exception 'Недостаточно прав.'; end if;
  perform public.notify_people(
    public.readers_of_task(task), 'task', 'task', p_entity_id, p_workspace_id,
    case when p_type = 'comment' then 'Новый комментарий' when p_title = any (titles) then p_title else author end,
    coalesce(
      case p_type when 'task' then public.news_of_task(p_entity_id) end, format('%s: «%s»', author, task.title)
    ),
    auth.uid()
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.tell_news_of_task(p_task tasks, p_title text, p_action text, p_details jsonb DEFAULT '{}'::jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  news constant text := public.news_of_task(p_task.id);
begin
  insert into public.comments (workspace_id, entity_type, entity_id, author_id, author_name, content)
  values (p_task.workspace_id, 'task', p_task.id, auth.uid(), 'Duroz', news);
  insert into public.chat_messages (role, content, workspace_id, user_id, entity_type, entity_id)
  select 'assistant', news, p_task.workspace_id, person, 'task', p_task.id
  from (select auth.uid() as person union select owner_id from public.workspaces where id = p_task.workspace_id) as people;
  if p_title is not null then
    perform public.notify_people(
      public.readers_of_task(p_task), 'task', 'task', p_task.id, p_task.workspace_id, p_title, news, auth.uid()
    );
  end if;
  if p_action is not null then
    perform public.log_activity('task', p_task.id::text, p_action, p_task.title, p_details);
  end if;
end
$function$;

drop trigger sign_comment on public.comments;
create trigger sign_comment before insert on public.comments for each row when (pg_trigger_depth() = 0)
  execute function public.sign_comment();

revoke execute on function public.settle_materials, public.missing_movements, public.lines_kept, public.lines_given,
  public.lines_moved, public.progress_of_assignees, public.readers_of_task from public, anon, authenticated;
-- As `moved_materials` asks for it.
grant execute on function public.lines_moved to authenticated;
