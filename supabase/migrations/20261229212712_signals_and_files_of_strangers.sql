-- Whoever was refused, or still waits for an answer, sends the other's page no signals: they sound there.
create or replace function public.can_send(p_topic text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when p_topic like 'team-chat-%' or (p_topic like 'dm-call-%' and p_topic not like 'dm-call-ring-%') then
      public.can_listen(p_topic) and not exists (
        select from public.team_conversations
        where id = coalesce(public.channel_id(p_topic, 'team-chat-'), public.channel_id(p_topic, 'dm-call-'))
          and kind = 'direct' and not public.is_open_direct_chat(id)
      )
    when p_topic like 'inbox-%' or p_topic like 'dm-call-ring-%' then
      public.can_listen(p_topic)
      or (p_topic like 'inbox-%' and public.share_team_space(auth.uid(), public.channel_id(p_topic, 'inbox-')))
      or exists (
        select from public.team_conversations c
        cross join coalesce(public.channel_id(p_topic, 'inbox-'), public.channel_id(p_topic, 'dm-call-ring-')) as person
        where c.member_lo = least(auth.uid(), person) and c.member_hi = greatest(auth.uid(), person)
          and public.is_open_direct_chat(c.id)
      )
    else public.can_listen(p_topic)
  end;
$$;

-- Only the documents of a file's own space say something of it. Anybody may write its address into one of theirs.
create or replace function public.may_read_space_file(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select case
    when split_part(p_path, '/', 2) in ('chat', 'files') then public.is_workspace_member(space_id)
    else public.can_see_tab(space_id, 'documents') and (
      public.can_see_tab(space_id, 'analytics') or public.can_see_tab(space_id, 'resources')
      or not exists (
        select from public.documents
        where workspace_id = space_id and file_url = p_path and file_url <> '' and source_message like 'аналитика: %'
      )
    )
  end
  from public.uuid_or_null(split_part(p_path, '/', 1)) as space_id;
$$;
