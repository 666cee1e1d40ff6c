-- Reports count tasks, but whoever sees only reports cannot open the task that a notice tells of.
CREATE OR REPLACE FUNCTION public.notify_workspace_members(p_workspace_id uuid, p_type text, p_title text, p_body text, p_entity_type text DEFAULT ''::text, p_entity_id uuid DEFAULT NULL::uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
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
    select public.people_of(p_workspace_id, 'tasks')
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
$function$;
