-- The history of a space, and the search through its records.

grant select on public.activity_log to authenticated;

-- `entity_id` is compared as text: records made without a network are logged under ids that are none.
create policy "people see their own actions, members those of their sections" on public.activity_log
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('analytics'))
    or (entity_type = 'task' and workspace_id in (select public.tab_workspaces('tasks')))
    or (entity_type in ('asset', 'inventory_event') and workspace_id in (select public.tab_workspaces('resources')))
    or (entity_type = 'document' and workspace_id in (select public.tab_workspaces('documents')))
    or (
      entity_type = 'task'
      and (entity_id, workspace_id) in (select t.id::text, t.workspace_id from public.assigned_tasks_with_spaces() t)
    )
    or (action = 'rotate_keys' and workspace_id in (select public.editor_workspaces()))
    or (
      user_id = (select auth.uid())
      and (workspace_id is null or workspace_id in (select public.member_workspaces()))
    )
  );

-- Clients log a deletion when the record is gone.
create function public.remember_deleted() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- With its whole space gone, nobody reads the history any more.
  insert into public.deleted_records (entity_type, entity_id, workspace_id)
  select tg_argv[0], old.id, id from public.workspaces where id = old.workspace_id
  on conflict (entity_type, entity_id) do update set workspace_id = excluded.workspace_id, deleted_at = now();
  return old;
end
$$;

create trigger remember_deleted before delete on public.assets
  for each row execute function public.remember_deleted('asset');
create trigger remember_deleted before delete on public.inventory_events
  for each row execute function public.remember_deleted('inventory_event');

-- Clients don't say in which space something happened, but its history is read by space.
create function public.space_of_record(p_entity_type text, p_entity_id text, p_title text, p_details jsonb) returns uuid
language sql stable set search_path = '' as $$
  select coalesce(
    case p_entity_type
      when 'task' then (select workspace_id from public.tasks where id = public.uuid_or_null(p_entity_id))
      when 'asset' then (select workspace_id from public.assets where id = public.uuid_or_null(p_entity_id))
      when 'inventory_event' then
        (select workspace_id from public.inventory_events where id = public.uuid_or_null(p_entity_id))
      when 'document' then (select workspace_id from public.documents where id = public.uuid_or_null(p_entity_id))
    end,
    (
      select workspace_id from public.deleted_records
      where entity_type = p_entity_type and entity_id = public.uuid_or_null(p_entity_id)
    ),
    -- An upload is logged without the id of its document.
    (
      select workspace_id from public.documents
      where p_entity_type = 'document' and p_entity_id is null
        and workspace_id in (select public.member_workspaces()) and user_id = auth.uid() and title = p_title
        and created_at > now() - interval '10 minutes'
      order by created_at desc limit 1
    ),
    public.uuid_or_null(p_details ->> 'workspace_id')
  );
$$;

-- Signed with the caller's own name: anybody could sign the trail with another's.
create function public.log_activity(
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
    space_id, p_entity_type, nullif(p_entity_id, ''), p_action, coalesce(p_title, ''), coalesce(p_details, '{}'),
    auth.uid(),
    coalesce(
      (select nullif(trim(full_name), '') from public.profiles where id = auth.uid()),
      (select email from auth.users where id = auth.uid()),
      ''
    )
  );
end
$$;

-- Search -----------------------------------------------------------------------------------------------------------

-- Names only: a task's description holds hidden marks. What begins with the words comes first. The lengths of
-- words and name multiply the time, so only the beginning of each counts.
create function public.search_workspace(p_workspace_id uuid, p_query text)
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
    select 'resource', a.id, a.name, a.updated_at, case when not public.is_money_unit(a.unit) then
      replace(trim_scale(a.quantity)::text, '.', ',') || ' ' || a.unit
    end
    from public.assets a
    where a.workspace_id = p_workspace_id and not a.is_archived and public.can_see_tab(p_workspace_id, 'resources')
    union all
    select 'document', d.id, d.title, d.updated_at, nullif(d.subtitle, '')
    from public.documents d
    where d.workspace_id = p_workspace_id and not d.is_archived and public.can_see_tab(p_workspace_id, 'documents')
  )
  select r.kind, r.id, r.title, r.subtitle
  from records r, wanted
  where words <> '' and position(words in public.fold_text(left(r.title, 1000))) > 0
  order by starts_with(public.fold_text(left(r.title, 200)), words) desc, r.updated_at desc
  limit 30;
$$;

revoke execute on function
  public.remember_deleted, public.space_of_record, public.log_activity, public.search_workspace
  from public, anon, authenticated;
grant execute on function public.log_activity, public.search_workspace to authenticated;
