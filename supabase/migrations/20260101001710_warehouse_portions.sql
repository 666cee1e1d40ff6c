-- Devices keep a copy of the warehouse, in portions: items by the first two characters of their id, movements by their
-- UTC day. They ask for the versions of all portions and read only those that differ, so that a colleague's movement
-- costs a few rows instead of a hundred thousand. Both functions run with the caller's rights.

-- `xmin` is the transaction that wrote a row: every insert, update and delete changes the count or the sum, whatever
-- the writer's clock says. So does a right that was given or taken.
create function public.warehouse_versions(p_workspace_id uuid, p_with_movements boolean) returns jsonb
language sql stable set search_path = '' as $$
  select coalesce(jsonb_agg(portions), '[]') from (
    select 'sections' as list, 'all' as name, count(*) as size, count(*) || ':' || sum(xmin::text::bigint) as version
    from public.asset_sections where workspace_id = p_workspace_id having count(*) > 0
    union all
    select 'assets', left(id::text, 2), count(*), count(*) || ':' || sum(xmin::text::bigint)
    from public.assets where workspace_id = p_workspace_id group by 2
    union all
    select 'events', to_char(day, 'YYYY-MM-DD'), size, size || ':' || written from (
      select (created_at at time zone 'UTC')::date as day, count(*) as size, sum(xmin::text::bigint) as written
      from public.inventory_events where p_with_movements and workspace_id = p_workspace_id group by 1
    ) as days
  ) as portions;
$$;

-- The rows of the named portions, each with the version of exactly these rows. Only true names count, each once: with
-- overlapping ones a short request would get the same rows thousands of times.
create function public.warehouse_portions(p_workspace_id uuid, p_list text, p_names text[]) returns jsonb
language plpgsql stable set search_path = '' set timezone = 'UTC' as $$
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
      select wanted.name, count(*) || ':' || sum(a.xmin::text::bigint) as version, jsonb_agg(a) as rows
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
      select wanted.name, count(*) || ':' || sum(e.xmin::text::bigint) as version, jsonb_agg(e) as rows
      from public.inventory_events e
      where e.workspace_id = p_workspace_id and e.created_at >= wanted.day_start and e.created_at < wanted.day_end
      having count(*) > 0
    ) as portion
  );
  else raise exception 'Неизвестный список склада.';
  end case;
end
$$;

revoke execute on function public.warehouse_versions, public.warehouse_portions from public, anon;
grant execute on function public.warehouse_versions, public.warehouse_portions to authenticated;
