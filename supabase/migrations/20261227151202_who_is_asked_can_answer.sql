-- Nobody can accept a closed task. One that failed is opened when it is given to somebody else, as when it is given to the
-- same person again. One that is done stays so, and is nobody's new task.

create or replace function public.set_entity_assignees(p_entity_type text, p_entity_id uuid, p_user_ids uuid[])
returns void
language plpgsql security definer set search_path = '' as $$
declare
  task public.tasks;
  added uuid[];
  removed uuid[];
begin
  perform public.require_task_type(p_entity_type);
  task := public.lock_task_to_edit(p_entity_id);

  added := array(
    select distinct wanted from unnest(p_user_ids) as wanted
    where wanted is not null
      and wanted not in (select user_id from public.entity_assignees where entity_id = task.id)
  );
  if exists (
    select from unnest(added) as person
    where person not in (
      select public.people_of(id) from public.workspaces where id = task.workspace_id and type = 'team'
    )
  ) then
    raise exception 'Выберите участников этого пространства';
  end if;

  insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, assigned_by)
  select 'task', task.id, person, task.workspace_id, auth.uid() from unnest(added) as person;

  with gone as (
    delete from public.entity_assignees
    where entity_id = task.id and user_id <> all (coalesce(p_user_ids, '{}')) returning user_id
  )
  select array_agg(user_id) into removed from gone;
  update public.notifications set is_read = true
  where entity_id = task.id and user_id = any (removed) and not is_read
    and type in ('task_assigned', 'assignment_nudge');

  update public.tasks set assignee_id = p_user_ids[1]
  where id = task.id and assignee_id is distinct from p_user_ids[1];
  if task.status = 'done' or added = '{}' then return; end if;
  update public.tasks set status = public.status_by_answers(task.id) where id = task.id and status = 'blocked';
  perform public.tell_assigned(task, added, auth.uid());
end
$$;
