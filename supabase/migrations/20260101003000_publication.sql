-- What open pages hear of at once. With whole old rows: updates would otherwise lack long texts that did not change,
-- and deletions everything but the id.
do $$
declare
  heard text;
begin
  foreach heard in array array[
    'profiles', 'workspaces', 'team_members', 'notifications', 'activity_log',
    'tasks', 'entity_assignees', 'comments', 'assets', 'asset_sections', 'inventory_events', 'documents',
    'chat_messages', 'pending_actions',
    'team_conversations', 'team_chat_messages', 'direct_chat_requests', 'conversation_reads', 'chat_message_hides',
    'chat_conversation_clears'
  ] loop
    execute format('alter table public.%I replica identity full', heard);
    execute format('alter publication supabase_realtime add table public.%I', heard);
  end loop;
end
$$;

-- Every open page hears all of these tables, and nearly all of their rows are not for it. `<table>_readers` names who
-- could read a row, so that our own server asks the access rules for these people only. It may name too many, never too
-- few, and gets no value of the row that is longer than an id.

create function public.team_conversations_readers(chat public.team_conversations) returns setof uuid
language plpgsql stable set search_path = '' as $$
begin
  return query
    select unnest(array[chat.member_lo, chat.member_hi])
    union all
    select owner_id from public.workspaces where id = chat.workspace_id
    union all
    select member_id from public.team_members where workspace_id = chat.workspace_id;
end
$$;

create function public.team_chat_messages_readers(message public.team_chat_messages) returns setof uuid
language sql stable as $$
  select public.conversation_people(message.conversation_id);
$$;

create function public.conversation_reads_readers(mark public.conversation_reads) returns setof uuid
language sql stable as $$
  select public.conversation_people(mark.conversation_id);
$$;

revoke execute on function
  public.team_conversations_readers, public.team_chat_messages_readers, public.conversation_reads_readers
  from public, anon, authenticated;
