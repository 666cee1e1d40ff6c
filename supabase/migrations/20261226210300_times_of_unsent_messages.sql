-- A message that was written without a network belongs where it was written, also when the assistant's service has stored
-- it meanwhile under the time of its request. Its author could always delete it and store it again under any time.
grant update (created_at) on public.chat_messages to authenticated;
