-- What we have exported may be longer than what others may send, or have a unit that theirs can't have: a value that has
-- not changed since passes as it is.
drop function public.checked_exchange_fields(text, jsonb);
create function public.checked_exchange_fields(p_entity text, p_sent jsonb, p_exported jsonb default null) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  checked jsonb;
begin
  select coalesce(jsonb_object_agg(field, case
    when p_exported ->> field = public.exchange_text(p_sent ->> field) then p_exported -> field
    else public.checked_exchange_value(field, p_sent ->> field)
  end), '{}') into checked
  from jsonb_object_keys(public.new_exchange_state(p_entity)) as field
  where p_sent ? field and not (field = 'unit' and public.exchange_text(p_sent ->> field) = '');
  if public.exchange_title(checked) = '' then raise exception 'ID и название обязательны.'; end if;
  return checked;
end
$$;
revoke execute on function public.checked_exchange_fields from public, anon, authenticated;

create or replace function public.plan_exchange_import(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_rows jsonb)
returns jsonb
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
      -- An earlier export may have named the record by our own id, before a connection learnt theirs.
      select * into link from public.exchange_links
      where (workspace_id, provider, source, entity) = (p_workspace_id, p_provider, p_source, p_entity)
        and (external_id = their_id or record_id = public.uuid_or_null(their_id))
      order by external_id = their_id desc nulls last limit 1;
      if coalesce(link.id::text, their_id) = any (seen) then raise exception 'внешний ID повторяется.'; end if;
      seen := seen || coalesce(link.id::text, their_id);

      -- Our own export, loaded under another name of the base, holds no new records. What differs in it is a conflict.
      link.record_id := coalesce(link.record_id, public.uuid_or_null(their_id));
      ours := public.hold_exchange_record(p_workspace_id, p_entity, link.record_id);
      sent := public.checked_exchange_fields(p_entity, given, coalesce(link.file_state, link.local_state, ours));
    exception when raise_exception then
      raise exception 'Строка %: %', cardinality(plan) + 2, sqlerrm;
    end;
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
