-- A portal has nothing above "high": what it calls so is our "critical" wherever that stood.
create function public.with_highest_priority(p_provider text, p_theirs jsonb, p_ours jsonb, p_before jsonb) returns jsonb
language sql immutable parallel safe set search_path to '' as $$
  select p_theirs || case
    when p_provider = 'bitrix24' and p_theirs ->> 'priority' = 'high'
      and 'critical' in (p_ours ->> 'priority', p_before ->> 'priority') then '{"priority": "critical"}'::jsonb
    else '{}'
  end;
$$;
revoke execute on function public.with_highest_priority from public, anon, authenticated;

create function public.exchange_field_names(p_fields jsonb) returns text
language sql immutable parallel safe set search_path to '' as $$
  select string_agg(label, ', ' order by place)
  from unnest(
    array['title', 'name', 'description', 'unit', 'quantity', 'status', 'priority', 'due_date'],
    array['Название', 'Название', 'Описание', 'Единица измерения', 'Остаток', 'Статус', 'Приоритет', 'Срок']
  ) with ordinality as named (field, label, place)
  where p_fields ? field;
$$;
revoke execute on function public.exchange_field_names from public, anon, authenticated;

CREATE OR REPLACE FUNCTION public.checked_exchange_value(p_field text, p_given text)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  -- As the triggers of our tables keep names, or what they have changed would pass for an edit of ours.
  given constant text := public.exchange_text(
    case when p_field in ('title', 'name', 'unit') then public.on_one_line(p_given) else p_given end
  );
begin
  if length(given) > (case p_field when 'description' then 10000 else 500 end) then
    raise exception 'слишком длинное значение.';
  end if;
  case p_field
    when 'quantity' then
      if given !~ '^[0-9]+(\.[0-9]{1,6}0*)?$' then
        raise exception 'остаток должен быть неотрицательным числом, до 6 знаков после запятой.';
      end if;
      if given::numeric > 1e12 then raise exception 'слишком большой остаток.'; end if;
      return to_jsonb(trim_scale(given::numeric));
    when 'due_date' then
      -- The empty date of 1C.
      if given = '' or given like '0001-01-01%' then return 'null'; end if;
      if given !~ '^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?(Z|[+-]\d\d:\d\d)$' then
        raise exception 'срок нужен в формате YYYY-MM-DD или ISO 8601 с часовым поясом.';
      end if;
      if public.time_or_null(given) is null then raise exception 'несуществующая дата.'; end if;
      return to_jsonb(public.exchange_time(given::timestamptz));
    when 'status' then
      if given not in ('todo', 'in_progress', 'review', 'done', 'blocked') then
        raise exception 'неизвестное значение поля «Статус».';
      end if;
    when 'priority' then
      if given not in ('low', 'normal', 'high', 'critical') then
        raise exception 'неизвестное значение поля «Приоритет».';
      end if;
    when 'unit' then
      if public.is_money_unit(given) then raise exception 'касса и денежные счета не участвуют в обмене.'; end if;
    when 'description' then
      -- Text from outside must neither pass for a hidden mark nor swallow the ones behind it.
      return to_jsonb(replace(replace(given, '<!--z', '<!-- z'), 'doroz-hold:', 'doroz-hold :'));
    else null;
  end case;
  return to_jsonb(given);
end
$function$;

CREATE OR REPLACE FUNCTION public.reconcile_exchange_item(c exchange_connections, p_item jsonb)
 RETURNS boolean
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  link public.exchange_links := public.find_exchange_link(c, p_item);
  theirs jsonb;
  ours jsonb;
  changes record;
  taken jsonb;
begin
  if link.outbox is not null or (link.id is null and c.direction = 'out') then return false; end if;
  theirs := public.checked_exchange_fields(c.entity, p_item -> 'data');

  if link.id is null then
    ours := public.new_exchange_state(c.entity) || theirs;
    insert into public.exchange_links (
      workspace_id, provider, source, entity, record_id, external_id, local_state, remote_state, remote_version
    )
    values (
      c.workspace_id, c.provider, c.source, c.entity,
      public.create_exchange_record(c.workspace_id, c.entity, ours, c.source, c.created_by),
      p_item ->> 'id', ours, theirs, p_item ->> 'version'
    );
    return true;
  end if;

  link.local_state := coalesce(link.local_state, link.file_state, '{}');
  -- Unknown since the migration below: at the version that our last write left, it is what they have now.
  link.remote_state := case
    when link.remote_state is null and link.remote_version = p_item ->> 'version' then theirs
    else coalesce(link.remote_state, link.local_state)
  end;
  ours := public.hold_exchange_record(c.workspace_id, c.entity, link.record_id);
  if ours is null then
    if c.direction = 'out' or public.differing_fields(theirs, link.remote_state) = '{}' then return false; end if;
    raise exception 'изменена во внешней системе, а здесь удалена.';
  end if;

  theirs := public.with_highest_priority(c.provider, theirs, ours, link.remote_state);
  changes := public.exchange_changes(ours, link.local_state, theirs, link.remote_state);
  if changes.ours <> '{}' and changes.theirs <> '{}' then
    raise exception 'изменена с обеих сторон (%). Приведите данные к одному виду в обеих системах.',
      public.exchange_field_names(changes.ours || changes.theirs);
  end if;
  taken := case when c.direction = 'out' then '{}' else changes.theirs end;
  if taken <> '{}' then perform public.change_exchange_record(c.entity, link.record_id, taken, c.source, c.created_by); end if;
  update public.exchange_links set
    external_id = p_item ->> 'id',
    remote_version = p_item ->> 'version',
    local_state = link.local_state || changes.agreed || taken,
    remote_state = link.remote_state || changes.agreed || taken,
    outbox = case when changes.ours <> '{}' and c.direction <> 'in' then
      public.exchange_write(c, link.record_id, ours, changes.ours, p_item || jsonb_build_object('data', theirs))
    end
  where id = link.id;
  return taken <> '{}';
