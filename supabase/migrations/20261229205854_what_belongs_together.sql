-- For which task a movement was written, and which other movement is part of the same operation, stood only in its note,
-- which people edit and anybody may write. Now columns say it, which the database alone writes. The marks in the notes
-- stay for older devices and files, and are written from the columns.

alter table public.inventory_events
  -- The item that the task's line named. None on movements of long ago, of which one stood for all lines.
  add column task_item_id uuid,
  -- What the movement is of an operation with two: 'transfer' of money, 'relocation' of goods, both halves alike; or the
  -- 'payment' of a debt and its 'reduction'.
  add column half_of text check (half_of in ('transfer', 'relocation', 'payment', 'reduction')),
  add column other_half_id uuid references public.inventory_events on delete cascade;
create index on public.inventory_events (other_half_id) where other_half_id is not null;

create function public.keep_links() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.task_id := old.task_id;
  new.task_item_id := old.task_item_id;
  new.takes_back := old.takes_back;
  new.half_of := old.half_of;
  new.other_half_id := old.other_half_id;
  return new;
end
$$;

drop trigger set_task on public.inventory_events;
drop function public.set_task_of_material;
drop trigger keep_what_is_taken_back on public.inventory_events;
drop function public.keep_what_is_taken_back;
-- Whatever clients send for these columns is ignored.
create trigger keep_links before insert or update of task_id, task_item_id, takes_back, half_of, other_half_id
  on public.inventory_events for each row when (current_user = 'authenticated') execute function public.keep_links();

create function public.write_marks() returns trigger
language plpgsql set search_path = '' as $$
declare
  task_mark constant text := '[Tt][Aa][Ss][Kk]:[0-9a-fA-F-]{36}(:[0-9a-fA-F-]{36})?';
  typed constant text := case
    -- Until all rows of the request are there, nobody knows whether they are halves (see join_halves).
    when tg_op = 'INSERT' and new.task_id is null then task_mark
    else task_mark || '|\[[Пп][Ее][Рр][Ее][Вв][Оо][Дд]\]|\[Погашение долга\]'
  end;
  words constant text := regexp_replace(new.note, format('^(\s*(%s))+\s*', typed), '');
  mark constant text := case
    when new.task_item_id is not null then format(E'task:%s:%s\n', new.task_id, new.task_item_id)
    when new.task_id is not null then format('task:%s ', new.task_id)
    when new.half_of = 'transfer' then '[Перевод] '
    when new.half_of = 'reduction' then '[Погашение долга] '
    else ''
  end;
begin
  new.note := case words when '' then rtrim(mark, E' \n') else mark || words end;
  return new;
end
$$;

create trigger write_marks before insert or update of note, task_id, task_item_id, half_of on public.inventory_events
  for each row execute function public.write_marks();

-- Two movements of one operation ---------------------------------------------------------------------------------------

-- Goods that leave one shelf and come to another are written one after the other, perhaps days later by an offline
-- queue. Their ids differ in the last bit (otherHalfId in src/core/warehouse/movements.ts).
create function public.id_of_other_half(p_id uuid) returns uuid
language sql immutable parallel safe set search_path = '' as $$
  select (left(p_id::text, -1) || translate(right(p_id::text, 1), '0123456789abcdef', '1032547698badcfe'))::uuid;
$$;

-- By the kinds of both items and the directions in which they were moved.
create function public.part_of_operation(
  p_kind text, p_direction numeric, p_other_kind text, p_other_direction numeric
) returns text
language sql immutable parallel safe set search_path = '' as $$
  select case
    when p_direction = -1 and p_other_direction = -1 then
      case when p_kind = 'account' and p_other_kind = 'debt' then 'payment'
        when p_kind = 'debt' and p_other_kind = 'account' then 'reduction' end
    when p_direction * p_other_direction = -1 and p_kind = p_other_kind then
      case p_kind when 'account' then 'transfer' when 'goods' then 'relocation' end
  end;
$$;

