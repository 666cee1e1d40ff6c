-- Closing a task with 5,000 materials, which its news refused in the end, held everybody for three seconds.
CREATE OR REPLACE FUNCTION public.finish_task(p_task_id uuid, p_outcome text, p_reason text, p_materials jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  is_editor constant boolean := public.may_edit_tasks(task.workspace_id);
  progress jsonb := public.task_progress(p_task_id);
  mine public.entity_assignees;
  materials record;
begin
  select * into mine from public.entity_assignees where entity_id = task.id and user_id = auth.uid();
  if not is_editor and (mine.status is distinct from 'accepted' or coalesce(p_outcome, mine.outcome) is null) then
    raise exception 'Недостаточно прав.';
  end if;
  if (progress ->> 'closed')::boolean then return progress; end if;
  -- No description has room for as many, and nobody waits for a request that its news would refuse in the end.
  if jsonb_array_length(p_materials) > 1500 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.';
  end if;

  if p_outcome is not null then
    progress := public.report_assignee_outcome(task.id, p_outcome, p_reason);
    if mine.outcome is null and trim(p_reason) <> '' then perform public.keep_reason(task, trim(p_reason)); end if;
    if (progress ->> 'remaining')::integer > 0 then
      if mine.outcome is null then
        perform public.tell_news_of_task(
          task, case p_outcome when 'done' then 'Исполнитель отчитался' else 'Исполнитель не справился' end,
          case p_outcome when 'done' then 'reported' else 'unresolved' end,
          jsonb_build_object('outcome', p_outcome, 'reason', p_reason, 'remaining', progress -> 'remaining')
        );
      end if;
      return progress;
    end if;
  end if;
  if p_materials is null or (not is_editor and (progress ->> 'remaining')::integer > 0) then return progress; end if;

  materials := public.settle_materials(
    task,
    -- Whoever may not write the stock moves what the task says, and nothing else.
    case when public.can_see_tab(task.workspace_id, 'resources') then p_materials else public.planned_materials(task) end
  );
  if materials.refusal is not null then
    perform public.tell_missing_materials(task, materials.missing);
    return progress || jsonb_build_object('refusal', materials.refusal);
  end if;
  perform set_config('duroz.finished_task', task.id::text, true);
  perform public.close_task(task.id);
  perform set_config('duroz.finished_task', '', true);
  progress := public.task_progress(task.id);
  perform public.tell_closing(task, progress, coalesce(p_outcome, mine.outcome), p_reason);
  return progress;
end
$function$;
