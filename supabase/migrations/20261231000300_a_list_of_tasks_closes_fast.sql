-- Closing a task read all items of the database three times, and all movements of the same request four times: a file that
-- closes 500 tasks with ten materials each held up everybody for two minutes.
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

-- Joined with items: by their ids, not through all of them.
alter function public.missing_movements(uuid, jsonb) rows 10;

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

CREATE OR REPLACE FUNCTION public.reconcile_exchange(p_connection_id uuid, p_lease timestamp with time zone, p_items jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  c public.exchange_connections;
  item jsonb;
  imported integer := 0;
  conflicts text[] := '{}';
begin
  select * into c from public.exchange_connections where id = p_connection_id and enabled and lease_until = p_lease;
  if not found then return null; end if;
  perform public.lock_exchange(c.workspace_id, c.source);
  if c.direction = 'in' then
    update public.exchange_links set outbox = null where id in (select id from public.links_of(c) where outbox is not null);
  end if;

  perform public.link_exported_records(c, p_items);
  for item in select jsonb_array_elements(p_items) loop
    -- The next cycle takes the others.
    exit when clock_timestamp() > statement_timestamp() + interval '3 seconds';
    begin
      if public.reconcile_exchange_item(c, item) then imported := imported + 1; end if;
    exception when raise_exception then
      conflicts := conflicts || format(
        '«%s»: %s', left(coalesce(nullif(public.exchange_title(item -> 'data'), ''), item ->> 'id'), 100), sqlerrm
      );
    end;
  end loop;
  return jsonb_build_object('imported', imported, 'conflicts', conflicts);
end
$function$;
