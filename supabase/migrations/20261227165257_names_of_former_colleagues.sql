-- Results of people who have left a space keep the names of those people, of whom nothing else is shown.
create function public.former_colleagues(p_workspace_id uuid) returns table (id uuid, full_name text)
language sql stable security definer set search_path = '' as $$
  select p.id, coalesce(nullif(trim(p.full_name), ''), p.nickname)
  from public.profiles p
  where p_workspace_id in (select public.member_workspaces())
    and p.id in (select user_id from public.entity_assignees where workspace_id = p_workspace_id)
    and p.id not in (select public.people_of(p_workspace_id));
$$;
revoke execute on function public.former_colleagues from public, anon;
grant execute on function public.former_colleagues to authenticated;
