-- Stock and money: items, their sections, and the movements that make the balances.

-- Accounts and debts are items counted in money; everything else is stock.
create function public.is_money_unit(p_unit text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select public.fold_text(trim(p_unit)) in (
    '₽', '$', '€', '£', '₸', '₴', 'руб', 'руб.', 'rub', 'rur',
    'usd', 'eur', 'kzt', 'byn', 'uah', 'amd', 'gel', 'uzs', 'kgs', 'azn', 'tjs', 'mdl', 'try', 'cny', 'gbp'
  );
$$;

revoke execute on function public.is_money_unit from public, anon;
grant execute on function public.is_money_unit to authenticated;

-- Sections ---------------------------------------------------------------------------------------------------------

grant select, insert, update, delete on public.asset_sections to authenticated;

create policy "members see the sections of what they see" on public.asset_sections
  for select to authenticated
  using (workspace_id in (select public.tab_workspaces('resources', 'analytics', 'tasks')));
create policy "editors create sections" on public.asset_sections
  for insert to authenticated with check (workspace_id in (select public.editor_workspaces('resources')));
create policy "editors change sections" on public.asset_sections
  for update to authenticated using (workspace_id in (select public.editor_workspaces('resources')));
create policy "editors delete sections" on public.asset_sections
  for delete to authenticated using (workspace_id in (select public.editor_workspaces('resources')));

create trigger keep_origin before update on public.asset_sections for each row
  when (new.workspace_id <> old.workspace_id or new.created_at <> old.created_at)
  execute function public.refuse_new_origin();
create trigger stamp_change before update on public.asset_sections for each row execute function public.stamp_change();

-- Clients call this when the stock opens. Sections nobody asked for would hide the empty screen with its buttons, and
-- bring back deleted ones.
create function public.ensure_asset_sections(p_workspace_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not public.is_workspace_member(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
end
$$;

-- Items ------------------------------------------------------------------------------------------------------------

grant select, insert, update, delete on public.assets to authenticated;

-- Tasks name materials, so whoever sees tasks alone still sees the stock, without the money.
create policy "members see stock and money by their sections" on public.assets
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('resources', 'analytics'))
    or (not public.is_money_unit(unit) and workspace_id in (select public.tab_workspaces('tasks')))
  );
create policy "editors create items" on public.assets
  for insert to authenticated with check (workspace_id in (select public.editor_workspaces('resources')));
create policy "editors change items" on public.assets
  for update to authenticated using (workspace_id in (select public.editor_workspaces('resources')));
create policy "editors delete items" on public.assets
  for delete to authenticated using (workspace_id in (select public.editor_workspaces('resources')));

-- An account that ends must not make everybody's open forms outdated.
create trigger stamp_change before update on public.assets for each row
  when (new.user_id is not distinct from old.user_id) execute function public.stamp_change();

-- Two names for one thing; each writer knows one of them.
create function public.complete_item_kind() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.category := coalesce(new.category, new.asset_type, 'material');
  new.asset_type := coalesce(new.asset_type, new.category);
  return new;
end
$$;

create trigger complete_kind before insert on public.assets for each row execute function public.complete_item_kind();

create function public.check_item_section() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not exists (select from public.asset_sections where id = new.section_id and workspace_id = new.workspace_id) then
    raise exception 'Выберите раздел этого пространства';
  end if;
  return new;
end
$$;

create trigger check_section before insert or update of section_id on public.assets for each row
  when (new.section_id is not null) execute function public.check_item_section();

-- Movements --------------------------------------------------------------------------------------------------------

grant select, insert, update, delete on public.inventory_events to authenticated;

-- Materials of a task are movements whose note begins with `task:` and the task's id. They are looked up by a column of
-- their own, since an access rule keeps searches for the beginning of a text from using an index.
create function public.set_task_of_material() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.task_id := case when starts_with(new.note, 'task:') then public.uuid_or_null(substr(new.note, 6, 36)) end;
  return new;
end
$$;

create trigger set_task before insert or update on public.inventory_events
  for each row execute function public.set_task_of_material();

-- Whoever may work on a task records its materials, without a right to the stock itself, but no money.
create function public.is_task_material(p_workspace_id uuid, p_asset_id uuid, p_task_id uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (select from public.tasks where id = p_task_id and workspace_id = p_workspace_id)
    and public.can_discuss_task(p_task_id)
    and not exists (select from public.assets where id = p_asset_id and public.is_money_unit(unit));
$$;

revoke execute on function public.is_task_material from public, anon;
grant execute on function public.is_task_material to authenticated;

create policy "members see movements by their sections, and those of their own tasks" on public.inventory_events
  for select to authenticated
  using (
    workspace_id in (select public.tab_workspaces('resources', 'analytics'))
    or (starts_with(note, 'task:') and workspace_id in (select public.tab_workspaces('tasks')))
    or (task_id, workspace_id) in (select t.id, t.workspace_id from public.assigned_tasks_with_spaces() t)
  );
create policy "who sees the stock records movements, others the materials of their tasks" on public.inventory_events
  for insert to authenticated
  with check (
    workspace_id in (select public.tab_workspaces('resources'))
    or public.is_task_material(workspace_id, asset_id, task_id)
  );
create policy "editors correct movements" on public.inventory_events
  for update to authenticated using (workspace_id in (select public.editor_workspaces('resources')));
create policy "editors delete movements" on public.inventory_events
  for delete to authenticated using (workspace_id in (select public.editor_workspaces('resources')));

create function public.check_moved_item() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- The lock holds off somebody who deletes the item right now.
  perform from public.assets where id = new.asset_id and workspace_id = new.workspace_id for key share;
  if not found then raise exception 'Позиция недоступна или удалена.'; end if;
  return new;
end
$$;

create trigger check_item before insert or update of asset_id on public.inventory_events for each row
  when (new.asset_id is not null) execute function public.check_moved_item();

-- Balances ---------------------------------------------------------------------------------------------------------
-- No client changes the quantity of an item for a movement: it follows here, by the difference that each change makes.
-- Adding up all movements instead would lose the quantity with which an item began.

-- What a movement does to its item. A transfer changes the place, not the quantity.
create function public.movement_effect(p_event_type text, p_quantity numeric) returns numeric
language sql immutable parallel safe set search_path = '' as $$
  select case
    when public.fold_text(trim(p_event_type)) in (
      'received', 'incoming', 'check_in', 'returned', 'поступление', 'приход', 'приемка', 'возврат'
    ) then abs(p_quantity)
    when public.fold_text(trim(p_event_type)) in (
      'issued', 'written_off', 'consumed', 'выдача', 'списание', 'расход'
    ) then -abs(p_quantity)
    else 0
  end;
$$;

-- Adds `p_effects` to the items, and moves the version of each, transfers included: a form that was opened before must
-- not write its old quantity back. The items are locked in one order, so that opposite transfers cannot wait for each
-- other for ever; and not for their keys, which movements written at the same moment hold already.
create function public.shift_balances(p_asset_ids uuid[], p_effects numeric[], p_moved_at timestamptz default null)
returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform from public.assets where id = any (p_asset_ids) order by id for no key update;
  update public.assets a
  set quantity = a.quantity + shift.effect,
    updated_at = case when p_moved_at > a.updated_at then p_moved_at else clock_timestamp() end
  from (
    select asset_id, sum(effect) as effect from unnest(p_asset_ids, p_effects) as given (asset_id, effect)
    group by asset_id
  ) as shift
  where a.id = shift.asset_id;
end
$$;

-- The writer's own cache gives the item the time of the movement, so that his next offline edit fits.
create function public.balance_new_movements() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.shift_balances(
    array_agg(asset_id), array_agg(public.movement_effect(event_type, quantity_change)), max(created_at)
  )
  from new_rows where asset_id is not null and quantity_change <> 0;
  return null;
end
$$;

create function public.balance_deleted_movements() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.shift_balances(array_agg(asset_id), array_agg(-public.movement_effect(event_type, quantity_change)))
  from old_rows where asset_id is not null and quantity_change <> 0;
  return null;
end
$$;

create function public.balance_changed_movements() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  perform public.shift_balances(array_agg(asset_id), array_agg(effect))
  from (
    select asset_id, -public.movement_effect(event_type, quantity_change) as effect, quantity_change
    from (
      select id, asset_id, event_type, quantity_change from old_rows
      except select id, asset_id, event_type, quantity_change from new_rows
    ) as taken_back
    union all
    select asset_id, public.movement_effect(event_type, quantity_change), quantity_change
    from (
      select id, asset_id, event_type, quantity_change from new_rows
      except select id, asset_id, event_type, quantity_change from old_rows
    ) as given
  ) as changes
  where asset_id is not null and quantity_change <> 0;
  return null;
end
$$;

create trigger balance_new after insert on public.inventory_events
  referencing new table as new_rows for each statement execute function public.balance_new_movements();
create trigger balance_changed after update on public.inventory_events
  referencing old table as old_rows new table as new_rows
  for each statement execute function public.balance_changed_movements();
create trigger balance_deleted after delete on public.inventory_events
  referencing old table as old_rows for each statement execute function public.balance_deleted_movements();

-- Telling the team -------------------------------------------------------------------------------------------------

create function public.tell_movement() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  item public.assets;
begin
  if not exists (select from public.workspaces where id = new.workspace_id and type = 'team') then return null; end if;
  select * into item from public.assets where id = new.asset_id;
  perform public.notify_people(
    array(select public.people_of(new.workspace_id, 'resources')),
    'inventory_created', 'inventory_event', new.id, new.workspace_id,
    case new.event_type
      when 'received' then 'Приход' when 'issued' then 'Выдача' when 'transferred' then 'Перемещение'
      when 'written_off' then 'Списание' when 'consumed' then 'Расход' else 'Движение'
    end,
    format(
      '%s, %s · %s',
      coalesce(item.name, new.asset_name, 'Позиция'),
      -- Money is kept in roubles, whatever the unit of the account.
      concat_ws(
        ' ', replace(trim_scale(abs(new.quantity_change))::text, '.', ','),
        case when public.is_money_unit(item.unit) then '₽' else item.unit end
      ),
      public.shown_name(new.user_id)
    ),
    new.user_id
  );
  return null;
end
$$;

create trigger tell_movement after insert on public.inventory_events
  for each row when (not new.silent) execute function public.tell_movement();

revoke execute on function
  public.ensure_asset_sections, public.complete_item_kind, public.check_item_section, public.check_moved_item,
  public.set_task_of_material,
  public.movement_effect, public.shift_balances, public.balance_new_movements, public.balance_deleted_movements,
  public.balance_changed_movements, public.tell_movement
  from public, anon, authenticated;
grant execute on function public.ensure_asset_sections to authenticated;

-- Order of a shelf -------------------------------------------------------------------------------------------------

-- Puts an item into a section (none: null) and numbers that section as `p_ids` says, all or nothing. Items that stay
-- where they are keep their version, and one that a colleague has moved elsewhere meanwhile is not brought back.
create function public.place_item(p_asset_id uuid, p_ids uuid[], p_section_id uuid default null) returns void
language plpgsql set search_path = '' as $$
begin
  -- In the order in which movements lock them.
  perform from public.assets where id = any (p_ids) order by id for no key update;
  update public.assets set section_id = p_section_id where id = p_asset_id;
  if not found then raise exception 'Ресурс не обновился — проверьте id или права.'; end if;
  update public.assets a set sort_order = place.number - 1
  from unnest(p_ids) with ordinality as place (id, number)
  where a.id = place.id and a.section_id is not distinct from p_section_id and a.sort_order <> place.number - 1;
end
$$;

revoke execute on function public.place_item from public, anon;
grant execute on function public.place_item to authenticated;
