-- Each message asked anew who belongs to its chat, to take away their notices, and looked for its files four times: five
-- thousand held everybody up for five seconds.
create or replace function public.soft_delete_team_chat_messages(p_message_ids uuid[]) returns void
language plpgsql security definer set search_path = '' as $$
declare
  message public.team_chat_messages;
  chats uuid[];
  chat record;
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
  end loop;
  for chat in
    with deleted as (
      update public.team_chat_messages set deleted_at = now(), nonce = 'deleted', ciphertext = '', notify_preview = null
      where id = any (p_message_ids) and deleted_at is null returning conversation_id, created_at
    )
    select conversation_id as id, array_agg(created_at) as moments from deleted group by 1 order by 1
  loop
    delete from public.notifications
    where user_id = any (array(select public.conversation_people(chat.id))) and is_read in (true, false)
      and created_at = any (chat.moments) and entity_id = chat.id;
    perform public.touch_conversation(chat.id);
  end loop;
end
$$;

create or replace function public.remove_chat_files(message public.team_chat_messages) returns void
language plpgsql security definer set search_path = '' as $$
declare
  paths constant text[] := array(select distinct path from public.own_chat_files(message));
begin
  if paths = '{}' then return; end if;
  insert into public.file_removals (bucket, prefix) select 'chat-attachments', path from unnest(paths) as path;
  insert into public.chat_locked_files (path, message_id) select path, message.id from unnest(paths) as path
  on conflict (path) do update set message_id = excluded.message_id;
end
$$;
