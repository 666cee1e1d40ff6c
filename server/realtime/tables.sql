-- How this server learns of changed rows, and asks the access rules about them.

-- Called with the columns of the primary key. A notification holds 8,000 bytes, so it names the row and adds only its short
-- values, ids among them, by which listeners choose.
create or replace function realtime.tell_change() returns trigger language plpgsql as $$
declare
  changed jsonb;
begin
  if tg_op = 'DELETE' then changed := to_jsonb(old); else changed := to_jsonb(new); end if;
  perform pg_notify('row_changes', jsonb_build_object(
    'schema', tg_table_schema, 'table', tg_table_name, 'type', tg_op, 'at', clock_timestamp(),
    'key', (select jsonb_object_agg(name, changed -> name) from unnest(tg_argv) as name),
    'values', (select jsonb_object_agg(key, value) from jsonb_each(changed) where octet_length(value::text) <= 60)
  )::text);
  return null;
end
$$;

-- The rows of these keys, and for each reader the positions of those that he may see. One call serves all readers of a
-- change. It is stable so that rows and rights are of the same moment: a row that moves to another space is never shown
-- to the wrong one.
create or replace function realtime.read_rows(p_table regclass, p_keys jsonb, p_readers jsonb)
returns json language plpgsql stable as $$
declare
  rows_of_keys text := format(
    'from jsonb_populate_recordset(null::%1$s, $1) with ordinality as k join %1$s as t on %2$s', p_table,
    (select string_agg(format('t.%1$I = k.%1$I', name), ' and ') from jsonb_object_keys(p_keys -> 0) as name));
  claims jsonb;
  records json;
  positions jsonb;
  seen jsonb := '[]';
begin
  execute 'select json_object_agg(k.ordinality - 1, to_json(t)) ' || rows_of_keys into records using p_keys;
  for claims in select value from jsonb_array_elements(p_readers) loop
    begin
      perform set_config('request.jwt.claims', claims::text, true), set_config('role', claims ->> 'role', true);
      execute 'select jsonb_agg(k.ordinality - 1) ' || rows_of_keys into positions using p_keys;
    exception when others then
      -- A rule that fails for one reader says no to him alone.
      raise warning 'Access rules of %: %', p_table, sqlerrm;
      positions := null;
    end;
    seen := seen || jsonb_build_array(coalesce(positions, '[]'));
  end loop;
  perform set_config('role', 'none', true);
  return json_build_object('records', records, 'seen', seen);
end
$$;

-- What a person may do in a private channel: he tries it, and it is taken back. Answers like
-- {"read": ["broadcast"], "write": ["broadcast", "presence"]}.
create or replace function realtime.channel_rights(p_topic text, p_claims jsonb) returns jsonb language plpgsql as $$
declare
  kinds text[] := array['broadcast', 'presence'];
  kind text;
  may_read text[];
  may_write text[] := '{}';
begin
  begin
    insert into realtime.messages (topic, extension, private) select p_topic, name, true from unnest(kinds) as name;
    perform set_config('realtime.topic', p_topic, true), set_config('request.jwt.claims', p_claims::text, true),
      set_config('role', p_claims ->> 'role', true);
    select array_agg(extension) into may_read from realtime.messages where topic = p_topic;
    foreach kind in array kinds loop
      begin
        insert into realtime.messages (topic, extension, private) values (p_topic, kind, true);
        may_write := may_write || kind;
      exception when insufficient_privilege then null;
      end;
    end loop;
    raise exception 'taken back' using errcode = 'RT001';
  exception when sqlstate 'RT001' then null;
  end;
  return jsonb_build_object('read', coalesce(may_read, '{}'), 'write', may_write);
end
$$;

revoke execute on function realtime.tell_change, realtime.read_rows, realtime.channel_rights from public;

-- Nothing stays in this table, but what was taken back goes on taking space until somebody clears it.
truncate realtime.messages;
