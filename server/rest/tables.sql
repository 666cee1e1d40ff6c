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

-- The same for values that have to be unpacked before they can be compared.
create or replace function rest.in_time(p_value anyelement) returns anyelement language plpgsql as $$
begin
  if clock_timestamp() > statement_timestamp() + interval '1 second' then
    raise exception 'This search would keep others waiting. Shorten it, or narrow it by other filters'
      using errcode = '54000';
  end if;
  return p_value;
end
$$;

-- Counts the bytes of an answer, whose transaction ends with it. Whoever gets the refusal asks for fewer rows.
create or replace function rest.fits(p_size integer) returns boolean
language plpgsql volatile as $$
declare
  size constant bigint := coalesce(nullif(current_setting('rest.size', true), '')::bigint, 0) + p_size;
begin
  if size > 8000000 and size > p_size then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.' using errcode = '54R00';
  end if;
  perform set_config('rest.size', size::text, true);
  return true;
end
$$;

-- What a procedure answers has been made already, but still has to be written, sent and read. The longest that somebody
-- needs is an exchange file: 500 records with texts of 100,000 bytes.
create or replace function rest.fits_alone(p_size integer) returns boolean language plpgsql as $$
begin
  if p_size > 60000000 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.' using errcode = '54R00';
  end if;
  return true;
end
$$;

-- A request can change any number of rows, and each of them may have much to bring about. Those that are quick may be many.
create or replace function rest.keep_time() returns void language plpgsql as $$
begin
  if clock_timestamp() > statement_timestamp() + interval '3 seconds' then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.' using errcode = '54R00';
  end if;
end
$$;

-- Stands behind the conditions of a change, so it counts the rows that the request itself has chosen or sent. A long one
-- counts as many: all of its text may be written anew.
drop function if exists rest.counts();
create or replace function rest.counts(p_size bigint) returns boolean
language plpgsql volatile cost 10000 as $$
declare
  changed constant integer := coalesce(nullif(current_setting('rest.changed', true), ''), '0')::integer
    + 1 + p_size / 20000;
begin
  perform set_config('rest.changed', changed::text, true);
  if changed > 1000 then perform rest.keep_time(); end if;
  return true;
end
$$;
