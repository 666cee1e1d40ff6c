create schema if not exists rest;
grant usage on schema rest to anon, authenticated, service_role;

-- The embedded database can't break a statement off, so a search does that itself, before each text: when that one
-- alone would take too long, or the ones before it have.
create or replace function rest.searchable(p_text text, p_longest integer) returns text
language plpgsql strict as $$
begin
  if octet_length(p_text) > p_longest or clock_timestamp() > statement_timestamp() + interval '0.5 seconds' then
    raise exception 'This search would keep others waiting. Shorten it, or narrow it by other filters'
      using errcode = '54000';
  end if;
  return p_text;
end
$$;
