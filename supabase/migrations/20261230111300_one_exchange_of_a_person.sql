-- What an exchange receives waits in memory, and a person can have any number of connections, each with a system that
-- answers slowly. So they run one at a time, and whoever had a run last waits for the others.
CREATE OR REPLACE FUNCTION public.take_due_exchange(p_done uuid[])
 RETURNS jsonb
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.exchange_connections set status = 'running', lease_until = clock_timestamp() + interval '10 minutes'
  where id = (
    select id from public.exchange_connections c
    where enabled and coalesce(lease_until < now(), true)
      -- A little under the timer's five minutes, or every second turn would come too early.
      and (status = 'queued' or id <> all (p_done) and (pending or status = 'running' or last_run < now() - interval '4 minutes'))
      and not exists (
        select from public.exchange_connections other
        where other.created_by = c.created_by and other.lease_until > clock_timestamp()
      )
    order by
      (select max(own.last_run) from public.exchange_connections own where own.created_by = c.created_by) nulls first,
      last_run nulls first
    limit 1 for update skip locked
  )
  returning to_jsonb(exchange_connections);
$function$;
