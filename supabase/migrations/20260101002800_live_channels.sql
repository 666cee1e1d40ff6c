-- Private live channels: who may listen to one and who may send. Pages know many ids of others, so an id alone must
-- open nothing. Also: when a person was last here.

-- The id at the end of a channel's name, if the name is exactly this prefix and an id.
create function public.channel_id(p_topic text, p_prefix text) returns uuid
language sql immutable set search_path = '' as $$
  select case when starts_with(p_topic, p_prefix) then public.uuid_or_null(substr(p_topic, length(p_prefix) + 1)) end;
$$;

create function public.is_direct_chat_member(p_conversation_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.team_conversations
    where id = p_conversation_id and kind = 'direct' and auth.uid() in (member_lo, member_hi)
  );
$$;

create function public.can_listen(p_topic text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when p_topic = 'doroz-presence-v1' then auth.uid() is not null
    when p_topic like 'team-chat-%' then public.is_conversation_member(public.channel_id(p_topic, 'team-chat-'))
    when p_topic like 'inbox-%' then coalesce(public.channel_id(p_topic, 'inbox-') = auth.uid(), false)
    when p_topic like 'dm-call-ring-%' then coalesce(public.channel_id(p_topic, 'dm-call-ring-') = auth.uid(), false)
    when p_topic like 'dm-call-%' then public.is_direct_chat_member(public.channel_id(p_topic, 'dm-call-'))
    else false
  end;
$$;

-- Listeners may send on their channels too. Others only knock: a ping to people they talk with, a ring to those who let
-- them.
create function public.can_send(p_topic text) returns boolean
language sql stable security definer set search_path = '' as $$
  select public.can_listen(p_topic)
    or exists (
      select from public.team_conversations c
      where c.member_lo = least(auth.uid(), public.channel_id(p_topic, 'inbox-'))
        and c.member_hi = greatest(auth.uid(), public.channel_id(p_topic, 'inbox-'))
    )
    or public.share_team_space(auth.uid(), public.channel_id(p_topic, 'inbox-'))
    or exists (
      select from public.team_conversations c
      where c.member_lo = least(auth.uid(), public.channel_id(p_topic, 'dm-call-ring-'))
        and c.member_hi = greatest(auth.uid(), public.channel_id(p_topic, 'dm-call-ring-'))
        and public.is_open_direct_chat(c.id)
    );
$$;

create policy "people listen to their own channels" on realtime.messages
  for select to authenticated
  using (public.can_listen((select realtime.topic())));

create policy "people send to those they talk with" on realtime.messages
  for insert to authenticated
  with check (public.can_send((select realtime.topic())));

revoke execute on function public.can_listen, public.can_send from public, anon;
grant execute on function public.can_listen, public.can_send to authenticated, service_role;
revoke execute on function public.channel_id, public.is_direct_chat_member from public, anon, authenticated;

-- While somebody hides that he is online, nothing is stored: others may read the column.
create function public.touch_my_last_seen() returns timestamptz
language plpgsql security definer set search_path = '' as $$
begin
  update public.profiles set last_seen_at = now() where id = auth.uid() and not hide_online;
  return now();
end
$$;

revoke execute on function public.touch_my_last_seen from public, anon;
grant execute on function public.touch_my_last_seen to authenticated;
