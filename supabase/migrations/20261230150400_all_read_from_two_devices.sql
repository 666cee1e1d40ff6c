-- Two devices of one person that marked everything read at the same moment waited for each other, until the database
-- refused one of them. What the other is marking needs no second mark.
create or replace function public.vudo_all_my_notifications_read()
returns void language plpgsql security definer set search_path = '' as $$
declare
  told constant integer := 1000;
  since constant timestamptz := (
    select created_at from public.notifications where user_id = auth.uid() and not is_read
    order by created_at desc offset told limit 1
  );
begin
  if since is not null and public.pause_triggers() then
    update public.notifications set is_read = true where user_id = auth.uid() and not is_read and created_at <= since;
    perform public.resume_triggers();
  end if;
  update public.notifications set is_read = true where id in (
    select id from public.notifications where user_id = auth.uid() and not is_read for no key update skip locked
  );
end
$$;
