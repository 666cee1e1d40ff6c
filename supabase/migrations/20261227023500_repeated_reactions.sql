-- A browser sends a request again by itself when its connection breaks before the answer, and the repetition took the
-- reaction back. Clients now say whether they want it; without that it is toggled as before.
drop function public.toggle_team_chat_reaction(uuid, text);

create function public.toggle_team_chat_reaction(p_message_id uuid, p_emoji text, p_is_on boolean default null)
returns jsonb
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
  if people ? me is distinct from p_is_on then
    people := case when people ? me then people - me else people || to_jsonb(me) end;
  end if;
  all_reactions := all_reactions - p_emoji;
  if people <> '[]' then all_reactions := all_reactions || jsonb_build_object(p_emoji, people); end if;
  update public.team_chat_messages set reactions = all_reactions where id = p_message_id;
  return all_reactions;
end
$$;

revoke execute on function public.toggle_team_chat_reaction from public, anon;
grant execute on function public.toggle_team_chat_reaction to authenticated;
