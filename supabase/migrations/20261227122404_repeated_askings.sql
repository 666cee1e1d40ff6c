-- Whoever was declined may ask again, but after longer and longer pauses. What was asked is kept apart: the requests
-- themselves go with their chat or membership, which either side can delete.

create table public.askings (
  -- A person or a space, and the same for who is asked.
  asker_id uuid not null,
  asked_id uuid not null,
  times integer not null,
  asked_at timestamptz not null,
  primary key (asker_id, asked_id)
);
alter table public.askings enable row level security;
revoke all on public.askings from anon, authenticated;

create function public.ask_once_more(p_asker_id uuid, p_asked_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  pauses constant interval[] := array['0', '1 day', '7 days', '30 days'];
begin
  insert into public.askings as known (asker_id, asked_id, times, asked_at) values (p_asker_id, p_asked_id, 1, now())
  on conflict (asker_id, asked_id) do update set times = known.times + 1, asked_at = now()
    where known.asked_at + pauses[least(known.times, 4)] <= now();
  if not found then raise exception 'Вы уже спрашивали и не получили согласия. Повторите позже.'; end if;
end
$$;

create function public.pace_requests_to_talk() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_op = 'INSERT' then perform public.ask_once_more(new.from_id, new.to_id);
  else delete from public.askings where asker_id = new.from_id and asked_id = new.to_id;
  end if;
  return new;
end
$$;
create trigger pace_requests before insert on public.direct_chat_requests
  for each row when (auth.uid() is not null) execute function public.pace_requests_to_talk();
create trigger forget_askings after update of status on public.direct_chat_requests
  for each row when (new.status = 'accepted') execute function public.pace_requests_to_talk();

create function public.pace_memberships() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.status = 'active' then
    delete from public.askings
    where (asker_id, asked_id) in ((new.workspace_id, new.member_id), (new.member_id, new.workspace_id));
  elsif new.status = 'applied' then perform public.ask_once_more(new.member_id, new.workspace_id);
  else perform public.ask_once_more(new.workspace_id, new.member_id);
  end if;
  return new;
end
$$;
create trigger pace_memberships before insert on public.team_members
  for each row when (auth.uid() is not null) execute function public.pace_memberships();
create trigger forget_askings after update of status on public.team_members
  for each row when (new.status = 'active') execute function public.pace_memberships();

-- Calls are known by the notices that ring.
create function public.pace_calls() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  of_minute integer;
  of_hour integer;
begin
  perform pg_advisory_xact_lock(hashtextextended(concat_ws('|', 'call', new.user_id, new.entity_id), 0));
  select count(*) filter (where created_at > clock_timestamp() - interval '1 minute'), count(*) into of_minute, of_hour
  from public.notifications
  where user_id = new.user_id and is_read in (true, false) and created_at > clock_timestamp() - interval '1 hour'
    and entity_id = new.entity_id and type = 'dm_call';
  if of_minute >= 5 or of_hour >= 20 then
    raise exception 'Вы звоните этому человеку слишком часто. Подождите немного.';
  end if;
  return new;
end
$$;
create trigger pace_calls before insert on public.notifications
  for each row when (new.type = 'dm_call') execute function public.pace_calls();

revoke execute on function
  public.ask_once_more, public.pace_requests_to_talk, public.pace_memberships, public.pace_calls
  from public, anon, authenticated;
