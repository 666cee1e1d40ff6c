-- A picture on a foreign server tells that one who looks at it, and when. So people and spaces are shown with files from
-- our own storage, named without a host, and with the picture of the Google account that somebody signed up with.
create function public.own_picture(p_address text) returns text
language sql immutable set search_path = '' as $$
  select coalesce(
    substring(p_address from '/storage/v1/object/public/avatars/[^#\s]+$'),
    substring(p_address from '^https://[a-z0-9-]+[.]googleusercontent[.]com/[^#\s]+$')
  );
$$;

create function public.keep_own_picture() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- A sign-up does not fail for its picture.
  if tg_op = 'UPDATE' and public.own_picture(new.avatar_url) is null then
    raise exception 'Загрузите картинку с устройства.';
  end if;
  new.avatar_url := public.own_picture(new.avatar_url);
  return new;
end
$$;

update public.profiles set avatar_url = public.own_picture(avatar_url)
where avatar_url is distinct from public.own_picture(avatar_url);
update public.workspaces set avatar_url = public.own_picture(avatar_url)
where avatar_url is distinct from public.own_picture(avatar_url);

create trigger keep_own_picture before insert or update of avatar_url on public.profiles
  for each row when (new.avatar_url is not null) execute function public.keep_own_picture();
create trigger keep_own_picture before insert or update of avatar_url on public.workspaces
  for each row when (new.avatar_url is not null) execute function public.keep_own_picture();

revoke execute on function public.own_picture, public.keep_own_picture from public, anon, authenticated;
