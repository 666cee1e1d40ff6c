-- A picture that replaces one of days ago counted as old: thousands of small ones, made large a day later, filled any disk.
create or replace function public.has_room(p_for_files boolean) returns boolean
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
    -- The smallest file takes a block of the disk, and its line here takes another.
    select updated_at as at, ((metadata ->> 'size')::numeric + 8192) / 1048576 as size from storage.objects
    where p_for_files and owner_id = auth.uid()::text and updated_at > now() - interval '1 day'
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

-- Whoever had stored thousands of files and deleted his account held up everybody: for each 500 of them, all were looked
-- for anew.
create or replace function public.files_to_remove() returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  removal public.file_removals;
  names text[];
  files jsonb := '[]';
begin
  for removal in select * from public.file_removals order by id loop
    names := array(select public.files_of_removal(removal) limit 500 - jsonb_array_length(files));
    if names = '{}' then
      delete from public.file_removals where id = removal.id;
    else
      files := files || (select jsonb_agg(jsonb_build_object('bucket', removal.bucket, 'name', name)) from unnest(names) name);
    end if;
    exit when jsonb_array_length(files) >= 500;
  end loop;
  return files;
end
$$;
