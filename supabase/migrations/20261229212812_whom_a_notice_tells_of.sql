-- The inbox writes a person as all screens do. The text names them in full; this says who it is.
alter table public.notifications add column actor_id uuid;

CREATE OR REPLACE FUNCTION public.notify_people(p_user_ids uuid[], p_type text, p_entity_type text, p_entity_id uuid, p_workspace_id uuid, p_title text, p_body text, p_actor_id uuid, p_created_at timestamp with time zone DEFAULT now())
 RETURNS uuid[]
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  is_chat constant boolean := p_type in ('direct_message', 'team_chat_message');
  addressees uuid[];
  notice_ids uuid[];
begin
  select array_agg(distinct person) into addressees
  from unnest(p_user_ids) as person
  where person is distinct from p_actor_id
    and exists (select from auth.users where id = person)
    and not (is_chat and exists (
      select from public.conversation_notification_mutes where user_id = person and conversation_id = p_entity_id
    ));
  if addressees is null then return '{}'; end if;

  if is_chat then
    update public.notifications set is_read = true
    where entity_id = p_entity_id and not is_read and type = p_type and user_id = any (addressees);
  end if;

  with written as (
    insert into public.notifications (
      user_id, type, entity_type, entity_id, workspace_id, title, body, created_at, actor_id
    )
    select person, p_type, p_entity_type, p_entity_id, p_workspace_id, coalesce(p_title, ''), coalesce(p_body, ''),
      p_created_at, p_actor_id
    from unnest(addressees) as person
    returning id
  )
  select array_agg(id) into notice_ids from written;
  return notice_ids;
end
$function$;

CREATE OR REPLACE FUNCTION public.nudge_stale_assignments()
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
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
      case when is_last then waiting.user_id end
    );
  end loop;
end
$function$;
