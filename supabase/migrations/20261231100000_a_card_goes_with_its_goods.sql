-- Goods count on the shelf of their card. When all of them are moved to a shelf that has no card of theirs, the card goes
-- along; it comes back with the movement, unless somebody has put it elsewhere since.
create function public.carry_card(p_item_id uuid, p_quantity numeric, p_to text, p_from text default null)
returns void language sql security definer set search_path = '' as $$
  update public.assets card set section_id = shelf.id
  from public.asset_sections shelf
  where card.id = p_item_id and card.kind = 'goods' and card.quantity > 0 and card.quantity <= p_quantity
    and shelf.workspace_id = card.workspace_id and lower(shelf.name) = lower(p_to)
    and shelf.id is distinct from card.section_id
    and (p_from is null or exists (
      select from public.asset_sections where id = card.section_id and lower(name) = lower(p_from)
    ))
    and not exists (
      select from public.assets other where other.section_id = shelf.id and lower(other.name) = lower(card.name)
    )
$$;

create function public.carry_cards()
returns trigger language plpgsql security definer set search_path = '' as $$
begin
  if tg_op <> 'INSERT' and old.event_type = 'transferred' then
    perform public.carry_card(old.asset_id, old.quantity_change, old.source_location, old.target_location);
  end if;
  if tg_op <> 'DELETE' and new.event_type = 'transferred' then
    perform public.carry_card(new.asset_id, new.quantity_change, new.target_location);
  end if;
  return null;
end
$$;
revoke execute on function public.carry_card, public.carry_cards from public, anon, authenticated;

create trigger carry_new after insert on public.inventory_events for each row when (new.event_type = 'transferred')
  execute function public.carry_cards();
create trigger carry_deleted after delete on public.inventory_events for each row when (old.event_type = 'transferred')
  execute function public.carry_cards();
create trigger carry_changed
  after update of asset_id, event_type, quantity_change, source_location, target_location on public.inventory_events
  for each row when (new.asset_id is not null and 'transferred' in (old.event_type, new.event_type))
  execute function public.carry_cards();
