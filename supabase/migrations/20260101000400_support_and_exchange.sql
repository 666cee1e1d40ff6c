-- Letters to support, and the exchange of records with accounting systems. Clients reach all of it through functions.

create table public.support_tickets (
  user_id uuid not null references auth.users on delete cascade,
  -- Made on the device: the same form sent twice is one ticket.
  id uuid not null,
  number bigint generated always as identity unique,
  topic text not null check (topic in ('bug', 'feature', 'migration', 'legal', 'other')),
  contact text not null,
  message text not null,
  workspace_id uuid references public.workspaces on delete set null,
  workspace_name text,
  diagnostics jsonb,
  files jsonb not null default '[]',
  mailed_at timestamptz,
  -- Until then another run of the job leaves the ticket alone.
  mailing_until timestamptz,
  created_at timestamptz not null default now(),
  primary key (user_id, id)
);

create index on public.support_tickets (created_at) where mailed_at is null;

-- Which record here is which record there, and how both looked when they last agreed.
create table public.exchange_links (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  provider text not null check (provider in ('1c', 'bitrix24')),
  source text not null,
  entity text not null check (entity in ('tasks', 'assets')),
  record_id uuid not null,
  external_id text,
  local_state jsonb,
  remote_state jsonb,
  remote_version text,
  -- The record as the last file held it. Kept apart: a file that nobody loads over there must not make a connection
  -- believe that they have it.
  file_state jsonb,
  -- A write that the other side has not confirmed yet: {key, body, ours}.
  outbox jsonb,
  unique (workspace_id, provider, source, entity, record_id),
  unique (workspace_id, provider, source, entity, external_id)
);

-- Imports and exports by file, with their answers: a repeated request gets the same one.
create table public.exchange_operations (
  id uuid primary key,
  workspace_id uuid not null references public.workspaces on delete cascade,
  provider text not null,
  source text not null,
  entity text not null,
  direction text not null check (direction in ('import', 'export')),
  count integer not null,
  answer jsonb not null,
  user_id uuid references auth.users on delete set null,
  created_at timestamptz not null default now()
);

create index on public.exchange_operations (workspace_id, provider, source, created_at desc);

create table public.exchange_connections (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  provider text not null check (provider in ('1c', 'bitrix24')),
  source text not null,
  entity text not null check (entity in ('tasks', 'assets')),
  direction text not null check (direction in ('both', 'in', 'out')),
  -- Both are sealed with the server's key.
  endpoint text not null,
  token text not null,
  group_id bigint,
  responsible_id bigint,
  enabled boolean not null default false,
  status text not null default 'paused',
  pending boolean not null default false,
  last_run timestamptz,
  report jsonb not null default '{"error": "", "remaining": 0}',
  lease_until timestamptz,
  created_by uuid references auth.users on delete set null,
  created_at timestamptz not null default now(),
  unique (workspace_id, provider, source, entity)
);

alter table public.support_tickets enable row level security;
alter table public.exchange_links enable row level security;
alter table public.exchange_operations enable row level security;
alter table public.exchange_connections enable row level security;
revoke all on public.support_tickets, public.exchange_links, public.exchange_operations, public.exchange_connections
  from anon, authenticated;
