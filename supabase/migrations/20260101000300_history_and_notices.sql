-- What happened, and who is told of it.

create table public.activity_log (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid references public.workspaces on delete cascade,
  -- task, asset, inventory_event, document, doroz, team
  entity_type text not null,
  -- Text: rows made without a network are logged under a passing id ("tmp-…").
  entity_id text,
  action text not null,
  title text not null default '',
  details jsonb not null default '{}',
  user_id uuid references auth.users on delete set null,
  author_name text not null default '',
  created_at timestamptz not null default clock_timestamp()
);

create index on public.activity_log (workspace_id, created_at desc, id);
create index on public.activity_log (entity_type, entity_id, created_at desc);

-- Where deleted records lived, since clients log a deletion after it. No reference: the space may be going as well.
create table public.deleted_records (
  entity_type text not null,
  entity_id uuid not null,
  workspace_id uuid not null,
  deleted_at timestamptz not null default now(),
  primary key (entity_type, entity_id)
);

create index on public.deleted_records (workspace_id);

-- One notice for one person. Each becomes a push.
create table public.notifications (
  -- Of a `dm_call` this is the id of the call.
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  type text not null,
  entity_type text,
  entity_id uuid,
  workspace_id uuid references public.workspaces on delete cascade,
  title text not null default '',
  body text not null default '',
  is_read boolean not null default false,
  created_at timestamptz not null default now()
);

create index on public.notifications (user_id, is_read, created_at desc);
create index on public.notifications (entity_id) where not is_read;

create table public.push_tokens (
  -- Of a browser: its whole subscription as JSON text.
  token text primary key,
  user_id uuid not null references auth.users on delete cascade,
  platform text not null check (platform in ('web', 'android', 'ios', 'ios_voip')),
  updated_at timestamptz not null default now()
);

create index on public.push_tokens (user_id);

-- Pushes that the job `push` still has to send.
create table public.push_queue (
  notification_id uuid primary key references public.notifications on delete cascade,
  next_try_at timestamptz not null default now(),
  tries integer not null default 0,
  -- Devices that have it already, so that another try leaves them alone.
  done_tokens text[] not null default '{}'
);

create index on public.push_queue (next_try_at);

alter table public.activity_log enable row level security;
alter table public.deleted_records enable row level security;
alter table public.notifications enable row level security;
alter table public.push_tokens enable row level security;
alter table public.push_queue enable row level security;
revoke all on public.activity_log, public.deleted_records, public.notifications, public.push_tokens, public.push_queue
  from anon, authenticated;
