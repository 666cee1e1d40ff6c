-- Who may see and do what, asked about the caller. All access rules are made of these.
--
-- They run with the rights of their owner, so a rule can ask about rows that the caller may not read, and the rules of
-- `team_members` don't call themselves. An unknown or empty id answers false. The owner of a space has no row in
-- `team_members`; a personal space has none at all.

create function public.is_workspace_owner(p_workspace_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.workspaces where id = p_workspace_id and owner_id = auth.uid());
$$;

create function public.is_workspace_member(p_workspace_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select public.is_workspace_owner(p_workspace_id) or exists (
    select from public.team_members
    where workspace_id = p_workspace_id and member_id = auth.uid() and status = 'active'
  );
$$;

create function public.can_edit_workspace(p_workspace_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select public.is_workspace_owner(p_workspace_id) or exists (
    select from public.team_members
    where workspace_id = p_workspace_id and member_id = auth.uid() and status = 'active' and can_edit
  );
$$;

-- Sections: tasks, resources, documents, analytics.
create function public.can_see_tab(p_workspace_id uuid, p_tab text) returns boolean
language sql stable security definer set search_path = '' as $$
  select public.is_workspace_owner(p_workspace_id) or exists (
    select from public.team_members
    where workspace_id = p_workspace_id and member_id = auth.uid() and status = 'active'
      and (visible_tabs is null or p_tab = any (visible_tabs))
  );
$$;

-- The same questions for whole tables: `workspace_id in (select member_workspaces())` is answered once a query, not
-- once a row. Where the rule itself has to find the rows, `= any (array(select …))` lets it use an index.

-- In PL/pgSQL, like the helpers of chats: those run for every reader of every message, and an SQL function is planned
-- anew at each call.
create function public.member_workspaces() returns setof uuid
language plpgsql stable security definer set search_path = '' rows 5 as $$
begin
  return query
    select id from public.workspaces where owner_id = auth.uid()
    union all
    select workspace_id from public.team_members where member_id = auth.uid() and status = 'active';
end
$$;

-- Where the caller sees at least one of these sections.
create function public.tab_workspaces(variadic p_tabs text[]) returns setof uuid
language sql stable security definer set search_path = '' rows 5 as $$
  select id from public.workspaces where owner_id = auth.uid()
  union all
  select workspace_id from public.team_members
  where member_id = auth.uid() and status = 'active' and (visible_tabs is null or visible_tabs && p_tabs);
$$;

-- Where the caller may edit; with a section, only where he sees that one too.
create function public.editor_workspaces(p_tab text default null) returns setof uuid
language sql stable security definer set search_path = '' rows 5 as $$
  select id from public.workspaces where owner_id = auth.uid()
  union all
  select workspace_id from public.team_members
  where member_id = auth.uid() and status = 'active' and can_edit
    and (p_tab is null or visible_tabs is null or p_tab = any (visible_tabs));
$$;

-- Tasks that the caller is on, in spaces he still belongs to; with a status, only those where his row has it. A task
-- that names its person in `assignee_id` alone comes from before there were answers, and counts as accepted.
create function public.assigned_tasks(p_status text default null) returns setof uuid
language sql stable security definer set search_path = '' rows 100 as $$
  select entity_id from public.entity_assignees
  where user_id = auth.uid() and workspace_id in (select public.member_workspaces())
    and (p_status is null or status = p_status)
  union all
  select id from public.tasks
  where workspace_id = any (array(select public.member_workspaces())) and assignee_id = auth.uid()
    and coalesce(p_status, 'accepted') = 'accepted'
    and not exists (select from public.entity_assignees where entity_id = tasks.id);
$$;

-- The same with their spaces, for rows that name a task without a reference: anybody can make a task of any free id.
create function public.assigned_tasks_with_spaces() returns table (id uuid, workspace_id uuid)
language sql stable security definer set search_path = '' rows 100 as $$
  select t.id, t.workspace_id from public.tasks t where t.id = any (array(select public.assigned_tasks()));
$$;

-- Who may comment on a task: editors who see the section, and those who took the task.
create function public.can_discuss_task(p_task_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.tasks where id = p_task_id and workspace_id in (select public.editor_workspaces('tasks'))
  ) or exists (select from public.assigned_tasks('accepted') as taken where taken = p_task_id);
$$;

-- Whose name and picture the caller may see: people he works or talks with, and those who ask to join him.
create function public.can_see_person(p_user_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce(p_user_id = auth.uid(), false)
    or exists (
      select from public.workspaces
      where type = 'team' and owner_id = p_user_id and id in (select public.member_workspaces())
    )
    or exists (
      select from public.team_members
      where member_id = p_user_id and (
        (status = 'active' and workspace_id in (select public.member_workspaces()))
        or (status in ('pending', 'applied') and workspace_id in (select public.editor_workspaces()))
      )
    )
    or exists (
      select from public.team_conversations
      where kind = 'direct'
        and member_lo = least(p_user_id, auth.uid()) and member_hi = greatest(p_user_id, auth.uid())
    )
    or exists (
      select from public.direct_chat_requests
      where (from_id = p_user_id and to_id = auth.uid()) or (from_id = auth.uid() and to_id = p_user_id)
    );
$$;

revoke execute on function
  public.is_workspace_owner, public.is_workspace_member, public.can_edit_workspace, public.can_see_tab,
  public.member_workspaces, public.tab_workspaces, public.editor_workspaces, public.assigned_tasks,
  public.assigned_tasks_with_spaces, public.can_discuss_task, public.can_see_person
  from public, anon;
grant execute on function
  public.is_workspace_owner, public.is_workspace_member, public.can_edit_workspace, public.can_see_tab,
  public.member_workspaces, public.tab_workspaces, public.editor_workspaces, public.assigned_tasks,
  public.assigned_tasks_with_spaces, public.can_discuss_task, public.can_see_person
  to authenticated;
