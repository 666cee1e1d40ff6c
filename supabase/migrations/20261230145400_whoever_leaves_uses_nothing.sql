-- Deleting an account changes rows of others. Now and then that counted for the account, which was gone, and nothing was
-- deleted.
create or replace function public.count_bytes(p_size numeric)
returns void language plpgsql security definer set search_path = '' as $$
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
