-- An answer is kept for a page that has missed it. It can be as long as the order, and nothing else bounds how many there are.
create function public.forget_old_answers() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.doroz_requests where user_id = new.user_id and created_at < (
    select created_at from public.doroz_requests where user_id = new.user_id order by created_at desc offset 500 limit 1
  );
  return null;
end
$$;
revoke execute on function public.forget_old_answers from public, anon, authenticated;

create trigger forget_old_answers after insert on public.doroz_requests
  for each row execute function public.forget_old_answers();
