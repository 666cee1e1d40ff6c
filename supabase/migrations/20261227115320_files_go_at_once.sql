-- Photos that were burned and files of deleted messages leave the disk at once, not with the next nightly run.
create function public.remove_files_now() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if exists (select from removals) then perform public.wake_job('files'); end if;
  return null;
end
$$;
create trigger remove_files_now after insert on public.file_removals
  referencing new table as removals for each statement execute function public.remove_files_now();

revoke execute on function public.remove_files_now from public, anon, authenticated;
