-- The state of each call between two people, by this clock alone. Devices ask for it before they ring, answer, hang up
-- or record a call, and again after each break of the network. A call without `answered_at` and `ended_at` is ringing.

create table public.dm_calls (
  -- Also of the notice that rings.
  id uuid primary key,
  conversation_id uuid not null references public.team_conversations on delete cascade,
  caller_id uuid not null references auth.users on delete cascade,
  callee_id uuid not null references auth.users on delete cascade,
  kind text not null,
  -- The pages that hold the call, each under a name that it takes for this call. Older pages have none.
  caller_device uuid,
  callee_device uuid,
  started_at timestamptz not null default now(),
  answered_at timestamptz,
  ended_at timestamptz,
  outcome text check (outcome in ('completed', 'missed', 'declined', 'cancelled', 'failed', 'busy'))
);

create index on public.dm_calls (conversation_id);
create index on public.dm_calls (callee_id) where ended_at is null;
create index on public.dm_calls (caller_id) where ended_at is null;

alter table public.dm_calls enable row level security;
revoke all on public.dm_calls from anon, authenticated;
grant select on public.dm_calls to authenticated;
create policy "people see their own calls" on public.dm_calls
  for select to authenticated
  using ((select auth.uid()) in (caller_id, callee_id));

alter table public.dm_calls replica identity full;
alter publication supabase_realtime add table public.dm_calls;

-- Unanswered for as long as devices ring (`CALL_RING_MS`), a call is over, also when its caller has vanished.
create function public.end_unanswered_calls() returns void
language sql security definer set search_path = '' as $$
  update public.dm_calls set ended_at = now(), outcome = 'missed'
  where auth.uid() in (caller_id, callee_id) and answered_at is null and ended_at is null
    and started_at < now() - interval '45 seconds';
$$;

create function public.silence_call(p_call_id uuid) returns void
language sql security definer set search_path = '' as $$
  update public.notifications set is_read = true where id = p_call_id and not is_read;
$$;

-- The calls that ring for the caller of this function, and the one that he names.
create function public.my_dm_calls(p_call_id uuid default null) returns setof public.dm_calls
language plpgsql security definer set search_path = '' as $$
begin
  perform public.end_unanswered_calls();
  return query
    select * from public.dm_calls
    where id = p_call_id and auth.uid() in (caller_id, callee_id)
      or callee_id = auth.uid() and answered_at is null and ended_at is null;
end
$$;

-- Gives the call to the first device that asks. The answer says whose it is.
create function public.answer_dm_call(p_call_id uuid, p_device_id uuid) returns setof public.dm_calls
language plpgsql security definer set search_path = '' as $$
begin
  perform public.end_unanswered_calls();
  update public.dm_calls set answered_at = now(), callee_device = p_device_id
  where id = p_call_id and callee_id = auth.uid() and answered_at is null and ended_at is null;
  if found then perform public.silence_call(p_call_id); end if;
  return query select * from public.dm_calls where id = p_call_id and auth.uid() in (caller_id, callee_id);
end
$$;

-- Ends a call for both people, if the device takes part in it: the caller's, the one that has answered, or any of the
-- callee's while it rings. One that slept can't end what another has answered. The answer says how the call stands.
create function public.end_dm_call(p_call_id uuid, p_device_id uuid, p_outcome text) returns setof public.dm_calls
language plpgsql security definer set search_path = '' as $$
declare
  ended public.dm_calls;
begin
  update public.dm_calls set ended_at = now(), outcome = p_outcome
  where id = p_call_id and ended_at is null and case auth.uid()
    when caller_id then caller_device is not distinct from p_device_id
    when callee_id then answered_at is null or callee_device is not distinct from p_device_id
  end
  returning * into ended;
  if ended.id is not null then
    perform public.silence_call(p_call_id);
    -- Two people who call each other at once both hear the ringing tone: the first to give up ends both calls.
    if ended.answered_at is null and ended.caller_id = auth.uid() then
      update public.dm_calls set ended_at = now(), outcome = 'missed'
      where conversation_id = ended.conversation_id and callee_id = auth.uid()
        and answered_at is null and ended_at is null;
    end if;
  end if;
  return query select * from public.dm_calls where id = p_call_id and auth.uid() in (caller_id, callee_id);
end
$$;

-- The caller's device chooses the id, and is known by it as well. When it asks again, since the answer was lost, nothing
-- rings anew.
drop function public.ring_dm_call(uuid, text, timestamptz);
create function public.ring_dm_call(
  p_conversation_id uuid, p_kind text, p_started_at timestamptz, p_call_id uuid default null
) returns text
language plpgsql security definer set search_path = '' as $$
declare
  callee uuid;
  call_id constant uuid := coalesce(p_call_id, gen_random_uuid());
