-- An exchange of 500 records held up everybody for seconds: each new movement read the notes of all others, and each row
-- every link. A name of a base was compared before anybody asked for the right and the length.

-- Small rules that are asked for every row become part of the statement, which a function with settings can't.
alter function public.fold_text(text) reset search_path;
alter function public.movement_effect(text, numeric) reset search_path;
alter function public.is_closed(text) reset search_path;
alter function public.uuid_or_null(text) reset search_path;
alter function public.id_of_other_half(uuid) reset search_path;
alter function public.exchange_text(text) reset search_path;
alter function public.exchange_title(jsonb) reset search_path;
alter function public.on_one_line(text) reset search_path;

CREATE OR REPLACE FUNCTION public.join_halves()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  ids constant uuid[] := array(select id from new_rows where task_id is null);
  -- Both sides of a money operation arrive in one request.
  is_of_money constant boolean := cardinality(ids) = 2 and not exists (
    select from new_rows join public.assets a on a.id = asset_id where task_id is null and a.kind = 'goods'
  );
  other_ids constant uuid[] := case when is_of_money then array[ids[2], ids[1]]
    else array(select public.id_of_other_half(id) from unnest(ids) as id) end;
  typed_ids uuid[];
begin
  -- Most movements stand alone, and an update of no rows has its price too.
  if exists (select from public.inventory_events where id = any (other_ids)) then
    with halves as not materialized (
      select e.*, a.kind, public.movement_effect(e.event_type, 1) as direction
      from public.inventory_events e join public.assets a on a.id = e.asset_id
      where e.task_id is null and e.other_half_id is null
    ),
    joined as (
      select one.id, other.id as other_id, abs(other.quantity_change) as amount, one.kind,
        public.part_of_operation(one.kind, one.direction, other.kind, other.direction) as part
      from unnest(ids || other_ids, other_ids || ids) as pair (id, other_id)
      join halves one on one.id = pair.id join halves other on other.id = pair.other_id
      where other.workspace_id = one.workspace_id and other.user_id = one.user_id and other.asset_id <> one.asset_id
        and (abs(other.quantity_change) = abs(one.quantity_change) or other.direction = one.direction or one.kind = 'goods')
    )
    update public.inventory_events e set half_of = joined.part, other_half_id = joined.other_id,
      -- The first half may have been corrected while the second still waited on its device.
      quantity_change = case when joined.kind = 'goods' and e.id = any (ids) and joined.other_id <> all (ids) then joined.amount
        else e.quantity_change
      end
    from joined where e.id = joined.id and joined.part is not null;
  end if;

  typed_ids := array(
    select id from new_rows
    where task_id is null and public.fold_text(left(note, 50)) ~ '^\s*\[(перевод|погашение долга)\]'
  );
  if typed_ids <> '{}' then
    update public.inventory_events set note = note where id = any (typed_ids) and half_of is null;
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.team_exchange(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_mode text, p_rows jsonb DEFAULT NULL::jsonb, p_token text DEFAULT NULL::text, p_request_id uuid DEFAULT NULL::uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  base text := public.exchange_text(p_source);
  plan jsonb;
  token text;
  result jsonb;
begin
  if not public.can_exchange(p_workspace_id) then raise exception 'Обмен настраивает владелец команды.'; end if;
  if length(base) not between 1 and 100 then raise exception 'Укажите название базы, до 100 знаков.'; end if;
  base := coalesce((
    select source from (
      select distinct source from public.exchange_links where workspace_id = p_workspace_id and provider = p_provider
    ) as known
    where public.base_name_key(source) = public.base_name_key(base)
    order by source = base desc limit 1
  ), base);
  if (
    p_provider in ('1c', 'bitrix24') and p_entity in ('tasks', 'assets')
    and (p_mode in ('preview', 'history') or p_mode in ('apply', 'export') and p_request_id is not null)
  ) is not true then
    raise exception 'Такой обмен не поддерживается.';
  end if;
  if p_mode = 'history' then return public.exchange_history(p_workspace_id, p_provider, base); end if;

  perform public.lock_exchange(p_workspace_id, base);
  select answer into result from public.exchange_operations where id = p_request_id and workspace_id = p_workspace_id;
  if found then return result; end if;

  if p_mode = 'export' then
    result := jsonb_build_object('rows', public.export_exchange_rows(p_workspace_id, p_provider, base, p_entity));
  else
    plan := public.plan_exchange_import(p_workspace_id, p_provider, base, p_entity, p_rows);
    token := md5(jsonb_build_array(p_workspace_id, p_provider, base, p_entity, plan)::text);
    if p_mode = 'preview' then
      return jsonb_build_object('token', token, 'rows', (
        select jsonb_agg(step - '{record_id,change,file_state}'::text[] order by place)
        from jsonb_array_elements(plan) with ordinality as steps (step, place)
      ));
    end if;
    if p_token is distinct from token or plan @> '[{"action": "conflict"}]' then
      raise exception 'Данные изменились после проверки. Проверьте изменения ещё раз.';
    end if;
    perform public.apply_exchange_import(p_workspace_id, p_provider, base, p_entity, plan);
    result := jsonb_build_object('count', jsonb_array_length(plan));
  end if;

  -- Nobody repeats yesterday's request, and an answer can hold all records.
  update public.exchange_operations set answer = '{}'
  where workspace_id = p_workspace_id and created_at < now() - interval '1 day' and answer <> '{}';
  insert into public.exchange_operations (id, workspace_id, provider, source, entity, direction, count, answer, user_id)
  values (
    p_request_id, p_workspace_id, p_provider, base, p_entity, case p_mode when 'export' then 'export' else 'import' end,
    jsonb_array_length(coalesce(plan, result -> 'rows')), result, auth.uid()
  );
  return result;
end
$function$;

drop function public.exchange_with_base;

-- Brings items to the levels that another system tells, by the difference.
create function public.write_exchanged_levels(p_levels jsonb, p_source text, p_user_id uuid) returns void
language sql set search_path = '' as $$
  insert into public.inventory_events (workspace_id, asset_id, asset_name, event_type, quantity_change, note, user_id)
  select workspace_id, id, name, case when difference > 0 then 'received' else 'written_off' end, abs(difference),
    'Обмен: ' || p_source, p_user_id
  from jsonb_each_text(p_levels) as level join public.assets on id = key::uuid,
    lateral (select value::numeric - quantity as difference) as moved
  where difference <> 0;
$$;
revoke execute on function public.write_exchanged_levels from public, anon, authenticated;

CREATE OR REPLACE FUNCTION public.write_exchanged_item(p_asset_id uuid, p_fields jsonb, p_source text, p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if p_fields - 'quantity' <> '{}' then
    update public.assets set
      name = coalesce(p_fields ->> 'name', name),
      description = coalesce(p_fields ->> 'description', description),
      unit = coalesce(p_fields ->> 'unit', unit)
    where id = p_asset_id;
  end if;
  if p_fields ? 'quantity' then
    perform public.write_exchanged_levels(
      jsonb_build_object(p_asset_id, p_fields -> 'quantity'), p_source, p_user_id
    );
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.create_exchange_record(p_workspace_id uuid, p_entity text, p_state jsonb, p_source text, p_user_id uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  new_id constant uuid := gen_random_uuid();
begin
  if p_entity = 'tasks' then
    insert into public.tasks (id, workspace_id, user_id, title, description, status, priority, due_date)
    values (
      new_id, p_workspace_id, p_user_id, p_state ->> 'title', p_state ->> 'description', p_state ->> 'status',
      p_state ->> 'priority', (p_state ->> 'due_date')::timestamptz
    );
  else
    insert into public.assets (id, workspace_id, user_id, kind, name, description, unit)
    values (
      new_id, p_workspace_id, p_user_id, 'goods', p_state ->> 'name', p_state ->> 'description', p_state ->> 'unit'
    );
    if p_state ? 'quantity' then
      perform public.write_exchanged_levels(jsonb_build_object(new_id, p_state -> 'quantity'), p_source, p_user_id);
    end if;
  end if;
  return new_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.apply_exchange_import(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_plan jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  step jsonb;
  record uuid;
  line integer := 1;
  levels jsonb := '{}';
begin
  for step in select jsonb_array_elements(p_plan) loop
    line := line + 1;
    record := step ->> 'record_id';
    if step ->> 'action' = 'create' then
      record := public.create_exchange_record(p_workspace_id, p_entity, (step -> 'after') - 'quantity', p_source, auth.uid());
    elsif step ->> 'action' = 'update' then
      begin
        perform public.change_exchange_record(p_entity, record, (step -> 'change') - 'quantity', p_source, auth.uid());
      exception when raise_exception then
        raise exception 'Строка %: %', line, sqlerrm;
      end;
    end if;
    -- All movements are written at once, since each statement moves balances and tells the other devices.
    levels := levels || coalesce(case step ->> 'action'
      when 'create' then jsonb_build_object(record, step -> 'after' -> 'quantity')
      when 'update' then jsonb_build_object(record, step -> 'change' -> 'quantity')
    end, '{}');
    insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
    values (
      p_workspace_id, p_provider, p_source, p_entity, record, step ->> 'external_id',
      coalesce(step -> 'file_state', step -> 'after')
    )
    on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state;
  end loop;
  if p_entity = 'assets' then
    perform public.write_exchanged_levels(jsonb_strip_nulls(levels), p_source, auth.uid());
  end if;
end
$function$;

-- What the other system has comes in portions, between which others are served. Then it is offered what it lacks.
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

create function public.offer_exchange_records(p_connection_id uuid, p_lease timestamptz, p_known_ids text[]) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  c public.exchange_connections;
begin
  select * into c from public.exchange_connections where id = p_connection_id and enabled and lease_until = p_lease;
  if not found then return false; end if;
  if c.direction = 'in' then return true; end if;
  perform public.lock_exchange(c.workspace_id, c.source);
  perform public.check_exchange_size(c.workspace_id, c.entity);
  insert into public.exchange_links as link (workspace_id, provider, source, entity, record_id, outbox)
  select workspace_id, c.provider, c.source, c.entity, id, public.exchange_write(c, id, state, state)
  from public.exchange_records where workspace_id = c.workspace_id and entity = c.entity
  on conflict (workspace_id, provider, source, entity, record_id) do update set outbox = excluded.outbox
  where link.outbox is null and link.remote_version is null
    and coalesce(link.external_id, link.record_id::text) = link.record_id::text
    and link.record_id::text <> all (p_known_ids)
    and public.exchange_origin(c, link.record_id) <> all (p_known_ids);
  return true;
end
$$;
revoke execute on function public.offer_exchange_records from public, anon, authenticated;
grant execute on function public.offer_exchange_records to service_role;
drop function public.offer_new_exchange_records;
