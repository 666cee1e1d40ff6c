-- Nobody puts words beside another person's face. The application of whoever writes a message also sends its author's
-- name, whom it quotes and forwards, and its reactions: here the server says all that from what it knows.

-- What the caller may read in a conversation.
create function public.readable_message(p_message_id text) returns public.team_chat_messages
language sql stable security definer set search_path = '' as $$
  select m from public.team_chat_messages m
  where m.id = public.uuid_or_null(p_message_id)
    and m.created_at > (public.my_chat_history() ->> m.conversation_id::text)::timestamptz;
$$;

-- Null for a message that the conversation doesn't have. What a quoted message without words is called stands in the
-- writer's language.
create function public.true_quote(p_quote jsonb, p_conversation_id uuid) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  quoted constant public.team_chat_messages := public.readable_message(p_quote ->> 'id');
  body constant jsonb := case quoted.nonce when 'plain' then quoted.ciphertext end;
  labels constant text[] := array['📎 Вложение', '📎 Attachment', '📹 Кружок', '📹 Video note'];
begin
  if quoted.conversation_id is distinct from p_conversation_id then return null; end if;
  return p_quote || jsonb_build_object('authorName', quoted.author_name, 'text', case
    when quoted.nonce in ('deleted', 'burned') then ''
    when body is null then 'Зашифровано'
    when p_quote ->> 'text' = any (labels) and body -> 'attachments' <> '[]' then p_quote ->> 'text'
    when body ->> 'text' = '' then labels[1]
    else left(body ->> 'text', 300)
  end);
end
$$;

-- Names and sizes, as the storage knows them.
create function public.files_of_body(p_body jsonb) returns jsonb
language sql stable security definer set search_path = '' as $$
  select coalesce(jsonb_agg(jsonb_build_array(file ->> 'name', (
    select o.metadata -> 'size' from storage.objects o
    where o.bucket_id = 'chat-attachments' and o.name = file ->> 'path'
  )) order by place), '[]')
  from jsonb_array_elements(p_body -> 'attachments') with ordinality as files (file, place);
$$;

-- A forwarded message names its author when it holds what he wrote, and he lets his messages be passed on.
create function public.true_origin(p_body jsonb) returns jsonb
language plpgsql stable security definer set search_path = '' as $$
declare
  original constant public.team_chat_messages := public.readable_message(p_body #>> '{forwardFrom,originalId}');
  body constant jsonb := case original.nonce when 'plain' then original.ciphertext end;
begin
  if body -> 'text' = p_body -> 'text' and public.files_of_body(body) = public.files_of_body(p_body)
    and not exists (select from public.profiles where id = original.author_id and block_chat_share)
  then
    return jsonb_build_object('authorName', original.author_name, 'originalId', original.id);
  end if;
  return '{"authorName": "Скрытый аккаунт", "hidden": true}';
end
$$;

create function public.keep_to_own_words() returns trigger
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
    new.author_name := public.shown_name(new.author_id);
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

-- The server's own procedures write messages, too.
create trigger keep_to_own_words before insert or update on public.team_chat_messages
  for each row when (current_user = 'authenticated') execute function public.keep_to_own_words();

revoke execute on function
  public.readable_message, public.true_quote, public.files_of_body, public.true_origin, public.keep_to_own_words
  from public, anon, authenticated;
