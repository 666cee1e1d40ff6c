-- Each change of the same row of its chat had to be found behind all earlier ones: 5,000 messages took 20 seconds.
create or replace function public.soft_delete_team_chat_messages(p_message_ids uuid[]) returns void
language plpgsql security definer set search_path to '' as $$
declare
  message public.team_chat_messages;
  chats uuid[];
begin
  if (
    select count(*) from public.team_chat_messages
    where id = any (p_message_ids) and author_id = auth.uid() and call_event_id is null
  ) < (select count(distinct id) from unnest(p_message_ids) id) then
    raise exception 'Сообщения нельзя удалять';
  end if;
  chats := array(
    select distinct conversation_id from public.team_chat_messages
    where id = any (p_message_ids) and deleted_at is null order by 1
  );
  perform public.lock_conversation(chat_id), public.require_conversation(chat_id) from unnest(chats) as chat_id;
  for message in
    select * from public.team_chat_messages where id = any (p_message_ids) and deleted_at is null
    order by id for no key update
  loop
    perform public.remove_chat_files(message);
    update public.team_chat_messages set deleted_at = now(), nonce = 'deleted', ciphertext = '', notify_preview = null
    where id = message.id;
    delete from public.notifications
    where user_id in (select public.conversation_people(message.conversation_id)) and is_read in (true, false)
      and created_at = message.created_at and entity_id = message.conversation_id;
  end loop;
  perform public.touch_conversation(chat_id) from unnest(chats) as chat_id;
end
$$;
