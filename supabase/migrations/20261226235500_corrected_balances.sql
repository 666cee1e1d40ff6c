-- A balance that somebody sets by hand leaves no movement. What it changed is kept with the item: without it, a
-- stocktake in December would change what the stock and the accounts were at the end of October.
alter table public.assets add column corrections jsonb not null default '[]';

create function public.keep_correction() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.corrections := old.corrections;
  -- What a movement does to its item arrives from the movement's own trigger.
  if new.quantity <> old.quantity and pg_trigger_depth() = 1 then
    new.corrections := old.corrections
      || jsonb_build_object('at', clock_timestamp(), 'change', new.quantity - old.quantity);
  end if;
  return new;
end
$$;

create trigger keep_correction before update on public.assets for each row
  when (new.quantity <> old.quantity or new.corrections <> old.corrections) execute function public.keep_correction();

revoke execute on function public.keep_correction from public, anon, authenticated;
