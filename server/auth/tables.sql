-- What only the account service touches. Neither refresh tokens nor mailed codes stand here: the first are derived from
-- their session, of the second only fingerprints are kept.

create table if not exists auth.sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid references auth.users,
  -- Number of the refresh token given out last.
  generation integer not null default 1,
  created_at timestamptz not null default now(),
  refreshed_at timestamptz not null default now()
);
-- One that outlives its account has no user any more, and its device can be told why it is refused.
alter table auth.sessions
  alter user_id drop not null,
  drop constraint if exists sessions_user_id_fkey,
  add constraint sessions_user_id_fkey foreign key (user_id) references auth.users on delete set null;
create index if not exists sessions_user on auth.sessions (user_id);

-- However a session ends, its token ends with it (see liveSessions.ts).
create or replace function auth.tell_end() returns trigger language plpgsql as $$
begin
  perform pg_notify('ended_sessions', old.id::text);
  return null;
end
$$;
create or replace trigger tell_end after delete or update of user_id on auth.sessions for each row execute function auth.tell_end();

-- One mail is one permission, used by its code or by its link. Each of the last mails of a kind holds until one is used.
create table if not exists auth.one_time_tokens (
  user_id uuid not null references auth.users on delete cascade,
  kind text not null check (kind in ('confirmation', 'recovery', 'email_change')),
  code_hash text,
  link_hash text not null unique,
  created_at timestamptz not null default now()
);
create index if not exists one_time_tokens_user on auth.one_time_tokens (user_id);
-- Apart, so that a table from before gets them too. A mail that shows no code has none.
alter table auth.one_time_tokens
  drop constraint if exists one_time_tokens_pkey,
  alter code_hash drop not null,
  add if not exists code_tries integer not null default 0;
