-- Conversations between people: who talks where, the messages, what each person read, hid or muted, and the keys.

-- A conversation is the one chat of a team space, or the one chat of two people. `updated_at` is the time of the last
-- activity: lists sort by it and keep their preview line as long as it stands still.
create table public.team_conversations (
  id uuid primary key default gen_random_uuid(),
  kind text not null,
  workspace_id uuid references public.workspaces on delete cascade,
  member_lo uuid references auth.users on delete cascade,
  member_hi uuid references auth.users on delete cascade,
  updated_at timestamptz not null default now(),
  -- Nobody reads what is older: set when the owner closes the history for everybody.
  history_from timestamptz,
  constraint conversation_has_its_people check (
    (kind = 'team' and workspace_id is not null and member_lo is null and member_hi is null)
    or (kind = 'direct' and workspace_id is null and member_lo < member_hi)
  )
);
create unique index team_conversations_one_per_space on public.team_conversations (workspace_id) where kind = 'team';
create unique index team_conversations_one_per_pair on public.team_conversations (member_lo, member_hi)
  where kind = 'direct';
create index on public.team_conversations (member_lo, updated_at desc);
create index on public.team_conversations (member_hi, updated_at desc);

-- Messages. `ciphertext` holds the JSON body in clear (`nonce` "plain"), or a body encrypted long ago.
-- `author_id` has no reference: what somebody wrote in another person's space outlives his account.
-- Clients repeat a failed insert without the newer columns when the error names one of them, so no constraint here
-- has a column's name in its own.
create table public.team_chat_messages (
  id uuid primary key default gen_random_uuid(),
  conversation_id uuid not null references public.team_conversations on delete cascade,
  workspace_id uuid references public.workspaces on delete cascade,
  author_id uuid not null,
  author_name text not null,
  ciphertext text not null,
  nonce text not null,
  created_at timestamptz not null default now(),
  edited_at timestamptz,
  deleted_at timestamptz,
  ephemeral_mode text,
  ephemeral_ttl_seconds integer,
  ephemeral_media_kind text,
  ephemeral_opened_at timestamptz,
  ephemeral_opened_by uuid,
  ephemeral_expires_at timestamptz,
  ephemeral_consumed_at timestamptz,
  reactions jsonb,
  notify_preview text,
  call_event_id uuid,
  constraint chat_one_record_per_call unique (call_event_id),
  constraint chat_vanishing_is_valid check (
    (ephemeral_mode is null or ephemeral_mode in ('timed', 'view_once'))
    and (ephemeral_media_kind is null or ephemeral_media_kind in ('image', 'video', 'video_note'))
    and (ephemeral_ttl_seconds is null or (ephemeral_mode = 'timed' and ephemeral_ttl_seconds > 0))
  )
);
-- With the author: unread messages are counted over all chats of a person, from the index alone.
create index on public.team_chat_messages (conversation_id, created_at desc, id desc) include (author_id);
create index on public.team_chat_messages (created_at desc);
create index on public.team_chat_messages (workspace_id) where workspace_id is not null;
-- Finds the few conversations that still hold bodies encrypted long ago.
create index team_chat_messages_encrypted on public.team_chat_messages (conversation_id)
  where nonce not in ('plain', 'deleted', 'burned') and ciphertext not like '{%';

-- Somebody who knows another person's code asks to talk to him. Until the answer he may write one message.
create table public.direct_chat_requests (
  id uuid primary key default gen_random_uuid(),
  from_id uuid not null references auth.users on delete cascade,
  to_id uuid not null references auth.users on delete cascade,
  status text not null default 'pending' check (status in ('pending', 'accepted', 'rejected')),
  created_at timestamptz not null default now(),
  conversation_id uuid not null references public.team_conversations on delete cascade
);
create unique index direct_chat_requests_one_open on public.direct_chat_requests (conversation_id)
  where status = 'pending';
create index on public.direct_chat_requests (conversation_id, created_at desc);
create index on public.direct_chat_requests (from_id);
create index on public.direct_chat_requests (to_id);

-- How far each person has read. Without a row, everything is unread to him.
create table public.conversation_reads (
  user_id uuid not null references auth.users on delete cascade,
  conversation_id uuid not null references public.team_conversations on delete cascade,
  last_read_at timestamptz not null,
  last_read_message_id uuid,
  primary key (user_id, conversation_id)
);
create index on public.conversation_reads (conversation_id);

-- Messages that a person removed for himself.
create table public.chat_message_hides (
  user_id uuid not null references auth.users on delete cascade,
  message_id uuid not null references public.team_chat_messages on delete cascade,
  primary key (user_id, message_id)
);
create index on public.chat_message_hides (message_id);

-- From when a person sees the history, and whether he took the chat off his list.
create table public.chat_conversation_clears (
  user_id uuid not null references auth.users on delete cascade,
  conversation_id uuid not null references public.team_conversations on delete cascade,
  cleared_at timestamptz,
  inbox_hidden boolean not null default false,
  primary key (user_id, conversation_id)
);
create index on public.chat_conversation_clears (conversation_id);

create table public.conversation_notification_mutes (
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  conversation_id uuid not null references public.team_conversations on delete cascade,
  primary key (user_id, conversation_id)
);
create index on public.conversation_notification_mutes (conversation_id);

-- The private chat key of a person, sealed with a key made from his password. Whoever reads a row can try passwords
-- offline, so nobody but the owner may.
create table public.chat_identity_backups (
  user_id uuid primary key default auth.uid() references auth.users on delete cascade,
  priv_wrapped text not null,
  updated_at timestamptz not null default now()
);

-- The conversation's key, sealed for each member (`wrapped_key`) and once more under that member's own backup key.
create table public.team_conversation_keys (
  conversation_id uuid not null references public.team_conversations on delete cascade,
  user_id uuid not null references auth.users on delete cascade,
  wrapped_key text not null,
  wrapped_backup text,
  updated_at timestamptz not null default now(),
  primary key (conversation_id, user_id)
);
create index on public.team_conversation_keys (user_id);

-- Server only: who was told last that he makes the conversation's key.
create table public.conversation_key_claims (
  conversation_id uuid primary key references public.team_conversations on delete cascade,
  claimed_at timestamptz not null
);

-- Server only: files of messages that vanish, were burned or deleted. A path stands in its message in clear, so hiding
-- the message alone would hide nothing.
create table public.chat_locked_files (
  path text primary key,
  message_id uuid not null references public.team_chat_messages on delete cascade
);
create index on public.chat_locked_files (message_id);

alter table public.team_conversations enable row level security;
alter table public.team_chat_messages enable row level security;
alter table public.direct_chat_requests enable row level security;
alter table public.conversation_reads enable row level security;
alter table public.chat_message_hides enable row level security;
alter table public.chat_conversation_clears enable row level security;
alter table public.conversation_notification_mutes enable row level security;
alter table public.chat_identity_backups enable row level security;
alter table public.team_conversation_keys enable row level security;
alter table public.conversation_key_claims enable row level security;
alter table public.chat_locked_files enable row level security;
revoke all on public.team_conversations, public.team_chat_messages, public.direct_chat_requests,
  public.conversation_reads, public.chat_message_hides, public.chat_conversation_clears,
  public.conversation_notification_mutes, public.chat_identity_backups, public.team_conversation_keys,
  public.conversation_key_claims, public.chat_locked_files
  from anon, authenticated;
