-- A number of seven signs can be written out with 130,000 digits, in every answer that holds it.
alter table public.assets
  drop constraint assets_quantity_check,
  add constraint assets_quantity_check check (abs(quantity) < 1e18 and scale(quantity) <= 100) not valid,
  add constraint assets_min_quantity_check check (abs(min_quantity) < 1e18 and scale(min_quantity) <= 100) not valid;
alter table public.inventory_events
  drop constraint inventory_events_quantity_change_check,
  add constraint inventory_events_quantity_change_check
    check (abs(quantity_change) < 1e18 and scale(quantity_change) <= 100) not valid;
alter table public.tasks
  add constraint tasks_estimated_hours_scale_check check (scale(estimated_hours) <= 100) not valid;

-- Many rows of a few kilobytes are as heavy as a few long ones, whatever their columns are.
create function public.fits_in_answer(p_size integer) returns boolean language plpgsql set search_path = '' as $$
declare
  size constant bigint := coalesce(nullif(current_setting('answer.size', true), '')::bigint, 0) + p_size;
begin
  if p_size < 2000 then return true; end if;
  if size > 16000000 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.' using errcode = '54R00';
  end if;
  perform set_config('answer.size', size::text, true);
  return true;
end
$$;
revoke execute on function public.fits_in_answer from public, anon;
grant execute on function public.fits_in_answer to authenticated, service_role;

CREATE OR REPLACE FUNCTION public.warehouse_portions(p_workspace_id uuid, p_list text, p_names text[])
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
 SET "TimeZone" TO 'UTC'
AS $function$
begin
  case p_list
  when 'sections' then return (
    select coalesce(jsonb_agg(portion), '[]') from (
      select 'all' as name, count(*) || ':' || sum(s.xmin::text::bigint) as version, jsonb_agg(s) filter (
        where public.fits_in_answer(octet_length(s.name))
      ) as rows
      from public.asset_sections s where s.workspace_id = p_workspace_id having count(*) > 0
    ) as portion
  );
  when 'assets' then return (
    -- Bounds that are computed beforehand reach the index through the access rule.
    with wanted as materialized (
      select distinct name, rpad(name, 32, '0')::uuid as first_id, rpad(name, 32, 'f')::uuid as last_id
      from unnest(p_names) as name where name ~ '^[0-9a-f]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(a.xmin::text::bigint) as version, jsonb_agg(a) filter (
        where public.fits_in_answer(
          octet_length(concat(a.name, a.unit, a.category, a.asset_type, a.serial_number, a.photo_url))
            + coalesce(octet_length(a.description), 0)
            + case when pg_column_size(a.serial_numbers) > 1000 then length(a.serial_numbers::text) else 0 end
        )
      ) as rows
      from public.assets a
      where a.workspace_id = p_workspace_id and a.id between wanted.first_id and wanted.last_id
      having count(*) > 0
    ) as portion
  );
  when 'events' then return (
    with wanted as materialized (
      select distinct name, name::timestamptz as day_start, name::timestamptz + interval '1 day' as day_end
      from unnest(p_names) as name where name ~ '^[0-9]{4}-[0-9]{2}-[0-9]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(e.xmin::text::bigint) as version, jsonb_agg(e) filter (
        where public.fits_in_answer(
          octet_length(concat(e.asset_name, e.event_type, e.source_location, e.target_location))
            + coalesce(octet_length(e.note), 0)
            + case when pg_column_size(e.deleted_item) > 1000 then length(e.deleted_item::text) else 0 end
        )
      ) as rows
      from public.inventory_events e
      where e.workspace_id = p_workspace_id and e.created_at >= wanted.day_start and e.created_at < wanted.day_end
      having count(*) > 0
    ) as portion
  );
  else raise exception 'Неизвестный список склада.';
  end case;
end
$function$;
drop function public.has_room_in_answer;

