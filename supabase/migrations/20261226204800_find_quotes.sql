-- Answers are found by the message that they quote: reading a long chat from there to its end would hold everybody up
-- for each deleted message.

create function public.quoted_message(p_nonce text, p_body text) returns text
language sql immutable set search_path = '' as $$
  select case when p_nonce = 'plain' then p_body::jsonb #>> '{replyTo,id}' end;
$$;

create index quotes_of_messages on public.team_chat_messages (public.quoted_message(nonce, ciphertext))
  where public.quoted_message(nonce, ciphertext) is not null;

create or replace function public.forget_quotes() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.team_chat_messages
  set ciphertext = jsonb_set(ciphertext::jsonb, '{replyTo,text}', '""')
  where public.quoted_message(nonce, ciphertext) = new.id::text and conversation_id = new.conversation_id;
  return null;
end
$$;

-- Whoever writes a message writes the index.
revoke execute on function public.quoted_message from public, anon;
grant execute on function public.quoted_message to authenticated, service_role;
