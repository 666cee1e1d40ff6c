-- The act of a finished task is written in its author's language, and so is its title now.
drop function public.save_completed_task_act(uuid, timestamptz, text, bigint);

create function public.save_completed_task_act(
  p_task_id uuid, p_expected_updated_at timestamptz, p_content text, p_file_size bigint, p_language text default 'ru',
  out id uuid, out created boolean
)
language plpgsql security definer set search_path = '' as $$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  source constant text := 'task:' || p_task_id;
  words constant text[] := case p_language when 'en' then '{Certificate,task}' else '{Акт,задача}' end;
begin
  if not public.may_edit_tasks(task.workspace_id) and not exists (
    select from public.entity_assignees where entity_id = task.id and user_id = auth.uid() and outcome = 'done'
  ) then
    raise exception 'Недостаточно прав.';
  end if;
  if task.status <> 'done' then raise exception 'Задача ещё не завершена'; end if;

  select d.id into id from public.documents d
  where d.workspace_id = task.workspace_id and d.source_message = source and not d.is_archived;
  created := not found;
  if not created then return; end if;
  if task.updated_at is distinct from p_expected_updated_at then
    raise exception 'Задача изменилась. Создайте акт ещё раз.';
  end if;

  insert into public.documents (workspace_id, title, format, content, file_size, source_message)
  values (
    task.workspace_id, words[1] || ': ' || coalesce(nullif(trim(task.title), ''), words[2]), 'pdf',
    coalesce(p_content, ''), coalesce(p_file_size, 0), source
  )
  returning documents.id into id;
end
$$;

revoke execute on function public.save_completed_task_act from public, anon, authenticated;
grant execute on function public.save_completed_task_act to authenticated;
