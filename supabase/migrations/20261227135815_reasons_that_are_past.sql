-- Why somebody did not manage a task is its last word only as long as he stands for that. Once he is asked again, or
-- somebody else does it, the reason is a comment like any other.
create function public.take_back_reason() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  update public.comments set kind = null
  where entity_id = old.entity_id and author_id = old.user_id and kind = 'unresolved'
    and content = trim(old.outcome_note)
    -- What a deleted account leaves behind stays as it was.
    and exists (select from auth.users where id = old.user_id);
  return null;
end
$$;
revoke execute on function public.take_back_reason() from public, anon, authenticated;

create trigger take_back_reason after delete or update of outcome on public.entity_assignees
  for each row when (old.outcome = 'failed') execute function public.take_back_reason();
