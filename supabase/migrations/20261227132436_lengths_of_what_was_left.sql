-- Names of kinds, links and marks are texts too: each stands in a list that others open. The sizes are in bytes, as in
-- the first such list.
do $$
declare
  name_size constant integer := 4000;
  text_size constant integer := 100000;
  list_size constant integer := 400000;
  field record;
begin
  for field in
    select * from (values
      ('activity_log', 'action', name_size),
      ('activity_log', 'details', text_size),
      ('assets', 'asset_type', name_size),
      ('assets', 'photo_url', name_size),
      ('assets', 'serial_number', name_size),
      ('assets', 'status', name_size),
      ('comments', 'attachments', text_size),
      ('documents', 'format', name_size),
      ('documents', 'source_message', list_size),
      ('inventory_events', 'event_type', name_size),
      ('profiles', 'avatar_url', name_size),
      ('profiles', 'chat_pubkey', name_size),
      ('tasks', 'depends_on', text_size),
      ('tasks', 'priority', name_size),
      ('tasks', 'repeat_rule', name_size),
      ('team_conversation_keys', 'wrapped_backup', text_size),
      ('team_conversation_keys', 'wrapped_key', text_size),
      ('team_members', 'uchastok', name_size),
      ('workspaces', 'name', name_size)
    ) as fields (of_table, name, size)
  loop
    execute format(
      'create trigger %I before insert on public.%I for each row
         when (pg_column_size(new.%I) > %s) execute function public.refuse_long_text()',
      'limit_new_' || field.name, field.of_table, field.name, field.size
    );
    execute format(
      'create trigger %I before update of %2$I on public.%3$I for each row
         when (pg_column_size(new.%2$I) > %4$s and new.%2$I is distinct from old.%2$I)
         execute function public.refuse_long_text()',
      'limit_' || field.name, field.name, field.of_table, field.size
    );
  end loop;
end
$$;

-- What a notice tells of has happened already, so its text is cut and never refused.
create function public.cut_notice() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.title := left(new.title, 300);
  new.body := left(new.body, 2000);
  return new;
end
$$;
revoke execute on function public.cut_notice from public, anon, authenticated;
create trigger cut_notice before insert on public.notifications
  for each row when (length(new.title) > 300 or length(new.body) > 2000) execute function public.cut_notice();

-- A reaction stands under another person's words: it is one emoji, and no sentence.
create function public.is_reaction(p_text text) returns boolean
language sql immutable set search_path = '' as $$
  select length(p_text) <= 16 and p_text ~ (
    '^([0-9#*]\uFE0F?\u20E3|[\u00A9\u00AE\u200D\u203C-\u2BFF\u3030\u303D\u3297\u3299\uFE0F'
    || '\U0001F000-\U0001FAFF\U000E0020-\U000E007F])+$'
  );
$$;
revoke execute on function public.is_reaction from public, anon, authenticated;

CREATE OR REPLACE FUNCTION public.toggle_team_chat_reaction(p_message_id uuid, p_emoji text, p_is_on boolean DEFAULT NULL::boolean)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
  me text := auth.uid();
  all_reactions jsonb;
  people jsonb;
begin
  if message.nonce in ('deleted', 'burned') then raise exception 'Сообщение удалено.'; end if;
  -- Older clients kept reactions in the body.
  all_reactions := coalesce(
    message.reactions,
    case message.nonce when 'plain' then nullif(message.ciphertext::jsonb -> 'reactions', 'null') end,
    '{}'
  );
  if not all_reactions ? coalesce(p_emoji, '') then
    if not coalesce(public.is_reaction(p_emoji), false) then raise exception 'Выберите реакцию.'; end if;
    if (select count(*) from jsonb_object_keys(all_reactions)) >= 50 then
      raise exception 'Под сообщением уже много разных реакций. Выберите одну из них.';
    end if;
  end if;
  people := coalesce(all_reactions -> p_emoji, '[]');
  if people ? me is distinct from p_is_on then
    people := case when people ? me then people - me else people || to_jsonb(me) end;
  end if;
  all_reactions := all_reactions - p_emoji;
  if people <> '[]' then all_reactions := all_reactions || jsonb_build_object(p_emoji, people); end if;
  update public.team_chat_messages set reactions = all_reactions where id = p_message_id;
  return all_reactions;
end
$function$;