create function public.join_halves() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  ids constant uuid[] := array(select id from new_rows where task_id is null);
begin
  with halves as (
    select e.id, e.workspace_id, e.user_id, e.asset_id, a.kind, abs(e.quantity_change) as amount,
      public.movement_effect(e.event_type, 1) as direction,
      -- Both sides of a money operation arrive in one request.
      case when cardinality(ids) = 2 and a.kind <> 'goods' then ids[3 - array_position(ids, e.id)]
        else public.id_of_other_half(e.id) end as other_id
    from public.inventory_events e join public.assets a on a.id = e.asset_id
    where e.id = any (ids || array(select public.id_of_other_half(id) from unnest(ids) as id))
      and e.task_id is null and e.other_half_id is null
  ),
  joined as (
    select one.id, other.id as other_id, public.part_of_operation(one.kind, one.direction, other.kind, other.direction) as part
    from halves one join halves other on other.id = one.other_id and other.other_id = one.id
    where other.workspace_id = one.workspace_id and other.user_id = one.user_id and other.asset_id <> one.asset_id
      and (other.amount = one.amount or other.direction = one.direction)
  )
  update public.inventory_events e set half_of = joined.part, other_half_id = joined.other_id
  from joined where e.id = joined.id and joined.part is not null;
  update public.inventory_events set note = note
  where id = any (ids) and half_of is null
    and public.fold_text(left(note, 50)) ~ '^\s*\[(перевод|погашение долга)\]';
  return null;
end
$$;

create trigger join_halves after insert on public.inventory_events
  referencing new table as new_rows for each statement execute function public.join_halves();

-- Two people may change operations between the same items, each from another side.
create function public.lock_items_of_operation() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform from public.assets
  where id in (old.asset_id, new.asset_id, (select asset_id from public.inventory_events where id = old.other_half_id))
  order by id for no key update;
  return coalesce(new, old);
end
$$;

create trigger lock_items before update or delete on public.inventory_events
  for each row when (old.other_half_id is not null and pg_trigger_depth() = 0)
  execute function public.lock_items_of_operation();

-- Whoever changes one half changes the operation.
create function public.change_other_half() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  is_of_debt constant boolean := new.half_of in ('payment', 'reduction');
  other public.inventory_events;
  item public.assets;
begin
  select * into other from public.inventory_events where id = new.other_half_id;
  if public.movement_effect(new.event_type, 1) <> public.movement_effect(old.event_type, 1)
    or (new.event_type <> old.event_type and new.event_type = 'written_off')
    or (new.asset_id <> old.asset_id and (
      new.half_of not in ('transfer', 'payment') or new.asset_id = other.asset_id
      or not exists (select from public.assets where id = new.asset_id and kind = 'account')
    ))
  then
    raise exception 'Операция записана двумя частями, и так одну из них не изменить. Удалите операцию и запишите новую.';
  end if;

  select * into item from public.assets where id = other.asset_id;
  update public.inventory_events set
    quantity_change = case
      when new.quantity_change = old.quantity_change then quantity_change
      -- A debt falls no lower than zero.
      when new.half_of = 'payment' then least(abs(new.quantity_change), greatest(item.quantity + abs(quantity_change), 0))
      else new.quantity_change
    end,
    source_location = case when new.source_location = old.source_location then source_location else new.source_location end,
    target_location = case
      when is_of_debt or new.target_location = old.target_location then target_location
      else new.target_location
    end,
    note = case
      when is_of_debt then note
      when new.note <> old.note then new.note
      -- Each half names the account of the other.
      else replace(
        replace(note, format('со счёта %s.', old.source_location), format('со счёта %s.', new.source_location)),
        format('на счёт %s.', old.target_location), format('на счёт %s.', new.target_location)
      )
    end
  where id = other.id;

  if abs(new.quantity_change) > abs(old.quantity_change) and exists (
    select from public.assets where id = item.id and quantity < 0 and quantity < item.quantity
  ) then
    raise exception 'На «%» столько нет: операция осталась прежней.', item.name;
  end if;
  return null;
end
$$;

create trigger change_other_half after update on public.inventory_events
  for each row when (
    new.other_half_id = old.other_half_id and pg_trigger_depth() = 0
    and (new.quantity_change, new.event_type, new.source_location, new.target_location, new.note, new.asset_id)
      is distinct from (old.quantity_change, old.event_type, old.source_location, old.target_location, old.note, old.asset_id)
  ) execute function public.change_other_half();

-- The message about the other half follows too; only that of a deleted item stays as it was.
drop trigger renew_card on public.inventory_events;
create trigger renew_card after update on public.inventory_events
  for each row when (
    new.asset_id is not distinct from coalesce(new.asset_id, old.asset_id)
    and new.deleted_item is not distinct from old.deleted_item
  )
  execute function public.renew_card_of_movement();

revoke execute on function public.keep_links, public.write_marks, public.join_halves, public.change_other_half,
  public.lock_items_of_operation, public.id_of_other_half, public.part_of_operation from public, anon, authenticated;

-- Who may see and write -------------------------------------------------------------------------------------------------

