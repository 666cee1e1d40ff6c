-- People on tasks: given, answered, reported. Clients only read these rows; the procedures here are the way to change
-- them, and a task's status follows what they say.

grant select on public.entity_assignees to authenticated;

create policy "people see their assignments, and all where they see the tasks" on public.entity_assignees
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('tasks'))
    or (user_id = (select auth.uid()) and workspace_id in (select public.member_workspaces()))
  );

-- The owner and the active members; with sections, those who see at least one of them.
create function public.people_of(p_workspace_id uuid, variadic p_tabs text[] default '{}') returns setof uuid
language sql stable set search_path = '' as $$
  select owner_id from public.workspaces where id = p_workspace_id
  union all
  select member_id from public.team_members
  where workspace_id = p_workspace_id and status = 'active'
    and (p_tabs = '{}' or visible_tabs is null or visible_tabs && p_tabs);
$$;

-- Who hears of the answers: whoever gave the task, or the owner when that person is gone.
create function public.giver_of_task(p_workspace_id uuid, p_assigned_by uuid) returns uuid
language sql stable set search_path = '' as $$
  select case
    when p_assigned_by in (select public.people_of(p_workspace_id)) then p_assigned_by
    else (select owner_id from public.workspaces where id = p_workspace_id)
  end;
$$;

-- The status follows the answers -----------------------------------------------------------------------------------

-- People who declined no longer count. Null: nobody is left to follow.
create function public.status_by_answers(p_task_id uuid) returns text
language sql stable set search_path = '' as $$
  select case
    when count(*) = 0 then null
    when count(*) = count(outcome) then 'review'
    when count(*) filter (where status = 'accepted') > 0 then 'in_progress'
    else 'todo'
  end
  from public.entity_assignees where entity_id = p_task_id and status <> 'declined';
$$;

create function public.follow_answers() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  task_id constant uuid := case when tg_op = 'DELETE' then old.entity_id else new.entity_id end;
  next_status constant text := public.status_by_answers(task_id);
begin
  update public.tasks set status = next_status
  where id = task_id and status <> next_status and status not in ('done', 'blocked', 'awaiting_confirm');
  if tg_op = 'DELETE' then
    update public.tasks set assignee_id = (
      select user_id from public.entity_assignees where entity_id = task_id order by assigned_at, user_id limit 1
    )
    where id = task_id and assignee_id = old.user_id;
  end if;
  return null;
end
$$;

create trigger follow_answers after insert or delete or update of status, outcome on public.entity_assignees
  for each row execute function public.follow_answers();

-- Steps that the procedures share ----------------------------------------------------------------------------------

create function public.require_task_type(p_entity_type text) returns void
language plpgsql immutable set search_path = '' as $$
begin
  if p_entity_type is distinct from 'task' then raise exception 'Назначать можно только задачи.'; end if;
end
$$;

-- A task that names its person in `assignee_id` alone is his, accepted: from here on with a row like every other.
create function public.adopt_single_assignee(p_task public.tasks) returns void
language sql set search_path = '' as $$
  insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, status, assigned_by)
  select 'task', p_task.id, p_task.assignee_id, p_task.workspace_id, 'accepted', p_task.user_id
  where p_task.assignee_id in (select public.people_of(p_task.workspace_id))
    and not exists (select from public.entity_assignees where entity_id = p_task.id);
$$;

-- Every procedure begins here, so that two people at once act on one task one after the other.
create function public.lock_task(p_task_id uuid) returns public.tasks
language plpgsql set search_path = '' as $$
declare
  task public.tasks;
begin
  select * into task from public.tasks where id = p_task_id for update;
  if not found or not public.is_workspace_member(task.workspace_id) then
    raise exception 'Задача недоступна в этом пространстве.';
  end if;
  if task.is_archived then raise exception 'Задача в корзине.'; end if;
  perform public.adopt_single_assignee(task);
  select * into task from public.tasks where id = p_task_id;
  return task;
end
$$;

