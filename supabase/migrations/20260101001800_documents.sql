-- Documents and their folders, earlier versions, and the trash.

grant select, insert, update on public.documents to authenticated;
grant select on public.document_versions to authenticated;

create policy "members see documents by their section" on public.documents
  for select to authenticated using (workspace_id in (select public.tab_workspaces('documents')));
create policy "editors add documents" on public.documents
  for insert to authenticated with check (workspace_id in (select public.editor_workspaces('documents')));
create policy "editors change documents" on public.documents
  for update to authenticated using (workspace_id in (select public.editor_workspaces('documents')));
create policy "members see the versions of documents" on public.document_versions
  for select to authenticated using (workspace_id in (select public.tab_workspaces('documents')));

create trigger stamp_change before update on public.documents for each row
  when (new.user_id is not distinct from old.user_id) execute function public.stamp_change();

-- Folders ----------------------------------------------------------------------------------------------------------

-- Moves within one space wait for each other: two at once could close a loop that neither of them sees, or put a document
-- into a folder that is going to the trash.
create function public.lock_folders(p_workspace_id uuid) returns void
language sql set search_path = '' as $$
  select pg_advisory_xact_lock(hashtextextended('folders ' || p_workspace_id, 0));
$$;

create function public.check_folder() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.parent_id = new.id then raise exception 'Нельзя положить документ в самого себя.'; end if;
  perform public.lock_folders(new.workspace_id);
  if not exists (
    select from public.documents
    where id = new.parent_id and workspace_id = new.workspace_id and (is_folder or format = 'folder')
      and not is_archived
  ) then
    raise exception 'Выберите папку этого пространства';
  end if;
  if exists (
    with recursive above (id, parent_id) as (
      select id, parent_id from public.documents where id = new.parent_id
      union
      select d.id, d.parent_id from public.documents d join above on d.id = above.parent_id
    )
    select from above where id = new.id
  ) then
    raise exception 'Нельзя положить документ в самого себя.';
  end if;
  return new;
end
$$;

create trigger check_folder before insert or update of parent_id on public.documents for each row
  when (new.parent_id is not null) execute function public.check_folder();

-- A client knows only the part of the list that it loaded. What lies in a folder in the trash would show nowhere.
create function public.keep_filled_folder() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.lock_folders(new.workspace_id);
  if exists (select from public.documents where parent_id = new.id and not is_archived) then
    raise exception 'Сначала переместите содержимое папки.';
  end if;
  return new;
end
$$;

create trigger keep_filled_folder before update of is_archived on public.documents for each row
  when (new.is_archived and not old.is_archived and (new.is_folder or new.format = 'folder'))
  execute function public.keep_filled_folder();

-- Versions ---------------------------------------------------------------------------------------------------------

-- What stood there before. Clients restore a version by sending exactly these fields back, which makes the state before
-- the restore a version too; moving, pinning and the trash make none.
create function public.keep_version() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.document_versions (document_id, workspace_id, snapshot)
  values (
    old.id, old.workspace_id,
    jsonb_build_object(
      'title', old.title, 'subtitle', old.subtitle, 'content', old.content, 'format', old.format,
      'file_url', old.file_url, 'file_size', old.file_size
    )
  );
  return null;
end
$$;

create trigger keep_version after update on public.documents for each row
  when (
    (old.title, old.subtitle, old.content, old.format, old.file_url, old.file_size)
    is distinct from (new.title, new.subtitle, new.content, new.format, new.file_url, new.file_size)
  )
  execute function public.keep_version();

revoke execute on function public.lock_folders, public.check_folder, public.keep_filled_folder, public.keep_version
  from public, anon, authenticated;
