-- Half of a transfer whose account was deleted moves to another account, never to a debt, to goods or to nothing.
CREATE OR REPLACE FUNCTION public.change_other_half()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  is_of_debt constant boolean := new.half_of in ('payment', 'reduction');
  other public.inventory_events;
  item public.assets;
begin
  select * into other from public.inventory_events where id = new.other_half_id;
  if public.movement_effect(new.event_type, 1) <> public.movement_effect(old.event_type, 1)
    or (new.event_type <> old.event_type and new.event_type = 'written_off')
    or (new.asset_id is distinct from old.asset_id and (
      new.half_of not in ('transfer', 'payment') or new.asset_id = other.asset_id
      or not exists (select from public.assets where id = new.asset_id and kind = 'account')
    ))
  then
    raise exception 'Операция записана двумя частями, и так одну из них не изменить. Удалите операцию и запишите новую.';
  end if;

  if new.half_of = 'reduction' and abs(new.quantity_change) > abs(old.quantity_change) then
    select * into item from public.assets where id = new.asset_id;
    if item.quantity + abs(old.quantity_change) - abs(new.quantity_change) <= -0.005 then
      raise exception 'На «%» столько нет: операция осталась прежней.', item.name;
    end if;
  end if;
  select * into item from public.assets where id = other.asset_id;
  update public.inventory_events set
    quantity_change = case
      when new.quantity_change = old.quantity_change then quantity_change
      -- A debt falls no lower than zero.
      when new.half_of = 'payment' and item.id is not null then
        least(abs(new.quantity_change), greatest(item.quantity + abs(quantity_change), 0))
      else new.quantity_change
    end,
    source_location = case when new.source_location = old.source_location then source_location else new.source_location end,
    target_location = case
      when is_of_debt or new.target_location = old.target_location then target_location
      else new.target_location
    end,
    note = case
      when is_of_debt then note
      when new.note <> old.note then new.note
      -- Each half names the account of the other.
      else replace(
        replace(note, format('со счёта %s.', old.source_location), format('со счёта %s.', new.source_location)),
        format('на счёт %s.', old.target_location), format('на счёт %s.', new.target_location)
      )
    end
  where id = other.id;

  if abs(new.quantity_change) > abs(old.quantity_change) and exists (
    select from public.assets where id = item.id and quantity < 0 and quantity < item.quantity
  ) then
    raise exception 'На «%» столько нет: операция осталась прежней.', item.name;
  end if;
  return null;
end
$function$;
