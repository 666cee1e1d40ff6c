-- Twenty thousand records with names of a thousand letters held everybody up for half a minute. All names of an ordinary
-- space, however many records it has, are far shorter than what is compared now.
CREATE OR REPLACE FUNCTION public.search_workspace(p_workspace_id uuid, p_query text)
 RETURNS TABLE(kind text, id uuid, title text, subtitle text)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  with wanted as materialized (select public.fold_text(left(trim(p_query), 200)) as words),
  -- To compare hundreds of thousands would hold up everybody.
  records as (
    (select 'task' as kind, t.id, t.title, t.updated_at, case t.status
      when 'todo' then 'Не в работе' when 'in_progress' then 'В работе' when 'review' then 'Ждёт подтверждения'
      when 'done' then 'Выполнено' when 'blocked' then 'Отложено'
      when 'awaiting_confirm' then 'Ожидает подтверждения'
    end as subtitle
    from public.tasks t
    where t.workspace_id = p_workspace_id and not t.is_archived and (select public.can_see_tab(p_workspace_id, 'tasks'))
    order by t.updated_at desc limit 20000)
    union all
    (select 'resource', a.id, a.name, a.updated_at, case when a.kind = 'goods' then
      replace(trim_scale(a.quantity)::text, '.', ',') || ' ' || a.unit
    end
    from public.assets a
    where a.workspace_id = p_workspace_id and not a.is_archived and (select public.can_see_tab(p_workspace_id, 'resources'))
    order by a.updated_at desc limit 20000)
    union all
    (select 'document', d.id, d.title, d.updated_at, nullif(d.subtitle, '')
    from public.documents d
    where d.workspace_id = p_workspace_id and not d.is_archived and (select public.can_see_tab(p_workspace_id, 'documents'))
      and (
        d.source_message not like 'аналитика: %'
        or (select public.can_see_tab(p_workspace_id, 'analytics')) or (select public.can_see_tab(p_workspace_id, 'resources'))
      )
    order by d.updated_at desc limit 20000)
  ),
  newest as (
    select *, sum(least(length(title), 1000)) over (order by updated_at desc rows unbounded preceding) as letters from records
  )
  select r.kind, r.id, r.title, r.subtitle
  from newest r, wanted
  where words <> '' and letters < 2500000 and position(words in public.fold_text(left(r.title, 1000))) > 0
  order by starts_with(public.fold_text(left(r.title, 200)), words) desc, r.updated_at desc
  limit 30;
$function$;
