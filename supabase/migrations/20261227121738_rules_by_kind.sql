-- Access, notices, history, search and exchange ask an item's kind. Its unit only says in what it is counted.

drop policy "members see stock and money by their sections" on public.assets;
create policy "members see stock and money by their sections" on public.assets
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('resources', 'analytics'))
    or (kind = 'goods' and workspace_id in (select public.tab_workspaces('tasks')))
  );

create or replace function public.is_task_material(p_workspace_id uuid, p_asset_id uuid, p_task_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.tasks where id = p_task_id and workspace_id = p_workspace_id)
    and public.can_discuss_task(p_task_id)
    and not exists (select from public.assets where id = p_asset_id and kind <> 'goods');
$$;

create or replace function public.tell_movement() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  item public.assets;
begin
  if not exists (select from public.workspaces where id = new.workspace_id and type = 'team') then return null; end if;
  select * into item from public.assets where id = new.asset_id;
  perform public.notify_people(
    array(select public.people_of(new.workspace_id, 'resources')),
    'inventory_created', 'inventory_event', new.id, new.workspace_id,
    case new.event_type
      when 'received' then 'Приход' when 'issued' then 'Выдача' when 'transferred' then 'Перемещение'
      when 'written_off' then 'Списание' when 'consumed' then 'Расход' else 'Движение'
    end,
    format(
      '%s, %s · %s',
      coalesce(item.name, new.asset_name, 'Позиция'),
      -- Money is kept in roubles, whatever the unit of the account.
      concat_ws(
        ' ', replace(trim_scale(abs(new.quantity_change))::text, '.', ','),
        case when item.kind <> 'goods' then '₽' else item.unit end
      ),
      public.shown_name(new.user_id)
    ),
    new.user_id
  );
  return null;
end
$$;

-- As the screens read it (src/core/records/cardText.ts). Null for one that has no place in a chat.
create or replace function public.card_of_movement(p_movement public.inventory_events) returns text
language plpgsql stable set search_path = '' as $$
declare
  item public.assets;
  effect numeric := public.movement_effect(p_movement.event_type, p_movement.quantity_change);
  card text;
begin
  select * into item from public.assets where id = p_movement.asset_id;
  select string_agg(left(regexp_replace(replace(line, '[[', '['), '\s+', ' ', 'g'), 200), E'\n') into card
  from unnest(array[
    'Операция · ' || public.movement_label(p_movement.event_type),
    format(
      '%s%s %s · %s',
      case when effect < 0 then '−' when effect > 0 then '+' end,
      trim_scale(abs(p_movement.quantity_change)),
      -- Money is kept in roubles, whatever the unit of the account.
      case when item.kind <> 'goods' then '₽' else coalesce(nullif(trim(item.unit), ''), 'шт') end,
      coalesce(item.name, nullif(trim(p_movement.asset_name), ''), 'позиция')
    ),
    nullif(concat_ws(
      ' → ', nullif(trim(p_movement.source_location), ''),
      case when p_movement.event_type <> 'written_off' then nullif(trim(p_movement.target_location), '') end
    ), '')
  ]) as line;
  return case when not public.has_adult_content(card) then format(E'%s\n[[open:event:%s]]', card, p_movement.id) end;
end
$$;

-- History ----------------------------------------------------------------------------------------------------------
-- Whatever concerns an account or a debt is noted as such with its line, also by clients that don't say it.

alter table public.deleted_records add column is_money boolean not null default false;