-- A long text that is looked for is shortened once, and not for every record.
CREATE OR REPLACE FUNCTION public.search_workspace(p_workspace_id uuid, p_query text)
 RETURNS TABLE(kind text, id uuid, title text, subtitle text)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  with wanted as materialized (select public.fold_text(left(trim(p_query), 200)) as words),
  records as (
    select 'task' as kind, t.id, t.title, t.updated_at, case t.status
      when 'todo' then 'Не в работе' when 'in_progress' then 'В работе' when 'review' then 'Ждёт подтверждения'
      when 'done' then 'Выполнено' when 'blocked' then 'Отложено'
      when 'awaiting_confirm' then 'Ожидает подтверждения'
    end as subtitle
    from public.tasks t
    where t.workspace_id = p_workspace_id and not t.is_archived and public.can_see_tab(p_workspace_id, 'tasks')
    union all
    select 'resource', a.id, a.name, a.updated_at, case when a.kind = 'goods' then
      replace(trim_scale(a.quantity)::text, '.', ',') || ' ' || a.unit
    end
    from public.assets a
    where a.workspace_id = p_workspace_id and not a.is_archived and public.can_see_tab(p_workspace_id, 'resources')
    union all
    select 'document', d.id, d.title, d.updated_at, nullif(d.subtitle, '')
    from public.documents d
    where d.workspace_id = p_workspace_id and not d.is_archived and public.can_see_tab(p_workspace_id, 'documents')
      and (
        d.source_message not like 'аналитика: %'
        or public.can_see_tab(p_workspace_id, 'analytics') or public.can_see_tab(p_workspace_id, 'resources')
      )
  )
  select r.kind, r.id, r.title, r.subtitle
  from records r, wanted
  where words <> '' and position(words in public.fold_text(left(r.title, 1000))) > 0
  order by starts_with(public.fold_text(left(r.title, 200)), words) desc, r.updated_at desc
  limit 30;
$function$;

-- Most tasks have no materials, and somebody may finish thousands of them at once.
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
    select coalesce(jsonb_agg(jsonb_build_object(
      'id', gen_random_uuid(), 'place', place, 'asset_id', item.id, 'asset_name', line.name, 'event_type', line.op,
      'quantity', line.quantity, 'source_location', line.source, 'target_location', line.target, 'reason', line.reason,
      'lacks_route', lower(line.source) = lower(line.target)
        or (line.source = '' and line.op <> 'received') or (line.target = '' and line.op <> 'written_off')
        or (line.reason = '' and line.op = 'written_off')
    ) order by place), '[]')
    from jsonb_array_elements(kept) with ordinality as entries (entry, place), lateral (
      select public.uuid_or_null(entry ->> 'id'), trim(entry ->> 'n'), trim(coalesce(entry ->> 's', '')),
        trim(coalesce(entry ->> 't', '')), trim(coalesce(entry ->> 'r', '')),
        case when entry ->> 'op' in ('received', 'written_off', 'transferred') then entry ->> 'op' else 'issued' end,
        case when entry ->> 'qty' ~ '^[0-9]{1,15}([.][0-9]{1,15})?$' then (entry ->> 'qty')::numeric end
    ) as line (item_id, name, source, target, reason, op, quantity), lateral (
      select coalesce(
        (select a.id from public.assets a where a.id = line.item_id and a.workspace_id = p_task.workspace_id),
        (select m.asset_id from public.moved_materials(p_task.id) m where m.asset_id = line.item_id limit 1),
        (
          select case when count(*) filter (where is_exact) = 1 then (array_agg(a.id) filter (where is_exact))[1]
            when count(*) = 1 then (array_agg(a.id))[1] end
          from public.assets a, lateral (
            select public.fold_text(trim(a.name)) = public.fold_text(line.name) as is_exact
          ) as name
          where a.workspace_id = p_task.workspace_id and a.kind = 'goods' and not a.is_archived
            and (is_exact or public.names_item(line.name, a.name))
        )
      )
    ) as item (id)
    where line.quantity > 0 and line.name <> ''
      -- Read from the task's words and never confirmed.
      and (line.item_id is not null or line.source <> '' or line.target <> '')
  );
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
    task_id, task_item_id, takes_back, user_id, created_at
  )
  select m.id, p_task.workspace_id, a.id, a.name, m.event_type, m.quantity, m.source_location, m.target_location,
    format('По задаче «%s»%s', p_task.title, ': ' || nullif(trim(m.reason), '')), p_task.id, a.id, m.takes_back,
    auth.uid(), now() + row_number() over (order by m.place) * interval '1 microsecond'
  from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id;
end
$function$;

-- A space with thousands of records goes in a moment.
CREATE OR REPLACE FUNCTION public.keep_deleted_item()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- With its whole space gone, nobody reads the movements any more. To find none is far quicker than to change none.
  if not exists (select from public.workspaces where id = old.workspace_id)
    or not exists (select from public.inventory_events where asset_id = old.id) then return old; end if;
  update public.inventory_events
  set deleted_item = jsonb_build_object(
    'kind', old.kind, 'unit', old.unit, 'category', old.category, 'description', old.description
  )
  where asset_id = old.id;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.remember_deleted()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- With its whole space gone, nobody reads the history any more.
  if not exists (select from public.workspaces where id = old.workspace_id) then return old; end if;
  insert into public.deleted_records (entity_type, entity_id, workspace_id, is_money)
  values (tg_argv[0], old.id, old.workspace_id, public.is_money_record(tg_argv[0], old.id))
  on conflict (entity_type, entity_id) do update
    set workspace_id = excluded.workspace_id, is_money = excluded.is_money, deleted_at = now();
  return old;
end
$function$;
