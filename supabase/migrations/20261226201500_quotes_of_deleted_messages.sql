-- The words of a message that was deleted or has burned go from the answers that quote it, too.

create function public.forget_quotes() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.team_chat_messages
  set ciphertext = jsonb_set(ciphertext::jsonb, '{replyTo,text}', '""')
  where conversation_id = new.conversation_id and created_at >= new.created_at
    -- Only a readable body can be taken apart, and most need not be.
    and case when nonce = 'plain' and strpos(ciphertext, new.id::text) > 0
      then ciphertext::jsonb #>> '{replyTo,id}' = new.id::text end;
  return null;
end
$$;

revoke execute on function public.forget_quotes from public, anon, authenticated;

create trigger forget_quotes after update of nonce on public.team_chat_messages
  for each row when (new.nonce in ('deleted', 'burned') and old.nonce = 'plain') execute function public.forget_quotes();
