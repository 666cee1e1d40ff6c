-- Whoever still has the code that a person gave up would otherwise invite the one who took it next.
create table public.given_up_codes (code text primary key);
alter table public.given_up_codes enable row level security;
revoke all on public.given_up_codes from public, anon, authenticated;

create function public.give_up_code() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.given_up_codes (code) values (old.invite_code) on conflict do nothing;
  return null;
end
$$;
revoke execute on function public.give_up_code from public, anon, authenticated;

create trigger give_up_code after update of invite_code on public.profiles
for each row when (new.invite_code <> old.invite_code) execute function public.give_up_code();
create trigger give_up_code_with_account after delete on public.profiles
for each row execute function public.give_up_code();

-- Pages draw another one when a code is refused as a duplicate.
create function public.refuse_given_up_code() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from public.given_up_codes where code = new.invite_code) then
    raise unique_violation using message = 'duplicate invite code';
  end if;
  return new;
end
$$;
revoke execute on function public.refuse_given_up_code from public, anon, authenticated;

create trigger refuse_given_up_code before update of invite_code on public.profiles
for each row when (new.invite_code <> old.invite_code) execute function public.refuse_given_up_code();
