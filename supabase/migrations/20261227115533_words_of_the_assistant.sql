-- What the assistant says of a task to other people, and what the bell says, follows from the task. Applications that
-- worded it could have the assistant say anything to the owner.

-- What the caller has just done on a task; null when he has done nothing on it. A reason stays recognisable as his own.
create function public.news_of_task(p_task_id uuid) returns text
language plpgsql stable security definer set search_path = '' as $$
declare
  task public.tasks;
  mine public.entity_assignees;
  title text;
  reason text;
  materials text;
  remaining integer;
begin
  select * into task from public.tasks where id = p_task_id;
  select * into mine from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid();
  select count(*) into remaining from public.entity_assignees
  where entity_id = p_task_id and status <> 'declined' and outcome is null;
  title := regexp_replace(task.title, '\s+', ' ', 'g');
  reason := format(
    '«%s» (%s)', regexp_replace(coalesce(nullif(trim(mine.outcome_note), ''), '—'), '\s+', ' ', 'g'),
    public.shown_name(auth.uid())
  );

  if task.status = 'blocked' then return format('«%s» не выполнена: %s', title, reason); end if;
  if task.status = 'done' and mine.outcome = 'failed' then
    return format('По «%s» все отчитались; задача завершена. Причина: %s', title, reason);
  end if;
  if task.status = 'done' then
    select string_agg(format(
      '%s × %s · %s', trim_scale(abs(quantity_change)), asset_name, public.movement_label(event_type)
    ), E'\n' order by created_at, id) into materials
    from public.inventory_events where task_id = p_task_id;
    return coalesce('Ресурсы обновлены: ' || materials || '.', 'Задача завершена. Ресурсы без изменений.');
  end if;
  return case
    when mine.outcome = 'done' then format('Результат по «%s» сохранён. Ждём ещё %s.', title, remaining)
    when mine.outcome = 'failed' then format('Не получилось выполнить «%s»: %s. Ждём ещё %s.', title, reason, remaining)
    when mine.status = 'accepted' then format('Принял «%s». Склад не трогала.', title)
  end;
end
$$;

-- Lines that are sent into another person's thread. Without news there is nothing to tell, and each is told once.
create function public.word_line_for_owner() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not public.is_line_for_owner(new.workspace_id, new.user_id, new.entity_id) then return new; end if;
  new.content := public.news_of_task(new.entity_id);
  new.created_at := now();
  new.mode := null;
  if new.content is null or exists (
    select from public.chat_messages
    where user_id = new.user_id and entity_id = new.entity_id and content = new.content
  ) then
    return null;
  end if;
  return new;
end
$$;

create trigger word_line_for_owner before insert on public.chat_messages for each row
  when (
    current_user = 'authenticated' and new.user_id <> auth.uid() and new.role = 'assistant'
    and new.proposed_actions is null and coalesce(new.attachments, '[]') = '[]'
  )
  execute function public.word_line_for_owner();

create or replace function public.sign_comment() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  full_name text;
  news text;
begin
  if auth.uid() is null then return new; end if;
  new.author_id := auth.uid();
  if new.author_name = 'Duroz' and new.kind is null and new.attachments = '[]' then
    news := public.news_of_task(new.entity_id);
    if news is not null then
      new.content := news;
      return new;
    end if;
  end if;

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

-- Tells the people of a space of a report, a closing or a comment. The inbox shows no type `comment`; a type of another
-- kind could ring.
create or replace function public.notify_workspace_members(
  p_workspace_id uuid, p_type text, p_title text, p_body text,
  p_entity_type text default '', p_entity_id uuid default null
) returns void
language plpgsql security definer set search_path = '' as $$
declare
  titles constant text[] := array[
    'Исполнитель отчитался', 'Исполнитель не справился', 'Все отчитались по задаче', 'Задача выполнена',
    'Задача завершена', 'Задача не выполнена'
  ];
  author constant text := public.shown_name(auth.uid());
  task public.tasks;
  readers uuid[];
begin
  if p_type is null or p_type not in ('task', 'comment') then
    raise exception 'Так можно сообщать только о задачах.';
  end if;
  if p_entity_id is null then
    if not public.can_edit_workspace(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
    perform public.notify_people(
      array(select public.people_of(p_workspace_id)), 'task', 'task', null, p_workspace_id, author, p_body, auth.uid()
    );
    return;
  end if;

  select * into task from public.tasks where id = p_entity_id and workspace_id = p_workspace_id;
  if not found or not public.can_discuss_task(p_entity_id) then raise exception 'Недостаточно прав.'; end if;
  readers := array(
    select public.people_of(p_workspace_id, 'tasks', 'analytics')
    union
    select user_id from public.entity_assignees
    where entity_id = p_entity_id and user_id in (select public.people_of(p_workspace_id))
  );
  perform public.notify_people(
    readers, 'task', 'task', p_entity_id, p_workspace_id,
    case when p_type = 'comment' then 'Новый комментарий' when p_title = any (titles) then p_title else author end,
    coalesce(
      case p_type when 'task' then public.news_of_task(p_entity_id) end, format('%s: «%s»', author, task.title)
    ),
    auth.uid()
  );
end
$$;

revoke execute on function public.news_of_task, public.word_line_for_owner from public, anon, authenticated;
