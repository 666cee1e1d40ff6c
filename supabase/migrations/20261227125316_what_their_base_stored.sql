-- A base keeps names, units and dates in its own way. A link remembers their record as they have stored it, not as it was
-- sent: otherwise each difference passes for an edit of somebody over there.

create or replace function public.checked_exchange_value(p_field text, p_given text) returns jsonb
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
$$;

-- What they answer that they have stored. A record that cannot be read is reported when it is listed.
create function public.stored_exchange_fields(p_entity text, p_data jsonb) returns jsonb
language plpgsql stable set search_path = '' as $$
begin
  return public.checked_exchange_fields(p_entity, p_data);
exception when raise_exception then
  return '{}';
end
$$;

revoke execute on function public.stored_exchange_fields from public, anon, authenticated;

create or replace function public.settle_exchange_write(
  p_connection_id uuid, p_link_id uuid, p_key uuid, p_item jsonb default null
) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  if p_item is not null then
    update public.exchange_links set
      external_id = p_item ->> 'id', remote_version = p_item ->> 'version', local_state = outbox -> 'ours',
      remote_state = (outbox #> '{body,data}') || public.stored_exchange_fields(entity, p_item -> 'data')
    where id = p_link_id and outbox ->> 'key' = p_key::text;
  end if;
  update public.exchange_links set outbox = null where id = p_link_id and outbox ->> 'key' = p_key::text;
  return exists (select from public.exchange_connections where id = p_connection_id and enabled);
end
$$;

-- Brings one of their records, {id, version, originId, data}, and ours together as far as the direction allows.
-- Answers whether ours was written; a record that needs its owner's decision is raised.
create or replace function public.reconcile_exchange_item(c public.exchange_connections, p_item jsonb) returns boolean
language plpgsql set search_path = '' as $$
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

  changes := public.exchange_changes(ours, link.local_state, theirs, link.remote_state);
  if changes.ours <> '{}' and changes.theirs <> '{}' then
    raise exception 'изменена с обеих сторон. Приведите данные к одному виду в обеих системах.';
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
$$;

-- Links to 1C held what was sent. An empty date that came from there stays, to be taken back with the next read.
update public.exchange_links set remote_state = null
where provider = '1c' and remote_version is not null and coalesce(remote_state ->> 'due_date', '') not like '0001-%';
