-- Most movements have no card, and none is worded for them.
create or replace function public.renew_card_of_movement() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  corrector constant uuid := coalesce(auth.uid(), new.user_id);
  card text;
begin
  if not exists (select from public.team_chat_messages where movement_id = new.id) then return null; end if;
  card := public.card_of_movement(new);
  if card is null then return null; end if;
  update public.team_chat_messages
  set ciphertext = public.body_of_card(card, new.id), edited_at = now(), author_id = corrector,
    author_name = public.shown_name(corrector)
  where movement_id = new.id and case nonce when 'plain' then ciphertext::jsonb ->> 'text' end <> card;
  return null;
end
$$;
