-- The balance of a past day lacked the accounts and goods that were deleted since.
create table public.deleted_items (
  id uuid primary key,
  workspace_id uuid not null references public.workspaces on delete cascade,
  -- The row as it was.
  item jsonb not null,
  deleted_at timestamptz not null default now()
);
create index on public.deleted_items (workspace_id, id);
alter table public.deleted_items enable row level security;
revoke all on public.deleted_items from public, anon, authenticated;
grant select on public.deleted_items to authenticated;
create policy "whoever saw an item sees what it was" on public.deleted_items for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('resources', 'analytics'))
    or (item ->> 'kind' = 'goods' and workspace_id in (select public.tab_workspaces('tasks')))
  );

CREATE OR REPLACE FUNCTION public.keep_deleted_item()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  item constant jsonb := jsonb_build_object(
    'id', old.id, 'kind', old.kind, 'unit', old.unit, 'category', old.category, 'description', old.description
  );
begin
  -- With its whole space gone, nobody reads of it any more.
  if not exists (select from public.workspaces where id = old.workspace_id) then return old; end if;
  insert into public.deleted_items values (old.id, old.workspace_id, to_jsonb(old))
  on conflict (id) do update set item = excluded.item, deleted_at = excluded.deleted_at;
  -- To find no movements is far quicker than to change none.
  if not exists (select from public.inventory_events where asset_id = old.id) then return old; end if;
  if public.pause_triggers() then
    update public.inventory_events set deleted_item = item, asset_id = null where asset_id = old.id;
    perform public.resume_triggers();
  else
    update public.inventory_events set deleted_item = item where asset_id = old.id;
  end if;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.shift_balances(p_asset_ids uuid[], p_effects numeric[], p_moved_at timestamp with time zone DEFAULT NULL::timestamp with time zone)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform from public.assets where id = any (p_asset_ids) order by id for no key update;
  update public.assets a
  set quantity = a.quantity + shift.effect,
    updated_at = case when p_moved_at > a.updated_at then p_moved_at else clock_timestamp() end
  from (
    select asset_id, sum(effect) as effect from unnest(p_asset_ids, p_effects) as given (asset_id, effect)
    group by asset_id
  ) as shift
  where a.id = shift.asset_id;
  -- A correction may reach back to an item that is gone.
  if p_moved_at is null then
    update public.deleted_items d
    set item = d.item || jsonb_build_object('quantity', (d.item ->> 'quantity')::numeric + shift.effect)
    from (
      select asset_id, sum(effect) as effect from unnest(p_asset_ids, p_effects) as given (asset_id, effect)
      group by asset_id
    ) as shift
    where d.id = shift.asset_id;
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.balance_deleted_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.shift_balances(array_agg(item_id), array_agg(-public.movement_effect(event_type, quantity_change)))
  from old_rows, public.moved_item(asset_id, deleted_item) as item_id where item_id is not null and quantity_change <> 0;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.balance_changed_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.shift_balances(array_agg(asset_id), array_agg(effect))
  from (
    select asset_id, -public.movement_effect(event_type, quantity_change) as effect, quantity_change
    from (
      select id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from old_rows
      except select id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from new_rows
    ) as taken_back
    union all
    select asset_id, public.movement_effect(event_type, quantity_change), quantity_change
    from (
      select id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from new_rows
      except select id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from old_rows
    ) as given
  ) as changes
  where asset_id is not null and quantity_change <> 0;
  return null;
end
$function$;-- A column that is added leaves the rows as they were written, and so left their version: devices went on without it.
create function public.column_count(p_table text) returns integer
language sql stable set search_path = '' as $$
  select relnatts from pg_catalog.pg_class where relname = p_table and relnamespace = 'public'::regnamespace;
$$;
revoke execute on function public.column_count from public, anon;
grant execute on function public.column_count to authenticated, service_role;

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

CREATE OR REPLACE FUNCTION public.empty_space()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task_ids uuid[];
begin
  if public.pause_triggers() then
    task_ids := array(select id from public.tasks where workspace_id = old.id);
    delete from public.push_queue where notification_id in (select id from public.notifications where workspace_id = old.id);
    delete from public.notifications where workspace_id = old.id;
    delete from public.chat_messages where workspace_id = old.id;
    delete from public.activity_log where workspace_id = old.id;
    delete from public.comments where workspace_id = old.id;
    delete from public.entity_assignees where workspace_id = old.id;
    delete from public.tasks where workspace_id = old.id;
    delete from public.awaited_acts where task_id = any (task_ids);
    delete from public.settled_materials where task_id = any (task_ids);
    update public.tasks set repeat_source_id = null where repeat_source_id = any (task_ids);
    delete from public.inventory_events where workspace_id = old.id;
    delete from public.assets where workspace_id = old.id;
    delete from public.deleted_items where workspace_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$function$;

-- Of what was deleted before, movements and history tell. It is taken to have been used up, unless that is too little for
-- what came and went.
create temporary table gone on commit drop as
select gen_random_uuid() as id, e.workspace_id, e.asset_name as name, e.deleted_item as kept, array_agg(e.id) as movements,
  min(e.created_at) as first_moved_at, max(e.created_at) as last_moved_at,
  sum(public.movement_effect(e.event_type, e.quantity_change)) as moved
from public.inventory_events e
where e.asset_id is null and e.deleted_item is not null
  -- Movements that were written before these bounds were set can't be changed any more.
  and e.created_at >= '0001-01-01' and e.created_at < '10000-01-01'
  and abs(e.quantity_change) < 1e18 and scale(e.quantity_change) <= 100
group by e.workspace_id, e.asset_name, e.deleted_item;

insert into public.deleted_items
select gone.id, workspace_id, jsonb_build_object(
  'id', gone.id, 'workspace_id', workspace_id, 'name', coalesce(name, ''), 'status', 'available', 'is_archived', false,
  'sort_order', 0, 'corrections', '[]'::jsonb, 'kind', 'goods', 'unit', 'шт',
  'quantity', greatest(coalesce(made.quantity, 0) + moved, 0), 'created_at', least(made.at, first_moved_at),
  'updated_at', last_moved_at
) || kept, greatest(ended.at, last_moved_at)
from gone left join (
  select distinct on (workspace_id, title) workspace_id, title as name, created_at as at, case
    when details ->> 'quantity' ~ '^[0-9]{1,15}([.][0-9]{1,15})?$' then (details ->> 'quantity')::numeric
  end as quantity
  from public.activity_log where entity_type = 'asset' and action = 'created'
  order by workspace_id, title, created_at
) as made using (workspace_id, name) left join (
  select workspace_id, title as name, max(created_at) as at
  from public.activity_log where entity_type = 'asset' and action = 'deleted'
  group by workspace_id, title
) as ended using (workspace_id, name);

-- For nobody is this a change of the movements.
alter table public.inventory_events disable trigger user;
update public.inventory_events e set deleted_item = e.deleted_item || jsonb_build_object('id', gone.id)
from gone, unnest(gone.movements) as movement_id
where e.id = movement_id;
alter table public.inventory_events enable trigger user;
