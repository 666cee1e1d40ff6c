-- A balance that somebody sets by hand leaves no movement. What it changed is kept with the item: without it, a
-- stocktake in December would change what the stock and the accounts were at the end of October.
alter table public.assets add column corrections jsonb not null default '[]';

-- One entry a day is enough for the balances of past days, and an exchange may correct thousands of items every night.
create function public.keep_correction() returns trigger
language plpgsql set search_path = '' as $$
declare
  latest constant jsonb := old.corrections -> -1;
  today constant timestamptz := date_trunc('day', clock_timestamp(), 'Europe/Moscow');
  change numeric := new.quantity - old.quantity;
begin
  new.corrections := old.corrections;
  -- What a movement does to its item arrives from the movement's own trigger.
  if change = 0 or pg_trigger_depth() > 1 then return new; end if;
  if (latest ->> 'at')::timestamptz >= today then
    new.corrections := new.corrections - -1;
    change := change + (latest ->> 'change')::numeric;
  end if;
  if change <> 0 then
    new.corrections := new.corrections || jsonb_build_object('at', clock_timestamp(), 'change', change);
  end if;
  return new;
end
$$;

create trigger keep_correction before update on public.assets for each row
  when (new.quantity <> old.quantity or new.corrections <> old.corrections) execute function public.keep_correction();

revoke execute on function public.keep_correction from public, anon, authenticated;
