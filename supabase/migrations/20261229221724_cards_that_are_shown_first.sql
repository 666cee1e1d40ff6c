-- What waits for the user whatever its type says: an action that was put together, guessed or doubted.
alter table public.pending_actions add column shown_first boolean not null default false;

CREATE OR REPLACE FUNCTION public.finish_assistant_request(p_request_id uuid, p_user_message_id uuid, p_workspace_id uuid, p_message text, p_content text, p_response jsonb, p_status text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  request public.doroz_requests;
  question public.chat_messages;
  answer_id uuid := gen_random_uuid();
  answered_at timestamptz := clock_timestamp();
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

    with proposed as materialized (
      select gen_random_uuid() as id, action, place
      from jsonb_array_elements(coalesce(nullif(p_response -> 'proposed_actions', 'null'), '[]'))
        with ordinality as given (action, place)
    ), waiting as (
      insert into public.pending_actions
        (id, type, payload, shown_first, confidence, message, message_id, workspace_id, user_id, result, created_at)
      select id, action ->> 'type', coalesce(action -> 'payload', '{}'), coalesce(action ->> 'shown_first', 'false') = 'true',
        action ->> 'confidence', p_message, answer_id, question.workspace_id, request.user_id,
        jsonb_build_object('target_workspace_id', p_workspace_id, 'awaiting_client', true),
        answered_at + place * interval '1 millisecond'
      from proposed
    )
    select coalesce(jsonb_agg(action || jsonb_build_object('id', id) order by place), '[]') into stored_actions
    from proposed;

    answer := answer || jsonb_build_object('server_message_id', answer_id, 'proposed_actions', stored_actions);
  end if;

  update public.doroz_requests set response = answer, status = p_status, ready_at = now() where id = p_request_id;
  return answer;
end
$function$;
