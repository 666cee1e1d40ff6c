-- After a year a busy team has more notices than records, and each one that went with its space was told to everybody.
CREATE OR REPLACE FUNCTION public.empty_space()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task_ids uuid[];
begin
  if public.pause_triggers() then
    task_ids := array(select id from public.tasks where workspace_id = old.id);
    delete from public.push_queue where notification_id in (select id from public.notifications where workspace_id = old.id);
    delete from public.notifications where workspace_id = old.id;
    delete from public.chat_messages where workspace_id = old.id;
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
$function$;

CREATE OR REPLACE FUNCTION public.leave_work_to_others()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from public.workspaces where owner_id = old.id;
  if public.pause_triggers() then
    delete from public.push_queue where notification_id in (select id from public.notifications where user_id = old.id);
    delete from public.notifications where user_id = old.id;
    delete from public.chat_messages where user_id = old.id;
    update public.notifications set actor_id = null where actor_id = old.id;
    update public.activity_log set user_id = null where user_id = old.id;
    update public.comments set author_id = null where author_id = old.id;
    update public.tasks set user_id = null where user_id = old.id;
    update public.inventory_events set user_id = null where user_id = old.id;
    update public.assets set user_id = null where user_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$function$;
