-- Line breaks become spaces. Signs that nobody sees vanish, but for the joiners of emojis: some turn the writing round.
create function public.on_one_line(p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select regexp_replace(
    regexp_replace(
      p_text, '[\u00ad\u034f\u061c\u115f\u1160\u180b-\u180f\u200b\u200e\u200f\u202a-\u202e\u2060-\u206f\u2800\u3164\ufeff\uffa0\ufff9-\ufffb]+',
      '', 'g'
    ),
    '[\u0001-\u001f\u007f-\u009f\u2028\u2029]+', ' ', 'g'
  );
$$;

create or replace function public.write_on_one_line() returns trigger language plpgsql set search_path = '' as $$
declare
  field constant text := tg_argv[0];
begin
  return jsonb_populate_record(
    new, jsonb_build_object(field, btrim(public.on_one_line(to_jsonb(new) ->> field)))
  );
end
$$;

do $$
declare
  place record;
begin
  for place in
    select tgrelid::regclass as name, tgname, convert_from(rtrim(tgargs, '\x00'), 'UTF8') as field
    from pg_trigger where tgfoid = 'public.write_on_one_line'::regproc
  loop
    execute format(
      'create or replace trigger %2$I before insert or update of %3$I on %1$s
       for each row when (new.%3$I <> public.on_one_line(new.%3$I)) execute function public.write_on_one_line(%3$L)',
      place.name, place.tgname, place.field
    );
    -- Older names too. Nothing has happened to their records, so nobody hears of it.
    execute format('alter table %s disable trigger user', place.name);
    execute format('alter table %s enable trigger %I', place.name, place.tgname);
    execute format('update %1$s set %2$I = %2$I where %2$I <> public.on_one_line(%2$I)', place.name, place.field);
    execute format('alter table %s enable trigger user', place.name);
  end loop;
end
$$;

-- A text of somebody's between the quotation marks of a sentence of the assistant: nothing in it ends the quotation.
create function public.within_quotes(p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select translate(regexp_replace(public.on_one_line(p_text), '\s+', ' ', 'g'), '«»', '„“');
$$;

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
  title := public.within_quotes(task.title);
  -- Whoever closes a task that others did not manage gives their reason.
  told := mine;
  if task.status = 'blocked' and mine.outcome is null then
    select * into told from public.entity_assignees
    where entity_id = p_task_id and outcome = 'failed' order by outcome_at desc limit 1;
  end if;
  reason := format(
    '«%s» (%s)', public.within_quotes(coalesce(nullif(trim(told.outcome_note), ''), '—')),
    translate(public.shown_name(coalesce(told.user_id, auth.uid())), '()', '[]')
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

-- Whoever is invited has never heard of the space.
CREATE OR REPLACE FUNCTION public.invite_team_member(p_invite_code text, p_workspace_id uuid DEFAULT NULL::uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  space public.workspaces;
  invited public.profiles;
  present_status text;
  row_id uuid;
begin
  if p_workspace_id is null then
    select * into space from public.workspaces where owner_id = auth.uid() and type = 'team'
    order by purpose is not distinct from 'family' limit 1;
    if not found then raise exception 'Сначала создайте семью или команду в профиле.'; end if;
  else
    perform public.require_owner(p_workspace_id);
    select * into space from public.workspaces where id = p_workspace_id;
  end if;

  select * into invited from public.profiles where invite_code = upper(trim(p_invite_code));
  if not found then raise exception 'Человек с таким кодом не найден.'; end if;
  if invited.id = auth.uid() then raise exception 'Нельзя пригласить себя.'; end if;

  perform public.lock_memberships(invited.id);
  select status into present_status from public.team_members where workspace_id = space.id and member_id = invited.id;
  if present_status = 'active' then raise exception 'Этот человек уже в вашей команде.'; end if;
  if present_status = 'pending' then raise exception 'Приглашение ожидает ответа.'; end if;
  if present_status = 'applied' then
    raise exception 'Этот человек подал заявку. Примите её в списке заявок.';
  end if;
  if invited.block_team_invites then raise exception 'Этот человек запретил приглашения в команды.'; end if;
  perform public.check_membership_limit(invited.id);

  insert into public.team_members (workspace_id, member_id, status, invite_code)
  values (space.id, invited.id, 'pending', invited.invite_code) returning id into row_id;
  perform public.notify_people(
    array[invited.id], 'team_invite', 'team_invite', row_id, space.id,
    'Приглашение в пространство', format('«%s» ждёт вашего ответа', public.within_quotes(space.name)), auth.uid()
  );
  return row_id;
end
$function$;

-- Letters of other alphabets, struck through or with a number behind them.
create or replace function public.is_name_of_assistant(p_name text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  with words as (
    select regexp_split_to_array(translate(
      regexp_replace(
        normalize(public.fold_text(normalize(translate(public.on_one_line(p_name), '™®©', ''), nfkc)), nfkd),
        '[\u0300-\u036f]', '', 'g'
      ),
      'дԁđðɖуυսᴜгрʀзᴢƶʐоοօσøɵ03', 'ddddduuuurrrzzzzoooooooz'
    ), '[^[:alpha:]]+') as list
  )
  select coalesce('duroz' = any (list) or array_to_string(list, '') = 'duroz', false) from words
$$;

-- A space's name stands over its chat and in its invitations.
create function public.refuse_name_of_assistant() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if public.is_name_of_assistant(new.name) and (tg_op = 'INSERT' or new.name <> old.name) then
    raise exception 'Так зовут помощника. Назовите пространство иначе.';
  end if;
  return new;
end
$$;
create trigger c_refuse_name_of_assistant before insert or update of name on public.workspaces
for each row execute function public.refuse_name_of_assistant();

-- What a stranger writes into a document of his own keeps nobody from taking back an upload.
create or replace function public.is_file_of_document(p_path text) returns boolean
language sql stable security definer set search_path = '' as $$
  select exists (
    select from public.documents
    where file_url = p_path and file_url <> '' and (
      workspace_id = public.uuid_or_null(split_part(p_path, '/', 1))
      or workspace_id in (select public.member_workspaces())
    )
  );
$$;

revoke execute on function public.on_one_line, public.within_quotes, public.refuse_name_of_assistant
  from public, anon, authenticated;
-- The triggers ask it in the name of whoever writes.
grant execute on function public.on_one_line to authenticated, service_role;
