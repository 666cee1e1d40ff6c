-- A browser sends a request again by itself when a connection that it had kept open breaks before the answer. Records
-- are known by their ids; lines of the history and notices that clients ask for have none, and stood there twice.
create function public.drop_repeated_line() returns trigger
language plpgsql set search_path = '' as $$
begin
  if exists (
    select from public.activity_log
    where entity_type = new.entity_type and entity_id = new.entity_id and user_id = new.user_id
      and action = new.action and title = new.title and details = new.details
      and created_at > clock_timestamp() - interval '2 seconds'
  ) then
    return null;
  end if;
  return new;
end
$$;

create trigger drop_repeated_line before insert on public.activity_log
  for each row execute function public.drop_repeated_line();

create function public.drop_repeated_notice() returns trigger
language plpgsql set search_path = '' as $$
begin
  if exists (
    select from public.notifications
    where entity_id = new.entity_id and not is_read and user_id = new.user_id
      and type = new.type and title = new.title and body = new.body
      and created_at > clock_timestamp() - interval '2 seconds'
  ) then
    return null;
  end if;
  return new;
end
$$;

create trigger drop_repeated_notice before insert on public.notifications
  for each row when (new.type = 'task') execute function public.drop_repeated_notice();

revoke execute on function public.drop_repeated_line, public.drop_repeated_notice from public, anon, authenticated;
