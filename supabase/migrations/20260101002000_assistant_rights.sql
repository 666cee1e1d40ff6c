-- Who may read and write what belongs to the assistant, and how an answer is stored.

grant select, insert, delete, update (content, mode, proposed_actions, attachments)
  on public.chat_messages to authenticated;
grant select, insert, update, delete on public.pending_actions to authenticated;
grant select on public.doroz_requests to authenticated;
grant select, insert, update (event_type, title, description, note, is_pinned, is_archived)
  on public.memory_events to authenticated;

-- Threads ---------------------------------------------------------------------------------------------------------

create policy "people read their own threads" on public.chat_messages
  for select to authenticated
  using (user_id = (select auth.uid()));

create policy "members write into their own threads" on public.chat_messages
  for insert to authenticated
  with check (user_id = (select auth.uid()) and public.is_workspace_member(workspace_id));

create policy "people change their own threads" on public.chat_messages
  for update to authenticated
  using (user_id = (select auth.uid()));

create policy "people clear their own threads" on public.chat_messages
  for delete to authenticated
  using (user_id = (select auth.uid()));

-- What the assistant did to a task on somebody's word also stands in the thread that the owner of the space has beside
-- that task. Whoever may comment on the task adds that line for him, and cannot read it back.
create function public.is_line_for_owner(p_workspace_id uuid, p_user_id uuid, p_task_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select public.can_discuss_task(p_task_id) and exists (
    select from public.tasks t join public.workspaces w on w.id = t.workspace_id
    where t.id = p_task_id and w.id = p_workspace_id and w.owner_id = p_user_id
  )
$$;

create policy "the assistant's line on a task reaches the owner" on public.chat_messages
  for insert to authenticated
  with check (
    role = 'assistant'
    and entity_type = 'task'
    and coalesce(attachments, '[]') = '[]'
    and proposed_actions is null
    and public.is_line_for_owner(workspace_id, user_id, entity_id)
  );

-- A photo that could not be uploaded at once stands in its row as text. Once it has an address, the text only makes the
-- row too large to be delivered live.
create function public.drop_uploaded_file_texts() returns trigger
language plpgsql set search_path = '' as $$
begin
  if jsonb_typeof(new.attachments) = 'array' then
    new.attachments := coalesce((
      select jsonb_agg(case when coalesce(file ->> 'url', '') <> '' then file - 'dataUrl' else file end order by place)
      from jsonb_array_elements(new.attachments) with ordinality as files (file, place)
    ), '[]');
  end if;
  return new;
end
$$;

create trigger drop_uploaded_file_texts before insert or update of attachments on public.chat_messages
  for each row execute function public.drop_uploaded_file_texts();

-- Actions and answers ---------------------------------------------------------------------------------------------

create policy "people handle their own actions" on public.pending_actions
  for all to authenticated
  using (user_id = (select auth.uid()));

create policy "people see their answers when they are ready" on public.doroz_requests
  for select to authenticated
  using (user_id = (select auth.uid()) and ready_at <= now());

-- Stores the answer to a request, once: the row in the thread, the actions that wait for the person, and what the
-- client is told. Answers null when it comes too late, since the client has already been given the failure.
create function public.finish_assistant_request(
  p_request_id uuid, p_user_message_id uuid, p_workspace_id uuid, p_message text, p_content text, p_response jsonb,
  p_status text
) returns jsonb
language plpgsql security definer set search_path = '' as $$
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
    insert into public.chat_messages (id, role, content, mode, workspace_id, user_id, created_at)
    values (
      answer_id, 'assistant', p_content, p_response ->> 'mode', question.workspace_id, request.user_id, answered_at
    );

    with proposed as materialized (
      select gen_random_uuid() as id, action, place
      from jsonb_array_elements(coalesce(nullif(p_response -> 'proposed_actions', 'null'), '[]'))
        with ordinality as given (action, place)
    ), waiting as (
      insert into public.pending_actions
        (id, type, payload, confidence, message, message_id, workspace_id, user_id, result, created_at)
      select id, action ->> 'type', coalesce(action -> 'payload', '{}'), action ->> 'confidence', p_message, answer_id,
        question.workspace_id, request.user_id,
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
$$;

-- Memory ----------------------------------------------------------------------------------------------------------

create policy "people read their own facts, members the notes on tasks and the slang" on public.memory_events
  for select to authenticated
  using (
    (event_type <> 'note' and user_id = (select auth.uid()))
    or (event_type = 'card_note' and workspace_id in (select public.tab_workspaces('tasks')))
    or (event_type = 'note' and workspace_id in (select public.member_workspaces()))
  );

create policy "members add their own facts and notes, and teach the slang" on public.memory_events
  for insert to authenticated
  with check (
    public.is_workspace_member(workspace_id)
    and (event_type in ('doroz_fact', 'card_note') or title = 'doroz:jargon')
    and user_id = (select auth.uid())
  );

create policy "people change their own facts, members the slang" on public.memory_events
  for update to authenticated
  using (
    (event_type = 'doroz_fact' and user_id = (select auth.uid()))
    or (title = 'doroz:jargon' and workspace_id in (select public.member_workspaces()))
  );

-- Two devices that teach the first word at once must not make two dictionaries. The second insert becomes a change of
-- the first row, with the rights of whoever writes: a stranger finds no row and is refused.
create function public.keep_one_slang() returns trigger
language plpgsql set search_path = '' as $$
begin
  perform pg_advisory_xact_lock(hashtextextended('slang ' || new.workspace_id, 0));
  update public.memory_events set description = new.description, is_archived = new.is_archived
  where workspace_id = new.workspace_id and title = 'doroz:jargon';
  if found then return null; end if;
  return new;
end
$$;

create trigger keep_one_slang before insert on public.memory_events
  for each row when (new.title = 'doroz:jargon' and new.event_type = 'note') execute function public.keep_one_slang();

revoke execute on function public.is_line_for_owner from public, anon;
grant execute on function public.is_line_for_owner to authenticated, service_role;
revoke execute on function
  public.drop_uploaded_file_texts, public.keep_one_slang, public.finish_assistant_request
  from public, anon, authenticated;
grant execute on function public.finish_assistant_request to service_role;
