-- What happens when a message is written: is it allowed, who must learn of it, and what may no longer be opened.

-- A body that a client cannot read would stop the thread for everybody in it.
create function public.is_chat_body(p_body text) returns boolean
language plpgsql immutable set search_path = '' as $$
declare
  body jsonb;
begin
  body := p_body;
  return coalesce(
    jsonb_typeof(body -> 'text') = 'string'
    and jsonb_typeof(body -> 'attachments') = 'array'
    and not jsonb_path_exists(body, '$.attachments[*] ? (@.type() != "object")'),
    false
  );
exception when data_exception then
  return false;
end
$$;

create function public.check_chat_message() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.nonce = 'plain' and not public.is_chat_body(new.ciphertext) then
    raise exception 'Сообщение повреждено. Напишите его ещё раз.';
  end if;
  -- Whoever edits a movement renews its card, which somebody else may have posted. Nothing but that card.
  if tg_op = 'UPDATE' and new.nonce = 'plain' and auth.uid() <> old.author_id
    and public.announced_movement(new.nonce, new.ciphertext)
      is distinct from public.announced_movement(old.nonce, old.ciphertext)
  then
    raise exception 'Эту карточку можно только обновить.';
  end if;
  return new;
end
$$;

create trigger check_chat_message before insert or update of ciphertext, nonce on public.team_chat_messages
  for each row execute function public.check_chat_message();

-- Messages of one conversation are written one after another, and their times tell that order: a read mark covers all
-- that is older, so nothing may turn up before it later. `now()` is when the writer's transaction began to wait.
create function public.await_turn_in_chat() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.lock_conversation(new.conversation_id);
  if new.created_at = now() then new.created_at := clock_timestamp(); end if;
  return new;
end
$$;

-- The first of the triggers before an insert (they run by name), so that the rules below see what came before.
create trigger await_turn_in_chat before insert on public.team_chat_messages
  for each row execute function public.await_turn_in_chat();

-- Until a request to talk is accepted, its author has one message, and the invited person answers the request first.
create function public.hold_until_accepted() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  request public.direct_chat_requests;
begin
  -- A message whose answer got lost is sent again: the client learns from the duplicate that it had arrived.
  if exists (select from public.team_chat_messages where id = new.id) then return new; end if;

  select * into request from public.direct_chat_requests
  where conversation_id = new.conversation_id order by created_at desc limit 1;
  if not found or request.status = 'accepted' or public.share_team_space(request.from_id, request.to_id) then
    return new;
  end if;

  if new.author_id = request.to_id then
    if request.status = 'pending' then raise exception 'Сначала примите приглашение.'; end if;
    update public.direct_chat_requests set status = 'accepted' where id = request.id;
  elsif request.status = 'rejected' then
    raise exception 'Собеседник отклонил приглашение.';
  elsif request.status = 'pending' and exists (
    select from public.team_chat_messages
    where conversation_id = new.conversation_id and author_id = new.author_id and deleted_at is null
      and created_at >= request.created_at
  ) then
    raise exception 'Собеседник ещё не принял приглашение.';
  end if;
  return new;
end
$$;

create trigger hold_until_accepted before insert on public.team_chat_messages
  for each row execute function public.hold_until_accepted();

-- Tells the others. A call that was answered, declined or failed needs no telling; the card of a movement has a notice
-- of its own, and so has a request to talk.
create function public.tell_of_chat_message(message public.team_chat_messages) returns void
language plpgsql security definer set search_path = '' as $$
declare
  chat public.team_conversations;
  body jsonb := message.ciphertext;
  call jsonb := body -> 'callEvent';
  title text := public.shown_name(message.author_id);
  preview text := coalesce(message.notify_preview, 'Новое сообщение');
begin
  select * into chat from public.team_conversations where id = message.conversation_id;
  if body ? 'opEventId' or body ? 'unavailable' then return; end if;
  if chat.kind = 'direct' and not public.is_open_direct_chat(chat.id) then return; end if;

  if jsonb_typeof(call) = 'object' then
    if call ->> 'outcome' not in ('missed', 'cancelled', 'busy') then return; end if;
    preview := case call ->> 'kind' when 'video' then 'Пропущенный видеозвонок' else 'Пропущенный звонок' end;
  end if;
  if chat.kind = 'team' then
    title := title || ' · ' || (select name from public.workspaces where id = chat.workspace_id);
  end if;

  perform public.notify_people(
    array(select public.conversation_people(chat.id)),
    case chat.kind when 'team' then 'team_chat_message' else 'direct_message' end,
    case chat.kind when 'team' then 'team_chat' else 'direct_chat' end,
    chat.id, chat.workspace_id, title, preview, message.author_id, message.created_at
  );
end
$$;

create function public.spread_chat_message() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.team_conversations set updated_at = greatest(updated_at, new.created_at) where id = new.conversation_id;
  -- Somebody took the chat off his list: it is back. Rows that say so already stay untouched, since each change makes
  -- an open thread load again.
  update public.chat_conversation_clears set inbox_hidden = false
  where conversation_id = new.conversation_id and inbox_hidden;
  if new.ephemeral_mode is not null then perform public.lock_vanishing_media(new); end if;
  if new.nonce = 'plain' then perform public.tell_of_chat_message(new); end if;
  return null;
end
$$;

create trigger spread_chat_message after insert on public.team_chat_messages
  for each row execute function public.spread_chat_message();

-- Lists keep an old preview line as long as this time stands still.
create function public.touch_conversation(p_conversation_id uuid) returns void
language sql security definer set search_path = '' as $$
  update public.team_conversations set updated_at = updated_at + interval '1 millisecond' where id = p_conversation_id;
$$;

revoke execute on function
  public.is_chat_body, public.check_chat_message, public.await_turn_in_chat, public.hold_until_accepted,
  public.tell_of_chat_message, public.spread_chat_message, public.touch_conversation
  from public, anon, authenticated;
