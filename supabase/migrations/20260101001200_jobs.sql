-- Work that the edge function `jobs` does in the background: push, exchange, mail, files.

-- Asks for a job now instead of at its next turn. Our own server listens to `jobs`; the hosted platform calls the
-- function, whose address stands in `backend_settings` as `functions_url`. Whoever woke the job must not fail for it.
create function public.wake_job(p_job text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  functions_url text;
begin
  perform pg_notify('jobs', p_job);
  if exists (select from pg_catalog.pg_extension where extname = 'pg_net') then
    select value into functions_url from public.backend_settings where name = 'functions_url';
    if functions_url is not null then
      execute 'select net.http_post(url := $1, body := $2)'
        using functions_url || '/jobs', jsonb_build_object('job', p_job);
    end if;
  end if;
exception when others then
  raise warning 'job % was not woken: %', p_job, sqlerrm;
end
$$;

revoke execute on function public.wake_job from public, anon, authenticated;

-- Timers of the hosted platform. Elsewhere the extensions are missing or not loaded, and our own server keeps the time.
do $$
begin
  if (select count(*) from pg_available_extensions where name in ('pg_net', 'pg_cron')) = 2 then
    create extension if not exists pg_net;
    create extension if not exists pg_cron;
    perform cron.schedule('push', '* * * * *', 'select public.wake_job(''push'')');
    perform cron.schedule('exchange', '*/5 * * * *', 'select public.wake_job(''exchange'')');
    perform cron.schedule('mail', '*/5 * * * *', 'select public.wake_job(''mail'')');
    perform cron.schedule('files', '30 0 * * *', 'select public.wake_job(''files'')');
  end if;
exception when others then
  raise notice 'no timers in this database: %', sqlerrm;
end
$$;
