-- Files of conversations: bucket `chat-attachments`, `team-chat/<space or "direct">/<conversation>/<file>`.

-- The conversation whose file this is; null for a path of any other form.
create function public.conversation_of_file(p_path text) returns uuid
language sql immutable set search_path = '' as $$
  select case
    when p_path ~ '^team-chat/[^/]+/[^/]+/[^/]+$' then public.uuid_or_null(split_part(p_path, '/', 3))
  end;
$$;

create function public.can_upload_chat_file(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select public.is_conversation_member(public.conversation_of_file(p_path)) and exists (
    select from public.team_conversations
    where id = public.conversation_of_file(p_path)
      and coalesce(workspace_id::text, 'direct') = split_part(p_path, '/', 2)
  );
$$;

-- Members read what was uploaded after their history began. What vanishes waits for its first opening, and what is
-- deleted or burned is gone for all, the author included.
create function public.can_read_chat_file(p_path text, p_created_at timestamptz) returns boolean
language sql stable security definer set search_path = '' as $$
  select p_created_at > (public.my_chat_history() ->> public.conversation_of_file(p_path)::text)::timestamptz
    and not exists (
      select from public.chat_locked_files file join public.team_chat_messages m on m.id = file.message_id
      where file.path = p_path and not case
        when m.nonce in ('deleted', 'burned') then false
        when m.author_id = auth.uid() then true
        when m.ephemeral_mode = 'view_once' then m.ephemeral_opened_by is not distinct from auth.uid()
        else m.ephemeral_opened_at is not null and coalesce(m.ephemeral_expires_at > now(), true)
      end
    );
$$;

create policy "members add files to their conversations" on storage.objects
  for insert to authenticated
  with check (bucket_id = 'chat-attachments' and public.can_upload_chat_file(name));

create policy "members read the files of their conversations" on storage.objects
  for select to authenticated
  using (
    bucket_id = 'chat-attachments' and name like 'team-chat/%' and public.can_read_chat_file(name, created_at)
  );

-- The files that a message may lock: its author's own uploads in the folder of its conversation. Otherwise a message
-- that names somebody else's file could take it away from everybody.
create function public.own_chat_files(message public.team_chat_messages) returns table (path text, is_media boolean)
language sql stable security definer set search_path = '' as $$
  select file ->> 'path',
    file ->> 'type' like any (array['image/%', 'video/%']) or lower(file ->> 'name') like '%videonote%'
  from jsonb_array_elements(
    case message.nonce when 'plain' then message.ciphertext::jsonb -> 'attachments' else '[]' end
  ) file
  join storage.objects stored on stored.bucket_id = 'chat-attachments' and stored.name = file ->> 'path'
  where public.conversation_of_file(stored.name) = message.conversation_id
    and stored.owner_id = message.author_id::text;
$$;

create function public.lock_vanishing_media(message public.team_chat_messages) returns void
language sql security definer set search_path = '' as $$
  insert into public.chat_locked_files (path, message_id)
  select distinct path, message.id from public.own_chat_files(message) where is_media
  on conflict do nothing;
$$;

-- Of a message that is being deleted or burned. The bytes go with the next run of the job `files`.
create function public.remove_chat_files(message public.team_chat_messages) returns void
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.file_removals (bucket, prefix)
  select distinct 'chat-attachments', path from public.own_chat_files(message);
  insert into public.chat_locked_files (path, message_id)
  select distinct path, message.id from public.own_chat_files(message)
  on conflict (path) do update set message_id = excluded.message_id;
end
$$;

revoke execute on function
  public.conversation_of_file, public.can_upload_chat_file, public.can_read_chat_file
  from public, anon;
grant execute on function
  public.conversation_of_file, public.can_upload_chat_file, public.can_read_chat_file
  to authenticated, service_role;
revoke execute on function
  public.own_chat_files, public.lock_vanishing_media, public.remove_chat_files
  from public, anon, authenticated;
