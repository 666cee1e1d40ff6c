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