drop policy "members see movements by their sections, and those of their own" on public.inventory_events;
create policy "members see movements by their sections, and those of their own" on public.inventory_events
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('resources', 'analytics'))
    or (task_id is not null and workspace_id in (select public.tab_workspaces('tasks')))
    or (task_id, workspace_id) in (select t.id, t.workspace_id from public.assigned_tasks_with_spaces() t)
  );

-- The materials of a task are written by `finish_task`.
drop policy "who sees the stock records movements, others the materials of t" on public.inventory_events;
create policy "who sees the stock records movements" on public.inventory_events
  for insert to authenticated with check (workspace_id in (select public.tab_workspaces('resources')));
drop function public.is_task_material;

create or replace function public.moved_materials(p_task_id uuid)
returns table (
  asset_id uuid, event_type text, source_location text, target_location text, asset_name text, quantity numeric
)
language sql stable set search_path = '' as $$
  select
    item.id, planned.event_type, planned.source_location, planned.target_location,
    (array_agg(e.asset_name order by e.created_at desc))[1], sum(planned.quantity)
  from public.inventory_events e, lateral (
    select e.event_type, trim(e.source_location), trim(e.target_location), abs(e.quantity_change)
    where e.takes_back is null
    union all
    select e.takes_back, trim(e.target_location), trim(e.source_location), -abs(e.quantity_change)
    where e.takes_back is not null
  ) as planned (event_type, source_location, target_location, quantity), lateral (
    -- The item may be deleted since.
    select coalesce(e.asset_id, e.task_item_id)
  ) as item (id)
  where e.task_id = p_task_id
  group by item.id, planned.event_type, planned.source_location, planned.target_location
  having sum(planned.quantity) > 0
  order by min(e.created_at), min(e.asset_name);
$$;

CREATE OR REPLACE FUNCTION public.missing_movements(p_task_id uuid, p_lines jsonb)
 RETURNS TABLE(id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, takes_back text, place integer)
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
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
  moved as (select * from public.moved_materials(p_task_id))
  select case when exists (select from public.inventory_events e where e.id = w.id) then gen_random_uuid() else w.id end,
    w.asset_id, w.event_type, w.source_location, w.target_location,
    least(w.quantity, w.planned - coalesce(m.quantity, 0)), w.reason, null, w.place
  from wanted w left join moved m using (asset_id, event_type, source_location, target_location)
  where w.planned > coalesce(m.quantity, 0)
  union all
  select gen_random_uuid(), m.asset_id,
    case sign(public.movement_effect(m.event_type, 1)) when -1 then 'returned' when 1 then 'issued' else m.event_type end,
    m.target_location, m.source_location, m.quantity - coalesce(max(w.planned), 0), '', m.event_type, -1
  from moved m left join wanted w using (asset_id, event_type, source_location, target_location)
  -- A deleted item takes nothing back, and an account to which somebody has moved the operation is none of the task's.
  where exists (select from public.assets a where a.id = m.asset_id and a.kind = 'goods')
  group by m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
  having m.quantity > coalesce(max(w.planned), 0);
$function$;

CREATE OR REPLACE FUNCTION public.settle_materials(p_task tasks, p_lines jsonb, OUT refusal text, OUT missing text)
 RETURNS record
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  -- Before lines had marks of their own, one movement stood for them all.
  if exists (select from public.inventory_events where task_id = p_task.id and task_item_id is null) then return; end if;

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
    select line ->> 'asset_name' as name, '' as unit, 0 as have, coalesce(m.quantity, (line ->> 'quantity')::numeric) as need,
      false as is_known
    from jsonb_array_elements(p_lines) as line
      left join public.missing_movements(p_task.id, p_lines) m on m.place = (line ->> 'place')::integer
    where not exists (
      select from public.assets
      where id = public.uuid_or_null(line ->> 'asset_id') and workspace_id = p_task.workspace_id and kind = 'goods'
    )
      -- What was moved before its item was deleted lacks nothing.
      and (m.id is not null or not exists (
        select from public.moved_materials(p_task.id) as moved
        where moved.asset_id = public.uuid_or_null(line ->> 'asset_id')
      ))
    union all
    select a.name, a.unit, a.quantity + coalesce(sum(effect) filter (where effect > 0), 0),
      -sum(effect) filter (where effect < 0), true
    from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id,
      public.movement_effect(m.event_type, m.quantity) as effect
    group by a.id
    having sum(effect) < 0 and a.quantity + sum(effect) < 0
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
    task_id, task_item_id, takes_back, user_id, created_at
  )
  select m.id, p_task.workspace_id, a.id, a.name, m.event_type, m.quantity, m.source_location, m.target_location,
    format('По задаче «%s»%s', p_task.title, ': ' || nullif(trim(m.reason), '')), p_task.id, a.id, m.takes_back,
    auth.uid(), now() + row_number() over (order by m.place) * interval '1 microsecond'
  from public.missing_movements(p_task.id, p_lines) m join public.assets a on a.id = m.asset_id;
