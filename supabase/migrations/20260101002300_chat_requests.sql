-- How a conversation begins, is hidden and ends.

create function public.ensure_team_group_conversation(p_workspace_id uuid) returns uuid
language plpgsql security definer set search_path = '' as $$
begin
  if not public.is_workspace_member(p_workspace_id)
    or not exists (select from public.workspaces where id = p_workspace_id and type = 'team')
  then
    raise exception 'Чат недоступен';
  end if;
  insert into public.team_conversations (kind, workspace_id) values ('team', p_workspace_id) on conflict do nothing;
  return (select id from public.team_conversations where workspace_id = p_workspace_id and kind = 'team');
end
$$;

-- The one conversation of two people, made when missing.
create function public.direct_conversation(p_one uuid, p_other uuid) returns uuid
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.team_conversations (kind, member_lo, member_hi)
  values ('direct', least(p_one, p_other), greatest(p_one, p_other)) on conflict do nothing;
  return (
    select id from public.team_conversations
    where kind = 'direct' and member_lo = least(p_one, p_other) and member_hi = greatest(p_one, p_other)
  );
end
$$;

create function public.open_or_create_direct_chat(p_other uuid) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  existing uuid;
begin
  if p_other is null or p_other = auth.uid() then raise exception 'Чат с самим собой открыть нельзя.'; end if;
  select id into existing from public.team_conversations
  where kind = 'direct' and member_lo = least(p_other, auth.uid()) and member_hi = greatest(p_other, auth.uid());
  if found then return existing; end if;
  if not public.share_team_space(auth.uid(), p_other) then
    raise exception 'Общего пространства с этим человеком пока нет.';
  end if;
  return public.direct_conversation(auth.uid(), p_other);
end
$$;

create function public.accept_direct_chat_request(p_request_id uuid) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  request public.direct_chat_requests;
begin
  perform public.lock_conversation(conversation_id) from public.direct_chat_requests where id = p_request_id;
  select * into request from public.direct_chat_requests where id = p_request_id and to_id = auth.uid();
  if not found then raise exception 'Приглашение больше не действует.'; end if;
  if request.status <> 'accepted' then
    update public.direct_chat_requests set status = 'accepted' where id = p_request_id;
    perform public.notify_people(
      array[request.from_id], 'chat_invite_accepted', 'direct_chat', request.conversation_id, null,
      public.shown_name(request.to_id), 'Приглашение принято', request.to_id
    );
  end if;
  perform public.vudo_entity_notifications_read(p_request_id);
  return request.conversation_id;
end
$$;

