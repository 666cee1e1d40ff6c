-- A device gets pushes for as long as the session that registered it lasts: a new password, a sign-out everywhere and a
-- sign-out without a network all silence it.
alter table public.push_tokens add session_id uuid references auth.sessions on delete cascade;
create index on public.push_tokens (session_id);

create function public.tie_device_to_session() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.session_id := (auth.jwt() ->> 'session_id')::uuid;
  return new;
end
$$;
create trigger tie_device_to_session before insert or update on public.push_tokens
  for each row execute function public.tie_device_to_session();

-- Devices registered before this get their session when they next open the application. Until then they go with the last
-- session that can have registered them.
create function public.forget_old_devices() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.push_tokens device
  where user_id = old.user_id and session_id is null and not exists (
    select from auth.sessions where user_id = old.user_id and created_at <= device.updated_at
  );
  return null;
end
$$;
create trigger forget_old_devices after delete on auth.sessions
  for each row execute function public.forget_old_devices();

revoke execute on function public.tie_device_to_session, public.forget_old_devices from public, anon, authenticated;
