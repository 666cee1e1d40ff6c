-- Closing a task brought its movements to what its lines said, also where somebody had corrected a movement since. Now it
-- moves only what the lines have newly come to say. And a task that had been put off took no materials when it was done.

-- What the movements of tasks said when their tasks wrote them.
create table public.settled_materials (
  movement_id uuid primary key,
  task_id uuid not null references public.tasks on delete cascade,
  asset_id uuid not null,
  event_type text not null,
  source_location text not null,
  target_location text not null,
  quantity numeric not null
);
create index on public.settled_materials (task_id);
alter table public.settled_materials enable row level security;
revoke all on public.settled_materials from public, anon, authenticated;

-- The item of a movement, also when it is deleted.
create function public.moved_item(p_asset_id uuid, p_deleted_item jsonb) returns uuid
language sql immutable parallel safe as $$ select coalesce(p_asset_id, (p_deleted_item ->> 'id')::uuid) $$;

-- The movements of a task as lines: what was taken back is a line with a quantity below zero.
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

-- The lines that a task is to be closed with. Two can say the same: `planned` adds up to each of them.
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

-- The lines that say what they said when the task was closed last: whatever became of their movements since was meant.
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
  select coalesce((select gen_random_uuid() from public.inventory_events e where e.id = w.id), w.id),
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

