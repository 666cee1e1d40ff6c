-- What an account uses of things that cost money or room, so that nobody spends without end for whoever runs the server.

create table public.account_uses (
  user_id uuid not null references auth.users on delete cascade,
  what text not null,
  hour timestamptz not null,
  times integer not null,
  primary key (user_id, what, hour)
);
alter table public.account_uses enable row level security;
revoke all on public.account_uses from anon, authenticated;

-- Counts one more use and answers whether it still fits. What was refused does not count.
create function public.count_use(p_user_id uuid, p_what text, p_hourly integer, p_daily integer) returns boolean
language plpgsql security definer set search_path = '' as $$
declare
  this_hour constant timestamptz := date_trunc('hour', now());
  fits boolean;
begin
  perform pg_advisory_xact_lock(hashtextextended(concat_ws('|', 'use', p_user_id, p_what), 0));
  delete from public.account_uses
  where user_id = p_user_id and what = p_what and hour <= this_hour - interval '1 day';
  select coalesce(sum(times), 0) < p_daily and coalesce(sum(times) filter (where hour = this_hour), 0) < p_hourly
  into fits from public.account_uses where user_id = p_user_id and what = p_what;
  if fits then
    insert into public.account_uses as known (user_id, what, hour, times) values (p_user_id, p_what, this_hour, 1)
    on conflict (user_id, what, hour) do update set times = known.times + 1;
  end if;
  return fits;
end
$$;

-- Files ------------------------------------------------------------------------------------------------------------
-- `file_limits` in `backend_settings`: megabytes of an hour and of a day.

create function public.has_room_for_files() returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  megabytes constant bigint[] := string_to_array(
    coalesce((select value from public.backend_settings where name = 'file_limits'), '2000/5000'), '/'
  );
  of_hour numeric;
  of_day numeric;
begin
  select coalesce(sum(size) filter (where created_at > now() - interval '1 hour'), 0), coalesce(sum(size), 0)
  into of_hour, of_day
  from (
    select created_at, (metadata ->> 'size')::numeric / 1048576 as size from storage.objects
    where owner_id = auth.uid()::text and created_at > now() - interval '1 day'
  ) as recent;
  if of_hour >= megabytes[1] or of_day >= megabytes[2] then
    raise exception 'Вы загрузили очень много файлов. Продолжите через час или завтра.';
  end if;
  return true;
end
$$;

create policy "nobody fills the storage" on storage.objects as restrictive
  for insert to authenticated with check ((select public.has_room_for_files()));

-- One file. A bucket that has a limit of its own keeps it.
update storage.buckets set file_size_limit = 100 * 1048576 where id = 'chat-attachments' and file_size_limit is null;

-- Devices ----------------------------------------------------------------------------------------------------------

create function public.keep_newest_devices() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.push_tokens where user_id = new.user_id and token in (
    select token from public.push_tokens where user_id = new.user_id order by updated_at desc, token offset 20
  );
  return null;
end
$$;
create trigger keep_newest_devices after insert or update of user_id on public.push_tokens
  for each row execute function public.keep_newest_devices();

revoke execute on function public.count_use, public.has_room_for_files, public.keep_newest_devices
  from public, anon, authenticated;
grant execute on function public.count_use to service_role;
grant execute on function public.has_room_for_files to authenticated;