create function public.may_edit_tasks(p_workspace_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select public.can_edit_workspace(p_workspace_id) and public.can_see_tab(p_workspace_id, 'tasks');
$$;

create function public.lock_task_to_edit(p_task_id uuid) returns public.tasks
language plpgsql set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task(p_task_id);
begin
  if not public.may_edit_tasks(task.workspace_id) then raise exception 'Недостаточно прав.'; end if;
  return task;
end
$$;

-- What retrying, reporting and finalising answer. Clients read a missing number as 0 and would announce a finished
-- task.
create function public.task_progress(p_task_id uuid) returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'state', case
      when t.status = 'done' then 'done'
      when t.status = 'blocked' then 'failed'
      when live.total > 0 and live.total = live.reported then 'ready'
      else 'waiting'
    end,
    'status', t.status,
    'closed', public.is_closed(t.status),
    'needs_finalize', not public.is_closed(t.status) and live.total > 0 and live.total = live.reported,
    'total', live.total,
    'reported', live.reported,
    'remaining', live.total - live.reported,
    'done', live.done,
    'failed', live.reported - live.done
  )
  from public.tasks t, (
    select count(*) as total, count(outcome) as reported, count(*) filter (where outcome = 'done') as done
    from public.entity_assignees where entity_id = p_task_id and status <> 'declined'
  ) as live
  where t.id = p_task_id;
$$;

-- How a task ends: as blocked when everybody on it failed.
create function public.closing_status(p_task_id uuid) returns text
language sql stable set search_path = '' as $$
  select case when count(*) > 0 and count(*) = count(*) filter (where outcome = 'failed') then 'blocked' else 'done' end
  from public.entity_assignees where entity_id = p_task_id and status <> 'declined';
$$;

-- A failed repeat has a successor too; that of a done one comes by trigger.
create function public.close_task(p_task_id uuid) returns void
language plpgsql set search_path = '' as $$
declare
  final_status constant text := public.closing_status(p_task_id);
begin
  update public.tasks set status = final_status where id = p_task_id;
  if final_status = 'blocked' then perform public.make_next_repeat(p_task_id); end if;
end
$$;

create function public.tell_assigned(p_task public.tasks, p_user_ids uuid[], p_actor_id uuid) returns void
language sql set search_path = '' as $$
  select public.notify_people(
    p_user_ids, 'task_assigned', 'task', p_task.id, p_task.workspace_id, 'Новая задача', p_task.title, p_actor_id
  );
$$;

-- Giving tasks -----------------------------------------------------------------------------------------------------

create function public.set_entity_assignees(p_entity_type text, p_entity_id uuid, p_user_ids uuid[]) returns void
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
  perform public.tell_assigned(task, added, auth.uid());
end
$$;

