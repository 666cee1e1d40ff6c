-- A task that ends although somebody did not manage is told by that, and not as one on which all have reported.
create or replace function public.tell_closing(p_task public.tasks, p_progress jsonb, p_outcome text, p_reason text)
returns void language plpgsql set search_path = '' as $$
declare
  is_failed constant boolean := p_progress ->> 'state' = 'failed';
  is_reported constant boolean := p_progress ->> 'total' <> '0' and p_progress ->> 'remaining' = '0';
begin
  perform public.tell_news_of_task(
    p_task,
    case
      when is_failed then 'Задача не выполнена'
      when p_progress ->> 'failed' <> '0' then 'Исполнитель не справился'
      when is_reported then 'Задача завершена'
      else 'Задача выполнена'
    end,
    case when is_failed or p_outcome = 'failed' then 'unresolved' when is_reported then 'completed' end,
    jsonb_build_object('outcome', coalesce(p_outcome, 'done'), 'reason', p_reason, 'remaining', p_progress -> 'remaining')
  );
end
$$;

create or replace function public.news_of_task(p_task_id uuid)
returns text language plpgsql stable security definer set search_path = '' as $$
declare
  task public.tasks;
  mine public.entity_assignees;
  failure public.entity_assignees;
  title text;
  reason text;
  materials text;
  remaining integer;
begin
  select * into task from public.tasks where id = p_task_id;
  select * into mine from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid();
  select count(*) into remaining from public.entity_assignees
  where entity_id = p_task_id and status <> 'declined' and outcome is null;
  title := public.within_quotes(task.title);
  -- Whoever closes a task that others did not manage gives their reason.
  select * into failure from public.entity_assignees
  where entity_id = p_task_id and status <> 'declined' and outcome = 'failed'
  order by user_id = auth.uid() desc, outcome_at desc limit 1;
  reason := format(
    '«%s» (%s)', public.within_quotes(coalesce(nullif(trim(failure.outcome_note), ''), '—')),
    translate(public.shown_name(coalesce(failure.user_id, auth.uid())), '()', '[]')
  );

  if task.status = 'blocked' then return format('«%s» не выполнена: %s', title, reason); end if;
  if task.status = 'done' then
    select 'Ресурсы обновлены: ' || string_agg(
      format('%s × %s · %s', trim_scale(quantity), asset_name, public.movement_label(event_type)), E'\n'
    ) || '.' into materials
    from public.told_materials(p_task_id);
    if failure.user_id is null then return coalesce(materials, 'Задача завершена. Ресурсы без изменений.'); end if;
    return concat_ws('. ', format('«%s» завершена, но справились не все. Причина: %s', title, reason), materials);
  end if;
  return case
    when mine.outcome = 'done' then format('Результат по «%s» сохранён. Ждём ещё %s.', title, remaining)
    when mine.outcome = 'failed' then format('Не получилось выполнить «%s»: %s. Ждём ещё %s.', title, reason, remaining)
    when mine.status = 'accepted' then format('Принял «%s». Склад не трогала.', title)
  end;
end
$$;
