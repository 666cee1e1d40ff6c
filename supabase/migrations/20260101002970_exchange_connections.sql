-- The database's half of the job `exchange`. The job talks to the other system; what is to be written on either side
-- is decided here, in one transaction with the writes to our own records.

create function public.wake_exchange() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.wake_job('exchange');
  return null;
end
$$;

create trigger wake_when_queued after update of status on public.exchange_connections for each row
  when (new.status = 'queued') execute function public.wake_exchange();

-- Leases the connection that has waited longest. `p_done` are those that this run of the job has had already: what they
-- left pending waits for the next cycle.
create function public.take_due_exchange(p_done uuid[]) returns jsonb
language sql security definer set search_path = '' as $$
  update public.exchange_connections set status = 'running', lease_until = clock_timestamp() + interval '10 minutes'
  where id = (
    select id from public.exchange_connections
    where enabled and coalesce(lease_until < now(), true)
      -- A little under the timer's five minutes, or every second turn would come too early.
      and (status = 'queued' or id <> all (p_done) and (pending or status = 'running' or last_run < now() - interval '4 minutes'))
    order by last_run nulls first limit 1 for update skip locked
  )
  returning to_jsonb(exchange_connections);
$$;

create function public.links_of(c public.exchange_connections) returns setof public.exchange_links
language sql stable as $$
  select * from public.exchange_links
  where workspace_id = c.workspace_id and provider = c.provider and source = c.source and entity = c.entity;
$$;

-- The writes that the other side has not confirmed yet: [{link, key, body, ours}].
create function public.exchange_outbox(p_connection_id uuid) returns jsonb
language sql stable security definer set search_path = '' as $$
  select coalesce(jsonb_agg(link.outbox || jsonb_build_object('link', link.id) order by link.id), '[]')
  from public.exchange_connections c, public.links_of(c) link
  where c.id = p_connection_id and c.direction <> 'in' and link.outbox is not null;
$$;

create function public.exchange_origin(c public.exchange_connections, p_record_id uuid) returns text
language sql immutable set search_path = '' as $$
  select 'doroz:' || c.id || ':' || p_record_id;
$$;

-- `p_theirs` is their record as it was read, {id, version, data}; null asks for a new one.
create function public.exchange_write(
  c public.exchange_connections, p_record_id uuid, p_ours jsonb, p_change jsonb, p_theirs jsonb default null
) returns jsonb
language sql set search_path = '' as $$
  select jsonb_build_object(
    'key', gen_random_uuid(), 'ours', p_ours,
    'body', jsonb_build_object(
      'id', p_theirs -> 'id', 'originId', public.exchange_origin(c, p_record_id), 'expectedVersion', p_theirs -> 'version',
      'data', coalesce(p_theirs -> 'data', '{}') || p_change,
      'changed', (select jsonb_agg(field) from jsonb_object_keys(p_change) as field)
    )
  );
$$;

-- The link of one of their records, found by its id or by the origin that we gave it.
create function public.find_exchange_link(c public.exchange_connections, p_item jsonb) returns public.exchange_links
language plpgsql set search_path = '' as $$
declare
  link public.exchange_links;
  origin constant uuid := public.uuid_or_null(right(p_item ->> 'originId', 36));
begin
  select * into link from public.links_of(c) where external_id = p_item ->> 'id';
  if not found and p_item ->> 'originId' = public.exchange_origin(c, origin) then
    -- A copy made over there carries the origin too, but is a record of its own.
    select * into link from public.links_of(c) where record_id = origin and remote_version is null;
  end if;
  return link;
end
$$;

-- Brings one of their records, {id, version, originId, data}, and ours together as far as the direction allows.
-- Answers whether ours was written; a record that needs its owner's decision is raised.
create function public.reconcile_exchange_item(c public.exchange_connections, p_item jsonb) returns boolean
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
  link.remote_state := coalesce(link.remote_state, link.file_state, '{}');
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

