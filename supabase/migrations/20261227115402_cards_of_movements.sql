-- The team's chat hears of a movement by a card. The server writes it from the movement and keeps it true: a card that
-- an application writes could say anything in the name of whoever made the movement.

alter table public.team_chat_messages add column movement_id uuid;
create unique index one_card_per_movement on public.team_chat_messages (movement_id) where movement_id is not null;

update public.team_chat_messages m set movement_id = card.movement_id
from (
  select distinct on (e.id) e.id as movement_id, posted.id
  from (
    select id, workspace_id, author_id, created_at,
      case when nonce = 'plain' then public.uuid_or_null(ciphertext::jsonb ->> 'opEventId') end as movement_id
    from public.team_chat_messages where ciphertext like '%"opEventId"%'
  ) as posted
  join public.inventory_events e
    on e.id = posted.movement_id and e.workspace_id = posted.workspace_id and e.user_id = posted.author_id
  order by e.id, posted.created_at desc
) as card
where m.id = card.id;

-- The same words as in src/core/text/adultContent.ts.
create function public.has_adult_content(p_text text) returns boolean
language sql immutable set search_path = '' as $$
  select public.fold_text(p_text) ~ any (array[
    '18\+|nsfw|(^|[^а-яa-z0-9])(porn|erotic|nudes?(?![а-яa-z0-9])|naked|lingerie|fetish|bdsm|(xxx|sex)(?![а-яa-z0-9]))',
    '(^|[^а-яa-z0-9])(секс(?!т)|эроти|порно|интимн|бдсм|фетиш|сперм|мастурб|дроч|минет(?![а-яa-z0-9])|оралк|чулочк|в\s+чулках)',
    '(^|[^а-яa-z0-9])(нагот[аыуе]|наготой|нюд(с|сы)?|сися|киск[аиу]|жоп[ауы]|попк[аиу]|конча|анал(ом|ьн[а-яa-z0-9]{1,3})?)(?![а-яa-z0-9])',
    '(^|[^а-яa-z0-9])(сиськ|трах([ан]|(?![а-яa-z0-9])))|хуй|пизд',
    '(^|[^а-яa-z0-9])гол(ая|ый|ые)\s+(девушк|девочк|женщин|мужчин|парн|фото|тел)',
    '(^|[^а-яa-z0-9])член[ауие]?([\s,.!?]|$)(?!\s?(команд|семь|бригад|коллектив|экипаж|правлен|совет|комисси|клуб|союз|сро|жюри|групп|кооператив))'
  ]);
$$;

create function public.movement_label(p_event_type text) returns text
language sql immutable set search_path = '' as $$
  select case p_event_type
    when 'received' then 'Приход' when 'incoming' then 'Приход' when 'check_in' then 'Приёмка'
    when 'returned' then 'Возврат' when 'issued' then 'Выдача' when 'consumed' then 'Расход'
    when 'transferred' then 'Перемещение' when 'written_off' then 'Списание' when 'audited' then 'Инвентаризация'
    else 'Движение'
  end;
$$;

-- As the screens read it (src/core/records/cardText.ts). Null for one that has no place in a chat.
create function public.card_of_movement(p_movement public.inventory_events) returns text
language plpgsql stable set search_path = '' as $$
declare
  item public.assets;
  effect numeric := public.movement_effect(p_movement.event_type, p_movement.quantity_change);
  card text;
begin
  select * into item from public.assets where id = p_movement.asset_id;
  select string_agg(left(regexp_replace(replace(line, '[[', '['), '\s+', ' ', 'g'), 200), E'\n') into card
  from unnest(array[
    'Операция · ' || public.movement_label(p_movement.event_type),
    format(
      '%s%s %s · %s',
      case when effect < 0 then '−' when effect > 0 then '+' end,
      trim_scale(abs(p_movement.quantity_change)),
      -- Money is kept in roubles, whatever the unit of the account.
      case when public.is_money_unit(item.unit) then '₽' else coalesce(nullif(trim(item.unit), ''), 'шт') end,
      coalesce(item.name, nullif(trim(p_movement.asset_name), ''), 'позиция')
    ),
    nullif(concat_ws(
      ' → ', nullif(trim(p_movement.source_location), ''),
      case when p_movement.event_type <> 'written_off' then nullif(trim(p_movement.target_location), '') end
    ), '')
  ]) as line;
  return case when not public.has_adult_content(card) then format(E'%s\n[[open:event:%s]]', card, p_movement.id) end;