create function public.reject_direct_chat_request(p_request_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  request public.direct_chat_requests;
begin
  perform public.lock_conversation(conversation_id) from public.direct_chat_requests where id = p_request_id;
  update public.direct_chat_requests set status = 'rejected'
  where id = p_request_id and to_id = auth.uid() and status <> 'accepted' returning * into request;
  if not found then raise exception 'Приглашение больше не действует.'; end if;
  perform public.vudo_entity_notifications_read(p_request_id);
  perform public.vudo_conversation_read(request.conversation_id, null);
  insert into public.chat_conversation_clears (user_id, conversation_id, inbox_hidden)
  values (auth.uid(), request.conversation_id, true)
  on conflict (user_id, conversation_id) do update set inbox_hidden = true;
end
$$;

create function public.invite_direct_chat(p_invite_code text) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  invited public.profiles;
  chat_id uuid;
  last_request public.direct_chat_requests;
  request_id uuid;
begin
  select * into invited from public.profiles where invite_code = upper(trim(p_invite_code));
  if not found then raise exception 'Пользователь с таким кодом не найден.'; end if;
  if invited.id = auth.uid() then raise exception 'Это ваш собственный код.'; end if;

  chat_id := (
    select id from public.team_conversations
    where kind = 'direct' and member_lo = least(invited.id, auth.uid()) and member_hi = greatest(invited.id, auth.uid())
  );
  if public.is_open_direct_chat(chat_id) then return chat_id; end if;
  if public.share_team_space(auth.uid(), invited.id) then
    return public.direct_conversation(auth.uid(), invited.id);
  end if;

  -- Two people may invite each other at the same moment: the second finds the request of the first.
  chat_id := public.direct_conversation(auth.uid(), invited.id);
  perform public.lock_conversation(chat_id);
  select * into last_request from public.direct_chat_requests
  where conversation_id = chat_id order by created_at desc limit 1;
  if last_request.status = 'accepted' or (last_request.status = 'pending' and last_request.from_id = auth.uid()) then
    return chat_id;
  end if;
  if last_request.status = 'pending' then return public.accept_direct_chat_request(last_request.id); end if;
  if invited.block_chat_invites then raise exception 'Этот человек не принимает приглашения в личный чат.'; end if;

  insert into public.direct_chat_requests (from_id, to_id, conversation_id)
  values (auth.uid(), invited.id, chat_id) returning id into request_id;
  perform public.notify_people(
    array[invited.id], 'chat_invite', 'chat_invite', request_id, null,
    public.shown_name(auth.uid()), 'Приглашает в личный чат', auth.uid()
  );
  return chat_id;
end
$$;

-- Takes the notices of a conversation from somebody, with the texts in them.
create function public.forget_chat_notices(p_user_id uuid, p_conversation_id uuid) returns void
language sql security definer set search_path = '' as $$
  delete from public.notifications
  where user_id = p_user_id and entity_id = p_conversation_id and type in ('direct_message', 'team_chat_message');
$$;

create function public.delete_direct_conversation(p_conversation_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_conversation(p_conversation_id);
  delete from public.team_conversations where id = p_conversation_id and kind = 'direct';
  if not found then raise exception 'Удалить можно только личный чат.'; end if;
end
$$;

-- What the references leave behind, whoever deletes the conversation; an account that ends does too. The notices of a
-- team chat go with its space.
create function public.clear_conversation() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- First, since whoever reads the chat right now holds his mark and goes on to his notices.
  delete from public.conversation_reads where conversation_id = old.id;
  delete from public.notifications
  where user_id in (old.member_lo, old.member_hi) and (
    entity_id = old.id or entity_id in (select id from public.direct_chat_requests where conversation_id = old.id)
  );
  insert into public.file_removals (bucket, prefix)
  values ('chat-attachments', format('team-chat/%s/%s/', coalesce(old.workspace_id::text, 'direct'), old.id));
  return old;
end
$$;

create trigger clear_conversation before delete on public.team_conversations
  for each row execute function public.clear_conversation();

create function public.clear_chat_history_for_me(p_conversation_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_conversation(p_conversation_id);
  perform public.lock_conversation(p_conversation_id);
  -- A message that came while we waited is not cleared, so the chat stays on the list for it.
  insert into public.chat_conversation_clears (user_id, conversation_id, cleared_at, inbox_hidden)
  select auth.uid(), id, now(), kind = 'direct' and updated_at <= now()
  from public.team_conversations where id = p_conversation_id
  on conflict (user_id, conversation_id) do update
    set cleared_at = excluded.cleared_at, inbox_hidden = excluded.inbox_hidden;
  perform public.forget_chat_notices(auth.uid(), p_conversation_id);
  perform public.touch_conversation(p_conversation_id);
end
$$;

create function public.reveal_chat_inbox(p_conversation_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_conversation(p_conversation_id);
  update public.chat_conversation_clears set inbox_hidden = false
  where user_id = auth.uid() and conversation_id = p_conversation_id and inbox_hidden;
end
$$;

-- Who forbids others to forward his messages under his name.
create function public.block_chat_share_for(p_ids uuid[]) returns table (user_id uuid, blocked boolean)
language sql stable security definer set search_path = '' as $$
  select id, block_chat_share from public.profiles where id = any (p_ids);
$$;

revoke execute on function
  public.ensure_team_group_conversation, public.open_or_create_direct_chat, public.invite_direct_chat,
  public.accept_direct_chat_request, public.reject_direct_chat_request, public.delete_direct_conversation,
  public.clear_chat_history_for_me, public.reveal_chat_inbox, public.block_chat_share_for
  from public, anon;
grant execute on function
  public.ensure_team_group_conversation, public.open_or_create_direct_chat, public.invite_direct_chat,
  public.accept_direct_chat_request, public.reject_direct_chat_request, public.delete_direct_conversation,
  public.clear_chat_history_for_me, public.reveal_chat_inbox, public.block_chat_share_for
  to authenticated;
revoke execute on function public.direct_conversation, public.forget_chat_notices, public.clear_conversation
  from public, anon, authenticated;
