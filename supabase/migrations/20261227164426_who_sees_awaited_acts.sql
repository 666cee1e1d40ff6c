-- An act that stands from an earlier end of its task is not the act of the last one.
create policy "whoever sees a task sees that its act is awaited" on public.awaited_acts for select to authenticated
  using (task_id in (select id from public.tasks));
grant select on public.awaited_acts to authenticated;
