-- Exchange with accounting systems: how a record looks from outside, what changed, and how a change is written.
-- Files (exchange_files.sql) and connections (exchange_connections.sql) both go by these rules.

create function public.can_exchange(p_workspace_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.workspaces
    where id = p_workspace_id and owner_id = auth.uid() and type = 'team' and purpose is distinct from 'family'
  );
$$;

-- One run at a time for a space and a source, until the transaction ends.
create function public.lock_exchange(p_workspace_id uuid, p_source text) returns void
language sql set search_path = '' as $$
  select pg_advisory_xact_lock(hashtextextended('exchange:' || p_workspace_id || ':' || p_source, 0));
$$;

-- States -----------------------------------------------------------------------------------------------------------
-- A state holds the carried fields of a record, written alike for both sides, so that states compare field by field.

create function public.exchange_text(p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select btrim(replace(coalesce(p_text, ''), E'\r\n', E'\n'), E' \t\r\n\u00a0');
$$;

create function public.exchange_time(p_time timestamptz) returns text
language sql stable parallel safe set search_path = '' as $$
  select to_char(p_time at time zone interval '3 hours', 'YYYY-MM-DD"T"HH24:MI:SS"+03:00"');
$$;

-- The active records. Neither files nor 1C know a level below zero: it goes out as 0.
create view public.exchange_records with (security_invoker) as
  select workspace_id, 'tasks' as entity, id, created_at, jsonb_build_object(
    'title', public.exchange_text(title), 'description', public.exchange_text(public.visible_description(description)),
    'status', status, 'priority', priority, 'due_date', public.exchange_time(due_date)
  ) as state
  from public.tasks where not is_archived and status <> 'awaiting_confirm'
  union all
  select workspace_id, 'assets', id, created_at, jsonb_build_object(
    'name', public.exchange_text(name), 'description', public.exchange_text(description),
    'unit', public.exchange_text(unit), 'quantity', trim_scale(round(greatest(quantity, 0), 6))
  )
  from public.assets where not is_archived and not public.is_money_unit(unit);

revoke all on public.exchange_records from anon, authenticated;

create function public.new_exchange_state(p_entity text) returns jsonb
language sql immutable parallel safe set search_path = '' as $$
  select case p_entity
    when 'tasks' then '{"title": "", "description": "", "status": "todo", "priority": "normal", "due_date": null}'::jsonb
    else '{"name": "", "description": "", "unit": "шт", "quantity": 0}'
  end;
$$;

create function public.exchange_title(p_state jsonb) returns text
language sql immutable parallel safe set search_path = '' as $$
  select coalesce(p_state ->> 'title', p_state ->> 'name', '');
$$;

create function public.check_exchange_size(p_workspace_id uuid, p_entity text) returns void
language plpgsql stable set search_path = '' as $$
begin
  if (select count(*) from public.exchange_records where workspace_id = p_workspace_id and entity = p_entity) > 500 then
    raise exception 'В пространстве больше 500 таких записей, обмен рассчитан на 500.';
  end if;
end
$$;

create function public.checked_exchange_value(p_field text, p_given text) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  given constant text := public.exchange_text(p_given);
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
      if given = '' then return 'null'; end if;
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
$$;

-- The part of a state that the other side has sent. An empty unit counts as not sent.
create function public.checked_exchange_fields(p_entity text, p_sent jsonb) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  checked jsonb;
begin
  select coalesce(jsonb_object_agg(field, public.checked_exchange_value(field, p_sent ->> field)), '{}') into checked
  from jsonb_object_keys(public.new_exchange_state(p_entity)) as field
  where p_sent ? field and not (field = 'unit' and public.exchange_text(p_sent ->> field) = '');
  if public.exchange_title(checked) = '' then raise exception 'ID и название обязательны.'; end if;
  return checked;
end
$$;

-- What changed -----------------------------------------------------------------------------------------------------

-- The fields of `p_state` that `p_other` doesn't hold with the same value.
create function public.differing_fields(p_state jsonb, p_other jsonb) returns jsonb
language sql immutable parallel safe set search_path = '' as $$
  select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(p_state)
  where value is distinct from p_other -> key;
$$;

-- What each side has changed since the last exchange and the other doesn't have yet; both at once are a conflict.
-- `agreed` are the fields that are equal on both sides now.
create function public.exchange_changes(
  p_ours jsonb, p_ours_before jsonb, p_theirs jsonb, p_theirs_before jsonb,
  out ours jsonb, out theirs jsonb, out agreed jsonb
)
language sql immutable parallel safe set search_path = '' as $$
  select
    public.differing_fields(public.differing_fields(p_ours, p_ours_before), p_theirs),
    public.differing_fields(public.differing_fields(p_theirs, p_theirs_before), p_ours),
    public.differing_fields(p_theirs, public.differing_fields(p_theirs, p_ours));
$$;

-- Writing ----------------------------------------------------------------------------------------------------------

-- The record's state, which nobody else changes until the transaction ends. Null when it is deleted or archived.
create function public.hold_exchange_record(p_workspace_id uuid, p_entity text, p_record_id uuid) returns jsonb
language plpgsql set search_path = '' as $$
begin
  if p_entity = 'tasks' then
    perform from public.tasks where id = p_record_id and workspace_id = p_workspace_id for no key update;
  else
    perform from public.assets where id = p_record_id and workspace_id = p_workspace_id for no key update;
  end if;
  return (
    select state from public.exchange_records
    where id = p_record_id and workspace_id = p_workspace_id and entity = p_entity
  );
end
$$;

-- The new text with the hidden marks of the old one behind it, in their order.
create function public.replace_visible_description(p_description text, p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select p_text || coalesce(string_agg(mark[1], '' order by place), '')
  from regexp_matches(coalesce(p_description, ''), '<!--(?:zv|ztc:1|zv-fail):(?:(?!-->).)*-->|doroz-hold:.{36}', 'g')
    with ordinality as marks (mark, place);
$$;

create function public.write_exchanged_task(p_task_id uuid, p_fields jsonb) returns void
language sql set search_path = '' as $$
  update public.tasks set
    title = coalesce(p_fields ->> 'title', title),
    description = case
      when p_fields ? 'description' then public.replace_visible_description(description, p_fields ->> 'description')
      else description
    end,
    status = coalesce(p_fields ->> 'status', status),
    priority = coalesce(p_fields ->> 'priority', priority),
    due_date = case when p_fields ? 'due_date' then (p_fields ->> 'due_date')::timestamptz else due_date end
  where id = p_task_id;
$$;

-- A level from outside is the final one: the difference goes into the journal as one movement.
create function public.write_exchanged_item(p_asset_id uuid, p_fields jsonb, p_source text, p_user_id uuid) returns void
language plpgsql set search_path = '' as $$
begin
  if p_fields - 'quantity' <> '{}' then
    update public.assets set
      name = coalesce(p_fields ->> 'name', name),
      description = coalesce(p_fields ->> 'description', description),
      unit = coalesce(p_fields ->> 'unit', unit)
    where id = p_asset_id;
  end if;
  insert into public.inventory_events (workspace_id, asset_id, asset_name, event_type, quantity_change, note, user_id)
  select workspace_id, id, name, case when difference > 0 then 'received' else 'written_off' end, abs(difference),
    'Обмен: ' || p_source, p_user_id
  from public.assets, lateral (select (p_fields ->> 'quantity')::numeric - quantity as difference) as level
  where id = p_asset_id and difference <> 0;
end
$$;

create function public.change_exchange_record(
  p_entity text, p_record_id uuid, p_fields jsonb, p_source text, p_user_id uuid
) returns void
language plpgsql set search_path = '' as $$
begin
  if p_entity = 'tasks' then perform public.write_exchanged_task(p_record_id, p_fields);
  else perform public.write_exchanged_item(p_record_id, p_fields, p_source, p_user_id);
  end if;
end
$$;

create function public.create_exchange_record(
  p_workspace_id uuid, p_entity text, p_state jsonb, p_source text, p_user_id uuid
) returns uuid
language plpgsql set search_path = '' as $$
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
    insert into public.assets (id, workspace_id, user_id, name, description, unit)
    values (new_id, p_workspace_id, p_user_id, p_state ->> 'name', p_state ->> 'description', p_state ->> 'unit');
    perform public.write_exchanged_item(
      new_id, jsonb_build_object('quantity', p_state -> 'quantity'), p_source, p_user_id
    );
  end if;
  return new_id;
end
$$;

revoke execute on function
  public.can_exchange, public.lock_exchange, public.exchange_text, public.exchange_time, public.new_exchange_state,
  public.exchange_title, public.check_exchange_size, public.checked_exchange_value, public.checked_exchange_fields,
  public.differing_fields, public.exchange_changes, public.hold_exchange_record, public.replace_visible_description,
  public.write_exchanged_task, public.write_exchanged_item, public.change_exchange_record,
  public.create_exchange_record
  from public, anon, authenticated;
grant execute on function public.can_exchange to authenticated;