end
$$;

create function public.body_of_card(p_text text, p_movement_id uuid) returns text
language sql immutable set search_path = '' as $$
  select jsonb_build_object('text', p_text, 'attachments', '[]'::jsonb, 'opEventId', p_movement_id);
$$;

create function public.post_card_of_movement() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  card constant text := public.card_of_movement(new);
  chat_id uuid;
begin
  if card is null or not exists (select from public.workspaces where id = new.workspace_id and type = 'team') then
    return null;
  end if;
  insert into public.team_conversations (kind, workspace_id) values ('team', new.workspace_id) on conflict do nothing;
  select id into chat_id from public.team_conversations where workspace_id = new.workspace_id and kind = 'team';
  insert into public.team_chat_messages
    (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, movement_id)
  values (
    chat_id, new.workspace_id, new.user_id, public.shown_name(new.user_id), public.body_of_card(card, new.id), 'plain',
    new.id
  )
  on conflict do nothing;
  return null;
end
$$;

create trigger post_card after insert on public.inventory_events
  for each row when (not new.silent and new.user_id is not null) execute function public.post_card_of_movement();

-- A corrected card speaks for whoever has corrected the movement.
create function public.renew_card_of_movement() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  card constant text := public.card_of_movement(new);
  corrector constant uuid := coalesce(auth.uid(), new.user_id);
begin
  if card is null then return null; end if;
  update public.team_chat_messages
  set ciphertext = public.body_of_card(card, new.id), edited_at = now(), author_id = corrector,
    author_name = public.shown_name(corrector)
  where movement_id = new.id and case nonce when 'plain' then ciphertext::jsonb ->> 'text' end <> card;
  return null;
end
$$;

-- What happens to its item later is no correction of a movement.
create trigger renew_card after update on public.inventory_events
  for each row when (pg_trigger_depth() = 0) execute function public.renew_card_of_movement();

-- Older pages still post and edit cards themselves. Theirs is the one that stands there already.
create function public.keep_card_of_movement() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if tg_op = 'UPDATE' then return old; end if;
  if new.nonce = 'plain' and exists (
    select from public.team_chat_messages
    where movement_id = public.uuid_or_null(new.ciphertext::jsonb ->> 'opEventId')
      and conversation_id = new.conversation_id
  ) then
    return null;
  end if;
  return new;
end
$$;

-- Before `keep_to_own_words`, which takes the mark of a movement away.
create trigger keep_card before insert on public.team_chat_messages
  for each row when (current_user = 'authenticated' and new.ciphertext like '%"opEventId"%')
  execute function public.keep_card_of_movement();
create trigger keep_written_card before update on public.team_chat_messages
  for each row when (current_user = 'authenticated' and old.movement_id is not null)
  execute function public.keep_card_of_movement();

drop policy "authors edit, editors also the cards of movements" on public.team_chat_messages;
create policy "authors edit their messages" on public.team_chat_messages
  for update to authenticated
  using (
    author_id = (select auth.uid())
    and nonce not in ('deleted', 'burned')
    and call_event_id is null
    and public.is_conversation_member(conversation_id)
  )
  with check (nonce = 'plain');

create or replace function public.check_chat_message() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if new.nonce = 'plain' and not public.is_chat_body(new.ciphertext) then
    raise exception 'Сообщение повреждено. Напишите его ещё раз.';
  end if;
  return new;
end
$$;
drop function public.announced_movement;

revoke execute on function
  public.has_adult_content, public.movement_label, public.card_of_movement, public.body_of_card,
  public.post_card_of_movement, public.renew_card_of_movement, public.keep_card_of_movement
  from public, anon, authenticated;
