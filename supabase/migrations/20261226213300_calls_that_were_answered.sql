-- {conversation id: messages of others after the caller's read mark}, counted up to 500 in each. With the caller's own
-- rights: what he may not read is not unread, and neither is what its author has deleted, nor a call of which he
-- needs no telling.
create or replace function public.count_unread(p_conversation_ids uuid[]) returns jsonb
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
          and (m.call_event_id is null or m.ciphertext ~ '"outcome" ?: ?"(missed|cancelled|busy)"')
        order by m.created_at desc limit 500
      ) as unread
    )), '{}')
    from (select distinct unnest(p_conversation_ids)) as chat (id)
    left join public.conversation_reads mark on mark.user_id = me and mark.conversation_id = chat.id
    where chat.id is not null
  );
end
$$;
