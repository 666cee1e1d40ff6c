-- A stock whose items have very long texts comes in smaller portions: whoever is refused asks for fewer names. Only what
-- is long counts, and the transaction of an answer ends with it.
create function public.has_room_in_answer(p_text_size integer, p_value anyelement) returns boolean
language plpgsql set search_path = '' as $$
declare
  size bigint := p_text_size;
begin
  -- It is stored packed.
  if pg_column_size(p_value) > 1000 then size := size + length(p_value::text); end if;
  if size < 10000 then return true; end if;
  size := size + coalesce(nullif(current_setting('answer.size', true), '')::bigint, 0);
  if size > 16000000 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.' using errcode = '54R00';
  end if;
  perform set_config('answer.size', size::text, true);
  return true;
end
$$;
revoke execute on function public.has_room_in_answer from public, anon;
grant execute on function public.has_room_in_answer to authenticated, service_role;

CREATE OR REPLACE FUNCTION public.warehouse_portions(p_workspace_id uuid, p_list text, p_names text[])
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
 SET "TimeZone" TO 'UTC'
AS $function$
begin
  case p_list
  when 'sections' then return (
    select coalesce(jsonb_agg(portion), '[]') from (
      select 'all' as name, count(*) || ':' || sum(s.xmin::text::bigint) as version, jsonb_agg(s) as rows
      from public.asset_sections s where s.workspace_id = p_workspace_id having count(*) > 0
    ) as portion
  );
  when 'assets' then return (
    -- Bounds that are computed beforehand reach the index through the access rule.
    with wanted as materialized (
      select distinct name, rpad(name, 32, '0')::uuid as first_id, rpad(name, 32, 'f')::uuid as last_id
      from unnest(p_names) as name where name ~ '^[0-9a-f]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(a.xmin::text::bigint) as version, jsonb_agg(a) filter (
        where public.has_room_in_answer(coalesce(octet_length(a.description), 0), a.serial_numbers)
      ) as rows
      from public.assets a
      where a.workspace_id = p_workspace_id and a.id between wanted.first_id and wanted.last_id
      having count(*) > 0
    ) as portion
  );
  when 'events' then return (
    with wanted as materialized (
      select distinct name, name::timestamptz as day_start, name::timestamptz + interval '1 day' as day_end
      from unnest(p_names) as name where name ~ '^[0-9]{4}-[0-9]{2}-[0-9]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(e.xmin::text::bigint) as version, jsonb_agg(e) filter (where public.has_room_in_answer(coalesce(octet_length(e.note), 0), e.deleted_item)) as rows
      from public.inventory_events e
      where e.workspace_id = p_workspace_id and e.created_at >= wanted.day_start and e.created_at < wanted.day_end
      having count(*) > 0
    ) as portion
  );
  else raise exception 'Неизвестный список склада.';
  end case;
end
$function$;
