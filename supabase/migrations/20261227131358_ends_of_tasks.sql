-- What follows the end of a task is written with it: movements, news, history. A phone that is put away a moment later
-- would leave the others without them. Open pages of an older version call the older procedures and tell the news
-- themselves.

-- Materials --------------------------------------------------------------------------------------------------------

-- A movement that undoes an earlier one names that one's type; its places are the other way round.
alter table public.inventory_events add column takes_back text;

-- Whatever clients send for it is ignored.
create function public.keep_what_is_taken_back() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.takes_back := case when tg_op = 'UPDATE' then old.takes_back end;
  return new;
end
$$;

create trigger keep_what_is_taken_back before insert or update of takes_back on public.inventory_events
  for each row when (current_user = 'authenticated') execute function public.keep_what_is_taken_back();

-- What a task has moved, without what was taken back. It tells the caller what he may read.
create function public.moved_materials(p_task_id uuid)
returns table (
  asset_id uuid, event_type text, source_location text, target_location text, asset_name text, quantity numeric
)
language sql stable set search_path = '' as $$
  select
    e.asset_id, planned.event_type, planned.source_location, planned.target_location,
    (array_agg(e.asset_name order by e.created_at desc))[1], sum(planned.quantity)
  from public.inventory_events e, lateral (
    select e.event_type, trim(e.source_location), trim(e.target_location), abs(e.quantity_change)
    where e.takes_back is null
    union all
    select e.takes_back, trim(e.target_location), trim(e.source_location), -abs(e.quantity_change)
    where e.takes_back is not null
  ) as planned (event_type, source_location, target_location, quantity)
  where e.task_id = p_task_id
  group by e.asset_id, planned.event_type, planned.source_location, planned.target_location
  having sum(planned.quantity) > 0
  order by min(e.created_at), min(e.asset_name);
$$;

-- The movements that are missing for a task to have moved what its lines say. A line brings the id of its movement,
-- which a device may have written without a network and send later.
create function public.missing_movements(p_task_id uuid, p_lines jsonb)
returns table (
  id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text,
  takes_back text
)
language sql stable set search_path = '' as $$
  with wanted as (
    select line.id, line.asset_id, line.event_type, route.source_location, route.target_location, line.quantity,
      line.reason, line.place,
      -- Two lines can say the same: what was moved counts for the first before it counts for the second.
      sum(line.quantity) over (
        partition by line.asset_id, line.event_type, route.source_location, route.target_location order by line.place
      ) as planned
    from jsonb_to_recordset(p_lines) as line (
      id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text,
      place integer
    ), lateral (
      select trim(coalesce(line.source_location, '')), trim(coalesce(line.target_location, ''))
    ) as route (source_location, target_location)
    where line.asset_id is not null
  ),
  -- A deleted item has no quantity to make up for.
  moved as (select * from public.moved_materials(p_task_id) where asset_id is not null)
  select case when exists (select from public.inventory_events e where e.id = w.id) then gen_random_uuid() else w.id end,
    w.asset_id, w.event_type, w.source_location, w.target_location,
    least(w.quantity, w.planned - coalesce(m.quantity, 0)), w.reason, null
  from wanted w left join moved m using (asset_id, event_type, source_location, target_location)
  where w.planned > coalesce(m.quantity, 0)
  union all
  select gen_random_uuid(), m.asset_id,
    case sign(public.movement_effect(m.event_type, 1)) when -1 then 'returned' when 1 then 'issued' else m.event_type end,
    m.target_location, m.source_location, m.quantity - coalesce(max(w.planned), 0), '', m.event_type
  from moved m left join wanted w using (asset_id, event_type, source_location, target_location)
  group by m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
  having m.quantity > coalesce(max(w.planned), 0);
$$;

-- Moves what a task's lines say and its movements do not. When something is missing nothing moves: `refusal` is for
-- whoever closes the task, `missing` for its owner. A line without an item was not found in the stock; one that
-- `lacks_route` does not say where the goods go.
create function public.settle_materials(p_task public.tasks, p_lines jsonb, out refusal text, out missing text)
language plpgsql set search_path = '' as $$
declare
  mark constant text := 'task:' || p_task.id;