end
$function$;

CREATE OR REPLACE FUNCTION public.plan_exchange_import(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_rows jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  plan jsonb[] := '{}';
  seen text[] := '{}';
  given jsonb;
  sent jsonb;
  their_id text;
  our_id uuid;
  link public.exchange_links;
  ours jsonb;
  changes record;
  step jsonb;
begin
  if jsonb_typeof(p_rows) is distinct from 'array' or p_rows = '[]' then raise exception 'В файле нет записей.'; end if;
  if jsonb_array_length(p_rows) > 500 then raise exception 'В одном файле допускается до 500 записей.'; end if;

  for given in select jsonb_array_elements(p_rows) loop
    begin
      their_id := public.exchange_text(given ->> 'external_id');
      if their_id = '' then raise exception 'ID и название обязательны.'; end if;
      if length(their_id) > 200 then raise exception 'слишком длинное значение.'; end if;
      our_id := public.uuid_or_null(their_id);
      -- An earlier export may have named the record by our own id, before a connection learnt theirs.
      select * into link from public.exchange_links
      where (workspace_id, provider, source, entity) = (p_workspace_id, p_provider, p_source, p_entity)
        and (external_id = their_id or record_id = our_id)
      order by external_id = their_id desc nulls last limit 1;
      if coalesce(link.id::text, their_id) = any (seen) then raise exception 'внешний ID повторяется.'; end if;
      seen := seen || coalesce(link.id::text, their_id);

      -- Our own export, loaded under another name of the base, holds no new records. What differs in it is a conflict.
      link.record_id := coalesce(link.record_id, our_id);
      ours := public.hold_exchange_record(p_workspace_id, p_entity, link.record_id);
      sent := public.checked_exchange_fields(p_entity, given, coalesce(link.file_state, link.local_state, ours));
    exception when raise_exception then
      raise exception 'Строка %: %', cardinality(plan) + 2, sqlerrm;
    end;
    sent := public.with_highest_priority(p_provider, sent, ours, coalesce(link.file_state, link.remote_state));
    if ours is null then
      step := jsonb_build_object(
        'action', case when link.id is null then 'create' else 'conflict' end,
        'after', public.new_exchange_state(p_entity) || sent
      );
    else
      changes := public.exchange_changes(
        ours, coalesce(link.file_state, link.local_state), sent, coalesce(link.file_state, link.remote_state)
      );
      step := jsonb_build_object(
        'action', case when changes.theirs = '{}' then 'unchanged' when changes.ours = '{}' then 'update' else 'conflict' end,
        'after', ours || changes.theirs,
        'change', changes.theirs,
        'file_state', coalesce(link.file_state, link.local_state, ours) || changes.agreed || changes.theirs
      );
    end if;
    plan := plan || (step || jsonb_build_object('external_id', their_id, 'before', ours, 'record_id', link.record_id));
  end loop;
  return to_jsonb(plan);
end
$function$;

CREATE OR REPLACE FUNCTION public.checked_exchange_fields(p_entity text, p_sent jsonb, p_exported jsonb DEFAULT NULL::jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  checked jsonb;
begin
  select coalesce(jsonb_object_agg(field, case
    when p_exported ->> field = public.exchange_text(p_sent ->> field) then p_exported -> field
    -- Whoever has no room for a long name cuts it off, which is no edit.
    when field in ('title', 'name') and length(p_sent ->> field) >= 100
      and starts_with(p_exported ->> field, public.exchange_text(p_sent ->> field)) then p_exported -> field
    else public.checked_exchange_value(field, p_sent ->> field)
  end), '{}') into checked
  from jsonb_object_keys(public.new_exchange_state(p_entity)) as field
  where p_sent ? field and not (field = 'unit' and public.exchange_text(p_sent ->> field) = '');
  if public.exchange_title(checked) = '' then raise exception 'ID и название обязательны.'; end if;
  return checked;
end
$function$;
