-- What a space works with: tasks and their people, comments, stock and money, documents.

create table public.tasks (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  user_id uuid default auth.uid() references auth.users on delete set null,
  title text not null,
  -- The visible text, followed by hidden marks (see visible_description).
  description text default '',
  -- todo, in_progress, review, done, blocked, awaiting_confirm
  status text not null default 'todo',
  -- critical, high, normal, low
  priority text not null default 'normal',
  -- First of the people on the task, kept by the server. Older tasks know nobody else.
  assignee_id uuid,
  assignee_name text,
  -- A whole day stands at 00:00 UTC.
  due_date timestamptz,
  estimated_hours numeric check (estimated_hours > 0 and estimated_hours <= 168),
  checklist jsonb default '[]',
  repeat_rule jsonb,
  depends_on text[] default '{}',
  is_pinned boolean not null default false,
  is_archived boolean not null default false,
  -- The repeat before this one.
  repeat_source_id uuid references public.tasks on delete set null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  -- Closing a task twice makes one successor. With the space: a task elsewhere that names this one takes no place here.
  unique (repeat_source_id, workspace_id)
);

create index on public.tasks (workspace_id, is_archived, id);
create index on public.tasks (workspace_id, updated_at desc);
create index on public.tasks (workspace_id, assignee_id);

create table public.entity_assignees (
  entity_type text not null check (entity_type = 'task'),
  entity_id uuid not null references public.tasks on delete cascade,
  user_id uuid not null references auth.users on delete cascade,
  workspace_id uuid not null references public.workspaces on delete cascade,
  status text not null default 'pending' check (status in ('pending', 'accepted', 'declined')),
  outcome text check (outcome in ('done', 'failed')),
  outcome_note text not null default '',
  outcome_at timestamptz,
  assigned_by uuid references auth.users on delete set null,
  -- Start of the present `pending`; reminders count from here.
  assigned_at timestamptz not null default now(),
  nudged_at timestamptz,
  escalated_at timestamptz,
  primary key (entity_type, entity_id, user_id)
);

create index on public.entity_assignees (workspace_id, entity_type, entity_id, user_id);
create index on public.entity_assignees (user_id);
-- Deleting a task looks its people up by the task alone.
create index on public.entity_assignees (entity_id);

create table public.comments (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  entity_type text not null check (entity_type = 'task'),
  entity_id uuid not null references public.tasks on delete cascade,
  author_id uuid default auth.uid() references auth.users on delete set null,
  author_name text not null,
  content text not null default '',
  kind text check (kind in ('solution', 'conclusion', 'unresolved')),
  -- A list of files, each with its address.
  attachments jsonb not null default '[]' check (
    jsonb_typeof(attachments) = 'array'
    and jsonb_path_query_array(attachments, 'strict $[*] ? (@.url.type() == "string")', silent => true) = attachments
  ),
  created_at timestamptz not null default now()
);

-- By the task first: the type is always the same, and deleting a task looks its comments up by the task alone.
create index on public.comments (entity_id, created_at);
create index on public.comments (workspace_id, id);

create table public.asset_sections (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  name text not null,
  sort_order integer not null default 0,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index on public.asset_sections (workspace_id, sort_order, id);

-- Stock items, and the accounts and debts of money: those have a money unit, and their quantity is in roubles.
create table public.assets (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  user_id uuid default auth.uid() references auth.users on delete set null,
  name text not null,
  description text default '',
  -- available, unavailable, in_use, maintenance, written_off
  status text not null default 'available',
  category text,
  asset_type text,
  -- Follows the movements; may fall below zero.
  quantity numeric not null default 0 check (abs(quantity) < 'Infinity'),
  min_quantity numeric,
  unit text not null default 'шт',
  section_id uuid references public.asset_sections on delete set null,
  sort_order integer not null default 0,
  serial_number text,
  serial_numbers text[] default '{}',
  photo_url text,
  is_archived boolean not null default false,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index on public.assets (workspace_id, is_archived, sort_order, name, id);
create index on public.assets (workspace_id, section_id, sort_order);
create index on public.assets (workspace_id, updated_at desc);
create index on public.assets (workspace_id, id);
create index on public.assets (section_id) where section_id is not null;

-- Movements of stock and money. No `updated_at`: clients guard an edit by the old values instead.
create table public.inventory_events (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  -- A deleted item keeps its movements.
  asset_id uuid references public.assets on delete set null,
  asset_name text,
  event_type text not null,
  -- How much; the type says in which direction. "NaN" is a number to Postgres and would spoil the balance for good.
  quantity_change numeric not null check (abs(quantity_change) < 'Infinity'),
  source_location text not null default '',
  target_location text not null default '',
  note text not null default '',
  silent boolean not null default true,
  user_id uuid default auth.uid() references auth.users on delete set null,
  -- The task whose material this is, as the note says; kept by the server.
  task_id uuid,
  created_at timestamptz not null default now()
);

create index on public.inventory_events (workspace_id, created_at desc, id);
create index on public.inventory_events (workspace_id, id);
create index on public.inventory_events (asset_id, created_at desc);
create index on public.inventory_events (task_id) where task_id is not null;

create table public.documents (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  user_id uuid default auth.uid() references auth.users on delete set null,
  title text not null,
  subtitle text not null default '',
  content text not null default '',
  format text not null default '',
  file_url text not null default '',
  file_size bigint not null default 0,
  source_message text not null default '',
  is_folder boolean not null default false,
  is_pinned boolean not null default false,
  is_archived boolean not null default false,
  parent_id uuid references public.documents on delete set null,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now()
);

create index on public.documents (workspace_id, is_archived, created_at desc, id);
create index on public.documents (workspace_id, parent_id);
create index on public.documents (parent_id) where parent_id is not null;
create index on public.documents (file_url) where file_url <> '';
-- A task has at most one act outside the trash.
create unique index one_act_of_a_task on public.documents (workspace_id, source_message)
  where source_message ~ '^task:[0-9a-fA-F]{8}(-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12}$' and not is_archived;

create table public.document_versions (
  id uuid primary key default gen_random_uuid(),
  document_id uuid not null references public.documents on delete cascade,
  workspace_id uuid not null references public.workspaces on delete cascade,
  snapshot jsonb not null,
  created_at timestamptz not null default clock_timestamp()
);

create index on public.document_versions (document_id, workspace_id, created_at desc, id);

alter table public.tasks enable row level security;
alter table public.entity_assignees enable row level security;
alter table public.comments enable row level security;
alter table public.asset_sections enable row level security;
alter table public.assets enable row level security;
alter table public.inventory_events enable row level security;
alter table public.documents enable row level security;
alter table public.document_versions enable row level security;
revoke all on public.tasks, public.entity_assignees, public.comments, public.asset_sections, public.assets,
  public.inventory_events, public.documents, public.document_versions from anon, authenticated;
