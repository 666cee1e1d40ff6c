-- As many spaces as `bench.spaces` says, each with ten people and half a year of work. Space 1 looks the same in every
-- database, so its person 1 finds the same rows beside much or little of others.

create temporary view spaces as select generate_series(1, current_setting('bench.spaces')::int) as space;
create temporary view people as select space, person from spaces, generate_series(0, 9) as person;

create function pg_temp.id(variadic parts text[]) returns uuid language sql immutable as
$$ select md5(array_to_string(parts, ' '))::uuid $$;
create function pg_temp.person(space int, person int) returns uuid language sql immutable as
$$ select pg_temp.id('person', space::text, person::text) $$;
create function pg_temp.space(space int) returns uuid language sql immutable as
$$ select pg_temp.id('space', space::text) $$;
create function pg_temp.ago(number int) returns timestamptz language sql stable as
$$ select now() - number * interval '7 minutes' $$;

-- In the order of time: what belongs to one space lies scattered among the rows of all others, as it does in life.
-- Triggers would tell everybody of everything.
set local session_replication_role = replica;

insert into auth.users (id, email)
  select pg_temp.person(space, person), space || '.' || person || '@example.com' from people;
insert into profiles (id, full_name, invite_code)
  select pg_temp.person(space, person), 'Имя ' || person, upper(left(md5(space || ' ' || person), 12)) from people;
insert into workspaces (id, owner_id, type, purpose, name)
  select pg_temp.space(space), pg_temp.person(space, 0), 'team', 'team', 'Бригада ' || space from spaces;
insert into team_members (workspace_id, team_owner_id, member_id, status, visible_tabs)
  select pg_temp.space(space), pg_temp.person(space, 0), pg_temp.person(space, person), 'active',
    '{tasks,resources,documents,analytics}'
  from people where person > 0;

insert into tasks (id, workspace_id, title, description, status, is_archived, updated_at)
  select pg_temp.id('task', space::text, n::text), pg_temp.space(space), 'Задача ' || n,
    repeat('Покрасить забор. ', 10), (array['todo', 'in_progress', 'done'])[1 + n % 3], n % 10 = 0, pg_temp.ago(n)
  from spaces, generate_series(1, 500) as n order by n;
insert into entity_assignees (entity_type, entity_id, workspace_id, user_id, status)
  select 'task', pg_temp.id('task', space::text, n::text), pg_temp.space(space), pg_temp.person(space, n % 10),
    'accepted'
  from spaces, generate_series(1, 500) as n order by n;
insert into comments (workspace_id, entity_type, entity_id, author_name, content, created_at)
  select pg_temp.space(space), 'task', pg_temp.id('task', space::text, (n % 500 + 1)::text), 'Имя', 'Готово',
    pg_temp.ago(n)
  from spaces, generate_series(1, 1000) as n order by n;

insert into asset_sections (workspace_id, name)
  select pg_temp.space(space), 'Стеллаж ' || n from spaces, generate_series(1, 10) as n order by n;
insert into assets (id, workspace_id, name, quantity, unit, kind)
  select pg_temp.id('asset', space::text, n::text), pg_temp.space(space), 'Позиция ' || n, n,
    case when n % 20 = 0 then '₽' else 'шт' end, case when n % 20 = 0 then 'account' else 'goods' end
  from spaces, generate_series(1, 200) as n order by n;
insert into inventory_events (workspace_id, asset_id, event_type, quantity_change, note, task_id, created_at)
  select pg_temp.space(space), pg_temp.id('asset', space::text, (n % 200 + 1)::text), 'issued', n,
    coalesce('task:' || task, 'На объект'), task, pg_temp.ago(n)
  from spaces, generate_series(1, 1500) as n, lateral (
    select case when n % 3 = 0 then pg_temp.id('task', space::text, (n % 500 + 1)::text) end as task
  ) as material
  order by n;
insert into documents (id, workspace_id, title, content, created_at)
  select pg_temp.id('document', space::text, n::text), pg_temp.space(space), 'Акт ' || n,
    repeat('Работы приняты. ', 50), pg_temp.ago(n)
  from spaces, generate_series(1, 100) as n order by n;
insert into document_versions (workspace_id, document_id, snapshot)
  select pg_temp.space(space), pg_temp.id('document', space::text, (n % 100 + 1)::text), '{}'
  from spaces, generate_series(1, 300) as n order by n;

insert into activity_log (workspace_id, entity_type, entity_id, action, user_id, created_at)
  select pg_temp.space(space), 'task', pg_temp.id('task', space::text, (n % 500 + 1)::text), 'updated',
    pg_temp.person(space, n % 10), pg_temp.ago(n)
  from spaces, generate_series(1, 1500) as n order by n;
insert into notifications (user_id, type, entity_type, entity_id, is_read, created_at)
  select pg_temp.person(space, person), 'task', 'task', pg_temp.id('task', space::text, n::text), n % 5 > 0,
    pg_temp.ago(n)
  from people, generate_series(1, 100) as n order by n;
insert into chat_messages (role, content, workspace_id, user_id, created_at)
  select 'user', 'Сколько цемента на складе?', pg_temp.space(space), pg_temp.person(space, person), pg_temp.ago(n)
  from people, generate_series(1, 100) as n order by n;

-- The chat of the space, and one of each member with each of the next two.
insert into team_conversations (id, kind, workspace_id)
  select pg_temp.id('chat', space::text), 'team', pg_temp.space(space) from spaces;
insert into team_conversations (id, kind, member_lo, member_hi, updated_at)
  select pg_temp.id('chat', space::text, person::text, next::text), 'direct',
    least(pg_temp.person(space, person), pg_temp.person(space, person + next)),
    greatest(pg_temp.person(space, person), pg_temp.person(space, person + next)), pg_temp.ago(person)
  from people, generate_series(1, 2) as next where person < 8;
insert into conversation_reads (user_id, conversation_id, last_read_at)
  select pg_temp.person(space, person), pg_temp.id('chat', space::text), pg_temp.ago(person * 10) from people;
insert into team_chat_messages
  (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, notify_preview, created_at)
  select id, workspace_id, pg_temp.person(1, n % 3), 'Имя', '{"text":"Привет","attachments":[]}', 'plain', 'Привет',
    pg_temp.ago(n)
  from team_conversations, lateral generate_series(1, case kind when 'team' then 4200 else 50 end) as n order by n;