end
$function$;

-- Rows of before -------------------------------------------------------------------------------------------------------
-- Only what agrees with the rest is taken over. A mark without that was typed by somebody, or half of what it belonged to
-- is gone, and it goes too.

alter table public.inventory_events disable trigger user;
alter table public.inventory_events enable trigger write_marks;

-- A movement of goods for a task of its own space. Without an item it counts while the item of its mark is gone as well.
update public.inventory_events e set (task_id, task_item_id) = (
  select t.id, item.id from public.tasks t, public.uuid_or_null(substr(e.note, 43, 36)) as item (id)
  where t.id = e.task_id and t.workspace_id = e.workspace_id and coalesce(e.deleted_item ->> 'kind', 'goods') = 'goods'
    and not exists (
      select from public.assets a
      where a.id in (e.asset_id, item.id) and (e.asset_id is null or a.kind <> 'goods' or a.workspace_id <> e.workspace_id)
    )
)
where task_id is not null;

-- Both sides of a money operation were written in one request, so at the same microsecond. A side whose amount was
-- corrected alone is known by the mark that either has left.
with money as (
  select e.id, coalesce(a.kind, e.deleted_item ->> 'kind') as kind, e.asset_id, abs(e.quantity_change) as amount,
    public.movement_effect(e.event_type, 1) as direction, public.fold_text(left(e.note, 50)) ~ '^\s*\[перевод\]' as is_marked,
    case count(*) over (partition by e.workspace_id, e.user_id, e.created_at)
      when 2 then coalesce(lag(e.id) over moment, lead(e.id) over moment)
    end as other_id
  from public.inventory_events e left join public.assets a on a.id = e.asset_id
  where e.task_id is null and coalesce(a.kind, e.deleted_item ->> 'kind') <> 'goods'
  window moment as (partition by e.workspace_id, e.user_id, e.created_at order by e.id)
)
update public.inventory_events e set half_of = joined.part, other_half_id = joined.other_id
from (
  select one.id, other.id as other_id, public.part_of_operation(one.kind, one.direction, other.kind, other.direction) as part
  from money one join money other on other.id = one.other_id
  where (other.asset_id <> one.asset_id) is not false
    and (other.amount = one.amount or other.direction = one.direction or one.is_marked or other.is_marked)
) as joined
where e.id = joined.id and joined.part is not null;

-- Halves that were written one after the other: a transfer with both its marks, and goods that the assistant carried to
-- another shelf, out of one card and into that of the same name.
with halves as (
  select e.id, lag(e.id) over alike as other_id, e.asset_id, lag(e.asset_id) over alike as other_asset_id, item.kind,
    public.movement_effect(e.event_type, 1) as direction,
    lag(public.movement_effect(e.event_type, 1)) over alike as other_direction,
    e.created_at - lag(e.created_at) over alike as pause
  from public.inventory_events e left join public.assets a on a.id = e.asset_id,
    lateral (select coalesce(a.kind, e.deleted_item ->> 'kind')) as item (kind),
    lateral (select case
      when item.kind = 'account' and public.fold_text(left(e.note, 50)) ~ '^\s*\[перевод\]' then 'transfer'
      when item.kind = 'goods' and e.source_location <> '' and e.target_location <> '' then
        concat_ws(E'\n', e.source_location, e.target_location, public.fold_text(trim(coalesce(a.name, e.asset_name))))
    end) as moved (what)
  where e.task_id is null and e.other_half_id is null and moved.what is not null
  window alike as (
    partition by e.workspace_id, e.user_id, moved.what, abs(e.quantity_change) order by e.created_at, e.id
  )
),
joined as (
  select id, other_id, case kind when 'goods' then 'relocation' else 'transfer' end as part from halves
  where other_direction = -1 and direction = 1 and pause <= interval '1 minute' and (asset_id <> other_asset_id) is not false
)
update public.inventory_events e set half_of = half.part, other_half_id = half.other_id
from (select id, other_id, part from joined union all select other_id, id, part from joined) as half
where e.id = half.id;

update public.inventory_events set note = note
where task_id is null and half_of is null
  and public.fold_text(left(note, 100)) ~ '^\s*(task:|\[перевод\]|\[погашение долга\])';

alter table public.inventory_events enable trigger user;
