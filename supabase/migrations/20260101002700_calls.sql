-- Calls between two people. A call's id is the id of the notice that rings: the callee's devices ring once by it, and
-- the chat gets one record.

create function public.ring_dm_call(p_conversation_id uuid, p_kind text, p_started_at timestamptz) returns text
language plpgsql security definer set search_path = '' as $$
declare
  callee uuid;
  call_ids uuid[];
begin
  perform public.require_conversation(p_conversation_id);
  if p_kind is null or p_kind not in ('audio', 'video') then raise exception 'Неизвестный вид звонка.'; end if;
  if not public.is_open_direct_chat(p_conversation_id) then
    raise exception 'Собеседник ещё не принял приглашение.';
  end if;
  select person into callee from public.conversation_people(p_conversation_id) person where person <> auth.uid();

  update public.notifications set is_read = true
  where user_id = callee and entity_id = p_conversation_id and type = 'dm_call' and not is_read;
  call_ids := public.notify_people(
    array[callee], 'dm_call', 'dm_call_' || p_kind, p_conversation_id, null, public.shown_name(auth.uid()),
    case p_kind when 'video' then 'Входящий видеозвонок' else 'Входящий звонок' end, auth.uid()
  );
  return call_ids[1];
end
$$;

-- Whether it is worth ringing on. Nobody learns this about people who did not let him write.
create function public.dm_call_peer_device_count(p_conversation_id uuid) returns integer
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_conversation(p_conversation_id);
  if not public.is_open_direct_chat(p_conversation_id) then return 0; end if;
  return (
    select count(*) from public.push_tokens
    where user_id in (select public.conversation_people(p_conversation_id)) and user_id <> auth.uid()
  );
end
$$;

-- Stops the ringing and the pushes that are still to be sent. Called at every end of a call, and when it is answered.
create function public.cancel_dm_call(p_conversation_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_conversation(p_conversation_id);
  update public.notifications set is_read = true
  where entity_id = p_conversation_id and type = 'dm_call' and not is_read;
end
$$;

-- How a call reads in the caller's list of chats.
create function public.call_preview(p_kind text, p_outcome text, p_duration_sec integer) returns text
language sql immutable set search_path = '' as $$
  select case p_outcome
    when 'completed' then
      case p_kind when 'video' then 'Исходящий видеозвонок' else 'Исходящий звонок' end
      || case
        when p_duration_sec > 0 then format(' · %s:%s', p_duration_sec / 60, lpad((p_duration_sec % 60)::text, 2, '0'))
        else ''
      end
    when 'missed' then 'Нет ответа'
    when 'declined' then case p_kind when 'video' then 'Видеозвонок отклонён' else 'Звонок отклонён' end
    when 'cancelled' then case p_kind when 'video' then 'Видеозвонок отменён' else 'Звонок отменён' end
    when 'busy' then 'Занято'
    when 'failed' then 'Соединение не удалось установить'
  end;
$$;

-- The record of a call in the chat. Both sides try to write it; the second fails as a duplicate, and its client stops
-- there. It stands in the caller's name whoever writes it, so that a missed call is unread for the other.
create function public.log_dm_call_event(
  p_call_id uuid, p_conversation_id uuid, p_caller_id uuid, p_kind text, p_outcome text, p_started_at timestamptz,
  p_duration_sec integer
) returns public.team_chat_messages
language plpgsql security definer set search_path = '' as $$
declare
  call_kind text := case p_kind when 'video' then 'video' else 'audio' end;
  duration integer := greatest(coalesce(p_duration_sec, 0), 0);
  preview text := public.call_preview(call_kind, p_outcome, duration);
  record public.team_chat_messages;
begin
  perform public.require_conversation(p_conversation_id);
  if p_call_id is null or preview is null or not exists (
    select from public.team_conversations
    where id = p_conversation_id and kind = 'direct' and p_caller_id in (member_lo, member_hi)
  ) then
    raise exception 'Звонок не записан: проверьте его данные.';
  end if;
  -- Nobody can have rung. A record in the name of who refused the chat would open it.
  if not public.is_open_direct_chat(p_conversation_id) then
    raise exception 'Собеседник ещё не принял приглашение.';
  end if;
  insert into public.team_chat_messages
    (conversation_id, author_id, author_name, ciphertext, nonce, notify_preview, call_event_id)
  values (
    p_conversation_id, p_caller_id, 'Участник',
    json_build_object('text', '', 'attachments', '[]'::json, 'callEvent', json_build_object(
      'id', p_call_id, 'kind', call_kind, 'outcome', p_outcome, 'callerId', p_caller_id,
      'startedAt', coalesce(p_started_at, now()), 'durationSec', duration
    )),
    'plain', preview, p_call_id
  )
  returning * into record;
  return record;
end
$$;

revoke execute on function
  public.ring_dm_call, public.dm_call_peer_device_count, public.cancel_dm_call, public.log_dm_call_event
  from public, anon;
grant execute on function
  public.ring_dm_call, public.dm_call_peer_device_count, public.cancel_dm_call, public.log_dm_call_event
  to authenticated;
revoke execute on function public.call_preview from public, anon, authenticated;