begin
  -- Before lines had marks of their own, one movement stood for them all.
  if exists (
    select from public.inventory_events
    where task_id = p_task.id and (note = mark or starts_with(note, mark || ' '))
  ) then
    return;
  end if;

  select format('Уточните, откуда и куда идёт «%s».', min(line ->> 'asset_name')),
    'Не указано, откуда и куда: ' || string_agg(line ->> 'asset_name', ', ')
  into refusal, missing
  from jsonb_array_elements(p_lines) as line where line ->> 'lacks_route' = 'true'
  having count(*) > 0;
  if refusal is not null then return; end if;

  -- In the order in which movements lock them.
  perform from public.assets
  where id in (
    select public.uuid_or_null(line ->> 'asset_id') from jsonb_array_elements(p_lines) as line
    union
    select m.asset_id from public.moved_materials(p_task.id) m
  )
  order by id for no key update;

  with lacking as (
    select line ->> 'asset_name' as name, '' as unit, 0 as have, (line ->> 'quantity')::numeric as need, false as is_known
    from jsonb_array_elements(p_lines) as line
    where not exists (
      select from public.assets
      where id = public.uuid_or_null(line ->> 'asset_id') and workspace_id = p_task.workspace_id and kind = 'goods'
    )
    union all
    select a.name, a.unit, a.quantity + coalesce(sum(m.quantity) filter (where m.event_type = 'returned'), 0),
      sum(m.quantity) filter (where public.movement_effect(m.event_type, 1) < 0), true
    from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id
    group by a.id
    having sum(m.quantity) filter (where public.movement_effect(m.event_type, 1) < 0)
      > a.quantity + coalesce(sum(m.quantity) filter (where m.event_type = 'returned'), 0)
  )
  select
    (array_agg(case
      when is_known then format(
        'Нельзя уйти в минус: «%s» — на складе %s, пытаетесь списать %s. Уменьшите количество или оформите приход.',
        name, public.written_quantity(have), public.written_quantity(need)
      )
      else format('Не нашла «%s» на складе', name)
    end order by is_known, name))[1],
    'Не хватает: ' || string_agg(
      concat_ws(' ', name || ',', public.written_quantity(need - greatest(have, 0)), nullif(unit, '')), '; ' order by name
    )
  into refusal, missing from lacking;
  if refusal is not null then return; end if;

  insert into public.inventory_events (
    id, workspace_id, asset_id, asset_name, event_type, quantity_change, source_location, target_location, note,
    takes_back, user_id
  )
  select m.id, p_task.workspace_id, a.id, a.name, m.event_type, m.quantity, m.source_location, m.target_location,
    format(E'%s:%s\nПо задаче «%s»%s', mark, a.id, p_task.title, ': ' || nullif(trim(m.reason), '')), m.takes_back,
    auth.uid()
  from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id;
end
$$;

create function public.written_quantity(p_quantity numeric) returns text
language sql immutable set search_path = '' as $$
  select replace(trim_scale(round(p_quantity, 6))::text, '.', ',');
$$;

-- News -------------------------------------------------------------------------------------------------------------

create or replace function public.news_of_task(p_task_id uuid) returns text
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
    from public.moved_materials(p_task_id);
    return coalesce('Ресурсы обновлены: ' || materials || '.', 'Задача завершена. Ресурсы без изменений.');
  end if;
  return case
    when mine.outcome = 'done' then format('Результат по «%s» сохранён. Ждём ещё %s.', title, remaining)
    when mine.outcome = 'failed' then format('Не получилось выполнить «%s»: %s. Ждём ещё %s.', title, reason, remaining)
    when mine.status = 'accepted' then format('Принял «%s». Склад не трогала.', title)
  end;
end
$$;

-- What the caller has just done on a task: a comment, a line in his own thread and the owner's, and the history. With a
-- title the bell tells it too.
create function public.tell_news_of_task(p_task public.tasks, p_title text, p_action text, p_details jsonb default '{}')
returns void
language plpgsql set search_path = '' as $$
declare
  news constant text := public.news_of_task(p_task.id);
