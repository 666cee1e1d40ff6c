-- Accounts: what a new one gets, what others see of it, and how it ends.

grant select on public.profiles to authenticated;
grant update (
  full_name, nickname, use_nickname, avatar_url, invite_code, block_chat_invites, block_team_invites, block_chat_share,
  hide_online, last_seen_at, onboarding_completed, chat_pubkey, updated_at
) on public.profiles to authenticated;

create policy "people see those they work or talk with" on public.profiles
  for select to authenticated using (public.can_see_person(id));
create policy "people change their own profile" on public.profiles
  for update to authenticated using (id = (select auth.uid()));

-- Being seen online is no change of the profile, so `last_seen_at` is not among these columns.
create trigger stamp_change before update of
  full_name, nickname, use_nickname, avatar_url, invite_code, block_chat_invites, block_team_invites, block_chat_share,
  hide_online, onboarding_completed, chat_pubkey, updated_at
  on public.profiles for each row execute function public.stamp_change();

-- Others may read the column, so somebody who hides when he is online leaves no time there.
create function public.hide_last_seen() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.last_seen_at := null;
  return new;
end
$$;

create trigger hide_last_seen before update on public.profiles
  for each row when (new.hide_online and new.last_seen_at is not null) execute function public.hide_last_seen();

-- A profile and the personal space, where the assistant's thread lives. Sign-up fails if this does, so whatever the
-- account's metadata holds must pass.
create function public.furnish_account(p_user_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  metadata jsonb;
  nickname text;
begin
  select coalesce(raw_user_meta_data, '{}') into metadata from auth.users where id = p_user_id;
  nickname := nullif(left(trim(metadata ->> 'nickname'), 40), '');

  -- Again in the rare case that somebody has the code already.
  while not exists (select from public.profiles where id = p_user_id) loop
    insert into public.profiles (id, full_name, nickname, use_nickname, avatar_url, invite_code)
    values (
      p_user_id,
      coalesce(nullif(trim(metadata ->> 'full_name'), ''), nullif(trim(metadata ->> 'name'), ''), ''),
      nickname,
      case when nickname is not null then metadata ->> 'use_nickname' = 'true' end,
      coalesce(nullif(metadata ->> 'avatar_url', ''), nullif(metadata ->> 'picture', '')),
      public.new_code()
    )
    on conflict (invite_code) do nothing;
  end loop;

  insert into public.workspaces (owner_id, type, name) values (p_user_id, 'personal', 'Личное') on conflict do nothing;
end
$$;

create function public.furnish_new_account() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.furnish_account(new.id);
  return null;
end
$$;

create trigger furnish_new_account after insert on auth.users
  for each row execute function public.furnish_new_account();

-- What the references to the account would leave behind. His facts go wherever he wrote them; other rows in other
-- people's spaces stay without his id.
create function public.clear_account() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.memory_events where user_id = old.id and event_type = 'doroz_fact';
  insert into public.file_removals (bucket, prefix)
  values ('avatars', old.id || '/'), ('support', old.id || '/')
  union all
  -- What the assistant made for him outside any space.
  select bucket_id, name from storage.objects
  where bucket_id = 'chat-attachments' and name like 'generated/%' and owner_id = old.id::text;
  return old;
end
$$;

create trigger clear_account before delete on auth.users for each row execute function public.clear_account();

-- The references do the rest: with the account go its profile, its own spaces with everything in them, memberships,
-- direct chats, devices and notices.
create function public.delete_own_account() returns void
language plpgsql security definer set search_path = '' as $$
begin
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  delete from auth.users where id = auth.uid();
end
$$;

revoke execute on function
  public.hide_last_seen, public.furnish_account, public.furnish_new_account, public.clear_account,
  public.delete_own_account
  from public, anon, authenticated;
grant execute on function public.delete_own_account to authenticated;
