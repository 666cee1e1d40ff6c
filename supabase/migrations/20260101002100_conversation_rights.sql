-- Who belongs to a conversation, and what he may read and write there.

-- Since when the caller may read each of his conversations: {conversation id: time}. Policies ask this once a query and
-- look each row up in it, since lists run over all conversations of a person at once.
create function public.my_chat_history() returns jsonb
language plpgsql stable security definer set search_path = '' as $$
begin
  return (
    select coalesce(jsonb_object_agg(c.id, coalesce(greatest(c.history_from, mine.cleared_at), '-infinity')), '{}')
    from public.team_conversations c
    left join public.chat_conversation_clears mine on mine.conversation_id = c.id and mine.user_id = auth.uid()
    where c.member_lo = auth.uid() or c.member_hi = auth.uid()
      or (c.kind = 'team' and c.workspace_id = any (array(select public.member_workspaces())))
  );
end
$$;

create function public.my_conversations() returns setof uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return query
    select c.id from public.team_conversations c
    where c.member_lo = auth.uid() or c.member_hi = auth.uid()
      or (c.kind = 'team' and c.workspace_id = any (array(select public.member_workspaces())));
end
$$;

create function public.is_conversation_member(p_conversation_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.team_conversations c
    where c.id = p_conversation_id
      and (auth.uid() in (c.member_lo, c.member_hi) or (c.kind = 'team' and public.is_workspace_member(c.workspace_id)))
  )
$$;

-- Everybody who reads a conversation.
create function public.conversation_people(p_conversation_id uuid) returns setof uuid
language plpgsql stable security definer set search_path = '' as $$
begin
  return query
    select person
    from public.team_conversations c, lateral unnest(array[c.member_lo, c.member_hi]) person
    where c.id = p_conversation_id and c.kind = 'direct'
    union
    select w.owner_id from public.team_conversations c join public.workspaces w on w.id = c.workspace_id
    where c.id = p_conversation_id
    union
    select m.member_id from public.team_conversations c join public.team_members m on m.workspace_id = c.workspace_id
    where c.id = p_conversation_id and m.status = 'active' and m.member_id is not null;
end
$$;

create function public.share_team_space(p_one uuid, p_other uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  with spaces (person, id) as (
    select owner_id, id from public.workspaces where owner_id in (p_one, p_other) and type = 'team'
    union all
    select member_id, workspace_id from public.team_members where member_id in (p_one, p_other) and status = 'active'
  )
  select exists (select from spaces a join spaces b using (id) where a.person = p_one and b.person = p_other)
$$;

-- Two people talk freely when nobody had to ask, when the last request was accepted, or when they share a team space.
create function public.is_open_direct_chat(p_conversation_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.team_conversations c
    where c.id = p_conversation_id and c.kind = 'direct' and (
      coalesce((
        select r.status = 'accepted' from public.direct_chat_requests r
        where r.conversation_id = c.id order by r.created_at desc limit 1
      ), true)
      or public.share_team_space(c.member_lo, c.member_hi)
    )
  )
$$;

-- Stops a procedure that names a conversation of other people.
create function public.require_conversation(p_conversation_id uuid) returns void
language plpgsql stable security definer set search_path = '' as $$
begin
  if not public.is_conversation_member(p_conversation_id) then raise exception 'Чат недоступен'; end if;
end
$$;

-- Whoever changes more than one row of a conversation begins here. Otherwise somebody who writes and somebody who clears
-- the history at the same moment would wait for each other.
create function public.lock_conversation(p_conversation_id uuid) returns void
language sql security definer set search_path = '' as $$
  select from public.team_conversations where id = p_conversation_id for no key update;
$$;

-- Conversations ---------------------------------------------------------------------------------------------------

grant select on public.team_conversations to authenticated;

create policy "members see their conversations" on public.team_conversations
  for select to authenticated
  using (
    member_lo = (select auth.uid())
    or member_hi = (select auth.uid())
    or (kind = 'team' and workspace_id = any (array(select public.member_workspaces())))
  );

grant select on public.direct_chat_requests to authenticated;

create policy "both sides see a request to talk" on public.direct_chat_requests
  for select to authenticated
  using ((select auth.uid()) in (from_id, to_id));

-- Messages --------------------------------------------------------------------------------------------------------

grant select on public.team_chat_messages to authenticated;
grant insert (
  id, conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, notify_preview, ephemeral_mode,
  ephemeral_ttl_seconds, ephemeral_media_kind, call_event_id
) on public.team_chat_messages to authenticated;
grant update (ciphertext, nonce, edited_at) on public.team_chat_messages to authenticated;

create policy "members read what came after their history began" on public.team_chat_messages
  for select to authenticated
  using (created_at > ((select public.my_chat_history()) ->> conversation_id::text)::timestamptz);

create function public.is_chat_of_space(p_conversation_id uuid, p_workspace_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.team_conversations c
    where c.id = p_conversation_id and c.workspace_id is not distinct from p_workspace_id
  )
$$;

create policy "members write in their own name" on public.team_chat_messages
  for insert to authenticated
  with check (
    author_id = (select auth.uid())
    and nonce = 'plain'
    and public.is_conversation_member(conversation_id)
    and public.is_chat_of_space(conversation_id, workspace_id)
  );

-- Which movement of stock or money a message announces, if any.
create function public.announced_movement(p_nonce text, p_body text) returns text
language sql immutable set search_path = '' as $$
  select case when p_nonce = 'plain' then nullif(p_body::jsonb ->> 'opEventId', '') end
$$;

create policy "authors edit, editors also the cards of movements" on public.team_chat_messages
  for update to authenticated
  using (
    nonce not in ('deleted', 'burned')
    and call_event_id is null
    and public.is_conversation_member(conversation_id)
    and (
      author_id = (select auth.uid())
      or (public.announced_movement(nonce, ciphertext) is not null and public.can_edit_workspace(workspace_id))
    )
  )
  with check (nonce = 'plain');

-- One person's own rows -------------------------------------------------------------------------------------------

grant select on public.conversation_reads, public.chat_message_hides, public.chat_conversation_clears to authenticated;
grant select, insert, update, delete on public.conversation_notification_mutes to authenticated;
grant select, insert, update on public.chat_identity_backups to authenticated;

create policy "members see how far the others have read" on public.conversation_reads
  for select to authenticated
  using (conversation_id in (select public.my_conversations()));

create policy "people see what they removed for themselves" on public.chat_message_hides
  for select to authenticated
  using (user_id = (select auth.uid()));

create policy "people see which chats they cleared" on public.chat_conversation_clears
  for select to authenticated
  using (user_id = (select auth.uid()));

create policy "people see and lift their own mutes" on public.conversation_notification_mutes
  for all to authenticated
  using (user_id = (select auth.uid()))
  with check (user_id = (select auth.uid()) and public.is_conversation_member(conversation_id));

create policy "only the owner has the backup of his key" on public.chat_identity_backups
  for all to authenticated
  using (user_id = (select auth.uid()));

revoke execute on function
  public.my_chat_history, public.my_conversations, public.is_conversation_member, public.is_chat_of_space,
  public.announced_movement
  from public, anon;
grant execute on function
  public.my_chat_history, public.my_conversations, public.is_conversation_member, public.is_chat_of_space,
  public.announced_movement
  to authenticated, service_role;
revoke execute on function
  public.conversation_people, public.share_team_space, public.is_open_direct_chat, public.require_conversation,
  public.lock_conversation
  from public, anon, authenticated;
