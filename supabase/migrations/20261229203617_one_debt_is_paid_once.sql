-- Whoever pays a debt may not know yet that somebody else has paid it: two phones at once, or a queue that was offline.
-- Less than half a kopeck is owed to nobody, which payments in another currency may leave.
create or replace function public.balance_new_movements() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  owed_before numeric;
begin
  perform public.shift_balances(
    array_agg(asset_id), array_agg(public.movement_effect(event_type, quantity_change)), max(created_at)
  )
  from new_rows where asset_id is not null and quantity_change <> 0;

  select debt.quantity - sum(public.movement_effect(event_type, quantity_change)) into owed_before
  from new_rows join public.assets debt on debt.id = asset_id
  where debt.kind = 'debt' and debt.quantity <= -0.005
  group by debt.id having sum(public.movement_effect(event_type, quantity_change)) < 0
  limit 1;
  if owed_before >= 0.005 then raise exception 'Долг уже погашен частично. Обновите данные перед оплатой.'; end if;
  if found then raise exception 'Долг уже погашен. Обновите данные перед оплатой.'; end if;
  return null;
end
$$;
