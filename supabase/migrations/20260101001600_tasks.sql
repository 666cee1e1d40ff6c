-- Tasks: who reads and writes them, their status, and the next one of a repeating task.

grant select, insert, update on public.tasks to authenticated;

-- Reports count tasks, so the section `analytics` reads them too. Whoever is on a task sees it with every section
-- closed.
create policy "members see tasks by their sections, and always their own" on public.tasks
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('tasks', 'analytics'))
    or id in (select public.assigned_tasks())
  );
create policy "editors create tasks" on public.tasks
  for insert to authenticated with check (workspace_id in (select public.editor_workspaces('tasks')));
create policy "editors change tasks" on public.tasks
  for update to authenticated using (workspace_id in (select public.editor_workspaces('tasks')));

-- An answer moves the status between open codes and the first person on the task. Neither is a change of what the card
-- holds: whoever has it open, or edited it offline, could not save it otherwise. So both columns are left out here.
create trigger stamp_change before update of
  title, description, priority, assignee_name, due_date, estimated_hours, checklist, repeat_rule, depends_on, is_pinned,
  is_archived, updated_at
  on public.tasks for each row execute function public.stamp_change();

create function public.is_closed(p_status text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select p_status in ('done', 'blocked');
$$;

create trigger stamp_closing before update of status on public.tasks for each row
  when (public.is_closed(new.status) <> public.is_closed(old.status))
  execute function public.stamp_change();

-- The assistant passes a model's words on, and a task with an unknown status stands in no list.
create function public.refuse_status() returns trigger
language plpgsql set search_path = '' as $$
begin
  raise exception 'Неизвестный статус задачи.';
end
$$;

create trigger known_status before insert on public.tasks for each row
  when (new.status not in ('todo', 'in_progress', 'review', 'done', 'blocked', 'awaiting_confirm'))
  execute function public.refuse_status();
create trigger known_new_status before update of status on public.tasks for each row
  when (
    new.status <> old.status
    and new.status not in ('todo', 'in_progress', 'review', 'done', 'blocked', 'awaiting_confirm')
  )
  execute function public.refuse_status();

-- Marks inside the description -------------------------------------------------------------------------------------
-- Planned materials (`zv`), place and client (`ztc`), the note of a failed stock write (`zv-fail`) and the id of a
-- held offline edit (`doroz-hold`) stand behind the visible text. Whatever shows or searches a description uses this
-- function.

-- Takes all marks of one kind out. One kind a pattern: an alternative in it would make Postgres look for the longest
-- match, from the first mark to the end of the last.
create function public.remove_marks(p_description text, p_kind text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select regexp_replace(
    p_description, case p_kind when 'doroz-hold' then 'doroz-hold:.{36}' else '<!--' || p_kind || ':.*?-->' end, '', 'g'
  );
$$;

create function public.visible_description(p_description text) returns text
language plpgsql immutable parallel safe set search_path = '' as $$
declare
  visible text := coalesce(p_description, '');
  kind text;
begin
  foreach kind in array array['zv', 'ztc:1', 'zv-fail', 'doroz-hold'] loop
    visible := public.remove_marks(visible, kind);
  end loop;
  return case when visible ~ '\S' then visible else '' end;
end
$$;

-- The next repeat --------------------------------------------------------------------------------------------------

-- When a series goes on after `p_due`. Days are Moscow's, the time of day stays. `month_day` remembers the day on
-- which a monthly series stands, so that the 31st is not lost to a shorter month.
create function public.next_repeat_time(p_rule jsonb, p_due timestamptz, out due timestamptz, out month_day integer)
language plpgsql immutable set search_path = '' as $$
declare
  moscow constant interval := '3 hours';
  base constant timestamp := p_due at time zone moscow;
  step constant integer := case when p_rule ->> 'interval' ~ '^[0-9]{1,3}$' then (p_rule ->> 'interval')::integer end;
  wanted_day integer := case when p_rule ->> 'month_day' ~ '^[0-9]{1,2}$' then (p_rule ->> 'month_day')::integer end;
  month timestamp := date_trunc('month', base);
  next_time timestamp;
begin
  if step is null or step < 1 then return; end if;
  case p_rule ->> 'frequency'
    when 'daily' then next_time := base + step * interval '1 day';
    when 'weekly' then next_time := base + step * interval '7 days';
    when 'monthly' then
      if wanted_day is null or least(wanted_day, public.last_day(month)) <> extract(day from base) then
        wanted_day := extract(day from base);
      end if;
      month := month + step * interval '1 month';
      next_time := month + (least(wanted_day, public.last_day(month)) - 1) * interval '1 day' + base::time;
      month_day := wanted_day;
    else return;
  end case;
  if p_rule ->> 'until' ~ '^\d{4}-\d\d-\d\d$' and to_char(next_time, 'YYYY-MM-DD') > p_rule ->> 'until' then
    return;
  end if;
  due := next_time at time zone moscow;
end
$$;

create function public.last_day(p_month timestamp) returns integer
language sql immutable parallel safe set search_path = '' as $$
  select extract(day from date_trunc('month', p_month) + interval '1 month - 1 day')::integer;
$$;

create function public.time_or_null(p_text text) returns timestamptz
language plpgsql stable set search_path = '' as $$
begin
  return p_text::timestamptz;
exception when others then
  return null;
end
$$;

-- Makes the successor of a repeating task that was just closed. Closing the same task again makes none.
create function public.make_next_repeat(p_task_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  closed public.tasks;
  next_time record;
  next_id uuid;
begin
  select * into closed from public.tasks where id = p_task_id;
  if closed.due_date is null or closed.is_archived or coalesce(jsonb_typeof(closed.repeat_rule), '') <> 'object' then
    return;
  end if;
  -- A single repeat that was moved keeps its place in the series in `scheduled_due`.
  next_time := public.next_repeat_time(
    closed.repeat_rule, coalesce(public.time_or_null(closed.repeat_rule ->> 'scheduled_due'), closed.due_date)
  );
  if next_time.due is null then return; end if;

  insert into public.tasks (
    workspace_id, title, description, priority, estimated_hours, assignee_name, checklist, repeat_rule,
    due_date, repeat_source_id
  )
  values (
    closed.workspace_id,
    closed.title,
    public.remove_marks(public.remove_marks(closed.description, 'zv-fail'), 'doroz-hold'),
    closed.priority,
    closed.estimated_hours,
    closed.assignee_name,
    case when jsonb_typeof(closed.checklist) = 'array' then (
      select coalesce(jsonb_agg(item || '{"done": false}' order by place), '[]')
      from jsonb_array_elements(closed.checklist) with ordinality as items (item, place)
      where jsonb_typeof(item) = 'object'
    ) end,
    (closed.repeat_rule - 'scheduled_due')
      || case when next_time.month_day is null then '{}' else jsonb_build_object('month_day', next_time.month_day) end,
    next_time.due,
    closed.id
  )
  on conflict (repeat_source_id, workspace_id) do nothing returning id into next_id;
  if next_id is not null then perform public.hand_on_assignees(closed.id, next_id); end if;
end
$$;

create function public.follow_closing() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.make_next_repeat(new.id);
  return null;
end
$$;

-- Only `done`: who sets a task to `blocked` himself postpones it. Procedures that close one as failed ask for its
-- successor themselves.
create trigger repeat_when_done after update of status on public.tasks for each row
  when (new.status = 'done' and old.status <> 'done' and new.repeat_rule is not null)
  execute function public.follow_closing();
create trigger repeat_when_created_done after insert on public.tasks for each row
  when (new.status = 'done' and new.repeat_rule is not null)
  execute function public.follow_closing();

revoke execute on function
  public.is_closed, public.refuse_status, public.remove_marks, public.visible_description, public.next_repeat_time,
  public.last_day, public.time_or_null, public.make_next_repeat, public.follow_closing
  from public, anon, authenticated;
grant execute on function public.is_closed to authenticated;
