-- An answer brings only a few actions. The others wait as proposals that no message carries yet, and a later answer takes
-- them over: each once, whichever of the person's pages asks for them.
create or replace function public.finish_assistant_request(
  p_request_id uuid, p_user_message_id uuid, p_workspace_id uuid, p_message text, p_content text, p_response jsonb,
  p_status text
)
returns jsonb language plpgsql security definer set search_path = '' as $$
declare
  request public.doroz_requests;
  question public.chat_messages;
  answer_id uuid := gen_random_uuid();
  answered_at timestamptz := clock_timestamp();
  actions constant jsonb := coalesce(nullif(p_response -> 'proposed_actions', 'null'), '[]');
  stored_actions jsonb;
  answer jsonb := p_response;
begin
  select * into request from public.doroz_requests where id = p_request_id and ready_at > clock_timestamp() for update;
  if not found then return null; end if;

  -- The lock holds off a person who clears the thread right now.
  select * into question from public.chat_messages
  where id = p_user_message_id and user_id = request.user_id for key share;

  -- The thread may have been cleared meanwhile: then the answer is given, but nothing is stored in it.
  if found then
    insert into public.chat_messages (id, role, content, mode, workspace_id, user_id, created_at, answers)
    values (
      answer_id, 'assistant', p_content, p_response ->> 'mode', question.workspace_id, request.user_id, answered_at,
      question.id
    );

    -- What an answer takes the place of waits no longer, whoever gets the answer.
    update public.pending_actions set status = 'rejected'
    where user_id = request.user_id and status = 'pending' and id::text in (
      select jsonb_array_elements_text(action #> '{payload,_replaces}') from jsonb_array_elements(actions) as action
      where jsonb_typeof(action #> '{payload,_replaces}') = 'array'
    );

    with taken as (
      delete from public.pending_actions
      where user_id = request.user_id and status = 'pending' and message_id is null
        and id::text in (select action ->> 'id' from jsonb_array_elements(actions) as action)
      returning id::text
    ), proposed as materialized (
      select gen_random_uuid() as id, action, place
      from jsonb_array_elements(actions) with ordinality as given (action, place)
      where not action ? 'id' or action ->> 'id' in (select id from taken)
    ), waiting as (
      insert into public.pending_actions
        (id, type, payload, shown_first, confidence, message, message_id, workspace_id, user_id, result, created_at)
      select id, action ->> 'type', coalesce(action -> 'payload', '{}'), coalesce(action ->> 'shown_first', 'false') = 'true',
        action ->> 'confidence', coalesce(action ->> 'message', p_message), answer_id, question.workspace_id,
        request.user_id, jsonb_build_object('target_workspace_id', p_workspace_id, 'awaiting_client', true),
        answered_at + place * interval '1 millisecond'
      from proposed
    )
    select coalesce(jsonb_agg(action || jsonb_build_object('id', id) order by place), '[]') into stored_actions
    from proposed;

    insert into public.pending_actions
      (type, payload, shown_first, confidence, message, workspace_id, user_id, result, created_at)
    select action ->> 'type', coalesce(action -> 'payload', '{}'), coalesce(action ->> 'shown_first', 'false') = 'true',
      action ->> 'confidence', p_message, question.workspace_id, request.user_id,
      jsonb_build_object('target_workspace_id', p_workspace_id), answered_at + place * interval '1 millisecond'
    from jsonb_array_elements(coalesce(p_response -> 'waiting_actions', '[]')) with ordinality as given (action, place);

    answer := answer || jsonb_build_object('server_message_id', answer_id, 'proposed_actions', stored_actions);
  end if;

  update public.doroz_requests set response = answer, status = p_status, ready_at = now() where id = p_request_id;
  return answer;
end
$$;
