-- A task that goes on waits for nobody who has left: with them neither the others nor its host could finish it.
create function public.release_absent(p_task_id uuid) returns void
language sql security definer set search_path = '' as $$
  delete from public.entity_assignees a using public.tasks t
  where t.id = p_task_id and a.entity_id = t.id and a.outcome is null
    and a.user_id not in (select public.people_of(t.workspace_id));
  update public.tasks t set assignee_id = null
  where id = p_task_id and assignee_id not in (select public.people_of(t.workspace_id))
    and not exists (select from public.entity_assignees where entity_id = t.id);
$$;

-- Of a closed task everybody may have reported, and nobody could do so again.
create function public.wake_assignees() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.release_absent(new.id);
  if not exists (
    select from public.entity_assignees where entity_id = new.id and status <> 'declined' and outcome is null
  ) then
    perform public.forget_outcomes(new.id);
  end if;
  return null;
end
$$;

create function public.forget_outcomes(p_task_id uuid) returns void
language sql security definer set search_path = '' as $$
  update public.entity_assignees set outcome = null, outcome_note = '', outcome_at = null
  where entity_id = p_task_id and status <> 'declined' and outcome is not null;
  select public.release_absent(p_task_id);
$$;

create trigger wake_assignees after update of status on public.tasks
  for each row when (public.is_closed(old.status) and not public.is_closed(new.status))
  execute function public.wake_assignees();

create or replace function public.advance_card_status(p_entity_type text, p_entity_id uuid, p_event text) returns text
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
  if p_event = 'host_reopen' and task.status <> 'done' then
    if task.status not in ('review', 'blocked') then return task.status; end if;
    -- With their outcomes nobody could report again. The reasons stay as comments.
    perform public.forget_outcomes(task.id);
    update public.tasks set status = coalesce(public.status_by_answers(id), wanted) where id = task.id
    returning status into wanted;
    return wanted;
  end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;

  if p_event = 'solution' then
    update public.tasks set status = 'review' where id = task.id;
  else
    perform public.close_task(task.id);
  end if;
  return wanted;
end
$$;

revoke execute on function public.release_absent, public.wake_assignees, public.forget_outcomes
  from public, anon, authenticated;

-- Tasks that wait already.
select public.release_absent(t.id) from public.tasks t
where not public.is_closed(status) and (
  assignee_id not in (select public.people_of(t.workspace_id))
  or exists (
    select from public.entity_assignees
    where entity_id = t.id and outcome is null and user_id not in (select public.people_of(t.workspace_id))
  )
);
