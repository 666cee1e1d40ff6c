-- What the edge function `jobs` takes from the database. Whatever is taken is leased for a while: two runs never do one
-- thing twice, and what a broken run held is due again.

-- Up to 50 notices that wait for their push, calls first, each with its addressee's devices. Notices that were read,
-- and those that come too late, are dropped.
create function public.take_due_pushes() returns jsonb
language plpgsql security definer set search_path = '' as $$
declare
  taken uuid[];
begin
  delete from public.push_queue q using public.notifications n
  where n.id = q.notification_id and q.next_try_at <= now() and (
    n.is_read or n.created_at < now() - case n.type when 'dm_call' then interval '45 seconds' else interval '1 day' end
  );

  with due as (
    select q.notification_id from public.push_queue q join public.notifications n on n.id = q.notification_id
    where q.next_try_at <= now()
    order by n.type <> 'dm_call', q.next_try_at
    limit 50 for update of q skip locked
  ), leased as (
    update public.push_queue q set next_try_at = now() + interval '2 minutes', tries = tries + 1
    from due where q.notification_id = due.notification_id returning q.notification_id
  )
  select array_agg(notification_id) into taken from leased;

  return (
    select coalesce(jsonb_agg(jsonb_build_object(
      'notice', to_jsonb(n),
      'devices', coalesce((
        select jsonb_agg(jsonb_build_object(
          'token', t.token, 'platform', t.platform, 'done', t.token = any (q.done_tokens)
        ))
        from public.push_tokens t where t.user_id = n.user_id
      ), '[]'),
      'caller', case n.type when 'dm_call' then (
        select jsonb_build_object('id', p.id, 'name', public.shown_name(p.id), 'avatar', p.avatar_url)
        from public.team_conversations c
        join public.profiles p on p.id in (c.member_lo, c.member_hi) and p.id <> n.user_id
        where c.id = n.entity_id
      ) end
    )), '[]')
    from public.push_queue q join public.notifications n on n.id = q.notification_id
    where q.notification_id = any (taken)
  );
end
$$;

-- How the sending of each notice went, as [{id, done, gone, again}]: the devices `done` have it, those `gone` exist no
-- longer. With `again` the rest gets another try, three times.
create function public.finish_pushes(p_results jsonb) returns void
language plpgsql security definer set search_path = '' as $$
declare
  result record;
begin
  for result in select * from jsonb_to_recordset(p_results) as (id uuid, done text[], gone text[], again boolean) loop
    if result.gone <> '{}' then delete from public.push_tokens where token = any (result.gone); end if;
    if result.again then
      update public.push_queue
      set done_tokens = done_tokens || result.done,
        next_try_at = now() + (array['30 seconds', '2 minutes', '10 minutes'])[tries]::interval
      where notification_id = result.id and tries <= 3;
      continue when found;
    end if;
    delete from public.push_queue where notification_id = result.id;
  end loop;
end
$$;

create function public.take_unsent_tickets() returns setof public.support_tickets
language sql security definer set search_path = '' as $$
  update public.support_tickets set mailing_until = now() + interval '10 minutes'
  where number in (
    select number from public.support_tickets
    where mailed_at is null and coalesce(mailing_until < now(), true)
    order by number limit 20 for update skip locked
  )
  returning *;
$$;

-- Stored files that one removal means: the file of that name, or everything in the folder.
create function public.files_of_removal(removal public.file_removals) returns setof text
language sql stable security definer set search_path = '' as $$
  select name from storage.objects where bucket_id = removal.bucket and name = removal.prefix
  union all
  -- "0" is the sign after "/". The hosted platform has an index in this order.
  select name from storage.objects
  where removal.prefix like '%/' and bucket_id = removal.bucket
    and name collate "C" >= removal.prefix and name collate "C" < left(removal.prefix, -1) || '0';
$$;

-- The next files that nothing needs any longer: [{bucket, name}]. Only the storage service can remove them, so this
-- lists them and forgets the removals that are done.
create function public.files_to_remove() returns jsonb
language plpgsql security definer set search_path = '' as $$
begin
  delete from public.file_removals removal where not exists (select from public.files_of_removal(removal));
  return (
    select coalesce(jsonb_agg(jsonb_build_object('bucket', bucket, 'name', name)), '[]')
    from (
      select distinct removal.bucket, name
      from public.file_removals removal, public.files_of_removal(removal) name limit 500
    ) files
  );
end
$$;

revoke execute on function
  public.take_due_pushes, public.finish_pushes, public.take_unsent_tickets, public.files_of_removal,
  public.files_to_remove
  from public, anon, authenticated;
grant execute on function
  public.take_due_pushes, public.finish_pushes, public.take_unsent_tickets, public.files_to_remove
  to service_role;
