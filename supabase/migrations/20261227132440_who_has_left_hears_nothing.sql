-- The right to a private channel is judged when somebody joins it, so the server must hear when it is lost.
create function public.tell_who_has_left() returns trigger
language plpgsql set search_path = '' as $$
begin
  perform pg_notify('ended_memberships', old.member_id::text);
  return null;
end
$$;
revoke execute on function public.tell_who_has_left from public, anon, authenticated;
create trigger tell_who_has_left after delete on public.team_members
  for each row when (old.status = 'active') execute function public.tell_who_has_left();
