-- A repeated request may arrive while the first is still being written, and then did not see its lines and notices yet.
-- It waits for them now. Only a repetition has the same key, and takes its locks in the same order.
create or replace function public.drop_repeated_line() returns trigger
language plpgsql set search_path = '' as $$
begin
  perform pg_advisory_xact_lock(
    hashtextextended(concat_ws('|', 'line', new.user_id, new.entity_id, new.action, new.title), 0)
  );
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

create or replace function public.drop_repeated_notice() returns trigger
language plpgsql set search_path = '' as $$
begin
  perform pg_advisory_xact_lock(
    hashtextextended(concat_ws('|', 'notice', auth.uid(), new.entity_id, new.title, new.body), 0)
  );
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
