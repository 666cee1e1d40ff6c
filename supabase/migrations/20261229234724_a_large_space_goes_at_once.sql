-- What goes with a space or a chat can be hundreds of thousands of rows. Each of them asked every trigger and reference
-- what its end means for the others, which took a hundred times as long as the deletion itself, and the embedded
-- database has time for nobody else meanwhile. Whoever writes without triggers leaves nothing that refers to a row that
-- is gone. Only a superuser can, otherwise the answer is false: then the references do the same, row by row.
create function public.pause_triggers() returns boolean language plpgsql set search_path to '' as $$
begin
  if not (select rolsuper from pg_catalog.pg_roles where rolname = current_user) then return false; end if;
  perform set_config('session_replication_role', 'replica', true);
  return true;
end
$$;

create function public.resume_triggers() returns void language sql set search_path to '' as $$
  select set_config('session_replication_role', 'origin', true);
$$;

create function public.empty_space() returns trigger language plpgsql security definer set search_path to '' as $$
begin
  if public.pause_triggers() then
    delete from public.activity_log where workspace_id = old.id;
    delete from public.comments where workspace_id = old.id;
    delete from public.entity_assignees where workspace_id = old.id;
    delete from public.awaited_acts where task_id in (select id from public.tasks where workspace_id = old.id);
    delete from public.tasks where workspace_id = old.id;
    delete from public.inventory_events where workspace_id = old.id;
    delete from public.assets where workspace_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$$;
create trigger empty_space before delete on public.workspaces for each row execute function public.empty_space();

create function public.empty_conversation() returns trigger language plpgsql security definer set search_path to '' as $$
declare
  messages uuid[];
begin
  if public.pause_triggers() then
    messages := array(select id from public.team_chat_messages where conversation_id = old.id);
    delete from public.chat_locked_files where message_id = any (messages);
    delete from public.chat_message_hides where message_id = any (messages);
    delete from public.team_chat_messages where conversation_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$$;
create trigger empty_conversation before delete on public.team_conversations
  for each row execute function public.empty_conversation();

create function public.leave_work_to_others() returns trigger language plpgsql security definer set search_path to '' as $$
begin
  delete from public.workspaces where owner_id = old.id;
  if public.pause_triggers() then
    update public.activity_log set user_id = null where user_id = old.id;
    update public.comments set author_id = null where author_id = old.id;
    update public.tasks set user_id = null where user_id = old.id;
    update public.inventory_events set user_id = null where user_id = old.id;
    update public.assets set user_id = null where user_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$$;
create trigger leave_work_to_others before delete on auth.users
  for each row execute function public.leave_work_to_others();

create or replace function public.keep_deleted_item() returns trigger
language plpgsql security definer set search_path to '' as $$
declare
  item constant jsonb := jsonb_build_object(
    'kind', old.kind, 'unit', old.unit, 'category', old.category, 'description', old.description
  );
begin
  -- With its whole space gone, nobody reads the movements any more. To find none is far quicker than to change none.
  if not exists (select from public.workspaces where id = old.workspace_id)
    or not exists (select from public.inventory_events where asset_id = old.id) then return old; end if;
  if public.pause_triggers() then
    update public.inventory_events set deleted_item = item, asset_id = null where asset_id = old.id;
    perform public.resume_triggers();
  else
    update public.inventory_events set deleted_item = item where asset_id = old.id;
  end if;
  return old;
end
$$;

revoke execute on function public.pause_triggers, public.resume_triggers, public.empty_space, public.empty_conversation,
  public.leave_work_to_others from public, anon, authenticated;
