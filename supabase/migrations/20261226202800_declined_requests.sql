-- Whether the other side has declined the caller's request to talk, so that nothing the caller writes would be taken.
create function public.is_chat_declined(p_conversation_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select coalesce((
    select r.status = 'rejected' and r.from_id = auth.uid() and not public.share_team_space(r.from_id, r.to_id)
    from public.direct_chat_requests r
    where r.conversation_id = p_conversation_id order by r.created_at desc limit 1
  ), false)
$$;

revoke execute on function public.is_chat_declined from public, anon;
grant execute on function public.is_chat_declined to authenticated;
