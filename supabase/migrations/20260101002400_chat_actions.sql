-- What people do with messages that are there: remove, react, open what vanishes, read.

create function public.hide_team_chat_messages(p_message_ids uuid[]) returns void
language sql security definer set search_path = '' as $$
  insert into public.chat_message_hides (user_id, message_id)
  select auth.uid(), m.id from public.team_chat_messages m
  where m.id = any (p_message_ids) and public.is_conversation_member(m.conversation_id)
  on conflict do nothing;
$$;

-- For everybody. The text goes for good: lists show previews, and notices hold it too.
create function public.soft_delete_team_chat_messages(p_message_ids uuid[]) returns void
language plpgsql security definer set search_path = '' as $$
declare
  message public.team_chat_messages;
begin
  if (
    select count(*) from public.team_chat_messages
    where id = any (p_message_ids) and author_id = auth.uid() and call_event_id is null
  ) < (select count(distinct id) from unnest(p_message_ids) id) then
    raise exception 'Сообщения нельзя удалять';
  end if;
  perform public.lock_conversation(chat_id) from (
    select distinct conversation_id as chat_id from public.team_chat_messages where id = any (p_message_ids) order by 1
  ) as chats;
  for message in
    select * from public.team_chat_messages where id = any (p_message_ids) and deleted_at is null
    order by id for no key update
  loop
    perform public.require_conversation(message.conversation_id);
    perform public.remove_chat_files(message);
    update public.team_chat_messages set deleted_at = now(), nonce = 'deleted', ciphertext = '', notify_preview = null
    where id = message.id;
    delete from public.notifications
    where user_id in (select public.conversation_people(message.conversation_id)) and is_read in (true, false)
      and created_at = message.created_at and entity_id = message.conversation_id;
    perform public.touch_conversation(message.conversation_id);
  end loop;
end
$$;

create function public.soft_delete_team_chat_message(p_message_id uuid) returns void
language sql security definer set search_path = '' as $$
  select public.soft_delete_team_chat_messages(array[p_message_id]);
$$;

-- Finds a message for the procedures below and locks it, so that two people cannot act on the same old state.
create function public.take_chat_message(p_message_id uuid) returns public.team_chat_messages
language plpgsql security definer set search_path = '' as $$
declare
  message public.team_chat_messages;
begin
  select * into message from public.team_chat_messages where id = p_message_id;
  perform public.require_conversation(message.conversation_id);
  perform public.lock_conversation(message.conversation_id);
  select * into message from public.team_chat_messages where id = p_message_id for no key update;
  return message;
end
$$;

create function public.toggle_team_chat_reaction(p_message_id uuid, p_emoji text) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
  me text := auth.uid();
  all_reactions jsonb;
  people jsonb;
begin
  if message.nonce in ('deleted', 'burned') then raise exception 'Сообщение удалено.'; end if;
  if coalesce(p_emoji, '') = '' then raise exception 'Выберите реакцию.'; end if;
  -- Older clients kept reactions in the body.
  all_reactions := coalesce(
    message.reactions,
    case message.nonce when 'plain' then nullif(message.ciphertext::jsonb -> 'reactions', 'null') end,
    '{}'
  );
  people := coalesce(all_reactions -> p_emoji, '[]');
  people := case when people ? me then people - me else people || to_jsonb(me) end;
  all_reactions := all_reactions - p_emoji;
  if people <> '[]' then all_reactions := all_reactions || jsonb_build_object(p_emoji, people); end if;
  update public.team_chat_messages set reactions = all_reactions where id = p_message_id;
  return all_reactions;
end
$$;

-- Photos and videos that vanish ------------------------------------------------------------------------------------

-- The first person to open one starts its time, in a team chat for everybody.
create function public.begin_ephemeral_chat_media(p_message_id uuid) returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
  first_open boolean := message.ephemeral_opened_at is null;
begin
  if message.ephemeral_mode is null or message.author_id = auth.uid() or message.nonce = 'deleted' then
    raise exception 'Это вложение нельзя открыть.';
  end if;
  if first_open then
    update public.team_chat_messages
    set ephemeral_opened_at = now(), ephemeral_opened_by = auth.uid(),
      ephemeral_expires_at =
        case ephemeral_mode when 'timed' then now() + ephemeral_ttl_seconds * interval '1 second' end
    where id = p_message_id returning * into message;
  end if;
  return jsonb_build_object(
    'opened_at', message.ephemeral_opened_at, 'expires_at', message.ephemeral_expires_at,
    'consumed_at', message.ephemeral_consumed_at, 'first_open', first_open
  );
