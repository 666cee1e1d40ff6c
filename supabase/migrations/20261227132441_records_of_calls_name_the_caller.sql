-- Who called whom is known since the call rang. Only of a call that never reached the backend does a page tell it, and then
-- only of itself.
CREATE OR REPLACE FUNCTION public.log_dm_call_event(p_call_id uuid, p_conversation_id uuid, p_caller_id uuid, p_kind text, p_outcome text, p_started_at timestamp with time zone, p_duration_sec integer, p_device_id uuid DEFAULT NULL::uuid)
 RETURNS team_chat_messages
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  call_kind text := case p_kind when 'video' then 'video' else 'audio' end;
  call_outcome text := p_outcome;
  caller uuid;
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
  if state.id is null and p_caller_id <> auth.uid() or state.conversation_id <> p_conversation_id then
    raise exception 'Звонок не записан: проверьте его данные.';
  end if;
  if state.id is not null then
    if state.ended_at is null then
      raise unique_violation using message = 'duplicate: the call goes on, and who holds it records it';
    end if;
    call_kind := state.kind;
    call_outcome := coalesce(state.outcome, p_outcome);
    preview := public.call_preview(call_kind, call_outcome, duration);
  end if;

  caller := coalesce(state.caller_id, p_caller_id);
  insert into public.team_chat_messages
    (conversation_id, author_id, author_name, ciphertext, nonce, notify_preview, call_event_id)
  values (
    p_conversation_id, caller, 'Участник',
    json_build_object('text', '', 'attachments', '[]'::json, 'callEvent', json_build_object(
      'id', p_call_id, 'kind', call_kind, 'outcome', call_outcome, 'callerId', caller,
      'startedAt', coalesce(state.started_at, p_started_at, now()), 'durationSec', duration
    )),
    'plain', preview, p_call_id
  )
  returning * into record;
  return record;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_to_own_words()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  sent jsonb;
  known jsonb;
  said jsonb;
  quote jsonb;
  caller uuid;
begin
  -- Refused by the access rules.
  if new.nonce <> 'plain' then return new; end if;
  sent := new.ciphertext;
  said := sent - array['reactions', 'opEventId', 'hockeyInvite', 'unavailable'];

  if tg_op = 'INSERT' then
    if not public.is_name_of(new.author_id, new.author_name) then
      new.author_name := public.shown_name(new.author_id);
    end if;
    if sent ? 'replyTo' then
      quote := public.true_quote(sent -> 'replyTo', new.conversation_id);
      said := case when quote is null then said - 'replyTo' else jsonb_set(said, '{replyTo}', quote) end;
    end if;
    if sent ? 'forwardFrom' then said := jsonb_set(said, '{forwardFrom}', public.true_origin(sent)); end if;
    if jsonb_typeof(sent -> 'callEvent') = 'object' then
      select caller_id into caller from public.dm_calls
      where id = new.call_event_id and conversation_id = new.conversation_id;
      said := jsonb_set(said, '{callEvent,callerId}', to_jsonb(coalesce(caller, new.author_id)));
    else
      new.call_event_id := null;
    end if;
  else
    known := case old.nonce when 'plain' then old.ciphertext else '{}' end;
    said := said - array['replyTo', 'forwardFrom', 'callEvent'] || (
      select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(known)
      where key = 'reactions' or (key in ('replyTo', 'forwardFrom') and sent ? key)
    );
    -- Whoever has read a message sees that it is another one now.
    new.edited_at := case when said = known then old.edited_at else now() end;
  end if;
  if said <> sent then new.ciphertext := said; end if;
  return new;
end
$function$;
