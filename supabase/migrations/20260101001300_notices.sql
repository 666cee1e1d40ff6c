-- Notices: who gets one, and how it becomes a push.

grant select, delete, update (is_read) on public.notifications to authenticated;

-- Clients mark notices read by what they are about and name no person: these rules alone keep them to their own.
create policy "people see their notices" on public.notifications
  for select to authenticated using (user_id = (select auth.uid()));
create policy "people mark their notices read" on public.notifications
  for update to authenticated using (user_id = (select auth.uid()));
create policy "people delete their notices" on public.notifications
  for delete to authenticated using (user_id = (select auth.uid()));

-- The one way to write notices. It never tells the person who acted (`p_actor_id`; nobody for reminders), and of a chat
-- only those who did not mute it. The newest notice of a chat replaces the older ones: the inbox is short, and a lively
-- chat would push invitations and tasks out of it. Answers the ids of the new notices.
create function public.notify_people(
  p_user_ids uuid[], p_type text, p_entity_type text, p_entity_id uuid, p_workspace_id uuid, p_title text, p_body text,
  p_actor_id uuid, p_created_at timestamptz default now()
) returns uuid[]
language plpgsql security definer set search_path = '' as $$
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
    insert into public.notifications (user_id, type, entity_type, entity_id, workspace_id, title, body, created_at)
    select person, p_type, p_entity_type, p_entity_id, p_workspace_id, coalesce(p_title, ''), coalesce(p_body, ''),
      p_created_at
    from unnest(addressees) as person
    returning id
  )
  select array_agg(id) into notice_ids from written;
  return notice_ids;
end
$$;

create function public.queue_pushes() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.push_queue (notification_id)
  select id from new_notices n where exists (select from public.push_tokens where user_id = n.user_id);
  if found then perform public.wake_job('push'); end if;
  return null;
end
$$;

create trigger queue_pushes after insert on public.notifications
  referencing new table as new_notices for each statement execute function public.queue_pushes();

create function public.vudo_entity_notifications_read(p_entity_id uuid) returns void
language sql security definer set search_path = '' as $$
  update public.notifications set is_read = true
  where entity_id = p_entity_id and user_id = auth.uid() and not is_read;
$$;

create function public.vudo_all_my_notifications_read() returns void
language sql security definer set search_path = '' as $$
  update public.notifications set is_read = true where user_id = auth.uid() and not is_read;
$$;

-- Devices ----------------------------------------------------------------------------------------------------------

grant select, insert, update, delete on public.push_tokens to authenticated;

create policy "people keep their own devices" on public.push_tokens
  for all to authenticated using (user_id = (select auth.uid()));

-- A device belongs to whoever signed in on it last.
create function public.upsert_push_token(p_token text, p_platform text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  insert into public.push_tokens (token, user_id, platform) values (p_token, auth.uid(), p_platform)
  on conflict (token) do update set user_id = excluded.user_id, platform = excluded.platform, updated_at = now();
end
$$;

revoke execute on function
  public.notify_people, public.queue_pushes, public.vudo_entity_notifications_read,
  public.vudo_all_my_notifications_read, public.upsert_push_token
  from public, anon, authenticated;
grant execute on function
  public.vudo_entity_notifications_read, public.vudo_all_my_notifications_read, public.upsert_push_token
  to authenticated;
