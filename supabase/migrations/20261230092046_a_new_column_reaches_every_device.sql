-- A column that is added leaves the rows as they were written, and so left their version: devices went on without it.
create function public.column_count(p_table text) returns integer
language sql stable set search_path = '' as $$
  select relnatts from pg_catalog.pg_class where relname = p_table and relnamespace = 'public'::regnamespace;
$$;
revoke execute on function public.column_count from public, anon;
grant execute on function public.column_count to authenticated, service_role;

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
      select 'all' as name, count(*) || ':' || sum(s.xmin::text::bigint) || ':' || (select public.column_count('asset_sections')) as version, jsonb_agg(s) filter (
        where public.fits_in_answer(octet_length(s.name))
      ) as rows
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
      select wanted.name, count(*) || ':' || sum(a.xmin::text::bigint) || ':' || (select public.column_count('assets')) as version, jsonb_agg(a) filter (
        where public.fits_in_answer(
          octet_length(concat(a.name, a.unit, a.category, a.asset_type, a.serial_number, a.photo_url))
            + coalesce(octet_length(a.description), 0)
            + case when pg_column_size(a.serial_numbers) > 1000 then length(a.serial_numbers::text) else 0 end
        )
      ) as rows
      from public.assets a
      where a.workspace_id = p_workspace_id and a.id between wanted.first_id and wanted.last_id
      having count(*) > 0
    ) as portion
  );
  when 'deletedItems' then return (
    with wanted as materialized (
      select distinct name, rpad(name, 32, '0')::uuid as first_id, rpad(name, 32, 'f')::uuid as last_id
      from unnest(p_names) as name where name ~ '^[0-9a-f]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(d.xmin::text::bigint) as version, 
        jsonb_agg(d.item || jsonb_build_object('deleted_at', d.deleted_at)) filter (
          where public.fits_in_answer(length(d.item::text))
        ) as rows
      from public.deleted_items d
      where d.workspace_id = p_workspace_id and d.id between wanted.first_id and wanted.last_id
      having count(*) > 0
    ) as portion
  );
  when 'events' then return (
    with wanted as materialized (
      select distinct name, name::timestamptz as day_start, name::timestamptz + interval '1 day' as day_end
      from unnest(p_names) as name where name ~ '^[0-9]{4}-[0-9]{2}-[0-9]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(e.xmin::text::bigint) || ':' || (select public.column_count('inventory_events')) as version, jsonb_agg(e) filter (
        where public.fits_in_answer(
          octet_length(concat(e.asset_name, e.event_type, e.source_location, e.target_location))
            + coalesce(octet_length(e.note), 0)
            + case when pg_column_size(e.deleted_item) > 1000 then length(e.deleted_item::text) else 0 end
        )
      ) as rows
      from public.inventory_events e
      where e.workspace_id = p_workspace_id and e.created_at >= wanted.day_start and e.created_at < wanted.day_end
      having count(*) > 0
    ) as portion
  );
  else raise exception 'Неизвестный список склада.';
  end case;
end
$function$;

CREATE OR REPLACE FUNCTION public.warehouse_versions(p_workspace_id uuid, p_with_movements boolean)
 RETURNS jsonb
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select coalesce(jsonb_agg(portions), '[]') from (
    select 'sections' as list, 'all' as name, count(*) as size,
      count(*) || ':' || sum(xmin::text::bigint) || ':' || (select public.column_count('asset_sections')) as version
    from public.asset_sections where workspace_id = p_workspace_id having count(*) > 0
    union all
    select 'assets', left(id::text, 2), count(*),
      count(*) || ':' || sum(xmin::text::bigint) || ':' || (select public.column_count('assets'))
    from public.assets where workspace_id = p_workspace_id group by 2
    union all
    select 'deletedItems', left(id::text, 2), count(*), count(*) || ':' || sum(xmin::text::bigint)
    from public.deleted_items where p_with_movements and workspace_id = p_workspace_id group by 2
    union all
    select 'events', to_char(day, 'YYYY-MM-DD'), size, size || ':' || written || ':' || (select public.column_count('inventory_events')) from (
      select (created_at at time zone 'UTC')::date as day, count(*) as size, sum(xmin::text::bigint) as written
      from public.inventory_events where p_with_movements and workspace_id = p_workspace_id group by 1
    ) as days
  ) as portions;
$function$;
