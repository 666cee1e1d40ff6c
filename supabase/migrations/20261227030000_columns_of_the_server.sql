-- Two columns are the database's own notes: which item a movement had, and how a balance was corrected. Whatever is sent
-- for them is ignored: with the first, people without a right to the money could add income to it, and a list that is
-- none stopped the reports of the whole space.

create function public.keep_item_of_movement() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.deleted_item := case when tg_op = 'UPDATE' then old.deleted_item end;
  return new;
end
$$;

-- The deletion of the item writes it, from the item's own trigger.
create trigger keep_item before insert or update of deleted_item on public.inventory_events
  for each row when (pg_trigger_depth() = 0) execute function public.keep_item_of_movement();

create function public.begin_corrections() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.corrections := '[]';
  return new;
end
$$;

create trigger begin_corrections before insert on public.assets
  for each row when (new.corrections <> '[]') execute function public.begin_corrections();

revoke execute on function public.keep_item_of_movement, public.begin_corrections from public, anon, authenticated;