CREATE OR REPLACE FUNCTION public.settle_materials(p_task tasks, p_lines jsonb, OUT refusal text, OUT missing text)
 RETURNS record
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if p_lines = '[]' and not exists (select from public.inventory_events where task_id = p_task.id) then return; end if;
  -- Before lines had marks of their own, one movement stood for them all.
  if exists (select from public.inventory_events where task_id = p_task.id and task_item_id is null) then return; end if;

  select format('Уточните, откуда и куда идёт «%s».', min(line ->> 'asset_name')),
    'Не указано, откуда и куда: ' || string_agg(line ->> 'asset_name', ', ')
  into refusal, missing
  from jsonb_array_elements(p_lines) as line where line ->> 'lacks_route' = 'true'
  having count(*) > 0;
  if refusal is not null then return; end if;

  -- In the order in which movements lock them.
  perform from public.assets
  where id = any (array(
    select public.uuid_or_null(line ->> 'asset_id') from jsonb_array_elements(p_lines) as line
    union
    select m.asset_id from public.moved_materials(p_task.id) m
  ))
  order by id for no key update;

  with lines as materialized (
    select line ->> 'asset_name' as name, (line ->> 'quantity')::numeric as quantity, (line ->> 'place')::integer as place,
      public.uuid_or_null(line ->> 'asset_id') as item_id
    from jsonb_array_elements(p_lines) as line
  ),
  goods as materialized (
    select id from public.assets
    where id = any (array(select item_id from lines)) and workspace_id = p_task.workspace_id and kind = 'goods'
  ),
  lacking as (
    select line.name, '' as unit, 0 as have, coalesce(m.quantity, line.quantity) as need, false as is_known
    from lines as line left join public.missing_movements(p_task.id, p_lines) m using (place)
    where (item_id is null or item_id not in (select id from goods))
      -- What was moved before its item was deleted lacks nothing.
      and (m.id is not null or item_id is null or item_id not in (
        select asset_id from public.settled_materials where task_id = p_task.id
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
    task_id, task_item_id, takes_back, user_id, created_at
  )
  select m.id, p_task.workspace_id, a.id, a.name, m.event_type, m.quantity, m.source_location, m.target_location,
    format('По задаче «%s»%s', p_task.title, ': ' || nullif(trim(m.reason), '')), p_task.id, a.id, m.takes_back,
    auth.uid(), now() + row_number() over (order by m.place) * interval '1 microsecond'
  from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id;

  delete from public.settled_materials where task_id = p_task.id
    and (asset_id, event_type, source_location, target_location) not in (select * from public.lines_kept(p_task.id, p_lines));
  insert into public.settled_materials
  select movement_id, p_task.id, asset_id, event_type, source_location, target_location, quantity
  from public.lines_moved(p_task.id)
  on conflict do nothing;
end
$function$;

CREATE OR REPLACE FUNCTION public.told_materials(p_task_id uuid)
 RETURNS TABLE(quantity numeric, asset_name text, event_type text)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  if not exists (select from public.inventory_events where task_id = p_task_id) then return; end if;
  return query select m.quantity, m.asset_name, m.event_type from public.moved_materials(p_task_id) m;
  return query with own as materialized (select * from public.inventory_events where task_id = p_task_id)
    select sum(abs(e.quantity_change)), min(e.asset_name), e.event_type
    from own e
    where e.takes_back is not null and e.created_at > now()
      and e.asset_id not in (select m.asset_id from public.moved_materials(p_task_id) m where m.asset_id is not null)
    group by e.asset_id, e.event_type
    order by min(e.created_at);
end
$function$;

CREATE OR REPLACE FUNCTION public.finish_with_status()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  materials record;
begin
  if current_setting('duroz.finished_task', true) = new.id::text then return null; end if;
  -- A file of 500 tasks with ten materials each takes half of that. One that is made for it could take minutes.
  if clock_timestamp() > statement_timestamp() + interval '25 seconds' then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.';
  end if;
  materials := public.settle_materials(new, public.planned_materials(new));
  if materials.refusal is not null then raise exception '%', materials.refusal; end if;
  insert into public.awaited_acts values (new.id) on conflict do nothing;
  if auth.uid() is not null then perform public.tell_closing(new, public.task_progress(new.id), null, null); end if;
  return null;
end
$function$;


-- The item that each name means: the one called so, else the only one that its words fit («мешок цемента» is no «Цемент»,
-- «цемента» is). The names of the stock are folded once for all of them.
CREATE OR REPLACE FUNCTION public.items_named(p_workspace_id uuid, p_names text[])
 RETURNS TABLE(name text, asset_id uuid)
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  with goods as materialized (
    select id, public.fold_text(trim(a.name)) as name from public.assets a
    where p_names <> '{}' and workspace_id = p_workspace_id and kind = 'goods' and not is_archived
  ),
  asked as materialized (
    select given.name, public.fold_text(given.name) as folded, stems.* from unnest(p_names) as given (name), lateral (
      select coalesce(array_agg('%' || stem || '%'), '{}') as likes,
        -- «Кабель 10» is no «Кабель 16», and «клей» no «Наклейка».
        array_agg('\m' || regexp_replace(stem, '([^[:alnum:]])', '\\\1', 'g') || case when word ~ '[0-9]' then '\M' else '' end)
          as words
      from regexp_split_to_table(public.fold_text(given.name), '[[:space:][:punct:]«»]+') as word, lateral (
        select case when word ~ '[0-9]' then word else left(word, greatest(3, length(word) - 2)) end
      ) as cut (stem)
      where length(word) > 2 or word ~ '[0-9]'
    ) as stems
  ),
  same as materialized (
    select asked.name, array_agg(goods.id) as ids from asked join goods on goods.name = asked.folded group by 1
  )
  select same.name, ids[1] from same where cardinality(ids) = 1
  union all
  select alike.name, ids[1] from (
    -- Whoever names hundreds of materials that nobody has is refused for the first.
    select * from asked where likes <> '{}' and asked.name not in (select same.name from same) limit 100
  ) as unknown, lateral (
    -- The first comparison is far quicker, and leaves few for the second.
    select unknown.name, array_agg(id) as ids from goods
    where goods.name like all (unknown.likes) and goods.name ~ all (unknown.words)
  ) as alike
  where cardinality(ids) = 1;
$function$;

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
    from lines left join public.items_named(
      p_task.workspace_id, array(select distinct name from lines where known_id is null)
    ) as named using (name)
  );
end
$function$;

drop function public.names_item;

-- Joined with items: by their ids, not through all of them.
alter function public.missing_movements(uuid, jsonb) rows 10;

create or replace trigger finish_with_status after update of status on public.tasks
  for each row when (new.status = 'done' and old.status <> 'done')
  execute function public.finish_with_status();
-- A task that was made, finished and mended without a network arrives in one piece.
create trigger finish_when_created after insert on public.tasks for each row
  when (new.status = 'done' and new.description like '%<!--zv:%')
  execute function public.finish_with_status();

revoke execute on function
  public.moved_item, public.lines_moved, public.lines_given, public.lines_kept, public.items_named, public.missing_movements
  from public, anon, authenticated;
-- Whoever reads what a task has moved reads it with his own rights.
grant execute on function public.lines_moved, public.moved_item, public.movement_effect to authenticated;

insert into public.settled_materials
select m.movement_id, t.id, m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
from public.tasks t, lateral public.lines_moved(t.id) m
where m.asset_id is not null
  and t.id in (select task_id from public.inventory_events where task_item_id is not null);

-- A movement that somebody has corrected was written as its line says, where there is no other line or movement of its item.
with corrected as materialized (
  select entity_id as id from public.activity_log where entity_type = 'inventory_event' and action = 'updated'
  union
  select details ->> 'id' from public.activity_log where entity_type = 'doroz' and action = 'action_persisted'
),
-- Else the lines of all tasks would be read.
written as materialized (
  select e.id, e.task_item_id, t as task from public.inventory_events e join public.tasks t on t.id = e.task_id
  where e.id::text in (select id from corrected) and not exists (
    select from public.inventory_events other where other.task_id = t.id and other.task_item_id = e.task_item_id and other.id <> e.id
  )
)
update public.settled_materials s
set asset_id = line.asset_id, event_type = line.event_type, source_location = line.source_location,
  target_location = line.target_location, quantity = line.quantity
from (
  select written.id as movement_id, given.asset_id, given.event_type, given.source_location, given.target_location,
    given.quantity, count(*) over (partition by written.id) as alike
  from written, lateral public.lines_given(public.planned_materials(written.task)) as given
  where given.asset_id = written.task_item_id
) as line
where s.movement_id = line.movement_id and alike = 1;