create function public.is_money_record(p_entity_type text, p_entity_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select coalesce(
    case p_entity_type
      when 'asset' then (select kind <> 'goods' from public.assets where id = p_entity_id)
      when 'inventory_event' then (
        select coalesce(a.kind, e.deleted_item ->> 'kind', 'goods') <> 'goods'
        from public.inventory_events e left join public.assets a on a.id = e.asset_id where e.id = p_entity_id
      )
    end,
    (select is_money from public.deleted_records where entity_type = p_entity_type and entity_id = p_entity_id),
    false
  );
$$;

create or replace function public.remember_deleted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- With its whole space gone, nobody reads the history any more.
  insert into public.deleted_records (entity_type, entity_id, workspace_id, is_money)
  select tg_argv[0], old.id, id, public.is_money_record(tg_argv[0], old.id)
  from public.workspaces where id = old.workspace_id
  on conflict (entity_type, entity_id) do update
    set workspace_id = excluded.workspace_id, is_money = excluded.is_money, deleted_at = now();
  return old;
end
$$;

-- Signed with the caller's own name: anybody could sign the trail with another's.
create or replace function public.log_activity(
  p_entity_type text, p_entity_id text default null, p_action text default '', p_title text default '',
  p_details jsonb default '{}', p_author_name text default ''
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  space_id constant uuid := public.space_of_record(p_entity_type, nullif(p_entity_id, ''), p_title, p_details);
begin
  if auth.uid() is null or (space_id is not null and not public.is_workspace_member(space_id)) then return; end if;
  insert into public.activity_log (workspace_id, entity_type, entity_id, action, title, details, user_id, author_name)
  values (
    space_id, p_entity_type, nullif(p_entity_id, ''), p_action, coalesce(p_title, ''),
    coalesce(p_details, '{}') || case
      when public.is_money_record(p_entity_type, public.uuid_or_null(p_entity_id)) then '{"kind": "finance"}'::jsonb
      else '{}'
    end,
    auth.uid(),
    coalesce(
      (select nullif(trim(full_name), '') from public.profiles where id = auth.uid()),
      (select email from auth.users where id = auth.uid()),
      ''
    )
  );
end
$$;

-- Lines of before were told by their words.
alter table public.activity_log disable trigger user;
update public.activity_log set details = details || '{"kind": "finance"}'
where entity_type not in ('task', 'document') and jsonb_typeof(details) = 'object' and (
  public.names_money(title) or public.fold_text(details ->> 'category') ~ 'касс|банк|бюджет|подотчет|финанс'
);
alter table public.activity_log enable trigger user;

revoke execute on function public.is_money_record from public, anon, authenticated;

-- Search -----------------------------------------------------------------------------------------------------------

-- Names only: a task's description holds hidden marks. What begins with the words comes first. The lengths of
-- words and name multiply the time, so only the beginning of each counts.
create or replace function public.search_workspace(p_workspace_id uuid, p_query text)
returns table (kind text, id uuid, title text, subtitle text)
language sql stable security definer set search_path = '' as $$
  with wanted as (select public.fold_text(left(trim(p_query), 200)) as words),
  records as (
    select 'task' as kind, t.id, t.title, t.updated_at, case t.status
      when 'todo' then 'Не в работе' when 'in_progress' then 'В работе' when 'review' then 'Ждёт подтверждения'
      when 'done' then 'Выполнено' when 'blocked' then 'Отложено'
      when 'awaiting_confirm' then 'Ожидает подтверждения'
    end as subtitle
    from public.tasks t
    where t.workspace_id = p_workspace_id and not t.is_archived and public.can_see_tab(p_workspace_id, 'tasks')
    union all
    select 'resource', a.id, a.name, a.updated_at, case when a.kind = 'goods' then
      replace(trim_scale(a.quantity)::text, '.', ',') || ' ' || a.unit
    end
    from public.assets a
    where a.workspace_id = p_workspace_id and not a.is_archived and public.can_see_tab(p_workspace_id, 'resources')
    union all
    select 'document', d.id, d.title, d.updated_at, nullif(d.subtitle, '')
    from public.documents d
    where d.workspace_id = p_workspace_id and not d.is_archived and public.can_see_tab(p_workspace_id, 'documents')
      and (
        d.source_message not like 'аналитика: %'
        or public.can_see_tab(p_workspace_id, 'analytics') or public.can_see_tab(p_workspace_id, 'resources')
      )
  )
  select r.kind, r.id, r.title, r.subtitle
  from records r, wanted
  where words <> '' and position(words in public.fold_text(left(r.title, 1000))) > 0
  order by starts_with(public.fold_text(left(r.title, 200)), words) desc, r.updated_at desc
  limit 30;
$$;

-- Exchange ---------------------------------------------------------------------------------------------------------
-- It carries goods, whatever they are called.

-- The active records. Neither files nor 1C know a level below zero: it goes out as 0.
create or replace view public.exchange_records with (security_invoker) as
  select workspace_id, 'tasks' as entity, id, created_at, jsonb_build_object(
    'title', public.exchange_text(title), 'description', public.exchange_text(public.visible_description(description)),
    'status', status, 'priority', priority, 'due_date', public.exchange_time(due_date)
  ) as state
  from public.tasks where not is_archived and status <> 'awaiting_confirm'
  union all
  select workspace_id, 'assets', id, created_at, jsonb_build_object(
    'name', public.exchange_text(name), 'description', public.exchange_text(description),
    'unit', public.exchange_text(unit), 'quantity', trim_scale(round(greatest(quantity, 0), 6))
  )
  from public.assets where not is_archived and kind = 'goods';

create or replace function public.create_exchange_record(
  p_workspace_id uuid, p_entity text, p_state jsonb, p_source text, p_user_id uuid
) returns uuid
language plpgsql set search_path = '' as $$
declare
  new_id constant uuid := gen_random_uuid();
begin
  if p_entity = 'tasks' then
    insert into public.tasks (id, workspace_id, user_id, title, description, status, priority, due_date)
    values (
      new_id, p_workspace_id, p_user_id, p_state ->> 'title', p_state ->> 'description', p_state ->> 'status',
      p_state ->> 'priority', (p_state ->> 'due_date')::timestamptz
    );
  else
    insert into public.assets (id, workspace_id, user_id, kind, name, description, unit)
    values (
      new_id, p_workspace_id, p_user_id, 'goods', p_state ->> 'name', p_state ->> 'description', p_state ->> 'unit'
    );
    perform public.write_exchanged_item(
      new_id, jsonb_build_object('quantity', p_state -> 'quantity'), p_source, p_user_id
    );
  end if;
  return new_id;
end
$$;

-- The part of a state that the other side has sent. An empty unit counts as not sent.
create or replace function public.checked_exchange_fields(p_entity text, p_sent jsonb) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  checked jsonb;
begin
  select coalesce(jsonb_object_agg(field, public.checked_exchange_value(field, p_sent ->> field)), '{}') into checked
  from jsonb_object_keys(public.new_exchange_state(p_entity)) as field
  where p_sent ? field and not (field = 'unit' and public.exchange_text(p_sent ->> field) = '');
  if public.exchange_title(checked) = '' then raise exception 'ID и название обязательны.'; end if;
  return checked;
end
$$;

drop function public.passes_for_money;