-- What came to them by a file bears our own id, whatever name of the base that file was exported under.
create function public.link_exported_records(c public.exchange_connections, p_items jsonb) returns void
language sql set search_path = '' as $$
  insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id)
  select workspace_id, c.provider, c.source, entity, id, id::text
  from public.exchange_records
  where workspace_id = c.workspace_id and entity = c.entity
    and id::text in (select item ->> 'id' from jsonb_array_elements(p_items) as item)
  on conflict do nothing;
$$;

-- Our records that they have never had. One that they had and deleted is not brought back.
create function public.offer_new_exchange_records(c public.exchange_connections, p_items jsonb) returns void
language sql set search_path = '' as $$
  insert into public.exchange_links as link (workspace_id, provider, source, entity, record_id, outbox)
  select workspace_id, c.provider, c.source, entity, id, public.exchange_write(c, id, state, state)
  from public.exchange_records where workspace_id = c.workspace_id and entity = c.entity
  on conflict (workspace_id, provider, source, entity, record_id) do update set outbox = excluded.outbox
  where link.outbox is null and link.remote_version is null
    and coalesce(link.external_id, link.record_id::text) = link.record_id::text
    and not p_items @> jsonb_build_array(jsonb_build_object('id', link.record_id))
    and not p_items @> jsonb_build_array(jsonb_build_object('originId', public.exchange_origin(c, link.record_id)));
$$;

-- Takes all their records in and fills the outbox: {imported, conflicts}. Null when the run has been paused meanwhile.
create function public.reconcile_exchange(p_connection_id uuid, p_lease timestamptz, p_items jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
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
    begin
      if public.reconcile_exchange_item(c, item) then imported := imported + 1; end if;
    exception when raise_exception then
      conflicts := conflicts || format(
        '«%s»: %s', left(coalesce(nullif(public.exchange_title(item -> 'data'), ''), item ->> 'id'), 100), sqlerrm
      );
    end;
  end loop;

  if c.direction <> 'in' then
    perform public.check_exchange_size(c.workspace_id, c.entity);
    perform public.offer_new_exchange_records(c, p_items);
  end if;
  return jsonb_build_object('imported', imported, 'conflicts', conflicts);
end
$$;

-- A write leaves the outbox: confirmed with their record as it is stored now, or refused (null).
-- Answers whether the run may go on.
create function public.settle_exchange_write(p_connection_id uuid, p_link_id uuid, p_key uuid, p_item jsonb default null)
returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  if p_item is not null then
    update public.exchange_links set
      external_id = p_item ->> 'id', remote_version = p_item ->> 'version', local_state = outbox -> 'ours',
      -- What they stored differently from what we sent is a change of theirs, and comes back with the next read.
      remote_state = p_item -> 'data'
    where id = p_link_id and outbox ->> 'key' = p_key::text;
  end if;
  update public.exchange_links set outbox = null where id = p_link_id and outbox ->> 'key' = p_key::text;
  return exists (select from public.exchange_connections where id = p_connection_id and enabled);
end
$$;

-- A pause, or a wish for another run, that came during this one stays.
create function public.finish_exchange(p_connection_id uuid, p_lease timestamptz, p_report jsonb, p_pending boolean)
returns void
language sql security definer set search_path = '' as $$
  update public.exchange_connections set
    status = case
      when status <> 'running' then status
      when p_report ->> 'error' <> '' then 'error'
      when p_report -> 'conflicts' <> '[]' then 'conflict'
      else 'ready'
    end,
    report = p_report, pending = p_pending, last_run = now(), lease_until = null
  where id = p_connection_id and lease_until = p_lease;
$$;

revoke execute on function
  public.wake_exchange, public.take_due_exchange, public.links_of, public.exchange_outbox, public.exchange_origin,
  public.exchange_write, public.find_exchange_link, public.reconcile_exchange_item, public.offer_new_exchange_records,
  public.link_exported_records, public.reconcile_exchange, public.settle_exchange_write, public.finish_exchange
  from public, anon, authenticated;
grant execute on function
  public.take_due_exchange, public.exchange_outbox, public.reconcile_exchange, public.settle_exchange_write,
  public.finish_exchange
  to service_role;
