-- Whatever is written fills the disk, also in the place of something else, and thousands of short rows as a long one does.
create or replace function public.count_stored() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  -- Of what is shorter one in so many counts, for all of them.
  portion constant integer := 100000;
  size bigint;
begin
  if auth.uid() is null then return null; end if;
  select coalesce(sum(pg_column_size(n.*)), 0) into size from new_rows n;
  if size < random() * portion then return null; end if;
  delete from public.account_uses where ctid = any (array(
    select ctid from public.account_uses
    where user_id = auth.uid() and what = 'kilobytes' and hour < now() - interval '1 day' for update skip locked
  ));
  -- A row of its own each time: requests of one person would wait for each other, crosswise too.
  insert into public.account_uses (user_id, what, hour, times)
  values (auth.uid(), 'kilobytes', clock_timestamp(), greatest(size, portion) / 1024) on conflict do nothing;
  perform public.has_room_for_files();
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
      'create or replace trigger count_stored after insert on public.%I referencing new table as new_rows
       for each statement execute function public.count_stored()', name
    );
    execute format(
      'create trigger count_changed after update on public.%I referencing new table as new_rows
       for each statement execute function public.count_stored()', name
    );
  end loop;
end
$$;
