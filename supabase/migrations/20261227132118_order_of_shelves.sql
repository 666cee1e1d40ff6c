-- Where something stands is no change of what its card holds: whoever has the card open, or edited it offline, can save it
-- although a colleague has sorted the shelf or deleted the section.

drop trigger stamp_change on public.assets;
create trigger stamp_change before update of
  name, description, status, category, asset_type, quantity, min_quantity, unit, serial_number, serial_numbers, photo_url,
  is_archived, updated_at
  on public.assets for each row execute function public.stamp_change();

drop trigger stamp_change on public.asset_sections;
create trigger stamp_change before update of name, updated_at
  on public.asset_sections for each row execute function public.stamp_change();

-- Moves a section up or down among those that are shown, from where it stands now: every press counts, however fast they
-- follow each other. `p_shown` tells the order of equal numbers. Gives the sections as they stand then.
create function public.move_section(p_section_id uuid, p_shown uuid[], p_step integer)
returns setof public.asset_sections
language plpgsql set search_path = '' as $$
declare
  places uuid[];
  place integer;
begin
  perform from public.asset_sections where id = any (p_shown) order by id for no key update;
  places := array(
    select id from public.asset_sections where id = any (p_shown) order by sort_order, array_position(p_shown, id)
  );
  place := array_position(places, p_section_id) + p_step;
  if place is null then raise exception 'Раздел не обновился — проверьте имя.'; end if;
  if place between 1 and cardinality(places) then
    places := array_remove(places, p_section_id);
    places := places[:place - 1] || p_section_id || places[place:];
  end if;
  update public.asset_sections set sort_order = array_position(places, id) - 1
  where id = any (places) and sort_order <> array_position(places, id) - 1;
  return query select * from public.asset_sections where id = any (places);
end
$$;

revoke execute on function public.move_section from public, anon;
grant execute on function public.move_section to authenticated;
