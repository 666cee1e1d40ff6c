-- Screens write people by the surname with initials, and so do the messages that they send.
create function public.is_name_of(p_user_id uuid, p_name text) returns boolean
language plpgsql stable security definer set search_path = '' as $$
declare
  words constant text[] := regexp_split_to_array(trim(public.fold_text(p_name)), '\s+');
  person public.profiles;
  own text[];
begin
  if p_name = public.shown_name(p_user_id) then return true; end if;
  select * into person from public.profiles where id = p_user_id;
  if person.use_nickname and trim(person.nickname) <> '' then return false; end if;
  own := regexp_split_to_array(trim(public.fold_text(person.full_name)), '\s+');
  return coalesce(words[1] = any (own) and words[1] <> '' and not exists (
    select from unnest(words[2:]) as initial
    where initial !~ '^.[.]$' or left(initial, 1) not in (select left(word, 1) from unnest(own) as word)
  ), false);
end
$$;

create or replace function public.keep_to_own_words() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  sent jsonb;
  known jsonb;
  said jsonb;
  quote jsonb;
begin
  -- Refused by the access rules.
  if new.nonce <> 'plain' then return new; end if;
  sent := new.ciphertext;
  said := sent - array['reactions', 'opEventId', 'hockeyInvite', 'unavailable'];

  if tg_op = 'INSERT' then
    if not public.is_name_of(new.author_id, new.author_name) then
      new.author_name := public.shown_name(new.author_id);
    end if;
    if sent ? 'replyTo' then
      quote := public.true_quote(sent -> 'replyTo', new.conversation_id);
      said := case when quote is null then said - 'replyTo' else jsonb_set(said, '{replyTo}', quote) end;
    end if;
    if sent ? 'forwardFrom' then said := jsonb_set(said, '{forwardFrom}', public.true_origin(sent)); end if;
  else
    known := case old.nonce when 'plain' then old.ciphertext else '{}' end;
    said := said - array['replyTo', 'forwardFrom', 'callEvent'] || (
      select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(known)
      where key = 'reactions' or (key in ('replyTo', 'forwardFrom') and sent ? key)
    );
    -- Whoever has read a message sees that it is another one now.
    new.edited_at := case when said = known then old.edited_at else now() end;
  end if;
  if said <> sent then new.ciphertext := said; end if;
  return new;
end
$$;

revoke execute on function public.is_name_of from public, anon, authenticated;
