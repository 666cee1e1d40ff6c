-- Keys of conversations: each person has his own row, sealed for him. Who makes a key, and how it reaches the others.

grant select, insert, update on public.team_conversation_keys to authenticated;

create policy "people have their own keys" on public.team_conversation_keys
  for all to authenticated
  using (user_id = (select auth.uid()))
  with check (user_id = (select auth.uid()) and public.is_conversation_member(conversation_id));

-- A client shares a key by one upsert with the rows of all members. Rows of others go past the ordinary rules here: the
-- statement may not see them, and it would wipe the copy under their own password that they hold.
create function public.share_chat_key() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.user_id = auth.uid() or auth.uid() is null or pg_trigger_depth() > 1 then return new; end if;
  if not public.is_conversation_member(new.conversation_id)
    or new.user_id not in (select public.conversation_people(new.conversation_id))
  then
    raise exception 'Чат недоступен';
  end if;
  insert into public.team_conversation_keys (conversation_id, user_id, wrapped_key, updated_at)
  values (new.conversation_id, new.user_id, new.wrapped_key, coalesce(new.updated_at, now()))
  on conflict (conversation_id, user_id) do update
    set wrapped_key = excluded.wrapped_key, updated_at = excluded.updated_at;
  return null;
end
$$;

create trigger share_chat_key before insert on public.team_conversation_keys
  for each row execute function public.share_chat_key();

-- True: the caller makes the conversation's key. False: one is on its way to him, since somebody else was told to make
-- it within the last 5 seconds; or a new one would lock old encrypted messages for good.
create function public.claim_conversation_e2ee_bootstrap(p_conversation_id uuid) returns boolean
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_conversation(p_conversation_id);
  if exists (select from public.team_conversation_keys where conversation_id = p_conversation_id) and exists (
    select from public.team_chat_messages
    where conversation_id = p_conversation_id
      and nonce not in ('plain', 'deleted', 'burned') and ciphertext not like '{%'
  ) then
    return false;
  end if;
  insert into public.conversation_key_claims as last (conversation_id, claimed_at)
  values (p_conversation_id, clock_timestamp())
  on conflict (conversation_id) do update set claimed_at = excluded.claimed_at
    where last.claimed_at <= excluded.claimed_at - interval '5 seconds';
  return found;
end
$$;

-- Closes the history: for everybody, later members included, or for one member. No message is changed or deleted.
create function public.rotate_team_chat_keys(p_workspace_id uuid, p_member_id uuid default null) returns void
language plpgsql security definer set search_path = '' as $$
declare
  chat_id uuid;
  concerned uuid[];
begin
  perform public.require_owner(p_workspace_id);
  chat_id := public.ensure_team_group_conversation(p_workspace_id);
  perform public.lock_conversation(chat_id);
  concerned := array(
    select person from public.conversation_people(chat_id) person where p_member_id is null or person = p_member_id
  );
  if concerned = '{}' then raise exception 'Этого человека нет в команде.'; end if;

  -- A new clear time also makes the open pages of these people drop what they keep.
  insert into public.chat_conversation_clears (user_id, conversation_id, cleared_at)
  select person, chat_id, now() from unnest(concerned) person
  on conflict (user_id, conversation_id) do update set cleared_at = excluded.cleared_at;
  delete from public.notifications
  where user_id = any (concerned) and entity_id = chat_id and type = 'team_chat_message';

  if p_member_id is null then
    update public.team_conversations set history_from = now() where id = chat_id;
    -- Stands where the old conversation was. A moment later, for it must be seen itself.
    insert into public.team_chat_messages
      (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, notify_preview, created_at)
    values (
      chat_id, p_workspace_id, auth.uid(), public.shown_name(auth.uid()),
      '{"text":"","attachments":[],"unavailable":true}', 'plain', 'Зашифровано', now() + interval '1 millisecond'
    );
  else
    perform public.touch_conversation(chat_id);
  end if;

  insert into public.activity_log (workspace_id, entity_type, entity_id, action, details, user_id, author_name)
  values (
    p_workspace_id, 'team', p_workspace_id, 'rotate_keys',
    case when p_member_id is null then '{"scope": "all"}' else jsonb_build_object('target_member_id', p_member_id) end,
    auth.uid(), public.shown_name(auth.uid())
  );
end
$$;

revoke execute on function public.claim_conversation_e2ee_bootstrap, public.rotate_team_chat_keys from public, anon;
grant execute on function public.claim_conversation_e2ee_bootstrap, public.rotate_team_chat_keys to authenticated;
revoke execute on function public.share_chat_key from public, anon, authenticated;