begin
  insert into public.comments (workspace_id, entity_type, entity_id, author_id, author_name, content)
  values (p_task.workspace_id, 'task', p_task.id, auth.uid(), 'Duroz', news);
  insert into public.chat_messages (role, content, workspace_id, user_id, entity_type, entity_id)
  select 'assistant', news, p_task.workspace_id, person, 'task', p_task.id
  from (select auth.uid() as person union select owner_id from public.workspaces where id = p_task.workspace_id) as people;
  if p_title is not null then
    perform public.notify_workspace_members(p_task.workspace_id, 'task', p_title, news, 'task', p_task.id);
  end if;
  if p_action is not null then
    perform public.log_activity('task', p_task.id::text, p_action, p_task.title, p_details);
  end if;
end
$$;

-- Why somebody did not manage a task stands on it, and in the assistant's memory.
create function public.keep_reason(p_task public.tasks, p_reason text) returns void
language plpgsql set search_path = '' as $$
declare
  note_title constant text := left('Не решено: ' || p_task.title, 80);
begin
  insert into public.comments (workspace_id, entity_type, entity_id, author_id, author_name, content, kind)
  values (p_task.workspace_id, 'task', p_task.id, auth.uid(), 'Исполнитель', p_reason, 'unresolved');
  if not public.has_adult_content(note_title || E'\n' || p_reason) then
    insert into public.memory_events (workspace_id, user_id, event_type, title, description, note)
    values (p_task.workspace_id, auth.uid(), 'card_note', note_title, p_reason, 'task:' || p_task.id);
  end if;
end
$$;

-- Answering and finishing ------------------------------------------------------------------------------------------

