-- A notice knows whom it tells of, as long as there is such an account.
create index on public.notifications (actor_id) where actor_id is not null;
alter table public.notifications
  add foreign key (actor_id) references auth.users on delete set null not valid;
