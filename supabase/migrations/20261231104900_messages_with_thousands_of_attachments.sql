-- A message took 32,000 empty attachments, and to delete 1,200 such messages held everybody for half a minute; messages that
-- all named the same hundreds of files took minutes. Now all that are deleted together are read once, and only if they can
-- name a file.
drop function public.remove_chat_files(public.team_chat_messages);
drop function public.own_chat_files(public.team_chat_messages);

-- The files that these messages brought, each once: those of their own chats which their authors have stored. Sorted by
-- their long names, hundreds of thousands would take ten times as long as hashed.
create function public.own_chat_files(p_message_ids uuid[]) returns table (message_id uuid, path text, is_media boolean)
language sql stable security definer set search_path = '' set enable_sort = off set enable_incremental_sort = off as $$
  with stored as materialized (
    select m.conversation_id, file ->> 'path' as path, (array_agg(m.id))[1] as message_id, bool_or(
      file ->> 'type' like any (array['image/%', 'video/%']) or lower(file ->> 'name') like '%videonote%'
    ) as is_media
    from public.team_chat_messages m, jsonb_array_elements(
      case when m.nonce = 'plain' and m.ciphertext like '%team-chat/%' then m.ciphertext::jsonb -> 'attachments' else '[]' end
    ) as file
    where m.id = any (p_message_ids) and m.author_id::text = (
      select owner_id from storage.objects where bucket_id = 'chat-attachments' and name = file ->> 'path'
    )
    group by 1, 2
  )
  select message_id, path, is_media from stored where public.conversation_of_file(path) = conversation_id;
$$;

create function public.remove_chat_files(p_message_ids uuid[]) returns void
language sql security definer set search_path = '' as $$
  with files as materialized (select * from public.own_chat_files(p_message_ids)),
  removed as (
    insert into public.file_removals (bucket, prefix) select 'chat-attachments', path from files
  )
  insert into public.chat_locked_files (path, message_id) select path, message_id from files
  on conflict (path) do update set message_id = excluded.message_id;
$$;
revoke execute on function public.own_chat_files, public.remove_chat_files from public, anon, authenticated;

CREATE OR REPLACE FUNCTION public.lock_vanishing_media(message team_chat_messages)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  insert into public.chat_locked_files (path, message_id)
  select path, message_id from public.own_chat_files(array[message.id]) where is_media
  on conflict do nothing;
$function$;

CREATE OR REPLACE FUNCTION public.consume_ephemeral_chat_media(p_message_id uuid)
 RETURNS team_chat_messages
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
begin
  if message.ephemeral_opened_at is null or message.author_id = auth.uid() then
    raise exception 'Это вложение ещё не открывали.';
  end if;
  if message.ephemeral_consumed_at is null and message.nonce <> 'deleted' then
    perform public.remove_chat_files(array[message.id]);
    update public.team_chat_messages
    set ephemeral_consumed_at = now(), nonce = 'burned', ciphertext = '', notify_preview = null
    where id = p_message_id returning * into message;
    perform public.touch_conversation(message.conversation_id);
  end if;
  return message;
end
$function$;

CREATE OR REPLACE FUNCTION public.soft_delete_team_chat_messages(p_message_ids uuid[])
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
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
  perform from public.team_chat_messages where id = any (p_message_ids) and deleted_at is null order by id for no key update;
  perform public.remove_chat_files(p_message_ids);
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
$function$;

-- More names of files than a message has room for. What is stored already may still be edited.
CREATE OR REPLACE FUNCTION public.check_chat_message()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  files jsonb;
begin
  if new.nonce <> 'plain' then return new; end if;
  if not public.is_chat_body(new.ciphertext) then
    raise exception 'Сообщение повреждено. Напишите его ещё раз.';
  end if;
  files := new.ciphertext::jsonb -> 'attachments';
  if jsonb_array_length(files) > 500
    and files is distinct from (case old.nonce when 'plain' then old.ciphertext::jsonb -> 'attachments' end)
  then
    raise exception 'В одном сообщении может быть до 500 файлов. Отправьте остальные следующим.';
  end if;
  return new;
end
$function$;
