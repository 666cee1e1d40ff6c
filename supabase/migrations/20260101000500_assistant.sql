-- The assistant: what was said to it, what it proposes to do, the answers that are still on their way, and its notes.

-- The assistant's threads. Each person has one main thread, in his personal space, and one beside every task card
-- that he talked about (`entity_type`, `entity_id`), in the task's space. Nobody reads somebody else's thread.
create table public.chat_messages (
  id uuid primary key default gen_random_uuid(),
  role text not null check (role in ('user', 'assistant')),
  content text not null default '',
  mode text,
  proposed_actions jsonb,
  attachments jsonb,
  workspace_id uuid not null references public.workspaces on delete cascade,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  entity_type text,
  entity_id uuid,
  created_at timestamptz not null default now()
);
create index on public.chat_messages (workspace_id, user_id, created_at desc);
create index on public.chat_messages (user_id, entity_id, created_at);

-- Actions that the assistant proposed, with what became of them. `message_id` has no reference on purpose: an action
-- may be stored before its message and outlives a cleared thread.
create table public.pending_actions (
  id uuid primary key default gen_random_uuid(),
  type text not null,
  payload jsonb not null default '{}',
  confidence text default 'MEDIUM',
  message text default '',
  status text not null default 'pending' check (status in ('pending', 'confirmed', 'done', 'failed', 'rejected')),
  result jsonb,
  message_id uuid,
  workspace_id uuid not null references public.workspaces on delete cascade,
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  created_at timestamptz not null default now()
);
create index on public.pending_actions (message_id);
create index on public.pending_actions (user_id, workspace_id, created_at);
create index on public.pending_actions (workspace_id);

-- Requests that must be answered even if the connection breaks. The client asks for its row until it sees one, and it
-- sees none before `ready_at`: a request whose worker died thus answers by itself, with the default response.
create table public.doroz_requests (
  id uuid primary key,
  user_id uuid not null references auth.users on delete cascade,
  status text not null default 'running' check (status in ('running', 'done', 'failed')),
  response jsonb not null default
    '{"user_message":"Модель не ответила. Повтори ещё раз.","proposed_actions":[],"mode":"personal_assistant"}',
  ready_at timestamptz not null default now() + interval '150 seconds',
  created_at timestamptz not null default now()
);
create index on public.doroz_requests (user_id, created_at);

-- What the assistant remembers: a person's own facts (`doroz_fact`), reasons given on task cards (`card_note`) and the
-- slang of a space, one row a space (`note` with the title below).
create table public.memory_events (
  id uuid primary key default gen_random_uuid(),
  workspace_id uuid not null references public.workspaces on delete cascade,
  user_id uuid default auth.uid() references auth.users on delete set null,
  event_type text not null,
  title text not null,
  description text not null default '',
  note text not null default '',
  is_pinned boolean not null default false,
  is_archived boolean not null default false,
  created_at timestamptz not null default now(),
  constraint slang_is_a_note check (title <> 'doroz:jargon' or event_type = 'note')
);
create index on public.memory_events (workspace_id, created_at desc);
create index on public.memory_events (user_id);
create unique index memory_events_one_slang on public.memory_events (workspace_id) where title = 'doroz:jargon';
create unique index memory_events_fact_once on public.memory_events (workspace_id, user_id, md5(title))
  where event_type = 'doroz_fact' and not is_archived;

alter table public.chat_messages enable row level security;
alter table public.pending_actions enable row level security;
alter table public.doroz_requests enable row level security;
alter table public.memory_events enable row level security;
revoke all on public.chat_messages, public.pending_actions, public.doroz_requests, public.memory_events
  from anon, authenticated;
