-- Downloaded reports are also kept in the library of their space. They hold the figures of stock and money, so among the
-- readers of documents they are only for those who see these figures elsewhere too.

create policy "reports are for those who see their figures" on public.documents as restrictive
  for select to authenticated
  using (
    source_message not like 'аналитика: %'
    or workspace_id in (select public.tab_workspaces('analytics', 'resources'))
  );

create policy "versions are for those who see the document" on public.document_versions as restrictive
  for select to authenticated
  using (exists (select from public.documents d where d.id = document_id));

create or replace function public.may_read_space_file(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when split_part(p_path, '/', 2) in ('chat', 'files') then public.is_workspace_member(space_id)
    else public.can_see_tab(space_id, 'documents') and (
      public.can_see_tab(space_id, 'analytics') or public.can_see_tab(space_id, 'resources')
      or not exists (
        select from public.documents
        where file_url = p_path and file_url <> '' and source_message like 'аналитика: %'
      )
    )
  end
  from public.uuid_or_null(split_part(p_path, '/', 1)) as space_id;
$$;

-- Names only: a task's description holds hidden marks. What begins with the words comes first. The lengths of
-- words and name multiply the time, so only the beginning of each counts.
create or replace function public.search_workspace(p_workspace_id uuid, p_query text)
returns table (kind text, id uuid, title text, subtitle text)
language sql stable security definer set search_path = '' as $$
  with wanted as (select public.fold_text(left(trim(p_query), 200)) as words),
  records as (
    select 'task' as kind, t.id, t.title, t.updated_at, case t.status
      when 'todo' then 'Не в работе' when 'in_progress' then 'В работе' when 'review' then 'Ждёт подтверждения'
      when 'done' then 'Выполнено' when 'blocked' then 'Отложено'
      when 'awaiting_confirm' then 'Ожидает подтверждения'
    end as subtitle
    from public.tasks t
    where t.workspace_id = p_workspace_id and not t.is_archived and public.can_see_tab(p_workspace_id, 'tasks')
    union all
    select 'resource', a.id, a.name, a.updated_at, case when not public.is_money_unit(a.unit) then
      replace(trim_scale(a.quantity)::text, '.', ',') || ' ' || a.unit
    end
    from public.assets a
    where a.workspace_id = p_workspace_id and not a.is_archived and public.can_see_tab(p_workspace_id, 'resources')
    union all
    select 'document', d.id, d.title, d.updated_at, nullif(d.subtitle, '')
    from public.documents d
    where d.workspace_id = p_workspace_id and not d.is_archived and public.can_see_tab(p_workspace_id, 'documents')
      and (
        d.source_message not like 'аналитика: %'
        or public.can_see_tab(p_workspace_id, 'analytics') or public.can_see_tab(p_workspace_id, 'resources')
      )
  )
  select r.kind, r.id, r.title, r.subtitle
  from records r, wanted
  where words <> '' and position(words in public.fold_text(left(r.title, 1000))) > 0
  order by starts_with(public.fold_text(left(r.title, 200)), words) desc, r.updated_at desc
  limit 30;
$$;
