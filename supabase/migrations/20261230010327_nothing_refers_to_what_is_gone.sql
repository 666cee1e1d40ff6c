-- A task may name one of another space as the one that it repeats. Rows that somebody else has just added refer to their
-- task or message, which waits for them to be stored: looked for afterwards, they are found.
create or replace function public.empty_space() returns trigger language plpgsql security definer set search_path to '' as $$
declare
  task_ids uuid[];
begin
  if public.pause_triggers() then
    task_ids := array(select id from public.tasks where workspace_id = old.id);
    delete from public.activity_log where workspace_id = old.id;
    delete from public.comments where workspace_id = old.id;
    delete from public.entity_assignees where workspace_id = old.id;
    delete from public.tasks where workspace_id = old.id;
    delete from public.awaited_acts where task_id = any (task_ids);
    update public.tasks set repeat_source_id = null where repeat_source_id = any (task_ids);
    delete from public.inventory_events where workspace_id = old.id;
    delete from public.assets where workspace_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$$;

create or replace function public.empty_conversation() returns trigger language plpgsql security definer set search_path to '' as $$
declare
  messages uuid[];
begin
  if public.pause_triggers() then
    messages := array(select id from public.team_chat_messages where conversation_id = old.id);
    delete from public.team_chat_messages where conversation_id = old.id;
    delete from public.chat_locked_files where message_id = any (messages);
    delete from public.chat_message_hides where message_id = any (messages);
    perform public.resume_triggers();
  end if;
  return old;
end
$$;

-- People and spaces ask people and spaces.
create function public.forget_askings() returns trigger language plpgsql security definer set search_path to '' as $$
begin
  delete from public.askings where old.id in (asker_id, asked_id);
  return null;
end
$$;
create trigger forget_askings after delete on public.workspaces for each row execute function public.forget_askings();
create trigger forget_askings after delete on auth.users for each row execute function public.forget_askings();
revoke execute on function public.forget_askings from public, anon, authenticated;
delete from public.askings
where asker_id not in (select id from auth.users union all select id from public.workspaces)
  or asked_id not in (select id from auth.users union all select id from public.workspaces);