begin
  perform public.require_conversation(p_conversation_id);
  if p_kind is null or p_kind not in ('audio', 'video') then raise exception 'Неизвестный вид звонка.'; end if;
  if not public.is_open_direct_chat(p_conversation_id) then
    raise exception 'Собеседник ещё не принял приглашение.';
  end if;
  if exists (select from public.dm_calls where id = p_call_id and caller_id = auth.uid()) then return call_id; end if;

  select person into callee from public.conversation_people(p_conversation_id) person where person <> auth.uid();
  update public.notifications set is_read = true
  where user_id = callee and entity_id = p_conversation_id and type = 'dm_call' and not is_read;
  update public.dm_calls set ended_at = now(), outcome = 'cancelled'
  where conversation_id = p_conversation_id and caller_id = auth.uid() and answered_at is null and ended_at is null;

  insert into public.dm_calls (id, conversation_id, caller_id, callee_id, kind, caller_device)
  values (call_id, p_conversation_id, auth.uid(), callee, p_kind, p_call_id);
  -- Not by `notify_people`, which chooses the ids of notices itself.
  insert into public.notifications (id, user_id, type, entity_type, entity_id, title, body)
  values (
    call_id, callee, 'dm_call', 'dm_call_' || p_kind, p_conversation_id, public.shown_name(auth.uid()),
    case p_kind when 'video' then 'Входящий видеозвонок' else 'Входящий звонок' end
  );
  return call_id;
end
$$;

-- For pages from before this table: they say no more than this, both when they end a call and when they answer one.
create or replace function public.cancel_dm_call(p_conversation_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_conversation(p_conversation_id);
  update public.notifications set is_read = true
  where entity_id = p_conversation_id and type = 'dm_call' and not is_read;
  update public.dm_calls set ended_at = now()
  where conversation_id = p_conversation_id and caller_id = auth.uid() and caller_device is null and ended_at is null;
  update public.dm_calls set answered_at = now()
  where conversation_id = p_conversation_id and callee_id = auth.uid() and answered_at is null and ended_at is null;
end
$$;

-- The record of a call in the chat. Both sides try to write it; the second fails as a duplicate, and its client stops
-- there. So does a device without a part in a call that goes on. The record stands in the caller's name whoever writes
-- it, so that a missed call is unread for the other.
drop function public.log_dm_call_event(uuid, uuid, uuid, text, text, timestamptz, integer);
create function public.log_dm_call_event(
  p_call_id uuid, p_conversation_id uuid, p_caller_id uuid, p_kind text, p_outcome text, p_started_at timestamptz,
  p_duration_sec integer, p_device_id uuid default null
) returns public.team_chat_messages
language plpgsql security definer set search_path = '' as $$
declare
  call_kind text := case p_kind when 'video' then 'video' else 'audio' end;
  call_outcome text := p_outcome;
  duration integer := greatest(coalesce(p_duration_sec, 0), 0);
  preview text := public.call_preview(call_kind, p_outcome, duration);
  state public.dm_calls;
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

  -- Pages that are being closed, and older ones, end a call with its record.
  select * into state from public.end_dm_call(p_call_id, p_device_id, p_outcome);
  if state.id is not null then
    if state.ended_at is null then
      raise unique_violation using message = 'duplicate: the call goes on, and who holds it records it';
    end if;
    call_outcome := coalesce(state.outcome, p_outcome);
    preview := public.call_preview(call_kind, call_outcome, duration);
  end if;

  insert into public.team_chat_messages
    (conversation_id, author_id, author_name, ciphertext, nonce, notify_preview, call_event_id)
  values (
    p_conversation_id, p_caller_id, 'Участник',
    json_build_object('text', '', 'attachments', '[]'::json, 'callEvent', json_build_object(
      'id', p_call_id, 'kind', call_kind, 'outcome', call_outcome, 'callerId', p_caller_id,
      'startedAt', coalesce(state.started_at, p_started_at, now()), 'durationSec', duration
    )),
    'plain', preview, p_call_id
  )
  returning * into record;
  return record;
end
$$;

revoke execute on function
  public.my_dm_calls, public.answer_dm_call, public.end_dm_call, public.ring_dm_call, public.log_dm_call_event
  from public, anon;
grant execute on function
  public.my_dm_calls, public.answer_dm_call, public.end_dm_call, public.ring_dm_call, public.log_dm_call_event
  to authenticated;
revoke execute on function public.end_unanswered_calls, public.silence_call from public, anon, authenticated;
