-- A task that was finished by a status alone (by the assistant, in Bitrix24 or 1C, with a CSV file, by an older device)
-- closed without its materials, notices and act. Now the change of the status itself brings them, whoever makes it.

-- Whether these words may name the item: «мешок цемента» is no «Цемент», «цемента» is.
create function public.names_item(p_words text, p_name text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select coalesce(bool_and(position(left(word, greatest(3, length(word) - 2)) in public.fold_text(p_name)) > 0), false)
  from regexp_split_to_table(public.fold_text(p_words), '[[:space:][:punct:]«»]+') as word
  where length(word) > 2;
$$;

-- The materials that a task keeps in its description, in the form that `settle_materials` takes. As the screens read them:
-- src/core/tasks/description/resourceLines.ts, and eventRoute.ts for what a line still has to say of its places.
create function public.planned_materials(p_task public.tasks) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  kept jsonb;
begin
  begin
    kept := (regexp_match(p_task.description, '<!--zv:(.*?)-->'))[1]::jsonb;
  exception when others then return '[]';
  end;
  kept := case
    when jsonb_typeof(kept) = 'array' then kept
    when jsonb_typeof(kept -> 'lines') = 'array' then kept -> 'lines'
    else jsonb_build_array(kept)
  end;
  return (
    select coalesce(jsonb_agg(jsonb_build_object(
      'id', gen_random_uuid(), 'place', place, 'asset_id', item.id, 'asset_name', line.name, 'event_type', line.op,
      'quantity', line.quantity, 'source_location', line.source, 'target_location', line.target, 'reason', line.reason,
      'lacks_route', lower(line.source) = lower(line.target)
        or (line.source = '' and line.op <> 'received') or (line.target = '' and line.op <> 'written_off')
        or (line.reason = '' and line.op = 'written_off')
    ) order by place), '[]')
    from jsonb_array_elements(kept) with ordinality as entries (entry, place), lateral (
      select public.uuid_or_null(entry ->> 'id'), trim(entry ->> 'n'), trim(coalesce(entry ->> 's', '')),
        trim(coalesce(entry ->> 't', '')), trim(coalesce(entry ->> 'r', '')),
        case when entry ->> 'op' in ('received', 'written_off', 'transferred') then entry ->> 'op' else 'issued' end,
        case when entry ->> 'qty' ~ '^[0-9]{1,15}([.][0-9]{1,15})?$' then (entry ->> 'qty')::numeric end
    ) as line (item_id, name, source, target, reason, op, quantity), lateral (
      select coalesce(
        (select a.id from public.assets a where a.id = line.item_id and a.workspace_id = p_task.workspace_id),
        (select m.asset_id from public.moved_materials(p_task.id) m where m.asset_id = line.item_id limit 1),
        (
          select case when count(*) filter (where is_exact) = 1 then (array_agg(a.id) filter (where is_exact))[1]
            when count(*) = 1 then (array_agg(a.id))[1] end
          from public.assets a, lateral (
            select public.fold_text(trim(a.name)) = public.fold_text(line.name) as is_exact
          ) as name
          where a.workspace_id = p_task.workspace_id and a.kind = 'goods' and not a.is_archived
            and (is_exact or public.names_item(line.name, a.name))
        )
      )
    ) as item (id)
    where line.quantity > 0 and line.name <> ''
      -- Read from the task's words and never confirmed.
      and (line.item_id is not null or line.source <> '' or line.target <> '')
  );
end
$$;

create function public.finish_with_status() returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  materials record;
begin
  if current_setting('duroz.finished_task', true) = new.id::text then return null; end if;
  materials := public.settle_materials(new, public.planned_materials(new));
  if materials.refusal is not null then raise exception '%', materials.refusal; end if;
  insert into public.awaited_acts values (new.id) on conflict do nothing;
  if auth.uid() is not null then perform public.tell_closing(new, public.task_progress(new.id), null, null); end if;
  return null;
end
$$;

create trigger finish_with_status after update of status on public.tasks
  for each row when (new.status = 'done' and not public.is_closed(old.status))
  execute function public.finish_with_status();

revoke execute on function public.names_item, public.planned_materials, public.finish_with_status
  from public, anon, authenticated;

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

CREATE OR REPLACE FUNCTION public.change_exchange_record(p_entity text, p_record_id uuid, p_fields jsonb, p_source text, p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  claims constant text := current_setting('request.jwt.claims', true);
begin
  if p_entity = 'tasks' then
    -- What a finished task brings is told in the name of whoever connected the other system.
    if auth.uid() is null then
      perform set_config('request.jwt.claims', jsonb_build_object('sub', p_user_id, 'role', 'authenticated')::text, true);
    end if;
    perform public.write_exchanged_task(p_record_id, p_fields);
    perform set_config('request.jwt.claims', coalesce(claims, ''), true);
  else perform public.write_exchanged_item(p_record_id, p_fields, p_source, p_user_id);
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.apply_exchange_import(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_plan jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  step jsonb;
  record uuid;
  line integer := 1;
begin
  for step in select jsonb_array_elements(p_plan) loop
    line := line + 1;
    record := step ->> 'record_id';
    if step ->> 'action' = 'create' then
      record := public.create_exchange_record(p_workspace_id, p_entity, step -> 'after', p_source, auth.uid());
    elsif step ->> 'action' = 'update' then
      begin
        perform public.change_exchange_record(p_entity, record, step -> 'change', p_source, auth.uid());
      exception when raise_exception then
        raise exception 'Строка %: %', line, sqlerrm;
      end;
    end if;
    insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
    values (
      p_workspace_id, p_provider, p_source, p_entity, record, step ->> 'external_id',
      coalesce(step -> 'file_state', step -> 'after')
    )
    on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state;
  end loop;
end
$function$;

CREATE OR REPLACE FUNCTION public.join_halves()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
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
    select one.id, other.id as other_id, other.amount, one.kind, public.part_of_operation(one.kind, one.direction, other.kind, other.direction) as part
    from halves one join halves other on other.id = one.other_id and other.other_id = one.id
    where other.workspace_id = one.workspace_id and other.user_id = one.user_id and other.asset_id <> one.asset_id
      and (other.amount = one.amount or other.direction = one.direction or one.kind = 'goods')
  )
  update public.inventory_events e set half_of = joined.part, other_half_id = joined.other_id,
    -- The first half may have been corrected while the second still waited on its device.
    quantity_change = case when joined.kind = 'goods' and e.id = any (ids) and joined.other_id <> all (ids) then joined.amount
      else e.quantity_change
    end
  from joined where e.id = joined.id and joined.part is not null;
  update public.inventory_events set note = note
  where id = any (ids) and half_of is null
    and public.fold_text(left(note, 50)) ~ '^\s*\[(перевод|погашение долга)\]';
  return null;
end
$function$;
