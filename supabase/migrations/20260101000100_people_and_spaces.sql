-- People, the spaces that they share, and who belongs to which.
--
-- Every table here and in the next files is closed first: row security on, no rights for clients. The files on
-- access open what each table's rules need.

create table public.profiles (
  id uuid primary key references auth.users on delete cascade,
  full_name text not null default '',
  -- Null: the account's own metadata decides.
  nickname text,
  use_nickname boolean,
  avatar_url text,
  -- What one person tells another to be invited.
  invite_code text not null unique check (invite_code ~ '^[A-Z0-9]{4,12}$'),
  block_chat_invites boolean not null default false,
  block_team_invites boolean not null default false,
  block_chat_share boolean not null default false,
  hide_online boolean not null default false,
  last_seen_at timestamptz,
  onboarding_completed boolean not null default false,
  chat_pubkey text,
  company_id uuid,
  frequency_open boolean default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create table public.workspaces (
  id uuid primary key default gen_random_uuid(),
  owner_id uuid not null references auth.users on delete cascade,
  type text not null check (type in ('personal', 'team')),
  -- Null counts as a team.
  purpose text check (purpose in ('family', 'team')),
  name text not null,
  description text,
  avatar_url text,
  ai_private boolean not null default false,
  currency text not null default 'RUB' check (
    currency in (
      'RUB', 'USD', 'EUR', 'KZT', 'BYN', 'UAH', 'AMD', 'GEL', 'UZS', 'KGS', 'AZN', 'TJS', 'MDL', 'TRY', 'CNY', 'GBP'
    )
  ),
  join_code text unique,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  check (type = 'team' or join_code is null)
);

create index on public.workspaces (owner_id);
create unique index one_personal_space_each on public.workspaces (owner_id) where type = 'personal';
create unique index one_shared_space_of_a_purpose on public.workspaces (owner_id, coalesce(purpose, 'team'))
  where type = 'team';

-- Everybody in a shared space but its owner, who has no row.
create table public.team_members (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  -- Copy of the space's owner, since live channels can only filter by a column of the row itself.
  team_owner_id uuid not null,
  member_id uuid references auth.users on delete cascade,
  status text not null check (status in ('pending', 'applied', 'active')),
  can_edit boolean not null default false,
  -- Null: all sections. An empty list: none yet.
  visible_tabs text[] default '{}',
  uchastok text,
  invite_code text,
  invited_email text,
  joined_at timestamptz not null default now(),
  unique (workspace_id, member_id)
);

create index on public.team_members (member_id, status);
create index on public.team_members (workspace_id, status);
create index on public.team_members (team_owner_id);

-- Settings of the backend itself, such as the address of the edge functions (`functions_url`).
create table public.backend_settings (
  name text primary key,
  value text not null
);

-- Stored files to remove: SQL can only forget the rows of files, so the job `files` takes them away.
create table public.file_removals (
  id bigint generated always as identity primary key,
  bucket text not null,
  prefix text not null,
  created_at timestamptz not null default now()
);

alter table public.profiles enable row level security;
alter table public.workspaces enable row level security;
alter table public.team_members enable row level security;
alter table public.backend_settings enable row level security;
alter table public.file_removals enable row level security;
revoke all on public.profiles, public.workspaces, public.team_members, public.backend_settings, public.file_removals
  from anon, authenticated;
