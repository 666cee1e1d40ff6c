-- How this server learns of changed rows, and asks the access rules about them.

-- Called with the columns of the primary key. A notification holds 8,000 bytes, so it names the row and adds only its short
-- values, ids among them, by which listeners choose.
create or replace function realtime.tell_change() returns trigger language plpgsql as $$
declare
  changed jsonb;
begin
  -- What the rows of a request bring about counts like them: a notice for each member of a team, for instance.
  if current_setting('rest.changed', true) <> '' then perform rest.counts(0); end if;
  if tg_op = 'DELETE' then changed := to_jsonb(old); else changed := to_jsonb(new); end if;
  perform pg_notify('row_changes', jsonb_build_object(
    'schema', tg_table_schema, 'table', tg_table_name, 'type', tg_op, 'at', clock_timestamp(),
    'key', (select jsonb_object_agg(name, changed -> name) from unnest(tg_argv) as name),
    'values', (select jsonb_object_agg(key, value) from jsonb_each(changed) where octet_length(value::text) <= 60)
  )::text);
  return null;
end
$$;

-- What row security asks before a signed-in user reads a row of this table, as the text of one condition.
create or replace function realtime.reading_rules(p_table regclass) returns text language sql stable as $$
  with rules as (
    select polpermissive as is_enough, '(' || pg_get_expr(polqual, polrelid) || ')' as condition from pg_policy
    where polrelid = p_table and polcmd in ('r', '*') and polroles && array[0, 'authenticated'::regrole]::oid[]
  )
  select case
    when not has_table_privilege('authenticated', p_table, 'select') then 'false'
    when not (select relrowsecurity from pg_class where oid = p_table) then 'true'
    else format(
      '(%s) and %s',
      (select coalesce(string_agg(condition, ' or '), 'false') from rules where is_enough),
      (select coalesce(string_agg(condition, ' and '), 'true') from rules where not is_enough)
    )
  end;
$$;

-- What a person may do in a private channel: it is tried, and taken back. Answers like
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

revoke execute on function realtime.tell_change, realtime.reading_rules, realtime.channel_rights from public;

-- Nothing stays in this table, but what was taken back goes on taking space until somebody clears it.
truncate realtime.messages;