create function public.retry_task_assignee(p_task_id uuid, p_user_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task_to_edit(p_task_id);
  assignment public.entity_assignees;
begin
  select * into assignment from public.entity_assignees where entity_id = task.id and user_id = p_user_id;
  if not found or p_user_id not in (select public.people_of(task.workspace_id)) then
    raise exception 'Выберите участников этого пространства';
  end if;
  if assignment.status = 'pending' then return public.task_progress(task.id); end if;
  if assignment.status = 'accepted' and assignment.outcome is distinct from 'failed' then
    raise exception 'Повторить можно после отказа или неудачи.';
  end if;

  update public.entity_assignees
  set status = 'pending', outcome = null, outcome_note = '', outcome_at = null, nudged_at = null, escalated_at = null,
    assigned_by = auth.uid(), assigned_at = now()
  where entity_id = task.id and user_id = p_user_id;
  -- Nobody can accept or report on a closed task.
  update public.tasks set status = public.status_by_answers(task.id)
  where id = task.id and public.is_closed(status);
  perform public.tell_assigned(task, array[p_user_id], auth.uid());
  return public.task_progress(task.id);
end
$$;

-- The successor of a repeating task goes to the same people, who are asked again.
create function public.hand_on_assignees(p_closed_id uuid, p_next_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  closed public.tasks;
  next_task public.tasks;
  people uuid[];
begin
  select * into closed from public.tasks where id = p_closed_id;
  select * into next_task from public.tasks where id = p_next_id;
  perform public.adopt_single_assignee(closed);

  with handed as (
    insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, assigned_by)
    select 'task', next_task.id, user_id, workspace_id, assigned_by
    from public.entity_assignees
    where entity_id = closed.id and status <> 'declined'
      and user_id in (select public.people_of(closed.workspace_id))
    returning user_id
  )
  select array_agg(user_id order by user_id is distinct from closed.assignee_id) into people from handed;
  update public.tasks set assignee_id = people[1] where id = next_task.id and people is not null;
  perform public.tell_assigned(next_task, people, null);
end
$$;

-- Who leaves a space can no longer answer, and nobody could take him off: the picker lists present members only. What
-- he reported stays. The tasks are locked first, as every procedure here does.
create function public.release_assignee(p_workspace_id uuid, p_user_id uuid) returns void
language sql security definer set search_path = '' as $$
  select from public.tasks
  where workspace_id = p_workspace_id and (
    assignee_id = p_user_id
    or id in (select entity_id from public.entity_assignees where user_id = p_user_id)
  )
  order by id for update;
  delete from public.entity_assignees a using public.tasks t
  where a.workspace_id = p_workspace_id and a.user_id = p_user_id and a.outcome is null
    and t.id = a.entity_id and not public.is_closed(t.status);
  update public.tasks set assignee_id = null
  where workspace_id = p_workspace_id and assignee_id = p_user_id and not public.is_closed(status)
    and not exists (select from public.entity_assignees where entity_id = tasks.id);
$$;

-- Answering --------------------------------------------------------------------------------------------------------

create function public.respond_to_assignment(p_entity_type text, p_entity_id uuid, p_accept boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  answer constant text := case when p_accept then 'accepted' else 'declined' end;
  task public.tasks;
  assignment public.entity_assignees;
begin
  perform public.require_task_type(p_entity_type);
  task := public.lock_task(p_entity_id);
  select * into assignment from public.entity_assignees where entity_id = task.id and user_id = auth.uid();
  if not found then raise exception 'Вы не назначены на эту задачу.'; end if;
  if assignment.status = answer then return; end if;
  if assignment.status <> 'pending' then raise exception 'Вы уже ответили на это назначение.'; end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;

  update public.entity_assignees set status = answer where entity_id = task.id and user_id = auth.uid();
  perform public.notify_people(
    array[public.giver_of_task(task.workspace_id, assignment.assigned_by)],
    'assignment_' || answer, 'task', task.id, task.workspace_id,
    case when p_accept then 'Задача принята' else 'Отказ от задачи' end,
    format('%s: «%s»', public.shown_name(auth.uid()), task.title), auth.uid()
  );
end
$$;

create function public.report_assignee_outcome(p_task_id uuid, p_outcome text, p_reason text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  assignment public.entity_assignees;
begin
  select * into assignment from public.entity_assignees where entity_id = task.id and user_id = auth.uid();
  if assignment.status is distinct from 'accepted' then
    raise exception 'Отчитаться может только принявший исполнитель';
  end if;
  -- The first answer may have got lost on its way back.
  if assignment.outcome = p_outcome then return public.task_progress(task.id); end if;
  if assignment.outcome is not null then raise exception 'Вы уже отчитались по этой задаче.'; end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;
  if p_outcome is null or p_outcome not in ('done', 'failed') then
    raise exception 'Итог бывает «выполнено» или «не получилось».';
  end if;
  if length(p_reason) > 200 then raise exception 'Причина: не больше 200 символов.'; end if;

  update public.entity_assignees set outcome = p_outcome, outcome_note = coalesce(p_reason, ''), outcome_at = now()
  where entity_id = task.id and user_id = auth.uid();
  return public.task_progress(task.id);
end
$$;

-- Called once the materials stand in the stock. Two people may close at once: the second gets the same answer.
create function public.finalize_task_outcome(p_task_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  progress constant jsonb := public.task_progress(p_task_id);
begin
  if not public.may_edit_tasks(task.workspace_id) and not exists (
    select from public.entity_assignees
    where entity_id = task.id and user_id = auth.uid() and status = 'accepted' and outcome is not null
  ) then
    raise exception 'Недостаточно прав.';
  end if;
  if (progress ->> 'closed')::boolean then return progress; end if;
  if progress ->> 'total' = '0' then raise exception 'У задачи нет исполнителей.'; end if;
  if progress ->> 'state' = 'ready' then perform public.close_task(task.id); end if;
  return public.task_progress(task.id);
end
$$;

create function public.advance_card_status(p_entity_type text, p_entity_id uuid, p_event text) returns text
language plpgsql security definer set search_path = '' as $$
declare
  task public.tasks;
  wanted text;
begin
  perform public.require_task_type(p_entity_type);
  task := public.lock_task_to_edit(p_entity_id);
  wanted := case
    when p_event in ('assignee_done', 'host_done') then public.closing_status(task.id)
    when p_event = 'solution' then 'review'
    when p_event = 'host_reopen' then 'in_progress'
  end;
  if wanted is null then raise exception 'Такого действия с задачей нет.'; end if;
  if task.status = wanted then return task.status; end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;

  if p_event = 'solution' then
    update public.tasks set status = 'review' where id = task.id;
  elsif p_event = 'host_reopen' then
    if task.status <> 'review' then return task.status; end if;
    -- With their outcomes nobody could report again. The reasons stay as comments.
    update public.entity_assignees set outcome = null, outcome_note = '', outcome_at = null
    where entity_id = task.id and status <> 'declined' and outcome is not null;
    update public.tasks set status = 'in_progress' where id = task.id and status <> 'in_progress';
  else
    perform public.close_task(task.id);
  end if;
  return wanted;
end
$$;

-- Reminders --------------------------------------------------------------------------------------------------------

-- Any open page asks for this, so the rows themselves keep the measure: a nudge a day for whoever does not answer, and
-- after three days one word to whoever gave the task, then silence.
create function public.nudge_stale_assignments() returns void
language plpgsql security definer set search_path = '' as $$
declare
  waiting record;
  reminded_id uuid;
  is_last boolean;
begin
  for waiting in
    with due as (
      select a.entity_id, a.user_id, t.title
      from public.entity_assignees a join public.tasks t on t.id = a.entity_id
      where a.workspace_id in (select public.member_workspaces())
        and a.status = 'pending' and a.escalated_at is null
        and a.assigned_at <= now() - interval '24 hours'
        and (
          a.nudged_at is null or a.nudged_at <= now() - interval '24 hours'
          or a.assigned_at <= now() - interval '72 hours'
        )
        and not t.is_archived and not public.is_closed(t.status)
      for update of a skip locked
    )
    update public.entity_assignees a
    set nudged_at = now(), escalated_at = case when a.assigned_at <= now() - interval '72 hours' then now() end
    from due where a.entity_id = due.entity_id and a.user_id = due.user_id
    returning a.*, due.title
  loop
    is_last := waiting.escalated_at is not null;
    reminded_id := case
      when not is_last then waiting.user_id
      else public.giver_of_task(waiting.workspace_id, nullif(waiting.assigned_by, waiting.user_id))
    end;
    -- Nobody who marks his notices read at this moment has to wait, or we for him.
    update public.notifications set is_read = true
    where id in (
      select id from public.notifications
      where entity_id = waiting.entity_id and user_id = reminded_id and not is_read
      for no key update skip locked
    );
    perform public.notify_people(
      array[reminded_id],
      case when is_last then 'assignment_escalation' else 'assignment_nudge' end,
      'task', waiting.entity_id, waiting.workspace_id,
      case when is_last then 'Нет ответа на назначение' else 'Ответьте на назначение' end,
      case
        when is_last then format('%s: «%s»', public.shown_name(waiting.user_id), waiting.title)
        else waiting.title
      end,
      null
    );
  end loop;
end
$$;

revoke execute on function
  public.people_of, public.giver_of_task, public.status_by_answers, public.follow_answers, public.require_task_type,
  public.adopt_single_assignee, public.lock_task, public.may_edit_tasks, public.lock_task_to_edit, public.task_progress,
  public.closing_status, public.close_task, public.tell_assigned, public.set_entity_assignees,
  public.retry_task_assignee, public.hand_on_assignees, public.release_assignee, public.respond_to_assignment,
  public.report_assignee_outcome, public.finalize_task_outcome, public.advance_card_status,
  public.nudge_stale_assignments
  from public, anon, authenticated;
grant execute on function
  public.set_entity_assignees, public.retry_task_assignee, public.respond_to_assignment, public.report_assignee_outcome,
  public.finalize_task_outcome, public.advance_card_status, public.nudge_stale_assignments
  to authenticated;
