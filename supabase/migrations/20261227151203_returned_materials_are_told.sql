-- A finished task whose materials were all given back has changed the stock, and says so.

-- What a closed task tells of its materials: all that it has moved, and of which items its last closing has given back
-- everything. Movements of this transaction are the only ones later than its beginning.
create function public.told_materials(p_task_id uuid)
returns table (quantity numeric, asset_name text, event_type text)
language sql stable set search_path = '' as $$
  select quantity, asset_name, event_type from public.moved_materials(p_task_id)
  union all (
    select sum(abs(e.quantity_change)), min(e.asset_name), e.event_type
    from public.inventory_events e
    where e.task_id = p_task_id and e.takes_back is not null and e.created_at > now()
      and e.asset_id not in (select m.asset_id from public.moved_materials(p_task_id) m where m.asset_id is not null)
    group by e.asset_id, e.event_type
    order by min(e.created_at)
  );
$$;
revoke execute on function public.told_materials from public, anon, authenticated;

create or replace function public.news_of_task(p_task_id uuid)
returns text
language plpgsql stable security definer set search_path = '' as $$
declare
  task public.tasks;
  mine public.entity_assignees;
  told public.entity_assignees;
  title text;
  reason text;
  materials text;
  remaining integer;
begin
  select * into task from public.tasks where id = p_task_id;
  select * into mine from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid();
  select count(*) into remaining from public.entity_assignees
  where entity_id = p_task_id and status <> 'declined' and outcome is null;
  title := regexp_replace(task.title, '\s+', ' ', 'g');
  -- Whoever closes a task that others did not manage gives their reason.
  told := mine;
  if task.status = 'blocked' and mine.outcome is null then
    select * into told from public.entity_assignees
    where entity_id = p_task_id and outcome = 'failed' order by outcome_at desc limit 1;
  end if;
  reason := format(
    '«%s» (%s)', regexp_replace(coalesce(nullif(trim(told.outcome_note), ''), '—'), '\s+', ' ', 'g'),
    public.shown_name(coalesce(told.user_id, auth.uid()))
  );

  if task.status = 'blocked' then return format('«%s» не выполнена: %s', title, reason); end if;
  if task.status = 'done' and mine.outcome = 'failed' then
    return format('По «%s» все отчитались; задача завершена. Причина: %s', title, reason);
  end if;
  if task.status = 'done' then
    select string_agg(
      format('%s × %s · %s', trim_scale(quantity), asset_name, public.movement_label(event_type)), E'\n'
    ) into materials
    from public.told_materials(p_task_id);
    return coalesce('Ресурсы обновлены: ' || materials || '.', 'Задача завершена. Ресурсы без изменений.');
  end if;
  return case
    when mine.outcome = 'done' then format('Результат по «%s» сохранён. Ждём ещё %s.', title, remaining)
    when mine.outcome = 'failed' then format('Не получилось выполнить «%s»: %s. Ждём ещё %s.', title, reason, remaining)
    when mine.status = 'accepted' then format('Принял «%s». Склад не трогала.', title)
  end;
end
$$;

create or replace function public.task_progress(p_task_id uuid)
returns jsonb
language sql stable set search_path = '' as $$
  select jsonb_build_object(
    'state', case
      when t.status = 'done' then 'done'
      when t.status = 'blocked' then 'failed'
      when live.total > 0 and live.total = live.reported then 'ready'
      else 'waiting'
    end,
    'status', t.status,
    'closed', public.is_closed(t.status),
    'needs_finalize', not public.is_closed(t.status) and live.total > 0 and live.total = live.reported,
    'total', live.total,
    'reported', live.reported,
    'remaining', live.total - live.reported,
    'done', live.done,
    'failed', live.reported - live.done,
    'has_moved_stock', exists (select from public.told_materials(t.id))
  )
  from public.tasks t, (
    select count(*) as total, count(outcome) as reported, count(*) filter (where outcome = 'done') as done
    from public.entity_assignees where entity_id = p_task_id and status <> 'declined'
  ) as live
  where t.id = p_task_id;
$$;