end
$$;

create function public.consume_ephemeral_chat_media(p_message_id uuid) returns public.team_chat_messages
language plpgsql security definer set search_path = '' as $$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
begin
  if message.ephemeral_opened_at is null or message.author_id = auth.uid() then
    raise exception 'Это вложение ещё не открывали.';
  end if;
  if message.ephemeral_consumed_at is null and message.nonce <> 'deleted' then
    perform public.remove_chat_files(message);
    update public.team_chat_messages
    set ephemeral_consumed_at = now(), nonce = 'burned', ciphertext = '', notify_preview = null
    where id = p_message_id returning * into message;
    perform public.touch_conversation(message.conversation_id);
  end if;
  return message;
end
$$;

-- Read marks -------------------------------------------------------------------------------------------------------

-- Up to the given message and no further: what arrives meanwhile stays unread.
create function public.vudo_conversation_read(p_conversation_id uuid, p_message_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  read_until timestamptz := now();
begin
  perform public.require_conversation(p_conversation_id);
  if p_message_id is not null then
    select created_at into read_until from public.team_chat_messages
    where id = p_message_id and conversation_id = p_conversation_id;
    if not found then return; end if;
  end if;
  insert into public.conversation_reads as mine (user_id, conversation_id, last_read_at, last_read_message_id)
  values (auth.uid(), p_conversation_id, read_until, p_message_id)
  on conflict (user_id, conversation_id) do update
    set last_read_at = excluded.last_read_at, last_read_message_id = excluded.last_read_message_id
    where mine.last_read_at < excluded.last_read_at;
  update public.notifications set is_read = true
  where user_id = auth.uid() and entity_id = p_conversation_id and not is_read
    and type in ('direct_message', 'team_chat_message') and created_at <= read_until;
end
$$;

create function public.vudo_chat_notifications_read(p_entity_id uuid) returns void
language sql security definer set search_path = '' as $$
  update public.notifications set is_read = true
  where user_id = auth.uid() and entity_id = p_entity_id and not is_read
    and type in ('direct_message', 'team_chat_message');
$$;

-- {conversation id: messages of others after the caller's read mark}, counted up to 500 in each. With the caller's own
-- rights: what he may not read is not unread, and neither is what its author has deleted.
create function public.count_unread(p_conversation_ids uuid[]) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  me constant uuid := auth.uid();
begin
  return (
    select coalesce(jsonb_object_agg(chat.id, (
      select count(*) from (
        select from public.team_chat_messages m
        where m.conversation_id = chat.id and m.created_at > coalesce(mark.last_read_at, '-infinity')
          and m.author_id <> me and m.deleted_at is null
        order by m.created_at desc limit 500
      ) as unread
    )), '{}')
    from (select distinct unnest(p_conversation_ids)) as chat (id)
    left join public.conversation_reads mark on mark.user_id = me and mark.conversation_id = chat.id
    where chat.id is not null
  );
end
$$;

-- The number on the dock: the caller's 50 newest direct chats and the chats of these spaces. Every open page asks after
-- every message, so it is one request.
create function public.count_total_unread(p_workspace_ids uuid[]) returns integer
language plpgsql stable set search_path = '' as $$
declare
  chats constant uuid[] := array(
    (select id from public.team_conversations where kind = 'direct' order by updated_at desc limit 50)
    union all
    select id from public.team_conversations where kind = 'team' and workspace_id = any (p_workspace_ids)
  );
begin
  return (select coalesce(sum(value::integer), 0) from jsonb_each(public.count_unread(chats)));
end
$$;

revoke execute on function
  public.hide_team_chat_messages, public.soft_delete_team_chat_messages, public.soft_delete_team_chat_message,
  public.toggle_team_chat_reaction, public.begin_ephemeral_chat_media, public.consume_ephemeral_chat_media,
  public.vudo_conversation_read, public.vudo_chat_notifications_read, public.count_unread, public.count_total_unread
  from public, anon;
grant execute on function
  public.hide_team_chat_messages, public.soft_delete_team_chat_messages, public.soft_delete_team_chat_message,
  public.toggle_team_chat_reaction, public.begin_ephemeral_chat_media, public.consume_ephemeral_chat_media,
  public.vudo_conversation_read, public.vudo_chat_notifications_read, public.count_unread, public.count_total_unread
  to authenticated;
revoke execute on function public.take_chat_message from public, anon, authenticated;
