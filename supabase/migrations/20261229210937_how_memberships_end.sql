-- Another device only sees that a space is gone. This says whether its user has left it or was removed.
create table public.ended_memberships (
  member_id uuid not null references auth.users on delete cascade,
  workspace_id uuid not null references public.workspaces on delete cascade,
  by_member boolean not null,
  primary key (member_id, workspace_id)
);
create index on public.ended_memberships (workspace_id);
alter table public.ended_memberships enable row level security;
revoke all on public.ended_memberships from anon, authenticated;
grant select on public.ended_memberships to authenticated;
create policy "people see how their memberships ended" on public.ended_memberships for select to authenticated
  using (member_id = (select auth.uid()));

create function public.keep_how_membership_ended() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.ended_memberships (member_id, workspace_id, by_member)
  select person.id, space.id, person.id is not distinct from auth.uid()
  -- Neither is there any more when the membership goes with its space or its account.
  from auth.users person, public.workspaces space
  where person.id = old.member_id and space.id = old.workspace_id
  on conflict (member_id, workspace_id) do update set by_member = excluded.by_member;
  return null;
end
$$;
revoke execute on function public.keep_how_membership_ended() from public, anon, authenticated;
create trigger keep_how_membership_ended after delete on public.team_members
  for each row when (old.status = 'active') execute function public.keep_how_membership_ended();
