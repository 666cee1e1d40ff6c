-- Of two counts of an item the one that was told last holds, whenever each is confirmed. Whoever only writes a balance tells
-- it at that moment.
alter table public.assets add column told_at timestamptz;

create function public.stamp_count()
returns trigger language plpgsql set search_path = '' as $$
begin
  new.told_at := case
    -- What a movement does to its item arrives from the movement's own trigger.
    when pg_trigger_depth() > 1 then old.told_at
    when new.told_at is distinct from old.told_at then least(new.told_at, clock_timestamp())
    else clock_timestamp()
  end;
  return new;
end
$$;
revoke execute on function public.stamp_count from public, anon, authenticated;

create trigger stamp_count before update on public.assets for each row
when (new.quantity <> old.quantity or new.told_at is distinct from old.told_at)
execute function public.stamp_count();
