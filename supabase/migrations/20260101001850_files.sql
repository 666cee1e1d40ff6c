-- Stored files of people and spaces. Files of chats stand with the chats.

insert into storage.buckets (id, name, public, file_size_limit, allowed_mime_types) values
  ('avatars', 'avatars', true, 3145728, array['image/jpeg', 'image/png', 'image/webp', 'image/gif']),
  -- Versions of the phone's shell, and letters to support: written by the server alone.
  ('app-releases', 'app-releases', true, null, null),
  ('support', 'support', false, null, null),
  ('chat-attachments', 'chat-attachments', false, null, null)
on conflict (id) do nothing;

-- Pictures of people and spaces ------------------------------------------------------------------------------------

-- `<user>/avatar.<ext>` is that person's, `ws/<space>/avatar.<ext>` its editors'.
create function public.may_keep_avatar(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when p_path ~ '^[^/]+/avatar[.][a-z0-9]+$' then split_part(p_path, '/', 1) = auth.uid()::text
    when p_path ~ '^ws/[^/]+/avatar[.][a-z0-9]+$' then exists (
      select from public.workspaces
      where id = public.uuid_or_null(split_part(p_path, '/', 2)) and type = 'team' and public.can_edit_workspace(id)
    )
    else false
  end;
$$;

create policy "people keep their own picture, editors that of the space" on storage.objects
  for all to authenticated using (bucket_id = 'avatars' and public.may_keep_avatar(name));

-- Files of spaces --------------------------------------------------------------------------------------------------
-- `<space>/<folder>/<file>`; and `generated/<file>` for what the assistant made outside any space.

create function public.is_space_path(p_path text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select p_path ~ '^(generated|[^/]+/(chat|files|generated|documents))/[^/]+$';
$$;

-- Reports and the library belong to the section of documents, everything else to all members.
create function public.may_read_space_file(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when split_part(p_path, '/', 2) in ('chat', 'files') then public.is_workspace_member(space_id)
    else public.can_see_tab(space_id, 'documents')
  end
  from public.uuid_or_null(split_part(p_path, '/', 1)) as space_id;
$$;

create function public.may_add_space_file(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when p_path ~ '^generated/[^/]+$' then true
    when split_part(p_path, '/', 2) = 'documents' then
      public.can_edit_workspace(space_id) and public.can_see_tab(space_id, 'documents')
    else public.is_workspace_member(space_id)
  end
  from public.uuid_or_null(split_part(p_path, '/', 1)) as space_id;
$$;

-- Also by documents that the caller does not see.
create function public.is_file_of_document(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.documents where file_url = p_path and file_url <> '');
$$;

create policy "members read the files of their sections, and everybody what he uploaded" on storage.objects
  for select to authenticated
  using (
    bucket_id = 'chat-attachments' and public.is_space_path(name)
    and (owner_id = (select auth.uid())::text or public.may_read_space_file(name))
  );
create policy "members add files to their spaces" on storage.objects
  for insert to authenticated
  with check (bucket_id = 'chat-attachments' and public.is_space_path(name) and public.may_add_space_file(name));
-- For an upload whose document could not be stored.
create policy "people take back a file that no document names" on storage.objects
  for delete to authenticated
  using (
    bucket_id = 'chat-attachments' and public.is_space_path(name)
    and owner_id = (select auth.uid())::text and not public.is_file_of_document(name)
  );

revoke execute on function
  public.may_keep_avatar, public.may_read_space_file, public.may_add_space_file, public.is_file_of_document,
  public.is_space_path
  from public, anon;
grant execute on function
  public.may_keep_avatar, public.may_read_space_file, public.may_add_space_file, public.is_file_of_document,
  public.is_space_path
  to authenticated;
