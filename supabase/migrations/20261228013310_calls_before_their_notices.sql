-- Whoever changes a call and its notice takes the call first, like `answer_dm_call` and `end_dm_call`. In the other order a
-- person who dialled again met the one who was just declining, and Postgres refused one of them.
CREATE OR REPLACE FUNCTION public.ring_dm_call(p_conversation_id uuid, p_kind text, p_started_at timestamp with time zone, p_call_id uuid DEFAULT NULL::uuid)
 RETURNS text
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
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
  -- The page was closed before this request arrived: nobody waits for an answer.
  if exists (select from public.team_chat_messages where call_event_id = p_call_id) then return call_id; end if;

  select person into callee from public.conversation_people(p_conversation_id) person where person <> auth.uid();
  update public.dm_calls set ended_at = now(), outcome = 'cancelled'
  where conversation_id = p_conversation_id and caller_id = auth.uid() and answered_at is null and ended_at is null;
  update public.notifications set is_read = true
  where user_id = callee and entity_id = p_conversation_id and type = 'dm_call' and not is_read;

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
$function$;

CREATE OR REPLACE FUNCTION public.cancel_dm_call(p_conversation_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_conversation(p_conversation_id);
  update public.dm_calls set ended_at = now()
  where conversation_id = p_conversation_id and caller_id = auth.uid() and caller_device is null and ended_at is null;
  update public.dm_calls set answered_at = now()
  where conversation_id = p_conversation_id and callee_id = auth.uid() and answered_at is null and ended_at is null;
  update public.notifications set is_read = true
  where entity_id = p_conversation_id and type = 'dm_call' and not is_read;
end
$function$;

CREATE OR REPLACE FUNCTION public.end_dm_call(p_call_id uuid, p_device_id uuid, p_outcome text)
 RETURNS SETOF dm_calls
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  ended public.dm_calls;
begin
  -- Two who called each other may give up at the same moment, and each ends both calls.
  perform from public.dm_calls
  where conversation_id = (select conversation_id from public.dm_calls where id = p_call_id) and ended_at is null
  order by id for update;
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
$function$;
