-- Texts fill the disk as files do, and count with them: also those that a short request makes, such as the version that a
-- renamed document leaves, or the repeat of a long task.
create function public.count_stored() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  this_hour constant timestamptz := date_trunc('hour', now());
  size bigint;
begin
  if auth.uid() is null then return null; end if;
  select sum(pg_column_size(n.*)) into size from new_rows n;
  if size is null or size < 10000 then return null; end if;
  delete from public.account_uses
  where user_id = auth.uid() and what = 'kilobytes' and hour <= this_hour - interval '1 day';
  insert into public.account_uses as known (user_id, what, hour, times)
  values (auth.uid(), 'kilobytes', this_hour, size / 1024)
  on conflict (user_id, what, hour) do update set times = known.times + excluded.times;
  perform public.has_room_for_files();
  return null;
end
$$;

do $$
declare
  name text;
begin
  foreach name in array array[
    'activity_log', 'assets', 'chat_messages', 'comments', 'deleted_items', 'document_versions', 'documents',
    'exchange_operations', 'inventory_events', 'memory_events', 'notifications', 'pending_actions', 'tasks',
    'team_chat_messages'
  ] loop
    execute format(
      'create trigger count_stored after insert on public.%I referencing new table as new_rows
       for each statement execute function public.count_stored()', name
    );
  end loop;
end
$$;

CREATE OR REPLACE FUNCTION public.has_room_for_files()
 RETURNS boolean
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  megabytes constant bigint[] := string_to_array(
    coalesce((select value from public.backend_settings where name = 'file_limits'), '2000/5000'), '/'
  );
  of_hour numeric;
  of_day numeric;
begin
  select coalesce(sum(size) filter (where created_at > now() - interval '1 hour'), 0), coalesce(sum(size), 0)
  into of_hour, of_day
  from (
    select created_at, (metadata ->> 'size')::numeric / 1048576 as size from storage.objects
    where owner_id = auth.uid()::text and created_at > now() - interval '1 day'
    union all
    select hour + interval '1 hour', times / 1024.0 from public.account_uses
    where user_id = auth.uid() and what = 'kilobytes' and hour > now() - interval '1 day'
  ) as recent;
  if of_hour >= megabytes[1] or of_day >= megabytes[2] then
    raise exception 'Вы загрузили очень много файлов. Продолжите через час или завтра.';
  end if;
  return true;
end
$function$;

-- A document keeps as many earlier versions as have room. Then the one goes whose neighbours are closest in time, so that
-- many small changes in an hour leave last month's version where it is.
create function public.thin_versions(p_document_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  room constant bigint := 20 * 1048576;
  closest record;
begin
  while (
    select sum(pg_column_size(snapshot)) from public.document_versions where document_id = p_document_id
  ) > room loop
    select id, lead(created_at) over in_order - lag(created_at) over in_order as gap into closest
    from public.document_versions where document_id = p_document_id
    window in_order as (order by created_at, id)
    order by gap limit 1;
    exit when closest.gap is null;
    delete from public.document_versions where id = closest.id;
  end loop;
end
$$;

CREATE OR REPLACE FUNCTION public.keep_version()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.document_versions (document_id, workspace_id, snapshot)
  values (
    old.id, old.workspace_id,
    jsonb_build_object(
      'title', old.title, 'subtitle', old.subtitle, 'content', old.content, 'format', old.format,
      'file_url', old.file_url, 'file_size', old.file_size
    )
  );
  -- Thousands of versions of a short one have room.
  if pg_column_size(old.content) > 10000 then perform public.thin_versions(old.id); end if;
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

revoke execute on function public.count_stored, public.thin_versions from public, anon, authenticated;
