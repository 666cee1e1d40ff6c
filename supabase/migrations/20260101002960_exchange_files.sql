-- Exchange by files: preview, import, export, history. Messages are shown word for word.

-- What each row of a file would do. `change` holds the fields to write, `file_state` what the link remembers then.
create function public.plan_exchange_import(
  p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_rows jsonb
) returns jsonb
language plpgsql set search_path = '' as $$
declare
  plan jsonb[] := '{}';
  seen text[] := '{}';
  given jsonb;
  sent jsonb;
  their_id text;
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
      sent := public.checked_exchange_fields(p_entity, given);
      -- An earlier export may have named the record by our own id, before a connection learnt theirs.
      select * into link from public.exchange_links
      where (workspace_id, provider, source, entity) = (p_workspace_id, p_provider, p_source, p_entity)
        and (external_id = their_id or record_id = public.uuid_or_null(their_id))
      order by external_id = their_id desc nulls last limit 1;
      if coalesce(link.id::text, their_id) = any (seen) then raise exception 'внешний ID повторяется.'; end if;
      seen := seen || coalesce(link.id::text, their_id);
    exception when raise_exception then
      raise exception 'Строка %: %', cardinality(plan) + 2, sqlerrm;
    end;

    -- Our own export, loaded under another name of the base, holds no new records. What differs in it is a conflict.
    link.record_id := coalesce(link.record_id, public.uuid_or_null(their_id));
    ours := public.hold_exchange_record(p_workspace_id, p_entity, link.record_id);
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
$$;

create function public.apply_exchange_import(
  p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_plan jsonb
) returns void
language plpgsql set search_path = '' as $$
declare
  step jsonb;
  record uuid;
begin
  for step in select jsonb_array_elements(p_plan) loop
    record := step ->> 'record_id';
    if step ->> 'action' = 'create' then
      record := public.create_exchange_record(p_workspace_id, p_entity, step -> 'after', p_source, auth.uid());
    elsif step ->> 'action' = 'update' then
      perform public.change_exchange_record(p_entity, record, step -> 'change', p_source, auth.uid());
    end if;
    insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
    values (
      p_workspace_id, p_provider, p_source, p_entity, record, step ->> 'external_id',
      coalesce(step -> 'file_state', step -> 'after')
    )
    on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state;
  end loop;
end
$$;

-- A record that the other side doesn't know yet goes out under its own id.
create function public.export_exchange_rows(p_workspace_id uuid, p_provider text, p_source text, p_entity text)
returns jsonb
language sql set search_path = '' as $$
  select public.check_exchange_size(p_workspace_id, p_entity);
  with linked as (
    insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
    select workspace_id, p_provider, p_source, entity, id, id::text, state
    from public.exchange_records where workspace_id = p_workspace_id and entity = p_entity
    on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state
    returning record_id, external_id, file_state
  )
  select coalesce(jsonb_agg(
    file_state || jsonb_build_object('external_id', coalesce(external_id, record_id::text))
    order by public.exchange_title(file_state), record_id
  ), '[]')
  from linked;
$$;

create function public.exchange_history(p_workspace_id uuid, p_provider text, p_source text) returns jsonb
language sql stable set search_path = '' as $$
  select coalesce(jsonb_agg(to_jsonb(newest) order by created_at desc), '[]')
  from (
    select id, provider, source, entity, direction, jsonb_build_object('count', count) as result, created_at
    from public.exchange_operations
    where (workspace_id, provider, source) = (p_workspace_id, p_provider, p_source)
    order by created_at desc limit 50
  ) as newest;
$$;

create function public.team_exchange(
  p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_mode text,
  p_rows jsonb default null, p_token text default null, p_request_id uuid default null
) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  base constant text := public.exchange_text(p_source);
  plan jsonb;
  token text;
  result jsonb;
begin
  if not public.can_exchange(p_workspace_id) then raise exception 'Обмен настраивает владелец команды.'; end if;
  if length(base) not between 1 and 100 then raise exception 'Укажите название базы, до 100 знаков.'; end if;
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

  insert into public.exchange_operations (id, workspace_id, provider, source, entity, direction, count, answer, user_id)
  values (
    p_request_id, p_workspace_id, p_provider, base, p_entity, case p_mode when 'export' then 'export' else 'import' end,
    jsonb_array_length(coalesce(plan, result -> 'rows')), result, auth.uid()
  );
  return result;
end
$$;

revoke execute on function
  public.plan_exchange_import, public.apply_exchange_import, public.export_exchange_rows, public.exchange_history,
  public.team_exchange
  from public, anon, authenticated;
grant execute on function public.team_exchange to authenticated;
