-- What people do with tasks beside editing and answering them: plan many at once, tick a step, save the act, comment.

-- Plans all of the tasks or none: somebody may have changed one of them since the list was read.
create function public.bulk_plan_tasks(p_workspace_id uuid, p_tasks jsonb, p_due timestamptz, p_priority text)
returns integer
language plpgsql security definer set search_path = '' as $$
declare
  planned uuid[];
  task public.tasks;
begin
  if not public.may_edit_tasks(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
  if p_priority is null or p_priority not in ('critical', 'high', 'normal', 'low') then
    raise exception 'Выберите приоритет.';
  end if;
  if coalesce(jsonb_typeof(p_tasks), '') <> 'array' or jsonb_array_length(p_tasks) not between 1 and 100 then
    raise exception 'Выберите от 1 до 100 задач.';
  end if;

  -- In one order, so that two such calls cannot wait for each other.
  perform from public.tasks
  where id in (select public.uuid_or_null(chosen ->> 'id') from jsonb_array_elements(p_tasks) as chosen)
    and workspace_id = p_workspace_id
  order by id for update;
  for task in
    select t.* from public.tasks t join jsonb_array_elements(p_tasks) as chosen
      on t.id = public.uuid_or_null(chosen ->> 'id') and t.updated_at = public.time_or_null(chosen ->> 'updated_at')
    where t.workspace_id = p_workspace_id and not t.is_archived
  loop
    planned := planned || task.id;
    if jsonb_typeof(task.repeat_rule) = 'object' then
      if p_due is null then raise exception 'Для повторения укажите первый срок.'; end if;
      if task.repeat_rule ->> 'until' < to_char(p_due at time zone interval '3 hours', 'YYYY-MM-DD') then
        raise exception 'Конец повторения не может быть раньше первого срока.';
      end if;
    end if;
  end loop;
  if coalesce(cardinality(planned), 0) <> jsonb_array_length(p_tasks) then
    raise exception 'Задачи уже изменились. Обновите выбор задач.';
  end if;

  -- A repeating task goes on from its new date: what the rule remembers of earlier ones is forgotten.
  update public.tasks
  set due_date = p_due, priority = p_priority,
    repeat_rule = case
      when jsonb_typeof(repeat_rule) = 'object' and due_date is distinct from p_due
        then repeat_rule - array['scheduled_due', 'month_day']
      else repeat_rule
    end
  where id = any (planned);
  return cardinality(planned);
end
$$;

-- Changes one step and nothing else, so that two people can tick different ones at once.
create function public.set_task_checklist_item(p_task_id uuid, p_item_id text, p_expected boolean, p_done boolean)
returns public.tasks
language plpgsql security definer set search_path = '' as $$
declare
  task public.tasks := public.lock_task(p_task_id);
  place integer;
  present boolean;
begin
  if not public.can_discuss_task(task.id) then raise exception 'Недостаточно прав.'; end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;

  select number - 1, coalesce(item -> 'done' = 'true', false) into place, present
  from jsonb_array_elements(case when jsonb_typeof(task.checklist) = 'array' then task.checklist else '[]' end)
    with ordinality as items (item, number)
  where item ->> 'id' = p_item_id limit 1;
  if present = p_done then return task; end if;
  if place is null or p_done is null or present is distinct from p_expected then
    raise exception 'Пункт уже изменён. Обновите карточку.';
  end if;

  update public.tasks set checklist = jsonb_set(checklist, array[place::text, 'done'], to_jsonb(p_done))
  where id = task.id returning * into task;
  return task;
end
$$;

-- The act of a finished task, once. It must describe the task as it stands, so the caller names the version he read.
create function public.save_completed_task_act(
  p_task_id uuid, p_expected_updated_at timestamptz, p_content text, p_file_size bigint,
  out id uuid, out created boolean
)
language plpgsql security definer set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  source constant text := 'task:' || p_task_id;
begin
  if not public.may_edit_tasks(task.workspace_id) and not exists (
    select from public.entity_assignees where entity_id = task.id and user_id = auth.uid() and outcome = 'done'
  ) then
    raise exception 'Недостаточно прав.';
  end if;
  if task.status <> 'done' then raise exception 'Задача ещё не завершена'; end if;

  select d.id into id from public.documents d
  where d.workspace_id = task.workspace_id and d.source_message = source and not d.is_archived;
  created := not found;
  if not created then return; end if;
  if task.updated_at is distinct from p_expected_updated_at then
    raise exception 'Задача изменилась. Создайте акт ещё раз.';
  end if;

  insert into public.documents (workspace_id, title, format, content, file_size, source_message)
  values (
    task.workspace_id, 'Акт: ' || coalesce(nullif(trim(task.title), ''), 'задача'), 'pdf', coalesce(p_content, ''),
    coalesce(p_file_size, 0), source
  )
  returning documents.id into id;
end
$$;

-- Comments ---------------------------------------------------------------------------------------------------------

grant select, insert on public.comments to authenticated;

create policy "people read the comments of tasks they see" on public.comments
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('tasks'))
    or entity_id in (select public.assigned_tasks())
  );
create policy "editors and people who took the task comment on it" on public.comments
  for insert to authenticated
  with check (
    public.can_discuss_task(entity_id)
    and workspace_id = (select t.workspace_id from public.tasks t where t.id = entity_id)
  );

-- A comment can be the evidence that lets an important task be closed, so nobody signs with another's name. Lines of
-- the assistant carry its name and prove nothing: neither kind nor files.
create function public.sign_comment() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  full_name text;
begin
  if auth.uid() is null then return new; end if;
  new.author_id := auth.uid();
  if new.author_name = 'Duroz' and new.kind is null and new.attachments = '[]' then return new; end if;

  select nullif(trim(p.full_name), '') into full_name from public.profiles p where p.id = auth.uid();
  new.author_name := case
    when full_name is not null then full_name
    when new.author_name in ('Участник', 'Исполнитель', (select email from auth.users where id = auth.uid()))
      then new.author_name
    else 'Участник'
  end;
  return new;
end
$$;

create trigger sign_comment before insert on public.comments for each row execute function public.sign_comment();

-- Tells the people of a space of a report, a closing or a comment, in the words of whoever did it. The inbox shows no
-- type `comment`; a type of another kind could ring.
create function public.notify_workspace_members(
  p_workspace_id uuid, p_type text, p_title text, p_body text,
  p_entity_type text default '', p_entity_id uuid default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  readers uuid[];
begin
  if p_type is null or p_type not in ('task', 'comment') then
    raise exception 'Так можно сообщать только о задачах.';
  end if;
  if p_entity_id is null then
    if not public.can_edit_workspace(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
    readers := array(select public.people_of(p_workspace_id));
  else
    if not exists (select from public.tasks where id = p_entity_id and workspace_id = p_workspace_id)
      or not public.can_discuss_task(p_entity_id)
    then
      raise exception 'Недостаточно прав.';
    end if;
    readers := array(
      select public.people_of(p_workspace_id, 'tasks', 'analytics')
      union
      select user_id from public.entity_assignees
      where entity_id = p_entity_id and user_id in (select public.people_of(p_workspace_id))
    );
  end if;
  perform public.notify_people(readers, 'task', 'task', p_entity_id, p_workspace_id, p_title, p_body, auth.uid());
end
$$;

revoke execute on function
  public.bulk_plan_tasks, public.set_task_checklist_item, public.save_completed_task_act, public.sign_comment,
  public.notify_workspace_members
  from public, anon, authenticated;
grant execute on function
  public.bulk_plan_tasks, public.set_task_checklist_item, public.save_completed_task_act,
  public.notify_workspace_members
  to authenticated;