create function public.answer_assignment(p_task_id uuid, p_accept boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  is_new constant boolean := exists (
    select from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid() and status = 'pending'
  );
begin
  perform public.respond_to_assignment('task', task.id, p_accept);
  perform public.vudo_entity_notifications_read(task.id);
  if is_new and p_accept then perform public.tell_news_of_task(task, null, 'accepted'); end if;
end
$$;

-- Keeps the caller's own report (`p_outcome`; null: he has none to give), and closes the task once nobody else is waited
-- for. `p_materials` are its lines; null keeps the task open, since its proof is missing. A call repeated after a lost
-- answer, or by two people at once, gets the present state and tells nothing again.
create function public.finish_task(p_task_id uuid, p_outcome text, p_reason text, p_materials jsonb) returns jsonb
language plpgsql security definer set search_path = '' as $$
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
  if p_materials is null then return progress; end if;

  materials := public.settle_materials(task, p_materials);
  if materials.refusal is not null then
    perform public.tell_missing_materials(task, materials.missing);
    return progress || jsonb_build_object('refusal', materials.refusal);
  end if;
  perform public.close_task(task.id);
  progress := public.task_progress(task.id);
  perform public.tell_closing(task, progress, coalesce(p_outcome, mine.outcome), p_reason);
  return progress;
end
$$;

create function public.tell_closing(p_task public.tasks, p_progress jsonb, p_outcome text, p_reason text) returns void
language plpgsql set search_path = '' as $$
declare
  is_failed constant boolean := p_progress ->> 'state' = 'failed';
  is_reported constant boolean := p_progress ->> 'total' <> '0' and p_progress ->> 'remaining' = '0';
begin
  perform public.tell_news_of_task(
    p_task,
    case
      when is_failed then 'Задача не выполнена'
      when p_outcome = 'failed' then 'Все отчитались по задаче'
      when is_reported then 'Задача завершена'
      else 'Задача выполнена'
    end,
    case when is_failed or p_outcome = 'failed' then 'unresolved' when is_reported then 'completed' end,
    jsonb_build_object('outcome', coalesce(p_outcome, 'done'), 'reason', p_reason, 'remaining', p_progress -> 'remaining')
  );
end
$$;

-- The owner hears what a finished task waits for, once until he has read it.
create function public.tell_missing_materials(p_task public.tasks, p_missing text) returns void
language plpgsql set search_path = '' as $$
declare
  owner constant uuid := (select owner_id from public.workspaces where id = p_task.workspace_id);
  news constant text := format('«%s» не закрыта. %s', regexp_replace(p_task.title, '\s+', ' ', 'g'), p_missing);
begin
  if exists (
    select from public.notifications n
    where n.user_id = owner and n.entity_id = p_task.id and not n.is_read and n.body = news
  ) then
    return;
  end if;
  perform public.notify_people(
    array[owner], 'task', 'task', p_task.id, p_task.workspace_id, 'Задача ждёт материалов', news, auth.uid()
  );
end
$$;

-- Acts -------------------------------------------------------------------------------------------------------------
-- Only a device can draw an act. A task that was closed awaits one until some device has made it.

create table public.awaited_acts (
  task_id uuid primary key references public.tasks on delete cascade
);
alter table public.awaited_acts enable row level security;
revoke all on public.awaited_acts from anon, authenticated;

create or replace function public.close_task(p_task_id uuid) returns void
language plpgsql set search_path = '' as $$
declare
  final_status constant text := public.closing_status(p_task_id);
begin
  update public.tasks set status = final_status where id = p_task_id;
  if final_status = 'blocked' then
    perform public.make_next_repeat(p_task_id);
  else
    insert into public.awaited_acts values (p_task_id) on conflict do nothing;
  end if;
end
$$;

create function public.may_write_act(p_task_id uuid, p_workspace_id uuid) returns boolean
language sql stable set search_path = '' as $$
  select public.may_edit_tasks(p_workspace_id) or exists (
    select from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid() and outcome = 'done'
  );
$$;

-- The tasks whose acts the caller may make up for.
create function public.tasks_awaiting_acts() returns table (id uuid, workspace_id uuid)
language sql stable security definer set search_path = '' as $$
  select t.id, t.workspace_id
  from public.awaited_acts a join public.tasks t on t.id = a.task_id
  where t.workspace_id in (select public.member_workspaces()) and t.status = 'done' and not t.is_archived
    and public.may_write_act(t.id, t.workspace_id)
  order by t.updated_at limit 50;
$$;

-- A task that was given again gets its new result into its act; the earlier one stays as a version of the document.
create or replace function public.save_completed_task_act(
  p_task_id uuid, p_expected_updated_at timestamptz, p_content text, p_file_size bigint, p_language text default 'ru',
  out id uuid, out created boolean
)
language plpgsql security definer set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  source constant text := 'task:' || p_task_id;
  words constant text[] := case p_language when 'en' then '{Certificate,task}' else '{Акт,задача}' end;
  act_title constant text := words[1] || ': ' || coalesce(nullif(trim(task.title), ''), words[2]);
begin
  if not public.may_write_act(task.id, task.workspace_id) then raise exception 'Недостаточно прав.'; end if;
  if task.status <> 'done' then raise exception 'Задача ещё не завершена'; end if;

  select d.id into id from public.documents d
  where d.workspace_id = task.workspace_id and d.source_message = source and not d.is_archived;
  created := id is null or exists (select from public.awaited_acts where task_id = task.id);
  if not created then return; end if;
  if task.updated_at is distinct from p_expected_updated_at then
    raise exception 'Задача изменилась. Создайте акт ещё раз.';
  end if;

  delete from public.awaited_acts where task_id = task.id;
  if id is not null then
    update public.documents d
    set title = act_title, content = coalesce(p_content, ''), file_size = coalesce(p_file_size, 0)
    where d.id = save_completed_task_act.id;
    return;
  end if;
  insert into public.documents (workspace_id, title, format, content, file_size, source_message)
  values (task.workspace_id, act_title, 'pdf', coalesce(p_content, ''), coalesce(p_file_size, 0), source)
  returning documents.id into id;
end
$$;

revoke execute on function
  public.keep_what_is_taken_back, public.moved_materials, public.missing_movements, public.settle_materials,
  public.written_quantity, public.tell_news_of_task, public.keep_reason, public.answer_assignment, public.finish_task,
  public.tell_closing, public.tell_missing_materials, public.may_write_act, public.tasks_awaiting_acts
  from public, anon, authenticated;
grant execute on function
  public.moved_materials, public.answer_assignment, public.finish_task, public.tasks_awaiting_acts
  to authenticated;
