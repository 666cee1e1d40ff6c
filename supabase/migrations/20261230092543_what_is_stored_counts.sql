-- Texts fill the disk as files do, and count with them: also those that a short request makes, such as the version that a
-- renamed document leaves, or the repeat of a long task. Whoever has uploaded many files goes on
-- writing all the same.
create function public.has_room(p_for_files boolean) returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  megabytes constant bigint[] := string_to_array(
    coalesce((select value from public.backend_settings where name = 'file_limits'), '2000/5000'), '/'
  );
  of_hour numeric;
  of_day numeric;
begin
  select coalesce(sum(size) filter (where at > now() - interval '1 hour'), 0), coalesce(sum(size), 0)
  into of_hour, of_day
  from (
    select created_at as at, (metadata ->> 'size')::numeric / 1048576 as size from storage.objects
    where p_for_files and owner_id = auth.uid()::text and created_at > now() - interval '1 day'
    union all
    select hour, times / 1024.0 from public.account_uses
    where user_id = auth.uid() and what = 'kilobytes' and hour > now() - interval '1 day'
  ) as recent;
  if of_hour >= megabytes[1] or of_day >= megabytes[2] then
    raise exception 'Вы загрузили очень много файлов. Продолжите через час или завтра.';
  end if;
  return true;
end
$$;

create function public.count_bytes(p_size numeric) returns void
language plpgsql security definer set search_path = '' as $$
declare
  -- Of what is shorter one in so many counts, for all of them.
  portion constant integer := 100000;
begin
  if abs(p_size) < random() * portion or not exists (select from auth.users where id = auth.uid()) then return; end if;
  delete from public.account_uses where ctid = any (array(
    select ctid from public.account_uses
    where user_id = auth.uid() and what = 'kilobytes' and hour < now() - interval '1 day' for update skip locked
  ));
  -- A row for each moment: in one for the whole hour, requests of one person would wait for each other, crosswise too.
  insert into public.account_uses as known (user_id, what, hour, times)
  values (auth.uid(), 'kilobytes', clock_timestamp(), sign(p_size) * greatest(abs(p_size), portion) / 1024)
  on conflict (user_id, what, hour) do update set times = known.times + excluded.times;
  perform public.has_room(false);
end
$$;

-- What takes the place of something else, such as each save of a long document, fills the disk until the next vacuum only.
create function public.count_stored() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.count_bytes(
    (select coalesce(sum(pg_column_size(n.*)), 0) from new_rows n) * case tg_op when 'INSERT' then 1 else 0.1 end
  );
  return null;
end
$$;

do $$
declare
  name text;
begin
  for name in
    select relname from pg_class
    where relnamespace = 'public'::regnamespace and relkind = 'r' and relname <> 'account_uses'
  loop
    execute format(
      'create trigger count_stored after insert on public.%I referencing new table as new_rows
       for each statement execute function public.count_stored()', name
    );
    execute format(
      'create trigger count_changed after update on public.%I referencing new table as new_rows
       for each statement execute function public.count_stored()', name
    );
  end loop;
end
$$;

create or replace function public.has_room_for_files() returns boolean
language sql stable security definer set search_path = '' as $$ select public.has_room(true) $$;

-- A document keeps as many earlier versions as have room. Then the one goes whose neighbours are closest in time, so that
-- many small changes in an hour leave last month's version where it is.
create function public.thin_versions(p_document_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  room constant bigint := 20 * 1048576;
  closest record;
begin
  while (
    select sum(pg_column_size(snapshot)) from public.document_versions where document_id = p_document_id
  ) > room loop
    select id, pg_column_size(snapshot) as size, lead(created_at) over in_order - lag(created_at) over in_order as gap
    into closest from public.document_versions where document_id = p_document_id
    window in_order as (order by created_at, id)
    order by gap limit 1;
    exit when closest.gap is null;
    delete from public.document_versions where id = closest.id;
    perform public.count_bytes(-0.9 * closest.size);
  end loop;
end
$$;

CREATE OR REPLACE FUNCTION public.keep_version()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.document_versions (document_id, workspace_id, snapshot)
  values (
    old.id, old.workspace_id,
    jsonb_build_object(
      'title', old.title, 'subtitle', old.subtitle, 'content', old.content, 'format', old.format,
      'file_url', old.file_url, 'file_size', old.file_size
    )
  );
  -- Thousands of versions of a short one have room.
  if pg_column_size(old.content) > 10000 then perform public.thin_versions(old.id); end if;
  return null;
end
$function$;

revoke execute on function public.has_room, public.count_bytes, public.count_stored, public.thin_versions
  from public, anon, authenticated;
