-- Made from the migrations by `npm run types`, to be read: each table with its indexes, rights, access rules and
-- triggers, then the views and the functions. A change is a new migration.

create table public.account_uses (
  user_id uuid not null,
  what text not null,
  hour timestamp with time zone not null,
  times integer not null,
  PRIMARY KEY (user_id, what, hour),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE
);
alter table public.account_uses enable row level security;

create table public.activity_log (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid,
  entity_type text not null,
  entity_id text,
  action text not null,
  title text not null default ''::text,
  details jsonb not null default '{}'::jsonb,
  user_id uuid,
  author_name text not null default ''::text,
  created_at timestamp with time zone not null default clock_timestamp(),
  PRIMARY KEY (id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE
);
CREATE INDEX activity_log_entity_type_entity_id_created_at_idx ON public.activity_log USING btree (entity_type, entity_id, created_at DESC);
CREATE INDEX activity_log_workspace_id_created_at_id_idx ON public.activity_log USING btree (workspace_id, created_at DESC, id);
alter table public.activity_log enable row level security;
grant select on public.activity_log to authenticated;
create policy "people see their own actions, members those of their sections" on public.activity_log for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['analytics'::text]) AS tab_workspaces)) OR entity_type = 'task'::text AND (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text]) AS tab_workspaces)) OR (entity_type = ANY (ARRAY['asset'::text, 'inventory_event'::text])) AND (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['resources'::text]) AS tab_workspaces)) OR entity_type = 'document'::text AND (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['documents'::text]) AS tab_workspaces)) OR entity_type = 'task'::text AND ((entity_id, workspace_id) IN ( SELECT t.id::text AS id,
    t.workspace_id
   FROM assigned_tasks_with_spaces() t(id, workspace_id))) OR action = 'rotate_keys'::text AND (workspace_id IN ( SELECT editor_workspaces() AS editor_workspaces)) OR user_id = (( SELECT auth.uid() AS uid)) AND (workspace_id IS NULL OR (workspace_id IN ( SELECT member_workspaces() AS member_workspaces))));
CREATE TRIGGER a_limit_action BEFORE UPDATE OF action ON activity_log FOR EACH ROW WHEN (pg_column_size(new.action) > 4000 AND new.action IS DISTINCT FROM old.action) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_details BEFORE UPDATE OF details ON activity_log FOR EACH ROW WHEN (pg_column_size(new.details) > 100000 AND new.details IS DISTINCT FROM old.details) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_action BEFORE INSERT ON activity_log FOR EACH ROW WHEN (pg_column_size(new.action) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_details BEFORE INSERT ON activity_log FOR EACH ROW WHEN (pg_column_size(new.details) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_title BEFORE INSERT ON activity_log FOR EACH ROW WHEN (pg_column_size(new.title) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_title BEFORE UPDATE OF title ON activity_log FOR EACH ROW WHEN (pg_column_size(new.title) > 100000 AND new.title IS DISTINCT FROM old.title) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON activity_log REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON activity_log REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER drop_repeated_line BEFORE INSERT ON activity_log FOR EACH ROW EXECUTE FUNCTION drop_repeated_line();

create table public.askings (
  asker_id uuid not null,
  asked_id uuid not null,
  times integer not null,
  asked_at timestamp with time zone not null,
  PRIMARY KEY (asker_id, asked_id)
);
alter table public.askings enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON askings REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON askings REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.asset_sections (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  name text not null,
  sort_order integer not null default 0,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  is_money boolean not null default false,
  PRIMARY KEY (id),
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE
);
CREATE INDEX asset_sections_workspace_id_sort_order_id_idx ON public.asset_sections USING btree (workspace_id, sort_order, id);
alter table public.asset_sections enable row level security;
grant delete, insert, select, update on public.asset_sections to authenticated;
create policy "editors create sections" on public.asset_sections for insert to authenticated
  with check ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
create policy "editors delete sections" on public.asset_sections for delete to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
create policy "members see the sections of what they see" on public.asset_sections for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['resources'::text, 'analytics'::text, 'tasks'::text]) AS tab_workspaces)));
create policy "editors change sections" on public.asset_sections for update to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
CREATE TRIGGER a_limit_name BEFORE UPDATE OF name ON asset_sections FOR EACH ROW WHEN (pg_column_size(new.name) > 4000 AND new.name IS DISTINCT FROM old.name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_name BEFORE INSERT ON asset_sections FOR EACH ROW WHEN (pg_column_size(new.name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER b_one_line_name BEFORE INSERT OR UPDATE OF name ON asset_sections FOR EACH ROW WHEN (new.name <> on_one_line(new.name)) EXECUTE FUNCTION write_on_one_line('name');
CREATE TRIGGER count_changed AFTER UPDATE ON asset_sections REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON asset_sections REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER keep_id BEFORE UPDATE OF id ON asset_sections FOR EACH ROW WHEN (new.id <> old.id) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER keep_ids_apart AFTER INSERT ON asset_sections REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION keep_ids_apart('asset_section');
CREATE TRIGGER keep_origin BEFORE UPDATE ON asset_sections FOR EACH ROW WHEN (new.workspace_id <> old.workspace_id OR new.created_at <> old.created_at) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER remember_deleted BEFORE DELETE ON asset_sections FOR EACH ROW EXECUTE FUNCTION remember_deleted('asset_section');
CREATE TRIGGER stamp_change BEFORE UPDATE OF name, is_money, updated_at ON asset_sections FOR EACH ROW EXECUTE FUNCTION stamp_change();

create table public.assets (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  user_id uuid default auth.uid(),
  name text not null,
  description text default ''::text,
  status text not null default 'available'::text,
  category text,
  asset_type text,
  quantity numeric not null default 0,
  min_quantity numeric,
  unit text not null default 'шт'::text,
  section_id uuid,
  sort_order integer not null default 0,
  serial_number text,
  serial_numbers text[] default '{}'::text[],
  photo_url text,
  is_archived boolean not null default false,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  corrections jsonb not null default '[]'::jsonb,
  kind text not null default ''::text,
  told_at timestamp with time zone,
  PRIMARY KEY (id),
  FOREIGN KEY (section_id) REFERENCES asset_sections(id) ON DELETE SET NULL,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (kind = ANY (ARRAY['goods'::text, 'account'::text, 'debt'::text])),
  CHECK (abs(min_quantity) < '1000000000000000000'::numeric AND scale(min_quantity) <= 100) NOT VALID,
  CHECK (abs(quantity) < '1000000000000000000'::numeric AND scale(quantity) <= 100) NOT VALID
);
CREATE INDEX assets_section_id_idx ON public.assets USING btree (section_id) WHERE (section_id IS NOT NULL);
CREATE INDEX assets_workspace_id_id_idx ON public.assets USING btree (workspace_id, id);
CREATE INDEX assets_workspace_id_is_archived_sort_order_name_id_idx ON public.assets USING btree (workspace_id, is_archived, sort_order, name, id);
CREATE INDEX assets_workspace_id_section_id_sort_order_idx ON public.assets USING btree (workspace_id, section_id, sort_order);
CREATE INDEX assets_workspace_id_updated_at_idx ON public.assets USING btree (workspace_id, updated_at DESC);
alter table public.assets enable row level security;
grant delete, insert, select, update on public.assets to authenticated;
create policy "editors create items" on public.assets for insert to authenticated
  with check ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
create policy "editors delete items" on public.assets for delete to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
create policy "members see stock and money by their sections" on public.assets for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['resources'::text, 'analytics'::text]) AS tab_workspaces)) OR kind = 'goods'::text AND (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text]) AS tab_workspaces)));
create policy "editors change items" on public.assets for update to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
CREATE TRIGGER a_limit_asset_type BEFORE UPDATE OF asset_type ON assets FOR EACH ROW WHEN (pg_column_size(new.asset_type) > 4000 AND new.asset_type IS DISTINCT FROM old.asset_type) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_category BEFORE UPDATE OF category ON assets FOR EACH ROW WHEN (pg_column_size(new.category) > 4000 AND new.category IS DISTINCT FROM old.category) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_description BEFORE UPDATE OF description ON assets FOR EACH ROW WHEN (pg_column_size(new.description) > 100000 AND new.description IS DISTINCT FROM old.description) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_name BEFORE UPDATE OF name ON assets FOR EACH ROW WHEN (pg_column_size(new.name) > 4000 AND new.name IS DISTINCT FROM old.name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_asset_type BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.asset_type) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_category BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.category) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_description BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.description) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_name BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_photo_url BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.photo_url) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_serial_number BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.serial_number) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_serial_numbers BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.serial_numbers) > 400000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_status BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.status) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_unit BEFORE INSERT ON assets FOR EACH ROW WHEN (pg_column_size(new.unit) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_photo_url BEFORE UPDATE OF photo_url ON assets FOR EACH ROW WHEN (pg_column_size(new.photo_url) > 4000 AND new.photo_url IS DISTINCT FROM old.photo_url) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_serial_number BEFORE UPDATE OF serial_number ON assets FOR EACH ROW WHEN (pg_column_size(new.serial_number) > 4000 AND new.serial_number IS DISTINCT FROM old.serial_number) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_serial_numbers BEFORE UPDATE OF serial_numbers ON assets FOR EACH ROW WHEN (pg_column_size(new.serial_numbers) > 400000 AND new.serial_numbers IS DISTINCT FROM old.serial_numbers) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_status BEFORE UPDATE OF status ON assets FOR EACH ROW WHEN (pg_column_size(new.status) > 4000 AND new.status IS DISTINCT FROM old.status) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_unit BEFORE UPDATE OF unit ON assets FOR EACH ROW WHEN (pg_column_size(new.unit) > 4000 AND new.unit IS DISTINCT FROM old.unit) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER b_one_line_name BEFORE INSERT OR UPDATE OF name ON assets FOR EACH ROW WHEN (new.name <> on_one_line(new.name)) EXECUTE FUNCTION write_on_one_line('name');
CREATE TRIGGER b_one_line_unit BEFORE INSERT OR UPDATE OF unit ON assets FOR EACH ROW WHEN (new.unit <> on_one_line(new.unit)) EXECUTE FUNCTION write_on_one_line('unit');
CREATE TRIGGER begin_corrections BEFORE INSERT ON assets FOR EACH ROW WHEN (new.corrections <> '[]'::jsonb) EXECUTE FUNCTION begin_corrections();
CREATE TRIGGER check_section BEFORE INSERT OR UPDATE OF section_id ON assets FOR EACH ROW WHEN (new.section_id IS NOT NULL) EXECUTE FUNCTION check_item_section();
CREATE TRIGGER complete_kind BEFORE INSERT ON assets FOR EACH ROW EXECUTE FUNCTION complete_item_kind();
CREATE TRIGGER count_changed AFTER UPDATE ON assets REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON assets REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER keep_correction BEFORE UPDATE ON assets FOR EACH ROW WHEN (new.quantity <> old.quantity OR new.corrections <> old.corrections) EXECUTE FUNCTION keep_correction();
CREATE TRIGGER keep_deleted_item BEFORE DELETE ON assets FOR EACH ROW EXECUTE FUNCTION keep_deleted_item();
CREATE TRIGGER keep_id BEFORE UPDATE OF id ON assets FOR EACH ROW WHEN (new.id <> old.id) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER keep_ids_apart AFTER INSERT ON assets REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION keep_ids_apart('asset');
CREATE TRIGGER keep_kind BEFORE UPDATE ON assets FOR EACH ROW WHEN (new.kind IS DISTINCT FROM old.kind OR new.category IS DISTINCT FROM old.category) EXECUTE FUNCTION keep_item_kind();
CREATE TRIGGER keep_origin BEFORE UPDATE ON assets FOR EACH ROW WHEN (new.workspace_id <> old.workspace_id OR new.created_at <> old.created_at OR is_other_creator(new.user_id, old.user_id)) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER remember_deleted BEFORE DELETE ON assets FOR EACH ROW EXECUTE FUNCTION remember_deleted('asset');
CREATE TRIGGER restore_item BEFORE INSERT ON assets FOR EACH ROW EXECUTE FUNCTION restore_item();
CREATE TRIGGER restore_movements AFTER INSERT ON assets FOR EACH ROW WHEN (new.corrections <> '[]'::jsonb) EXECUTE FUNCTION restore_item();
CREATE TRIGGER set_creator BEFORE INSERT ON assets FOR EACH ROW EXECUTE FUNCTION set_creator();
CREATE TRIGGER stamp_change BEFORE UPDATE OF name, description, status, category, asset_type, quantity, min_quantity, unit, serial_number, serial_numbers, photo_url, is_archived, updated_at ON assets FOR EACH ROW EXECUTE FUNCTION stamp_change();
CREATE TRIGGER stamp_count BEFORE UPDATE ON assets FOR EACH ROW WHEN (new.quantity <> old.quantity OR new.told_at IS DISTINCT FROM old.told_at) EXECUTE FUNCTION stamp_count();

create table public.awaited_acts (
  task_id uuid not null,
  PRIMARY KEY (task_id),
  FOREIGN KEY (task_id) REFERENCES tasks(id) ON DELETE CASCADE
);
alter table public.awaited_acts enable row level security;
grant select on public.awaited_acts to authenticated;
create policy "whoever sees a task sees that its act is awaited" on public.awaited_acts for select to authenticated
  using ((task_id IN ( SELECT tasks.id
   FROM tasks)));
CREATE TRIGGER count_changed AFTER UPDATE ON awaited_acts REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON awaited_acts REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.backend_settings (
  name text not null,
  value text not null,
  PRIMARY KEY (name)
);
alter table public.backend_settings enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON backend_settings REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON backend_settings REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.chat_conversation_clears (
  user_id uuid not null,
  conversation_id uuid not null,
  cleared_at timestamp with time zone,
  inbox_hidden boolean not null default false,
  PRIMARY KEY (user_id, conversation_id),
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE
);
CREATE INDEX chat_conversation_clears_conversation_id_idx ON public.chat_conversation_clears USING btree (conversation_id);
alter table public.chat_conversation_clears enable row level security;
grant select on public.chat_conversation_clears to authenticated;
create policy "people see which chats they cleared" on public.chat_conversation_clears for select to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER count_changed AFTER UPDATE ON chat_conversation_clears REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON chat_conversation_clears REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.chat_identity_backups (
  user_id uuid not null default auth.uid(),
  priv_wrapped text not null,
  updated_at timestamp with time zone not null default now(),
  PRIMARY KEY (user_id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE
);
alter table public.chat_identity_backups enable row level security;
grant insert, select, update on public.chat_identity_backups to authenticated;
create policy "only the owner has the backup of his key" on public.chat_identity_backups for all to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER a_limit_new_priv_wrapped BEFORE INSERT ON chat_identity_backups FOR EACH ROW WHEN (pg_column_size(new.priv_wrapped) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_priv_wrapped BEFORE UPDATE OF priv_wrapped ON chat_identity_backups FOR EACH ROW WHEN (pg_column_size(new.priv_wrapped) > 100000 AND new.priv_wrapped IS DISTINCT FROM old.priv_wrapped) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON chat_identity_backups REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON chat_identity_backups REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.chat_locked_files (
  path text not null,
  message_id uuid not null,
  PRIMARY KEY (path),
  FOREIGN KEY (message_id) REFERENCES team_chat_messages(id) ON DELETE CASCADE
);
CREATE INDEX chat_locked_files_message_id_idx ON public.chat_locked_files USING btree (message_id);
alter table public.chat_locked_files enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON chat_locked_files REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON chat_locked_files REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.chat_message_hides (
  user_id uuid not null,
  message_id uuid not null,
  PRIMARY KEY (user_id, message_id),
  FOREIGN KEY (message_id) REFERENCES team_chat_messages(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE
);
CREATE INDEX chat_message_hides_message_id_idx ON public.chat_message_hides USING btree (message_id);
alter table public.chat_message_hides enable row level security;
grant select on public.chat_message_hides to authenticated;
create policy "people see what they removed for themselves" on public.chat_message_hides for select to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER count_changed AFTER UPDATE ON chat_message_hides REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON chat_message_hides REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.chat_messages (
  id uuid not null default gen_random_uuid(),
  role text not null,
  content text not null default ''::text,
  mode text,
  proposed_actions jsonb,
  attachments jsonb,
  workspace_id uuid not null,
  user_id uuid not null default auth.uid(),
  entity_type text,
  entity_id uuid,
  created_at timestamp with time zone not null default now(),
  answers uuid,
  word_not_found text,
  PRIMARY KEY (id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (role = ANY (ARRAY['user'::text, 'assistant'::text]))
);
CREATE INDEX chat_messages_user_id_entity_id_created_at_idx ON public.chat_messages USING btree (user_id, entity_id, created_at);
CREATE INDEX chat_messages_workspace_id_user_id_created_at_idx ON public.chat_messages USING btree (workspace_id, user_id, created_at DESC);
alter table public.chat_messages enable row level security;
grant delete, insert, select on public.chat_messages to authenticated;
grant update (content, mode, proposed_actions, attachments, created_at) on public.chat_messages to authenticated;
create policy "members write into their own threads" on public.chat_messages for insert to authenticated
  with check (user_id = (( SELECT auth.uid() AS uid)) AND is_workspace_member(workspace_id));
create policy "the assistant's line on a task reaches the owner" on public.chat_messages for insert to authenticated
  with check (role = 'assistant'::text AND entity_type = 'task'::text AND COALESCE(attachments, '[]'::jsonb) = '[]'::jsonb AND proposed_actions IS NULL AND is_line_for_owner(workspace_id, user_id, entity_id));
create policy "people clear their own threads" on public.chat_messages for delete to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
create policy "people read their own threads" on public.chat_messages for select to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
create policy "people change their own threads" on public.chat_messages for update to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER a_limit_content BEFORE UPDATE OF content ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.content) > 400000 AND new.content IS DISTINCT FROM old.content) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_entity_type BEFORE UPDATE OF entity_type ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.entity_type) > 4000 AND new.entity_type IS DISTINCT FROM old.entity_type) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_mode BEFORE UPDATE OF mode ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.mode) > 4000 AND new.mode IS DISTINCT FROM old.mode) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_content BEFORE INSERT ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.content) > 400000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_entity_type BEFORE INSERT ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.entity_type) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_mode BEFORE INSERT ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.mode) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_word_not_found BEFORE INSERT ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.word_not_found) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_word_not_found BEFORE UPDATE OF word_not_found ON chat_messages FOR EACH ROW WHEN (pg_column_size(new.word_not_found) > 4000 AND new.word_not_found IS DISTINCT FROM old.word_not_found) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON chat_messages REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON chat_messages REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER drop_uploaded_file_texts BEFORE INSERT OR UPDATE OF attachments ON chat_messages FOR EACH ROW EXECUTE FUNCTION drop_uploaded_file_texts();
CREATE TRIGGER word_line_for_owner BEFORE INSERT ON chat_messages FOR EACH ROW WHEN (CURRENT_USER = 'authenticated'::name AND new.user_id <> auth.uid() AND new.role = 'assistant'::text AND new.proposed_actions IS NULL AND COALESCE(new.attachments, '[]'::jsonb) = '[]'::jsonb) EXECUTE FUNCTION word_line_for_owner();

create table public.comments (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  entity_type text not null,
  entity_id uuid not null,
  author_id uuid default auth.uid(),
  author_name text not null,
  content text not null default ''::text,
  kind text,
  attachments jsonb not null default '[]'::jsonb,
  created_at timestamp with time zone not null default now(),
  PRIMARY KEY (id),
  FOREIGN KEY (author_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (entity_id) REFERENCES tasks(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (jsonb_typeof(attachments) = 'array'::text AND jsonb_path_query_array(attachments, 'strict $[*]?(@."url".type() == "string")'::jsonpath, silent => true) = attachments),
  CHECK (entity_type = 'task'::text),
  CHECK (kind = ANY (ARRAY['solution'::text, 'conclusion'::text, 'unresolved'::text]))
);
CREATE INDEX comments_entity_id_created_at_idx ON public.comments USING btree (entity_id, created_at);
CREATE INDEX comments_workspace_id_id_idx ON public.comments USING btree (workspace_id, id);
alter table public.comments enable row level security;
grant insert, select on public.comments to authenticated;
create policy "editors and people who took the task comment on it" on public.comments for insert to authenticated
  with check (can_discuss_task(entity_id) AND workspace_id = (( SELECT t.workspace_id
   FROM tasks t
  WHERE t.id = comments.entity_id)));
create policy "people read the comments of tasks they see" on public.comments for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text]) AS tab_workspaces)) OR (entity_id IN ( SELECT assigned_tasks() AS assigned_tasks)));
CREATE TRIGGER a_limit_author_name BEFORE UPDATE OF author_name ON comments FOR EACH ROW WHEN (pg_column_size(new.author_name) > 4000 AND new.author_name IS DISTINCT FROM old.author_name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_content BEFORE UPDATE OF content ON comments FOR EACH ROW WHEN (pg_column_size(new.content) > 100000 AND new.content IS DISTINCT FROM old.content) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_entity_type BEFORE UPDATE OF entity_type ON comments FOR EACH ROW WHEN (pg_column_size(new.entity_type) > 4000 AND new.entity_type IS DISTINCT FROM old.entity_type) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_kind BEFORE UPDATE OF kind ON comments FOR EACH ROW WHEN (pg_column_size(new.kind) > 4000 AND new.kind IS DISTINCT FROM old.kind) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_attachments BEFORE INSERT ON comments FOR EACH ROW WHEN (pg_column_size(new.attachments) > 1000000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_author_name BEFORE INSERT ON comments FOR EACH ROW WHEN (pg_column_size(new.author_name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_content BEFORE INSERT ON comments FOR EACH ROW WHEN (pg_column_size(new.content) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_entity_type BEFORE INSERT ON comments FOR EACH ROW WHEN (pg_column_size(new.entity_type) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_kind BEFORE INSERT ON comments FOR EACH ROW WHEN (pg_column_size(new.kind) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON comments REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON comments REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER sign_comment BEFORE INSERT ON comments FOR EACH ROW WHEN (pg_trigger_depth() = 0) EXECUTE FUNCTION sign_comment();

create table public.conversation_key_claims (
  conversation_id uuid not null,
  claimed_at timestamp with time zone not null,
  PRIMARY KEY (conversation_id),
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE
);
alter table public.conversation_key_claims enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON conversation_key_claims REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON conversation_key_claims REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.conversation_notification_mutes (
  user_id uuid not null default auth.uid(),
  conversation_id uuid not null,
  PRIMARY KEY (user_id, conversation_id),
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE
);
CREATE INDEX conversation_notification_mutes_conversation_id_idx ON public.conversation_notification_mutes USING btree (conversation_id);
alter table public.conversation_notification_mutes enable row level security;
grant delete, insert, select, update on public.conversation_notification_mutes to authenticated;
create policy "people see and lift their own mutes" on public.conversation_notification_mutes for all to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)))
  with check (user_id = (( SELECT auth.uid() AS uid)) AND is_conversation_member(conversation_id));
CREATE TRIGGER count_changed AFTER UPDATE ON conversation_notification_mutes REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON conversation_notification_mutes REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.conversation_reads (
  user_id uuid not null,
  conversation_id uuid not null,
  last_read_at timestamp with time zone not null,
  last_read_message_id uuid,
  PRIMARY KEY (user_id, conversation_id),
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE
);
CREATE INDEX conversation_reads_conversation_id_idx ON public.conversation_reads USING btree (conversation_id);
alter table public.conversation_reads enable row level security;
grant select on public.conversation_reads to authenticated;
create policy "members see how far the others have read" on public.conversation_reads for select to authenticated
  using ((conversation_id IN ( SELECT my_conversations() AS my_conversations)));
CREATE TRIGGER count_changed AFTER UPDATE ON conversation_reads REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON conversation_reads REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.deleted_items (
  id uuid not null,
  workspace_id uuid not null,
  item jsonb not null,
  deleted_at timestamp with time zone not null default now(),
  PRIMARY KEY (id),
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE
);
CREATE INDEX deleted_items_workspace_id_id_idx ON public.deleted_items USING btree (workspace_id, id);
alter table public.deleted_items enable row level security;
grant select on public.deleted_items to authenticated;
create policy "whoever saw an item sees what it was" on public.deleted_items for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['resources'::text, 'analytics'::text]) AS tab_workspaces)) OR (item ->> 'kind'::text) = 'goods'::text AND (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text]) AS tab_workspaces)));
CREATE TRIGGER count_changed AFTER UPDATE ON deleted_items REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON deleted_items REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.deleted_records (
  entity_type text not null,
  entity_id uuid not null,
  workspace_id uuid not null,
  deleted_at timestamp with time zone not null default now(),
  is_money boolean not null default false,
  PRIMARY KEY (entity_type, entity_id)
);
CREATE INDEX deleted_records_workspace_id_idx ON public.deleted_records USING btree (workspace_id);
alter table public.deleted_records enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON deleted_records REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON deleted_records REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.direct_chat_requests (
  id uuid not null default gen_random_uuid(),
  from_id uuid not null,
  to_id uuid not null,
  status text not null default 'pending'::text,
  created_at timestamp with time zone not null default now(),
  conversation_id uuid not null,
  PRIMARY KEY (id),
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE,
  FOREIGN KEY (from_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (to_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  CHECK (status = ANY (ARRAY['pending'::text, 'accepted'::text, 'rejected'::text]))
);
CREATE INDEX direct_chat_requests_conversation_id_created_at_idx ON public.direct_chat_requests USING btree (conversation_id, created_at DESC);
CREATE INDEX direct_chat_requests_from_id_idx ON public.direct_chat_requests USING btree (from_id);
CREATE UNIQUE INDEX direct_chat_requests_one_open ON public.direct_chat_requests USING btree (conversation_id) WHERE (status = 'pending'::text);
CREATE INDEX direct_chat_requests_to_id_idx ON public.direct_chat_requests USING btree (to_id);
alter table public.direct_chat_requests enable row level security;
grant select on public.direct_chat_requests to authenticated;
create policy "both sides see a request to talk" on public.direct_chat_requests for select to authenticated
  using ((( SELECT auth.uid() AS uid)) = from_id OR (( SELECT auth.uid() AS uid)) = to_id);
CREATE TRIGGER count_changed AFTER UPDATE ON direct_chat_requests REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON direct_chat_requests REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER forget_askings AFTER UPDATE OF status ON direct_chat_requests FOR EACH ROW WHEN (new.status = 'accepted'::text) EXECUTE FUNCTION pace_requests_to_talk();
CREATE TRIGGER pace_requests BEFORE INSERT ON direct_chat_requests FOR EACH ROW WHEN (auth.uid() IS NOT NULL) EXECUTE FUNCTION pace_requests_to_talk();

create table public.dm_calls (
  id uuid not null,
  conversation_id uuid not null,
  caller_id uuid not null,
  callee_id uuid not null,
  kind text not null,
  caller_device uuid,
  callee_device uuid,
  started_at timestamp with time zone not null default now(),
  answered_at timestamp with time zone,
  ended_at timestamp with time zone,
  outcome text,
  PRIMARY KEY (id),
  FOREIGN KEY (callee_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (caller_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE,
  CHECK (outcome = ANY (ARRAY['completed'::text, 'missed'::text, 'declined'::text, 'cancelled'::text, 'failed'::text, 'busy'::text]))
);
CREATE INDEX dm_calls_callee_id_idx ON public.dm_calls USING btree (callee_id) WHERE (ended_at IS NULL);
CREATE INDEX dm_calls_caller_id_idx ON public.dm_calls USING btree (caller_id) WHERE (ended_at IS NULL);
CREATE INDEX dm_calls_conversation_id_idx ON public.dm_calls USING btree (conversation_id);
alter table public.dm_calls enable row level security;
grant select on public.dm_calls to authenticated;
create policy "people see their own calls" on public.dm_calls for select to authenticated
  using ((( SELECT auth.uid() AS uid)) = caller_id OR (( SELECT auth.uid() AS uid)) = callee_id);
CREATE TRIGGER count_changed AFTER UPDATE ON dm_calls REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON dm_calls REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.document_versions (
  id uuid not null default gen_random_uuid(),
  document_id uuid not null,
  workspace_id uuid not null,
  snapshot jsonb not null,
  created_at timestamp with time zone not null default clock_timestamp(),
  PRIMARY KEY (id),
  FOREIGN KEY (document_id) REFERENCES documents(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE
);
CREATE INDEX document_versions_document_id_workspace_id_created_at_id_idx ON public.document_versions USING btree (document_id, workspace_id, created_at DESC, id);
alter table public.document_versions enable row level security;
grant select on public.document_versions to authenticated;
create policy "members see the versions of documents" on public.document_versions for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['documents'::text]) AS tab_workspaces)));
create policy "versions are for those who see the document" on public.document_versions as restrictive for select to authenticated
  using ((EXISTS ( SELECT
   FROM documents d
  WHERE d.id = document_versions.document_id)));
CREATE TRIGGER count_changed AFTER UPDATE ON document_versions REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON document_versions REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.documents (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  user_id uuid default auth.uid(),
  title text not null,
  subtitle text not null default ''::text,
  content text not null default ''::text,
  format text not null default ''::text,
  file_url text not null default ''::text,
  file_size bigint not null default 0,
  source_message text not null default ''::text,
  is_folder boolean not null default false,
  is_pinned boolean not null default false,
  is_archived boolean not null default false,
  parent_id uuid,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  PRIMARY KEY (id),
  FOREIGN KEY (parent_id) REFERENCES documents(id) ON DELETE SET NULL,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE
);
CREATE INDEX documents_file_url_idx ON public.documents USING btree (file_url) WHERE (file_url <> ''::text);
CREATE INDEX documents_parent_id_idx ON public.documents USING btree (parent_id) WHERE (parent_id IS NOT NULL);
CREATE INDEX documents_workspace_id_is_archived_created_at_id_idx ON public.documents USING btree (workspace_id, is_archived, created_at DESC, id);
CREATE INDEX documents_workspace_id_parent_id_idx ON public.documents USING btree (workspace_id, parent_id);
CREATE UNIQUE INDEX one_act_of_a_task ON public.documents USING btree (workspace_id, source_message) WHERE ((source_message ~ '^task:[0-9a-fA-F]{8}(-[0-9a-fA-F]{4}){3}-[0-9a-fA-F]{12}$'::text) AND (NOT is_archived));
alter table public.documents enable row level security;
grant insert, select, update on public.documents to authenticated;
create policy "editors add documents" on public.documents for insert to authenticated
  with check ((workspace_id IN ( SELECT editor_workspaces('documents'::text) AS editor_workspaces)));
create policy "members see documents by their section" on public.documents for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['documents'::text]) AS tab_workspaces)));
create policy "reports are for those who see their figures" on public.documents as restrictive for select to authenticated
  using (source_message !~~ 'аналитика: %'::text OR (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['analytics'::text, 'resources'::text]) AS tab_workspaces)));
create policy "editors change documents" on public.documents for update to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('documents'::text) AS editor_workspaces)));
CREATE TRIGGER a_limit_format BEFORE UPDATE OF format ON documents FOR EACH ROW WHEN (pg_column_size(new.format) > 4000 AND new.format IS DISTINCT FROM old.format) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_format BEFORE INSERT ON documents FOR EACH ROW WHEN (pg_column_size(new.format) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_source_message BEFORE INSERT ON documents FOR EACH ROW WHEN (pg_column_size(new.source_message) > 400000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_subtitle BEFORE INSERT ON documents FOR EACH ROW WHEN (pg_column_size(new.subtitle) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_title BEFORE INSERT ON documents FOR EACH ROW WHEN (pg_column_size(new.title) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_source_message BEFORE UPDATE OF source_message ON documents FOR EACH ROW WHEN (pg_column_size(new.source_message) > 400000 AND new.source_message IS DISTINCT FROM old.source_message) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_subtitle BEFORE UPDATE OF subtitle ON documents FOR EACH ROW WHEN (pg_column_size(new.subtitle) > 100000 AND new.subtitle IS DISTINCT FROM old.subtitle) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_title BEFORE UPDATE OF title ON documents FOR EACH ROW WHEN (pg_column_size(new.title) > 4000 AND new.title IS DISTINCT FROM old.title) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER b_one_line_title BEFORE INSERT OR UPDATE OF title ON documents FOR EACH ROW WHEN (new.title <> on_one_line(new.title)) EXECUTE FUNCTION write_on_one_line('title');
CREATE TRIGGER check_folder BEFORE INSERT OR UPDATE OF parent_id ON documents FOR EACH ROW WHEN (new.parent_id IS NOT NULL) EXECUTE FUNCTION check_folder();
CREATE TRIGGER count_changed AFTER UPDATE ON documents REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON documents REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER keep_filled_folder BEFORE UPDATE OF is_archived ON documents FOR EACH ROW WHEN (new.is_archived AND NOT old.is_archived AND (new.is_folder OR new.format = 'folder'::text)) EXECUTE FUNCTION keep_filled_folder();
CREATE TRIGGER keep_id BEFORE UPDATE OF id ON documents FOR EACH ROW WHEN (new.id <> old.id) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER keep_origin BEFORE UPDATE ON documents FOR EACH ROW WHEN (new.workspace_id <> old.workspace_id OR new.created_at <> old.created_at OR is_other_creator(new.user_id, old.user_id)) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER keep_version AFTER UPDATE ON documents FOR EACH ROW WHEN (old.title IS DISTINCT FROM new.title OR old.subtitle IS DISTINCT FROM new.subtitle OR old.content IS DISTINCT FROM new.content OR old.format IS DISTINCT FROM new.format OR old.file_url IS DISTINCT FROM new.file_url OR old.file_size IS DISTINCT FROM new.file_size) EXECUTE FUNCTION keep_version();
CREATE TRIGGER set_creator BEFORE INSERT ON documents FOR EACH ROW EXECUTE FUNCTION set_creator();
CREATE TRIGGER stamp_change BEFORE UPDATE ON documents FOR EACH ROW WHEN (NOT new.user_id IS DISTINCT FROM old.user_id) EXECUTE FUNCTION stamp_change();

create table public.doroz_requests (
  id uuid not null,
  user_id uuid not null,
  status text not null default 'running'::text,
  response jsonb not null default '{"mode": "personal_assistant", "user_message": "Модель не ответила. Повтори ещё раз.", "proposed_actions": []}'::jsonb,
  ready_at timestamp with time zone not null default (now() + '00:02:30'::interval),
  created_at timestamp with time zone not null default now(),
  PRIMARY KEY (id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  CHECK (status = ANY (ARRAY['running'::text, 'done'::text, 'failed'::text]))
);
CREATE INDEX doroz_requests_user_id_created_at_idx ON public.doroz_requests USING btree (user_id, created_at);
alter table public.doroz_requests enable row level security;
grant select on public.doroz_requests to authenticated;
create policy "people see their answers when they are ready" on public.doroz_requests for select to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)) AND ready_at <= now());
CREATE TRIGGER count_changed AFTER UPDATE ON doroz_requests REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON doroz_requests REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER forget_old_answers AFTER INSERT ON doroz_requests FOR EACH ROW EXECUTE FUNCTION forget_old_answers();

create table public.ended_memberships (
  member_id uuid not null,
  workspace_id uuid not null,
  by_member boolean not null,
  PRIMARY KEY (member_id, workspace_id),
  FOREIGN KEY (member_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE
);
CREATE INDEX ended_memberships_workspace_id_idx ON public.ended_memberships USING btree (workspace_id);
alter table public.ended_memberships enable row level security;
grant select on public.ended_memberships to authenticated;
create policy "people see how their memberships ended" on public.ended_memberships for select to authenticated
  using (member_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER count_changed AFTER UPDATE ON ended_memberships REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON ended_memberships REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.entity_assignees (
  entity_type text not null,
  entity_id uuid not null,
  user_id uuid not null,
  workspace_id uuid not null,
  status text not null default 'pending'::text,
  outcome text,
  outcome_note text not null default ''::text,
  outcome_at timestamp with time zone,
  assigned_by uuid,
  assigned_at timestamp with time zone not null default now(),
  nudged_at timestamp with time zone,
  escalated_at timestamp with time zone,
  PRIMARY KEY (entity_type, entity_id, user_id),
  FOREIGN KEY (assigned_by) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (entity_id) REFERENCES tasks(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (entity_type = 'task'::text),
  CHECK (outcome = ANY (ARRAY['done'::text, 'failed'::text])),
  CHECK (status = ANY (ARRAY['pending'::text, 'accepted'::text, 'declined'::text]))
);
CREATE INDEX entity_assignees_entity_id_idx ON public.entity_assignees USING btree (entity_id);
CREATE INDEX entity_assignees_user_id_idx ON public.entity_assignees USING btree (user_id);
CREATE INDEX entity_assignees_workspace_id_entity_type_entity_id_user_id_idx ON public.entity_assignees USING btree (workspace_id, entity_type, entity_id, user_id);
alter table public.entity_assignees enable row level security;
grant select on public.entity_assignees to authenticated;
create policy "people see their assignments, and all where they see the tasks" on public.entity_assignees for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text]) AS tab_workspaces)) OR user_id = (( SELECT auth.uid() AS uid)) AND (workspace_id IN ( SELECT member_workspaces() AS member_workspaces)));
CREATE TRIGGER count_changed AFTER UPDATE ON entity_assignees REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON entity_assignees REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER follow_answers AFTER INSERT OR DELETE OR UPDATE OF status, outcome ON entity_assignees FOR EACH ROW EXECUTE FUNCTION follow_answers();
CREATE TRIGGER take_back_reason AFTER DELETE OR UPDATE OF outcome ON entity_assignees FOR EACH ROW WHEN (old.outcome = 'failed'::text) EXECUTE FUNCTION take_back_reason();

create table public.exchange_connections (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  provider text not null,
  source text not null,
  entity text not null,
  direction text not null,
  endpoint text not null,
  token text not null,
  group_id bigint,
  responsible_id bigint,
  enabled boolean not null default false,
  status text not null default 'paused'::text,
  pending boolean not null default false,
  last_run timestamp with time zone,
  report jsonb not null default '{"error": "", "remaining": 0}'::jsonb,
  lease_until timestamp with time zone,
  created_by uuid,
  created_at timestamp with time zone not null default now(),
  UNIQUE (workspace_id, provider, source, entity),
  PRIMARY KEY (id),
  FOREIGN KEY (created_by) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (direction = ANY (ARRAY['both'::text, 'in'::text, 'out'::text])),
  CHECK (entity = ANY (ARRAY['tasks'::text, 'assets'::text])),
  CHECK (provider = ANY (ARRAY['1c'::text, 'bitrix24'::text]))
);
alter table public.exchange_connections enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON exchange_connections REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON exchange_connections REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER wake_when_queued AFTER UPDATE OF status ON exchange_connections FOR EACH ROW WHEN (new.status = 'queued'::text) EXECUTE FUNCTION wake_exchange();

create table public.exchange_links (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  provider text not null,
  source text not null,
  entity text not null,
  record_id uuid not null,
  external_id text,
  local_state jsonb,
  remote_state jsonb,
  remote_version text,
  file_state jsonb,
  outbox jsonb,
  UNIQUE (workspace_id, provider, source, entity, external_id),
  UNIQUE (workspace_id, provider, source, entity, record_id),
  PRIMARY KEY (id),
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (entity = ANY (ARRAY['tasks'::text, 'assets'::text])),
  CHECK (provider = ANY (ARRAY['1c'::text, 'bitrix24'::text]))
);
alter table public.exchange_links enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON exchange_links REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON exchange_links REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.exchange_operations (
  id uuid not null,
  workspace_id uuid not null,
  provider text not null,
  source text not null,
  entity text not null,
  direction text not null,
  count integer not null,
  answer jsonb not null,
  user_id uuid,
  created_at timestamp with time zone not null default now(),
  PRIMARY KEY (id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (direction = ANY (ARRAY['import'::text, 'export'::text]))
);
CREATE INDEX exchange_operations_workspace_id_provider_source_created_at_idx ON public.exchange_operations USING btree (workspace_id, provider, source, created_at DESC);
alter table public.exchange_operations enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON exchange_operations REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON exchange_operations REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.file_removals (
  id bigint not null generated always as identity,
  bucket text not null,
  prefix text not null,
  created_at timestamp with time zone not null default now(),
  PRIMARY KEY (id)
);
alter table public.file_removals enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON file_removals REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON file_removals REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER remove_files_now AFTER INSERT ON file_removals REFERENCING NEW TABLE AS removals FOR EACH STATEMENT EXECUTE FUNCTION remove_files_now();

create table public.given_up_codes (
  code text not null,
  PRIMARY KEY (code)
);
alter table public.given_up_codes enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON given_up_codes REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON given_up_codes REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.inventory_events (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  asset_id uuid,
  asset_name text,
  event_type text not null,
  quantity_change numeric not null,
  source_location text not null default ''::text,
  target_location text not null default ''::text,
  note text not null default ''::text,
  silent boolean not null default true,
  user_id uuid default auth.uid(),
  task_id uuid,
  created_at timestamp with time zone not null default now(),
  deleted_item jsonb,
  takes_back text,
  task_item_id uuid,
  half_of text,
  other_half_id uuid,
  PRIMARY KEY (id),
  FOREIGN KEY (asset_id) REFERENCES assets(id) ON DELETE SET NULL,
  FOREIGN KEY (other_half_id) REFERENCES inventory_events(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (half_of = ANY (ARRAY['transfer'::text, 'relocation'::text, 'payment'::text, 'reduction'::text])),
  CHECK (abs(quantity_change) < '1000000000000000000'::numeric AND scale(quantity_change) <= 100) NOT VALID,
  CHECK (created_at >= '0001-01-01 00:00:00+00'::timestamp with time zone AND created_at < '10000-01-01 00:00:00+00'::timestamp with time zone) NOT VALID
);
CREATE INDEX inventory_events_asset_id_created_at_idx ON public.inventory_events USING btree (asset_id, created_at DESC);
CREATE INDEX inventory_events_other_half_id_idx ON public.inventory_events USING btree (other_half_id) WHERE (other_half_id IS NOT NULL);
CREATE INDEX inventory_events_task_id_idx ON public.inventory_events USING btree (task_id) WHERE (task_id IS NOT NULL);
CREATE INDEX inventory_events_workspace_id_created_at_id_idx ON public.inventory_events USING btree (workspace_id, created_at DESC, id);
CREATE INDEX inventory_events_workspace_id_id_idx ON public.inventory_events USING btree (workspace_id, id);
CREATE INDEX inventory_events_workspace_id_user_id_created_at_idx ON public.inventory_events USING btree (workspace_id, user_id, created_at DESC);
alter table public.inventory_events enable row level security;
grant delete, insert, select, update on public.inventory_events to authenticated;
create policy "who sees the stock records movements" on public.inventory_events for insert to authenticated
  with check ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['resources'::text]) AS tab_workspaces)));
create policy "editors delete movements" on public.inventory_events for delete to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
create policy "members see movements by their sections, and those of their own" on public.inventory_events for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['resources'::text, 'analytics'::text]) AS tab_workspaces)) OR task_id IS NOT NULL AND (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text]) AS tab_workspaces)) OR ((task_id, workspace_id) IN ( SELECT t.id,
    t.workspace_id
   FROM assigned_tasks_with_spaces() t(id, workspace_id))));
create policy "editors correct movements" on public.inventory_events for update to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('resources'::text) AS editor_workspaces)));
CREATE TRIGGER a_limit_asset_name BEFORE UPDATE OF asset_name ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.asset_name) > 4000 AND new.asset_name IS DISTINCT FROM old.asset_name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_event_type BEFORE UPDATE OF event_type ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.event_type) > 4000 AND new.event_type IS DISTINCT FROM old.event_type) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_asset_name BEFORE INSERT ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.asset_name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_event_type BEFORE INSERT ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.event_type) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_note BEFORE INSERT ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.note) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_source_location BEFORE INSERT ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.source_location) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_target_location BEFORE INSERT ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.target_location) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_note BEFORE UPDATE OF note ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.note) > 100000 AND new.note IS DISTINCT FROM old.note) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_source_location BEFORE UPDATE OF source_location ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.source_location) > 4000 AND new.source_location IS DISTINCT FROM old.source_location) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_target_location BEFORE UPDATE OF target_location ON inventory_events FOR EACH ROW WHEN (pg_column_size(new.target_location) > 4000 AND new.target_location IS DISTINCT FROM old.target_location) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER b_one_line_asset_name BEFORE INSERT OR UPDATE OF asset_name ON inventory_events FOR EACH ROW WHEN (new.asset_name <> on_one_line(new.asset_name)) EXECUTE FUNCTION write_on_one_line('asset_name');
CREATE TRIGGER b_one_line_source_location BEFORE INSERT OR UPDATE OF source_location ON inventory_events FOR EACH ROW WHEN (new.source_location <> on_one_line(new.source_location)) EXECUTE FUNCTION write_on_one_line('source_location');
CREATE TRIGGER b_one_line_target_location BEFORE INSERT OR UPDATE OF target_location ON inventory_events FOR EACH ROW WHEN (new.target_location <> on_one_line(new.target_location)) EXECUTE FUNCTION write_on_one_line('target_location');
CREATE TRIGGER balance_changed AFTER UPDATE ON inventory_events REFERENCING OLD TABLE AS old_rows NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION balance_changed_movements();
CREATE TRIGGER balance_deleted AFTER DELETE ON inventory_events REFERENCING OLD TABLE AS old_rows FOR EACH STATEMENT EXECUTE FUNCTION balance_deleted_movements();
CREATE TRIGGER balance_new AFTER INSERT ON inventory_events REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION balance_new_movements();
CREATE TRIGGER carry_changed AFTER UPDATE OF asset_id, event_type, quantity_change, source_location, target_location ON inventory_events FOR EACH ROW WHEN (new.asset_id IS NOT NULL AND ('transferred'::text = old.event_type OR 'transferred'::text = new.event_type)) EXECUTE FUNCTION carry_cards();
CREATE TRIGGER carry_deleted AFTER DELETE ON inventory_events FOR EACH ROW WHEN (old.event_type = 'transferred'::text) EXECUTE FUNCTION carry_cards();
CREATE TRIGGER carry_new AFTER INSERT ON inventory_events FOR EACH ROW WHEN (new.event_type = 'transferred'::text) EXECUTE FUNCTION carry_cards();
CREATE TRIGGER change_other_half AFTER UPDATE ON inventory_events FOR EACH ROW WHEN (new.other_half_id = old.other_half_id AND pg_trigger_depth() = 0 AND (new.quantity_change IS DISTINCT FROM old.quantity_change OR new.event_type IS DISTINCT FROM old.event_type OR new.source_location IS DISTINCT FROM old.source_location OR new.target_location IS DISTINCT FROM old.target_location OR new.note IS DISTINCT FROM old.note OR new.asset_id IS DISTINCT FROM old.asset_id)) EXECUTE FUNCTION change_other_half();
CREATE TRIGGER check_item BEFORE INSERT OR UPDATE OF asset_id ON inventory_events FOR EACH ROW WHEN (new.asset_id IS NOT NULL) EXECUTE FUNCTION check_moved_item();
CREATE TRIGGER count_changed AFTER UPDATE ON inventory_events REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON inventory_events REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER join_halves AFTER INSERT ON inventory_events REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION join_halves();
CREATE TRIGGER keep_id BEFORE UPDATE OF id ON inventory_events FOR EACH ROW WHEN (new.id <> old.id) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER keep_ids_apart AFTER INSERT ON inventory_events REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION keep_ids_apart('inventory_event');
CREATE TRIGGER keep_item BEFORE INSERT OR UPDATE OF deleted_item ON inventory_events FOR EACH ROW WHEN (pg_trigger_depth() = 0) EXECUTE FUNCTION keep_item_of_movement();
CREATE TRIGGER keep_links BEFORE INSERT OR UPDATE OF task_id, task_item_id, takes_back, half_of, other_half_id ON inventory_events FOR EACH ROW WHEN (CURRENT_USER = 'authenticated'::name) EXECUTE FUNCTION keep_links();
CREATE TRIGGER keep_origin BEFORE UPDATE ON inventory_events FOR EACH ROW WHEN (new.workspace_id <> old.workspace_id OR new.created_at <> old.created_at OR is_other_creator(new.user_id, old.user_id)) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER lock_items BEFORE DELETE OR UPDATE ON inventory_events FOR EACH ROW WHEN (old.other_half_id IS NOT NULL AND pg_trigger_depth() = 0) EXECUTE FUNCTION lock_items_of_operation();
CREATE TRIGGER post_card AFTER INSERT ON inventory_events FOR EACH ROW WHEN (NOT new.silent AND new.user_id IS NOT NULL) EXECUTE FUNCTION post_card_of_movement();
CREATE TRIGGER remember_deleted BEFORE DELETE ON inventory_events FOR EACH ROW EXECUTE FUNCTION remember_deleted('inventory_event');
CREATE TRIGGER renew_card AFTER UPDATE ON inventory_events FOR EACH ROW WHEN (NOT new.asset_id IS DISTINCT FROM COALESCE(new.asset_id, old.asset_id) AND NOT new.deleted_item IS DISTINCT FROM old.deleted_item) EXECUTE FUNCTION renew_card_of_movement();
CREATE TRIGGER set_creator BEFORE INSERT ON inventory_events FOR EACH ROW EXECUTE FUNCTION set_creator();
CREATE TRIGGER tell_movement AFTER INSERT ON inventory_events FOR EACH ROW WHEN (NOT new.silent) EXECUTE FUNCTION tell_movement();
CREATE TRIGGER write_marks BEFORE INSERT OR UPDATE OF note, task_id, task_item_id, half_of ON inventory_events FOR EACH ROW EXECUTE FUNCTION write_marks();

create table public.memory_events (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  user_id uuid default auth.uid(),
  event_type text not null,
  title text not null,
  description text not null default ''::text,
  note text not null default ''::text,
  is_pinned boolean not null default false,
  is_archived boolean not null default false,
  created_at timestamp with time zone not null default now(),
  PRIMARY KEY (id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (title <> 'doroz:jargon'::text OR event_type = 'note'::text)
);
CREATE UNIQUE INDEX memory_events_fact_once ON public.memory_events USING btree (workspace_id, user_id, md5(title)) WHERE ((event_type = 'doroz_fact'::text) AND (NOT is_archived));
CREATE UNIQUE INDEX memory_events_one_slang ON public.memory_events USING btree (workspace_id) WHERE (title = 'doroz:jargon'::text);
CREATE INDEX memory_events_user_id_idx ON public.memory_events USING btree (user_id);
CREATE INDEX memory_events_workspace_id_created_at_idx ON public.memory_events USING btree (workspace_id, created_at DESC);
alter table public.memory_events enable row level security;
grant insert, select on public.memory_events to authenticated;
grant update (event_type, title, description, note, is_pinned, is_archived) on public.memory_events to authenticated;
create policy "members add their own facts and notes, and teach the slang" on public.memory_events for insert to authenticated
  with check (is_workspace_member(workspace_id) AND ((event_type = ANY (ARRAY['doroz_fact'::text, 'card_note'::text])) OR title = 'doroz:jargon'::text) AND user_id = (( SELECT auth.uid() AS uid)));
create policy "people read their own facts, members the notes on tasks and the" on public.memory_events for select to authenticated
  using (event_type <> 'note'::text AND user_id = (( SELECT auth.uid() AS uid)) OR event_type = 'card_note'::text AND (workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text]) AS tab_workspaces)) OR event_type = 'note'::text AND (workspace_id IN ( SELECT member_workspaces() AS member_workspaces)));
create policy "people change their own facts, members the slang" on public.memory_events for update to authenticated
  using (event_type = 'doroz_fact'::text AND user_id = (( SELECT auth.uid() AS uid)) OR title = 'doroz:jargon'::text AND (workspace_id IN ( SELECT member_workspaces() AS member_workspaces)));
CREATE TRIGGER a_limit_description BEFORE UPDATE OF description ON memory_events FOR EACH ROW WHEN (pg_column_size(new.description) > 100000 AND new.description IS DISTINCT FROM old.description) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_event_type BEFORE UPDATE OF event_type ON memory_events FOR EACH ROW WHEN (pg_column_size(new.event_type) > 4000 AND new.event_type IS DISTINCT FROM old.event_type) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_description BEFORE INSERT ON memory_events FOR EACH ROW WHEN (pg_column_size(new.description) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_event_type BEFORE INSERT ON memory_events FOR EACH ROW WHEN (pg_column_size(new.event_type) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_note BEFORE INSERT ON memory_events FOR EACH ROW WHEN (pg_column_size(new.note) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_title BEFORE INSERT ON memory_events FOR EACH ROW WHEN (pg_column_size(new.title) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_note BEFORE UPDATE OF note ON memory_events FOR EACH ROW WHEN (pg_column_size(new.note) > 100000 AND new.note IS DISTINCT FROM old.note) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_title BEFORE UPDATE OF title ON memory_events FOR EACH ROW WHEN (pg_column_size(new.title) > 100000 AND new.title IS DISTINCT FROM old.title) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER check_slang BEFORE INSERT OR UPDATE OF description ON memory_events FOR EACH ROW WHEN (new.title = 'doroz:jargon'::text) EXECUTE FUNCTION check_slang();
CREATE TRIGGER count_changed AFTER UPDATE ON memory_events REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON memory_events REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER keep_one_slang BEFORE INSERT ON memory_events FOR EACH ROW WHEN (new.title = 'doroz:jargon'::text AND new.event_type = 'note'::text) EXECUTE FUNCTION keep_one_slang();

create table public.notifications (
  id uuid not null default gen_random_uuid(),
  user_id uuid not null,
  type text not null,
  entity_type text,
  entity_id uuid,
  workspace_id uuid,
  title text not null default ''::text,
  body text not null default ''::text,
  is_read boolean not null default false,
  created_at timestamp with time zone not null default now(),
  actor_id uuid,
  PRIMARY KEY (id),
  FOREIGN KEY (actor_id) REFERENCES auth.users(id) ON DELETE SET NULL NOT VALID,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (type = ANY (ARRAY['task'::text, 'task_assigned'::text, 'assignment_nudge'::text, 'assignment_escalation'::text, 'assignment_accepted'::text, 'assignment_declined'::text, 'inventory_created'::text, 'direct_message'::text, 'team_chat_message'::text, 'chat_invite'::text, 'team_invite'::text, 'team_application'::text, 'chat_invite_accepted'::text, 'problem_assigned'::text, 'dm_call'::text, 'app_update'::text])) NOT VALID
);
CREATE INDEX notifications_actor_id_idx ON public.notifications USING btree (actor_id) WHERE (actor_id IS NOT NULL);
CREATE INDEX notifications_entity_id_idx ON public.notifications USING btree (entity_id) WHERE (NOT is_read);
CREATE INDEX notifications_user_id_is_read_created_at_idx ON public.notifications USING btree (user_id, is_read, created_at DESC);
alter table public.notifications enable row level security;
grant delete, select on public.notifications to authenticated;
grant update (is_read) on public.notifications to authenticated;
create policy "people delete their notices" on public.notifications for delete to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
create policy "people see their notices" on public.notifications for select to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
create policy "people mark their notices read" on public.notifications for update to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER count_changed AFTER UPDATE ON notifications REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON notifications REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER cut_notice BEFORE INSERT ON notifications FOR EACH ROW WHEN (length(new.title) > 300 OR length(new.body) > 2000) EXECUTE FUNCTION cut_notice();
CREATE TRIGGER drop_repeated_notice BEFORE INSERT ON notifications FOR EACH ROW WHEN (new.type = 'task'::text) EXECUTE FUNCTION drop_repeated_notice();
CREATE TRIGGER pace_calls BEFORE INSERT ON notifications FOR EACH ROW WHEN (new.type = 'dm_call'::text) EXECUTE FUNCTION pace_calls();
CREATE TRIGGER queue_pushes AFTER INSERT ON notifications REFERENCING NEW TABLE AS new_notices FOR EACH STATEMENT EXECUTE FUNCTION queue_pushes();

create table public.pending_actions (
  id uuid not null default gen_random_uuid(),
  type text not null,
  payload jsonb not null default '{}'::jsonb,
  confidence text default 'MEDIUM'::text,
  message text default ''::text,
  status text not null default 'pending'::text,
  result jsonb,
  message_id uuid,
  workspace_id uuid not null,
  user_id uuid not null default auth.uid(),
  created_at timestamp with time zone not null default now(),
  shown_first boolean not null default false,
  PRIMARY KEY (id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (status = ANY (ARRAY['pending'::text, 'confirmed'::text, 'done'::text, 'failed'::text, 'rejected'::text]))
);
CREATE INDEX pending_actions_message_id_idx ON public.pending_actions USING btree (message_id);
CREATE INDEX pending_actions_user_id_workspace_id_created_at_idx ON public.pending_actions USING btree (user_id, workspace_id, created_at);
CREATE INDEX pending_actions_workspace_id_idx ON public.pending_actions USING btree (workspace_id);
alter table public.pending_actions enable row level security;
grant delete, insert, select, update on public.pending_actions to authenticated;
create policy "people handle their own actions" on public.pending_actions for all to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER a_limit_confidence BEFORE UPDATE OF confidence ON pending_actions FOR EACH ROW WHEN (pg_column_size(new.confidence) > 4000 AND new.confidence IS DISTINCT FROM old.confidence) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_message BEFORE UPDATE OF message ON pending_actions FOR EACH ROW WHEN (pg_column_size(new.message) > 100000 AND new.message IS DISTINCT FROM old.message) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_confidence BEFORE INSERT ON pending_actions FOR EACH ROW WHEN (pg_column_size(new.confidence) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_message BEFORE INSERT ON pending_actions FOR EACH ROW WHEN (pg_column_size(new.message) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_type BEFORE INSERT ON pending_actions FOR EACH ROW WHEN (pg_column_size(new.type) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_type BEFORE UPDATE OF type ON pending_actions FOR EACH ROW WHEN (pg_column_size(new.type) > 4000 AND new.type IS DISTINCT FROM old.type) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON pending_actions REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON pending_actions REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER keep_id BEFORE UPDATE OF id ON pending_actions FOR EACH ROW WHEN (new.id <> old.id) EXECUTE FUNCTION refuse_new_origin();

create table public.profiles (
  id uuid not null,
  full_name text not null default ''::text,
  nickname text,
  use_nickname boolean,
  avatar_url text,
  invite_code text not null,
  block_chat_invites boolean not null default false,
  block_team_invites boolean not null default false,
  block_chat_share boolean not null default false,
  hide_online boolean not null default false,
  last_seen_at timestamp with time zone,
  onboarding_completed boolean not null default false,
  chat_pubkey text,
  company_id uuid,
  frequency_open boolean default false,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  UNIQUE (invite_code),
  PRIMARY KEY (id),
  FOREIGN KEY (id) REFERENCES auth.users(id) ON DELETE CASCADE,
  CHECK (invite_code ~ '^[A-Z0-9]{4,12}$'::text)
);
alter table public.profiles enable row level security;
grant select on public.profiles to authenticated;
grant update (full_name, nickname, use_nickname, avatar_url, invite_code, block_chat_invites, block_team_invites, block_chat_share, hide_online, last_seen_at, onboarding_completed, chat_pubkey, updated_at) on public.profiles to authenticated;
create policy "people see those they work or talk with" on public.profiles for select to authenticated
  using (can_see_person(id));
create policy "people change their own profile" on public.profiles for update to authenticated
  using (id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER a_limit_avatar_url BEFORE UPDATE OF avatar_url ON profiles FOR EACH ROW WHEN (pg_column_size(new.avatar_url) > 4000 AND new.avatar_url IS DISTINCT FROM old.avatar_url) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_chat_pubkey BEFORE UPDATE OF chat_pubkey ON profiles FOR EACH ROW WHEN (pg_column_size(new.chat_pubkey) > 4000 AND new.chat_pubkey IS DISTINCT FROM old.chat_pubkey) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_full_name BEFORE UPDATE OF full_name ON profiles FOR EACH ROW WHEN (pg_column_size(new.full_name) > 4000 AND new.full_name IS DISTINCT FROM old.full_name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_avatar_url BEFORE INSERT ON profiles FOR EACH ROW WHEN (pg_column_size(new.avatar_url) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_chat_pubkey BEFORE INSERT ON profiles FOR EACH ROW WHEN (pg_column_size(new.chat_pubkey) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_full_name BEFORE INSERT ON profiles FOR EACH ROW WHEN (pg_column_size(new.full_name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_nickname BEFORE INSERT ON profiles FOR EACH ROW WHEN (pg_column_size(new.nickname) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_nickname BEFORE UPDATE OF nickname ON profiles FOR EACH ROW WHEN (pg_column_size(new.nickname) > 4000 AND new.nickname IS DISTINCT FROM old.nickname) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER b_one_line_full_name BEFORE INSERT OR UPDATE OF full_name ON profiles FOR EACH ROW WHEN (new.full_name <> on_one_line(new.full_name)) EXECUTE FUNCTION write_on_one_line('full_name');
CREATE TRIGGER b_one_line_nickname BEFORE INSERT OR UPDATE OF nickname ON profiles FOR EACH ROW WHEN (new.nickname <> on_one_line(new.nickname)) EXECUTE FUNCTION write_on_one_line('nickname');
CREATE TRIGGER c_keep_name_of_assistant BEFORE INSERT OR UPDATE OF full_name, nickname ON profiles FOR EACH ROW EXECUTE FUNCTION keep_name_of_assistant();
CREATE TRIGGER count_changed AFTER UPDATE ON profiles REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON profiles REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER give_up_code AFTER UPDATE OF invite_code ON profiles FOR EACH ROW WHEN (new.invite_code <> old.invite_code) EXECUTE FUNCTION give_up_code();
CREATE TRIGGER give_up_code_with_account AFTER DELETE ON profiles FOR EACH ROW EXECUTE FUNCTION give_up_code();
CREATE TRIGGER hide_last_seen BEFORE UPDATE ON profiles FOR EACH ROW WHEN (new.hide_online AND new.last_seen_at IS NOT NULL) EXECUTE FUNCTION hide_last_seen();
CREATE TRIGGER keep_own_picture BEFORE INSERT OR UPDATE OF avatar_url ON profiles FOR EACH ROW WHEN (new.avatar_url IS NOT NULL) EXECUTE FUNCTION keep_own_picture();
CREATE TRIGGER refuse_given_up_code BEFORE UPDATE OF invite_code ON profiles FOR EACH ROW WHEN (new.invite_code <> old.invite_code) EXECUTE FUNCTION refuse_given_up_code();
CREATE TRIGGER stamp_change BEFORE UPDATE OF full_name, nickname, use_nickname, avatar_url, invite_code, block_chat_invites, block_team_invites, block_chat_share, hide_online, onboarding_completed, chat_pubkey, updated_at ON profiles FOR EACH ROW EXECUTE FUNCTION stamp_change();

create table public.push_queue (
  notification_id uuid not null,
  next_try_at timestamp with time zone not null default now(),
  tries integer not null default 0,
  done_tokens text[] not null default '{}'::text[],
  PRIMARY KEY (notification_id),
  FOREIGN KEY (notification_id) REFERENCES notifications(id) ON DELETE CASCADE
);
CREATE INDEX push_queue_next_try_at_idx ON public.push_queue USING btree (next_try_at);
alter table public.push_queue enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON push_queue REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON push_queue REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.push_tokens (
  token text not null,
  user_id uuid not null,
  platform text not null,
  updated_at timestamp with time zone not null default now(),
  session_id uuid,
  PRIMARY KEY (token),
  FOREIGN KEY (session_id) REFERENCES auth.sessions(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  CHECK (platform = ANY (ARRAY['web'::text, 'android'::text, 'ios'::text, 'ios_voip'::text]))
);
CREATE INDEX push_tokens_session_id_idx ON public.push_tokens USING btree (session_id);
CREATE INDEX push_tokens_user_id_idx ON public.push_tokens USING btree (user_id);
alter table public.push_tokens enable row level security;
grant delete, insert, select, update on public.push_tokens to authenticated;
create policy "people keep their own devices" on public.push_tokens for all to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER a_limit_new_token BEFORE INSERT ON push_tokens FOR EACH ROW WHEN (pg_column_size(new.token) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_token BEFORE UPDATE OF token ON push_tokens FOR EACH ROW WHEN (pg_column_size(new.token) > 4000 AND new.token IS DISTINCT FROM old.token) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON push_tokens REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON push_tokens REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER keep_newest_devices AFTER INSERT OR UPDATE OF user_id ON push_tokens FOR EACH ROW EXECUTE FUNCTION keep_newest_devices();
CREATE TRIGGER tie_device_to_session BEFORE INSERT OR UPDATE ON push_tokens FOR EACH ROW EXECUTE FUNCTION tie_device_to_session();

create table public.settled_materials (
  movement_id uuid not null,
  task_id uuid not null,
  asset_id uuid not null,
  event_type text not null,
  source_location text not null,
  target_location text not null,
  quantity numeric not null,
  PRIMARY KEY (movement_id),
  FOREIGN KEY (task_id) REFERENCES tasks(id) ON DELETE CASCADE
);
CREATE INDEX settled_materials_task_id_idx ON public.settled_materials USING btree (task_id);
alter table public.settled_materials enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON settled_materials REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON settled_materials REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.support_tickets (
  user_id uuid not null,
  id uuid not null,
  number bigint not null generated always as identity,
  topic text not null,
  contact text not null,
  message text not null,
  workspace_id uuid,
  workspace_name text,
  diagnostics jsonb,
  files jsonb not null default '[]'::jsonb,
  mailed_at timestamp with time zone,
  mailing_until timestamp with time zone,
  created_at timestamp with time zone not null default now(),
  UNIQUE (number),
  PRIMARY KEY (user_id, id),
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE SET NULL,
  CHECK (topic = ANY (ARRAY['bug'::text, 'feature'::text, 'migration'::text, 'legal'::text, 'other'::text]))
);
CREATE INDEX support_tickets_created_at_idx ON public.support_tickets USING btree (created_at) WHERE (mailed_at IS NULL);
alter table public.support_tickets enable row level security;
CREATE TRIGGER count_changed AFTER UPDATE ON support_tickets REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON support_tickets REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();

create table public.tasks (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  user_id uuid default auth.uid(),
  title text not null,
  description text default ''::text,
  status text not null default 'todo'::text,
  priority text not null default 'normal'::text,
  assignee_id uuid,
  assignee_name text,
  due_date timestamp with time zone,
  estimated_hours numeric,
  checklist jsonb default '[]'::jsonb,
  repeat_rule jsonb,
  depends_on text[] default '{}'::text[],
  is_pinned boolean not null default false,
  is_archived boolean not null default false,
  repeat_source_id uuid,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  UNIQUE (repeat_source_id, workspace_id),
  PRIMARY KEY (id),
  FOREIGN KEY (repeat_source_id) REFERENCES tasks(id) ON DELETE SET NULL,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE SET NULL,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (estimated_hours > 0::numeric AND estimated_hours <= 168::numeric),
  CHECK (scale(estimated_hours) <= 100) NOT VALID
);
CREATE INDEX tasks_workspace_id_assignee_id_idx ON public.tasks USING btree (workspace_id, assignee_id);
CREATE INDEX tasks_workspace_id_is_archived_id_idx ON public.tasks USING btree (workspace_id, is_archived, id);
CREATE INDEX tasks_workspace_id_updated_at_idx ON public.tasks USING btree (workspace_id, updated_at DESC);
alter table public.tasks enable row level security;
grant insert, select, update on public.tasks to authenticated;
create policy "editors create tasks" on public.tasks for insert to authenticated
  with check ((workspace_id IN ( SELECT editor_workspaces('tasks'::text) AS editor_workspaces)));
create policy "members see tasks by their sections, and always their own" on public.tasks for select to authenticated
  using ((workspace_id IN ( SELECT tab_workspaces(VARIADIC ARRAY['tasks'::text, 'analytics'::text]) AS tab_workspaces)) OR (id IN ( SELECT assigned_tasks() AS assigned_tasks)));
create policy "editors change tasks" on public.tasks for update to authenticated
  using ((workspace_id IN ( SELECT editor_workspaces('tasks'::text) AS editor_workspaces)));
CREATE TRIGGER a_limit_assignee_name BEFORE UPDATE OF assignee_name ON tasks FOR EACH ROW WHEN (pg_column_size(new.assignee_name) > 4000 AND new.assignee_name IS DISTINCT FROM old.assignee_name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_checklist BEFORE UPDATE OF checklist ON tasks FOR EACH ROW WHEN (pg_column_size(new.checklist) > 400000 AND new.checklist IS DISTINCT FROM old.checklist) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_depends_on BEFORE UPDATE OF depends_on ON tasks FOR EACH ROW WHEN (pg_column_size(new.depends_on) > 100000 AND new.depends_on IS DISTINCT FROM old.depends_on) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_description BEFORE UPDATE OF description ON tasks FOR EACH ROW WHEN (pg_column_size(new.description) > 100000 AND new.description IS DISTINCT FROM old.description) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_assignee_name BEFORE INSERT ON tasks FOR EACH ROW WHEN (pg_column_size(new.assignee_name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_checklist BEFORE INSERT ON tasks FOR EACH ROW WHEN (pg_column_size(new.checklist) > 400000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_depends_on BEFORE INSERT ON tasks FOR EACH ROW WHEN (pg_column_size(new.depends_on) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_description BEFORE INSERT ON tasks FOR EACH ROW WHEN (pg_column_size(new.description) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_priority BEFORE INSERT ON tasks FOR EACH ROW WHEN (pg_column_size(new.priority) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_repeat_rule BEFORE INSERT ON tasks FOR EACH ROW WHEN (pg_column_size(new.repeat_rule) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_title BEFORE INSERT ON tasks FOR EACH ROW WHEN (pg_column_size(new.title) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_priority BEFORE UPDATE OF priority ON tasks FOR EACH ROW WHEN (pg_column_size(new.priority) > 4000 AND new.priority IS DISTINCT FROM old.priority) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_repeat_rule BEFORE UPDATE OF repeat_rule ON tasks FOR EACH ROW WHEN (pg_column_size(new.repeat_rule) > 4000 AND new.repeat_rule IS DISTINCT FROM old.repeat_rule) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_title BEFORE UPDATE OF title ON tasks FOR EACH ROW WHEN (pg_column_size(new.title) > 4000 AND new.title IS DISTINCT FROM old.title) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER b_one_line_assignee_name BEFORE INSERT OR UPDATE OF assignee_name ON tasks FOR EACH ROW WHEN (new.assignee_name <> on_one_line(new.assignee_name)) EXECUTE FUNCTION write_on_one_line('assignee_name');
CREATE TRIGGER b_one_line_title BEFORE INSERT OR UPDATE OF title ON tasks FOR EACH ROW WHEN (new.title <> on_one_line(new.title)) EXECUTE FUNCTION write_on_one_line('title');
CREATE TRIGGER count_changed AFTER UPDATE ON tasks REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON tasks REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER finish_when_created AFTER INSERT ON tasks REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION finish_with_status();
CREATE TRIGGER finish_with_status AFTER UPDATE ON tasks REFERENCING OLD TABLE AS old_rows NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION finish_with_status();
CREATE TRIGGER keep_id BEFORE UPDATE OF id ON tasks FOR EACH ROW WHEN (new.id <> old.id) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER keep_origin BEFORE UPDATE ON tasks FOR EACH ROW WHEN (new.workspace_id <> old.workspace_id OR new.created_at <> old.created_at OR is_other_creator(new.user_id, old.user_id)) EXECUTE FUNCTION refuse_new_origin();
CREATE TRIGGER known_new_status BEFORE UPDATE OF status ON tasks FOR EACH ROW WHEN (new.status <> old.status AND (new.status <> ALL (ARRAY['todo'::text, 'in_progress'::text, 'review'::text, 'done'::text, 'blocked'::text, 'awaiting_confirm'::text]))) EXECUTE FUNCTION refuse_status();
CREATE TRIGGER known_status BEFORE INSERT ON tasks FOR EACH ROW WHEN (new.status <> ALL (ARRAY['todo'::text, 'in_progress'::text, 'review'::text, 'done'::text, 'blocked'::text, 'awaiting_confirm'::text])) EXECUTE FUNCTION refuse_status();
CREATE TRIGGER repeat_when_created_done AFTER INSERT ON tasks FOR EACH ROW WHEN (new.status = 'done'::text AND new.repeat_rule IS NOT NULL) EXECUTE FUNCTION follow_closing();
CREATE TRIGGER repeat_when_done AFTER UPDATE OF status ON tasks FOR EACH ROW WHEN (new.status = 'done'::text AND old.status <> 'done'::text AND new.repeat_rule IS NOT NULL) EXECUTE FUNCTION follow_closing();
CREATE TRIGGER set_creator BEFORE INSERT ON tasks FOR EACH ROW EXECUTE FUNCTION set_creator();
CREATE TRIGGER stamp_change BEFORE UPDATE OF title, description, priority, assignee_name, due_date, estimated_hours, checklist, repeat_rule, depends_on, is_pinned, is_archived, updated_at ON tasks FOR EACH ROW EXECUTE FUNCTION stamp_change();
CREATE TRIGGER stamp_closing BEFORE UPDATE OF status ON tasks FOR EACH ROW WHEN (is_closed(new.status) <> is_closed(old.status)) EXECUTE FUNCTION stamp_change();
CREATE TRIGGER wake_assignees AFTER UPDATE OF status ON tasks FOR EACH ROW WHEN (is_closed(old.status) AND NOT is_closed(new.status)) EXECUTE FUNCTION wake_assignees();

create table public.team_chat_messages (
  id uuid not null default gen_random_uuid(),
  conversation_id uuid not null,
  workspace_id uuid,
  author_id uuid not null,
  author_name text not null,
  ciphertext text not null,
  nonce text not null,
  created_at timestamp with time zone not null default now(),
  edited_at timestamp with time zone,
  deleted_at timestamp with time zone,
  ephemeral_mode text,
  ephemeral_ttl_seconds integer,
  ephemeral_media_kind text,
  ephemeral_opened_at timestamp with time zone,
  ephemeral_opened_by uuid,
  ephemeral_expires_at timestamp with time zone,
  ephemeral_consumed_at timestamp with time zone,
  reactions jsonb,
  notify_preview text,
  call_event_id uuid,
  movement_id uuid,
  UNIQUE (call_event_id),
  PRIMARY KEY (id),
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK ((ephemeral_mode IS NULL OR (ephemeral_mode = ANY (ARRAY['timed'::text, 'view_once'::text]))) AND (ephemeral_media_kind IS NULL OR (ephemeral_media_kind = ANY (ARRAY['image'::text, 'video'::text, 'video_note'::text]))) AND (ephemeral_ttl_seconds IS NULL OR ephemeral_mode = 'timed'::text AND ephemeral_ttl_seconds > 0))
);
CREATE UNIQUE INDEX one_card_per_movement ON public.team_chat_messages USING btree (movement_id) WHERE (movement_id IS NOT NULL);
CREATE INDEX quotes_of_messages ON public.team_chat_messages USING btree (quoted_message(nonce, ciphertext)) WHERE (quoted_message(nonce, ciphertext) IS NOT NULL);
CREATE INDEX team_chat_messages_conversation_id_created_at_id_author_id_idx ON public.team_chat_messages USING btree (conversation_id, created_at DESC, id DESC) INCLUDE (author_id);
CREATE INDEX team_chat_messages_created_at_idx ON public.team_chat_messages USING btree (created_at DESC);
CREATE INDEX team_chat_messages_encrypted ON public.team_chat_messages USING btree (conversation_id) WHERE ((nonce <> ALL (ARRAY['plain'::text, 'deleted'::text, 'burned'::text])) AND (ciphertext !~~ '{%'::text));
CREATE INDEX team_chat_messages_workspace_id_idx ON public.team_chat_messages USING btree (workspace_id) WHERE (workspace_id IS NOT NULL);
alter table public.team_chat_messages enable row level security;
grant insert (id, conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, ephemeral_mode, ephemeral_ttl_seconds, ephemeral_media_kind, notify_preview, call_event_id) on public.team_chat_messages to authenticated;
grant select on public.team_chat_messages to authenticated;
grant update (ciphertext, nonce, edited_at) on public.team_chat_messages to authenticated;
create policy "members write in their own name" on public.team_chat_messages for insert to authenticated
  with check (author_id = (( SELECT auth.uid() AS uid)) AND nonce = 'plain'::text AND is_conversation_member(conversation_id) AND is_chat_of_space(conversation_id, workspace_id));
create policy "members read what came after their history began" on public.team_chat_messages for select to authenticated
  using (created_at > (((( SELECT my_chat_history() AS my_chat_history)) ->> conversation_id::text)::timestamp with time zone));
create policy "authors edit their messages" on public.team_chat_messages for update to authenticated
  using (author_id = (( SELECT auth.uid() AS uid)) AND (nonce <> ALL (ARRAY['deleted'::text, 'burned'::text])) AND call_event_id IS NULL AND is_conversation_member(conversation_id))
  with check (nonce = 'plain'::text);
CREATE TRIGGER a_limit_author_name BEFORE UPDATE OF author_name ON team_chat_messages FOR EACH ROW WHEN (pg_column_size(new.author_name) > 4000 AND new.author_name IS DISTINCT FROM old.author_name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_ciphertext BEFORE UPDATE OF ciphertext ON team_chat_messages FOR EACH ROW WHEN (pg_column_size(new.ciphertext) > 100000 AND new.ciphertext IS DISTINCT FROM old.ciphertext) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_author_name BEFORE INSERT ON team_chat_messages FOR EACH ROW WHEN (pg_column_size(new.author_name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_ciphertext BEFORE INSERT ON team_chat_messages FOR EACH ROW WHEN (pg_column_size(new.ciphertext) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER await_turn_in_chat BEFORE INSERT ON team_chat_messages FOR EACH ROW EXECUTE FUNCTION await_turn_in_chat();
CREATE TRIGGER check_chat_message BEFORE INSERT OR UPDATE OF ciphertext, nonce ON team_chat_messages FOR EACH ROW EXECUTE FUNCTION check_chat_message();
CREATE TRIGGER count_changed AFTER UPDATE ON team_chat_messages REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON team_chat_messages REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER cut_preview BEFORE INSERT OR UPDATE OF notify_preview ON team_chat_messages FOR EACH ROW WHEN (length(new.notify_preview) > 200) EXECUTE FUNCTION cut_preview();
CREATE TRIGGER forget_quotes AFTER UPDATE OF nonce ON team_chat_messages FOR EACH ROW WHEN ((new.nonce = ANY (ARRAY['deleted'::text, 'burned'::text])) AND old.nonce = 'plain'::text) EXECUTE FUNCTION forget_quotes();
CREATE TRIGGER hold_until_accepted BEFORE INSERT ON team_chat_messages FOR EACH ROW EXECUTE FUNCTION hold_until_accepted();
CREATE TRIGGER keep_card BEFORE INSERT ON team_chat_messages FOR EACH ROW WHEN (CURRENT_USER = 'authenticated'::name AND new.ciphertext ~~ '%"opEventId"%'::text) EXECUTE FUNCTION keep_card_of_movement();
CREATE TRIGGER keep_to_own_words BEFORE INSERT OR UPDATE ON team_chat_messages FOR EACH ROW WHEN (CURRENT_USER = 'authenticated'::name) EXECUTE FUNCTION keep_to_own_words();
CREATE TRIGGER keep_written_card BEFORE UPDATE ON team_chat_messages FOR EACH ROW WHEN (CURRENT_USER = 'authenticated'::name AND old.movement_id IS NOT NULL) EXECUTE FUNCTION keep_card_of_movement();
CREATE TRIGGER spread_chat_message AFTER INSERT ON team_chat_messages FOR EACH ROW EXECUTE FUNCTION spread_chat_message();

create table public.team_conversation_keys (
  conversation_id uuid not null,
  user_id uuid not null,
  wrapped_key text not null,
  wrapped_backup text,
  updated_at timestamp with time zone not null default now(),
  PRIMARY KEY (conversation_id, user_id),
  FOREIGN KEY (conversation_id) REFERENCES team_conversations(id) ON DELETE CASCADE,
  FOREIGN KEY (user_id) REFERENCES auth.users(id) ON DELETE CASCADE
);
CREATE INDEX team_conversation_keys_user_id_idx ON public.team_conversation_keys USING btree (user_id);
alter table public.team_conversation_keys enable row level security;
grant insert, select, update on public.team_conversation_keys to authenticated;
create policy "people have their own keys" on public.team_conversation_keys for all to authenticated
  using (user_id = (( SELECT auth.uid() AS uid)))
  with check (user_id = (( SELECT auth.uid() AS uid)) AND is_conversation_member(conversation_id));
CREATE TRIGGER a_limit_new_wrapped_backup BEFORE INSERT ON team_conversation_keys FOR EACH ROW WHEN (pg_column_size(new.wrapped_backup) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_wrapped_key BEFORE INSERT ON team_conversation_keys FOR EACH ROW WHEN (pg_column_size(new.wrapped_key) > 100000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_wrapped_backup BEFORE UPDATE OF wrapped_backup ON team_conversation_keys FOR EACH ROW WHEN (pg_column_size(new.wrapped_backup) > 100000 AND new.wrapped_backup IS DISTINCT FROM old.wrapped_backup) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_wrapped_key BEFORE UPDATE OF wrapped_key ON team_conversation_keys FOR EACH ROW WHEN (pg_column_size(new.wrapped_key) > 100000 AND new.wrapped_key IS DISTINCT FROM old.wrapped_key) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON team_conversation_keys REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON team_conversation_keys REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER share_chat_key BEFORE INSERT ON team_conversation_keys FOR EACH ROW EXECUTE FUNCTION share_chat_key();

create table public.team_conversations (
  id uuid not null default gen_random_uuid(),
  kind text not null,
  workspace_id uuid,
  member_lo uuid,
  member_hi uuid,
  updated_at timestamp with time zone not null default now(),
  history_from timestamp with time zone,
  PRIMARY KEY (id),
  FOREIGN KEY (member_hi) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (member_lo) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (kind = 'team'::text AND workspace_id IS NOT NULL AND member_lo IS NULL AND member_hi IS NULL OR kind = 'direct'::text AND workspace_id IS NULL AND member_lo < member_hi)
);
CREATE INDEX team_conversations_member_hi_updated_at_idx ON public.team_conversations USING btree (member_hi, updated_at DESC);
CREATE INDEX team_conversations_member_lo_updated_at_idx ON public.team_conversations USING btree (member_lo, updated_at DESC);
CREATE UNIQUE INDEX team_conversations_one_per_pair ON public.team_conversations USING btree (member_lo, member_hi) WHERE (kind = 'direct'::text);
CREATE UNIQUE INDEX team_conversations_one_per_space ON public.team_conversations USING btree (workspace_id) WHERE (kind = 'team'::text);
alter table public.team_conversations enable row level security;
grant select on public.team_conversations to authenticated;
create policy "members see their conversations" on public.team_conversations for select to authenticated
  using (member_lo = (( SELECT auth.uid() AS uid)) OR member_hi = (( SELECT auth.uid() AS uid)) OR kind = 'team'::text AND (workspace_id = ANY ((ARRAY( SELECT member_workspaces() AS member_workspaces)))));
CREATE TRIGGER clear_conversation BEFORE DELETE ON team_conversations FOR EACH ROW EXECUTE FUNCTION clear_conversation();
CREATE TRIGGER count_changed AFTER UPDATE ON team_conversations REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON team_conversations REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER empty_conversation BEFORE DELETE ON team_conversations FOR EACH ROW EXECUTE FUNCTION empty_conversation();

create table public.team_members (
  id uuid not null default gen_random_uuid(),
  workspace_id uuid not null,
  team_owner_id uuid not null,
  member_id uuid,
  status text not null,
  can_edit boolean not null default false,
  visible_tabs text[] default '{}'::text[],
  uchastok text,
  invite_code text,
  invited_email text,
  joined_at timestamp with time zone not null default now(),
  UNIQUE (workspace_id, member_id),
  PRIMARY KEY (id),
  FOREIGN KEY (member_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  FOREIGN KEY (workspace_id) REFERENCES workspaces(id) ON DELETE CASCADE,
  CHECK (status = ANY (ARRAY['pending'::text, 'applied'::text, 'active'::text]))
);
CREATE INDEX team_members_member_id_status_idx ON public.team_members USING btree (member_id, status);
CREATE INDEX team_members_team_owner_id_idx ON public.team_members USING btree (team_owner_id);
CREATE INDEX team_members_workspace_id_status_idx ON public.team_members USING btree (workspace_id, status);
alter table public.team_members enable row level security;
grant delete, select on public.team_members to authenticated;
grant update (can_edit, uchastok) on public.team_members to authenticated;
create policy "owners remove members, and members leave" on public.team_members for delete to authenticated
  using ((( SELECT auth.uid() AS uid)) = team_owner_id OR (( SELECT auth.uid() AS uid)) = member_id);
create policy "people see their memberships, members each other, editors also " on public.team_members for select to authenticated
  using (member_id = (( SELECT auth.uid() AS uid)) OR (workspace_id = ANY ((ARRAY( SELECT editor_workspaces() AS editor_workspaces)))) OR status = 'active'::text AND (workspace_id = ANY ((ARRAY( SELECT member_workspaces() AS member_workspaces)))));
create policy "owners change their members' rights" on public.team_members for update to authenticated
  using (team_owner_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER a_limit_new_uchastok BEFORE INSERT ON team_members FOR EACH ROW WHEN (pg_column_size(new.uchastok) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_uchastok BEFORE UPDATE OF uchastok ON team_members FOR EACH ROW WHEN (pg_column_size(new.uchastok) > 4000 AND new.uchastok IS DISTINCT FROM old.uchastok) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER count_changed AFTER UPDATE ON team_members REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON team_members REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER end_invitation AFTER UPDATE ON team_members FOR EACH ROW WHEN (old.status <> new.status) EXECUTE FUNCTION end_membership_state();
CREATE TRIGGER end_membership_state AFTER DELETE ON team_members FOR EACH ROW EXECUTE FUNCTION end_membership_state();
CREATE TRIGGER forget_askings AFTER UPDATE OF status ON team_members FOR EACH ROW WHEN (new.status = 'active'::text) EXECUTE FUNCTION pace_memberships();
CREATE TRIGGER keep_how_membership_ended AFTER DELETE ON team_members FOR EACH ROW WHEN (old.status = 'active'::text) EXECUTE FUNCTION keep_how_membership_ended();
CREATE TRIGGER pace_memberships BEFORE INSERT ON team_members FOR EACH ROW WHEN (auth.uid() IS NOT NULL) EXECUTE FUNCTION pace_memberships();
CREATE TRIGGER set_team_owner BEFORE INSERT ON team_members FOR EACH ROW EXECUTE FUNCTION set_team_owner();
CREATE TRIGGER tell_who_has_left AFTER DELETE ON team_members FOR EACH ROW WHEN (old.status = 'active'::text) EXECUTE FUNCTION tell_who_has_left();

create table public.workspaces (
  id uuid not null default gen_random_uuid(),
  owner_id uuid not null,
  type text not null,
  purpose text,
  name text not null,
  description text,
  avatar_url text,
  ai_private boolean not null default false,
  currency text not null default 'RUB'::text,
  join_code text,
  created_at timestamp with time zone not null default now(),
  updated_at timestamp with time zone not null default now(),
  UNIQUE (join_code),
  PRIMARY KEY (id),
  FOREIGN KEY (owner_id) REFERENCES auth.users(id) ON DELETE CASCADE,
  CHECK (type = 'team'::text OR join_code IS NULL),
  CHECK (currency = ANY (ARRAY['RUB'::text, 'USD'::text, 'EUR'::text, 'KZT'::text, 'BYN'::text, 'UAH'::text, 'AMD'::text, 'GEL'::text, 'UZS'::text, 'KGS'::text, 'AZN'::text, 'TJS'::text, 'MDL'::text, 'TRY'::text, 'CNY'::text, 'GBP'::text])),
  CHECK (purpose = ANY (ARRAY['family'::text, 'team'::text])),
  CHECK (type = ANY (ARRAY['personal'::text, 'team'::text]))
);
CREATE UNIQUE INDEX one_personal_space_each ON public.workspaces USING btree (owner_id) WHERE (type = 'personal'::text);
CREATE UNIQUE INDEX one_shared_space_of_a_purpose ON public.workspaces USING btree (owner_id, COALESCE(purpose, 'team'::text)) WHERE (type = 'team'::text);
CREATE INDEX workspaces_owner_id_idx ON public.workspaces USING btree (owner_id);
alter table public.workspaces enable row level security;
grant select on public.workspaces to authenticated;
grant update (name, currency, updated_at) on public.workspaces to authenticated;
create policy "people see their own spaces and those they joined or were invit" on public.workspaces for select to authenticated
  using (owner_id = (( SELECT auth.uid() AS uid)) OR (id = ANY ((ARRAY( SELECT joined_workspaces() AS joined_workspaces)))));
create policy "owners change their spaces" on public.workspaces for update to authenticated
  using (owner_id = (( SELECT auth.uid() AS uid)));
CREATE TRIGGER a_limit_name BEFORE UPDATE OF name ON workspaces FOR EACH ROW WHEN (pg_column_size(new.name) > 4000 AND new.name IS DISTINCT FROM old.name) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER a_limit_new_name BEFORE INSERT ON workspaces FOR EACH ROW WHEN (pg_column_size(new.name) > 4000) EXECUTE FUNCTION refuse_long_text();
CREATE TRIGGER b_one_line_name BEFORE INSERT OR UPDATE OF name ON workspaces FOR EACH ROW WHEN (new.name <> on_one_line(new.name)) EXECUTE FUNCTION write_on_one_line('name');
CREATE TRIGGER c_refuse_name_of_assistant BEFORE INSERT OR UPDATE OF name ON workspaces FOR EACH ROW EXECUTE FUNCTION refuse_name_of_assistant();
CREATE TRIGGER clear_space AFTER DELETE ON workspaces FOR EACH ROW EXECUTE FUNCTION clear_space();
CREATE TRIGGER count_changed AFTER UPDATE ON workspaces REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER count_stored AFTER INSERT ON workspaces REFERENCING NEW TABLE AS new_rows FOR EACH STATEMENT EXECUTE FUNCTION count_stored();
CREATE TRIGGER empty_space BEFORE DELETE ON workspaces FOR EACH ROW EXECUTE FUNCTION empty_space();
CREATE TRIGGER forget_askings AFTER DELETE ON workspaces FOR EACH ROW EXECUTE FUNCTION forget_askings();
CREATE TRIGGER keep_own_picture BEFORE INSERT OR UPDATE OF avatar_url ON workspaces FOR EACH ROW WHEN (new.avatar_url IS NOT NULL) EXECUTE FUNCTION keep_own_picture();
CREATE TRIGGER stamp_change BEFORE UPDATE ON workspaces FOR EACH ROW EXECUTE FUNCTION stamp_change();

CREATE TRIGGER forget_old_devices AFTER DELETE ON auth.sessions FOR EACH ROW EXECUTE FUNCTION forget_old_devices();

CREATE TRIGGER clear_account BEFORE DELETE ON auth.users FOR EACH ROW EXECUTE FUNCTION clear_account();
CREATE TRIGGER forget_askings AFTER DELETE ON auth.users FOR EACH ROW EXECUTE FUNCTION forget_askings();
CREATE TRIGGER furnish_new_account AFTER INSERT ON auth.users FOR EACH ROW EXECUTE FUNCTION furnish_new_account();
CREATE TRIGGER leave_work_to_others BEFORE DELETE ON auth.users FOR EACH ROW EXECUTE FUNCTION leave_work_to_others();

create policy "people send to those they talk with" on realtime.messages for insert to authenticated
  with check (can_send(( SELECT realtime.topic() AS topic)));
create policy "people listen to their own channels" on realtime.messages for select to authenticated
  using (can_listen(( SELECT realtime.topic() AS topic)));

create policy "people keep their own picture, editors that of the space" on storage.objects for all to authenticated
  using (bucket_id = 'avatars'::text AND may_keep_avatar(name));
create policy "members add files to their conversations" on storage.objects for insert to authenticated
  with check (bucket_id = 'chat-attachments'::text AND can_upload_chat_file(name));
create policy "members add files to their spaces" on storage.objects for insert to authenticated
  with check (bucket_id = 'chat-attachments'::text AND is_space_path(name) AND may_add_space_file(name));
create policy "nobody fills the storage" on storage.objects as restrictive for insert to authenticated
  with check (( SELECT has_room_for_files() AS has_room_for_files));
create policy "people take back a file that no document names" on storage.objects for delete to authenticated
  using (bucket_id = 'chat-attachments'::text AND is_space_path(name) AND owner_id = ((( SELECT auth.uid() AS uid))::text) AND NOT is_file_of_document(name));
create policy "members read the files of their conversations" on storage.objects for select to authenticated
  using (bucket_id = 'chat-attachments'::text AND name ~~ 'team-chat/%'::text AND can_read_chat_file(name, created_at));
create policy "members read the files of their sections, and everybody what he" on storage.objects for select to authenticated
  using (bucket_id = 'chat-attachments'::text AND is_space_path(name) AND (owner_id = ((( SELECT auth.uid() AS uid))::text) OR may_read_space_file(name)));

create view public.exchange_records with (security_invoker=true) as
 SELECT tasks.workspace_id,
    'tasks'::text AS entity,
    tasks.id,
    tasks.created_at,
    jsonb_build_object('title', exchange_text(tasks.title), 'description', exchange_text(visible_description(tasks.description)), 'status', tasks.status, 'priority', tasks.priority, 'due_date', exchange_time(tasks.due_date)) AS state
   FROM tasks
  WHERE NOT tasks.is_archived AND tasks.status <> 'awaiting_confirm'::text
UNION ALL
 SELECT assets.workspace_id,
    'assets'::text AS entity,
    assets.id,
    assets.created_at,
    jsonb_build_object('name', exchange_text(assets.name), 'description', exchange_text(assets.description), 'unit', exchange_text(assets.unit), 'quantity', trim_scale(round(GREATEST(assets.quantity, 0::numeric), 6))) AS state
   FROM assets
  WHERE NOT assets.is_archived AND assets.kind = 'goods'::text;

CREATE OR REPLACE FUNCTION public.accept_direct_chat_request(p_request_id uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  request public.direct_chat_requests;
begin
  perform public.lock_conversation(conversation_id) from public.direct_chat_requests where id = p_request_id;
  select * into request from public.direct_chat_requests where id = p_request_id and to_id = auth.uid();
  if not found then raise exception 'Приглашение больше не действует.'; end if;
  if request.status <> 'accepted' then
    update public.direct_chat_requests set status = 'accepted' where id = p_request_id;
    perform public.notify_people(
      array[request.from_id], 'chat_invite_accepted', 'direct_chat', request.conversation_id, null,
      public.shown_name(request.to_id), 'Приглашение принято', request.to_id
    );
  end if;
  perform public.vudo_entity_notifications_read(p_request_id);
  return request.conversation_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.accept_team_invite(p_invite_id uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  invitation public.team_members;
begin
  perform public.lock_memberships(auth.uid());
  select * into invitation from public.team_members
  where p_invite_id in (id, workspace_id) and member_id = auth.uid() and status in ('pending', 'active')
  for no key update;
  if not found then raise exception 'Приглашение больше не действует.'; end if;
  if invitation.status = 'pending' then
    perform public.activate_member(invitation.id, auth.uid());
  end if;
  return invitation.workspace_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.activate_member(p_row_id uuid, p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform public.check_membership_limit(p_user_id);
  update public.team_members set status = 'active', visible_tabs = '{}', joined_at = now() where id = p_row_id;
  update public.workspaces set updated_at = clock_timestamp()
  where id = (select workspace_id from public.team_members where id = p_row_id);
end
$function$;

CREATE OR REPLACE FUNCTION public.adopt_single_assignee(p_task tasks)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, status, assigned_by)
  select 'task', p_task.id, p_task.assignee_id, p_task.workspace_id, 'accepted', p_task.user_id
  where p_task.assignee_id in (select public.people_of(p_task.workspace_id))
    and not exists (select from public.entity_assignees where entity_id = p_task.id);
$function$;

CREATE OR REPLACE FUNCTION public.advance_card_status(p_entity_type text, p_entity_id uuid, p_event text)
 RETURNS text
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task public.tasks;
  wanted text;
begin
  perform public.require_task_type(p_entity_type);
  task := public.lock_task_to_edit(p_entity_id);
  wanted := case
    when p_event in ('assignee_done', 'host_done') then public.closing_status(task.id)
    when p_event = 'solution' then 'review'
    when p_event = 'host_reopen' then 'in_progress'
  end;
  if wanted is null then raise exception 'Такого действия с задачей нет.'; end if;
  if task.status = wanted then return task.status; end if;
  if p_event = 'host_reopen' and task.status <> 'done' then
    if task.status not in ('review', 'blocked') then return task.status; end if;
    -- With their outcomes nobody could report again. The reasons stay as comments.
    perform public.forget_outcomes(task.id);
    update public.tasks set status = coalesce(public.status_by_answers(id), wanted) where id = task.id
    returning status into wanted;
    return wanted;
  end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;

  if p_event = 'solution' then
    update public.tasks set status = 'review' where id = task.id;
  else
    perform public.close_task(task.id);
  end if;
  return wanted;
end
$function$;

CREATE OR REPLACE FUNCTION public.answer_assignment(p_task_id uuid, p_accept boolean)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  is_new constant boolean := exists (
    select from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid() and status = 'pending'
  );
begin
  perform public.respond_to_assignment('task', task.id, p_accept);
  perform public.vudo_entity_notifications_read(task.id);
  if is_new and p_accept then perform public.tell_news_of_task(task, null, 'accepted'); end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.answer_dm_call(p_call_id uuid, p_device_id uuid)
 RETURNS SETOF dm_calls
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.end_unanswered_calls();
  update public.dm_calls set answered_at = now(), callee_device = p_device_id
  where id = p_call_id and callee_id = auth.uid() and answered_at is null and ended_at is null;
  if found then perform public.silence_call(p_call_id); end if;
  return query select * from public.dm_calls where id = p_call_id and auth.uid() in (caller_id, callee_id);
end
$function$;

CREATE OR REPLACE FUNCTION public.apply_exchange_import(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_plan jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  step jsonb;
  record uuid;
  records uuid[] := '{}';
  -- Levels and statuses are written at once, since each statement moves balances and tells the other devices.
  written_last jsonb := '{}';
  refused text;
begin
  for step in select jsonb_array_elements(p_plan) loop
    record := step ->> 'record_id';
    if step ->> 'action' = 'create' then
      record := public.create_exchange_record(p_workspace_id, p_entity, (step -> 'after') - 'quantity', p_source, auth.uid());
      written_last := written_last || jsonb_build_object(record, step #> '{after,quantity}');
    elsif step ->> 'action' = 'update' then
      begin
        perform public.change_exchange_record(p_entity, record, fields, p_source, auth.uid())
        from (select (step -> 'change') - '{quantity,status}'::text[] as fields) as change where fields <> '{}';
      exception when raise_exception then
        raise exception 'Строка %: %', cardinality(records) + 2, sqlerrm;
      end;
      written_last := written_last || jsonb_build_object(record, coalesce(step #> '{change,quantity}', step #> '{change,status}'));
    end if;
    records := records || record;
  end loop;
  insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
  select p_workspace_id, p_provider, p_source, p_entity, records[place], taken ->> 'external_id',
    coalesce(taken -> 'file_state', taken -> 'after')
  from jsonb_array_elements(p_plan) with ordinality as steps (taken, place)
  on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state;

  written_last := jsonb_strip_nulls(written_last);
  if p_entity = 'assets' then
    perform public.write_exchanged_levels(written_last, p_source, auth.uid());
  elsif written_last <> '{}' then
    update public.tasks set status = value from jsonb_each_text(written_last) where id = key::uuid;
  end if;
exception when raise_exception then
  get stacked diagnostics refused = pg_exception_detail;
  if public.uuid_or_null(refused) is null then raise; end if;
  raise exception 'Строка %: %', array_position(records, refused::uuid) + 1, sqlerrm;
end
$function$;

CREATE OR REPLACE FUNCTION public.apply_to_team(p_join_code text)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  space public.workspaces;
  applicant public.profiles;
  row_id uuid;
begin
  select * into applicant from public.profiles where id = auth.uid();
  if not found then raise exception 'Войдите в аккаунт.'; end if;
  select * into space from public.workspaces where join_code = upper(trim(p_join_code));
  if not found then raise exception 'Пространство с таким кодом не найдено.'; end if;
  if space.owner_id = applicant.id then raise exception 'Нельзя подать заявку в свою команду.'; end if;

  perform public.lock_memberships(applicant.id);
  if exists (select from public.team_members where workspace_id = space.id and member_id = applicant.id) then
    raise exception 'Вы уже в этом пространстве, или ваша заявка уже отправлена.';
  end if;
  perform public.check_membership_limit(applicant.id);

  insert into public.team_members (workspace_id, member_id, status, invite_code)
  values (space.id, applicant.id, 'applied', applicant.invite_code) returning id into row_id;
  perform public.notify_people(
    array(
      select space.owner_id
      union all
      select member_id from public.team_members where workspace_id = space.id and status = 'active' and can_edit
    ),
    'team_application', 'team_application', row_id, space.id,
    'Заявка в пространство', format('%s хочет вступить в «%s»', public.shown_name(applicant.id), space.name),
    applicant.id
  );
  return row_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.ask_once_more(p_asker_id uuid, p_asked_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  pauses constant interval[] := array['0', '1 day', '7 days', '30 days'];
begin
  insert into public.askings as known (asker_id, asked_id, times, asked_at) values (p_asker_id, p_asked_id, 1, now())
  on conflict (asker_id, asked_id) do update set times = known.times + 1, asked_at = now()
    where known.asked_at + pauses[least(known.times, 4)] <= now();
  if not found then raise exception 'Вы уже спрашивали и не получили согласия. Повторите позже.'; end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.assigned_tasks(p_status text DEFAULT NULL::text)
 RETURNS SETOF uuid
 LANGUAGE sql
 STABLE SECURITY DEFINER ROWS 100
 SET search_path TO ''
AS $function$
  select entity_id from public.entity_assignees
  where user_id = auth.uid() and workspace_id in (select public.member_workspaces())
    and (p_status is null or status = p_status)
  union all
  select id from public.tasks
  where workspace_id = any (array(select public.member_workspaces())) and assignee_id = auth.uid()
    and coalesce(p_status, 'accepted') = 'accepted'
    and not exists (select from public.entity_assignees where entity_id = tasks.id);
$function$;

CREATE OR REPLACE FUNCTION public.assigned_tasks_with_spaces()
 RETURNS TABLE(id uuid, workspace_id uuid)
 LANGUAGE sql
 STABLE SECURITY DEFINER ROWS 100
 SET search_path TO ''
AS $function$
  select t.id, t.workspace_id from public.tasks t where t.id = any (array(select public.assigned_tasks()));
$function$;

CREATE OR REPLACE FUNCTION public.await_turn_in_chat()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.lock_conversation(new.conversation_id);
  if new.created_at = now() then new.created_at := clock_timestamp(); end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.balance_changed_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.shift_balances(workspace_id, array_agg(asset_id), array_agg(effect))
  from (
    select workspace_id, asset_id, -public.movement_effect(event_type, quantity_change) as effect, quantity_change
    from (
      select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from old_rows
      except select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from new_rows
    ) as taken_back
    union all
    select workspace_id, asset_id, public.movement_effect(event_type, quantity_change), quantity_change
    from (
      select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from new_rows
      except select id, workspace_id, public.moved_item(asset_id, deleted_item) as asset_id, event_type, quantity_change from old_rows
    ) as given
  ) as changes
  where asset_id is not null and quantity_change <> 0
  group by workspace_id;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.balance_deleted_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.shift_balances(
    workspace_id, array_agg(item_id), array_agg(-public.movement_effect(event_type, quantity_change))
  )
  from old_rows, public.moved_item(asset_id, deleted_item) as item_id where item_id is not null and quantity_change <> 0
  group by workspace_id;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.balance_new_movements()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  owed_before numeric;
begin
  perform public.shift_balances(workspace_id, array_agg(asset_id), array_agg(effect), max(moved_at))
  from (
    select workspace_id, asset_id, sum(public.movement_effect(event_type, quantity_change)) as effect,
      max(created_at) as moved_at
    from new_rows where asset_id is not null and quantity_change <> 0
    group by 1, 2
  ) as moved
  group by workspace_id;

  select debt.quantity - sum(public.movement_effect(event_type, quantity_change)) into owed_before
  from new_rows join public.assets debt on debt.id = asset_id
  where debt.kind = 'debt' and debt.quantity <= -0.005
  group by debt.id having sum(public.movement_effect(event_type, quantity_change)) < 0
  limit 1;
  if owed_before >= 0.005 then raise exception 'Долг уже погашен частично. Обновите данные перед оплатой.'; end if;
  if found then raise exception 'Долг уже погашен. Обновите данные перед оплатой.'; end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.base_name_key(p_name text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select translate(
    lower(regexp_replace(public.exchange_text(p_name), '\s+', ' ', 'g')), 'abcehkmoptxyё', 'авсенкмортхуе'
  );
$function$;

CREATE OR REPLACE FUNCTION public.begin_corrections()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.corrections := '[]';
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.begin_ephemeral_chat_media(p_message_id uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
  first_open boolean := message.ephemeral_opened_at is null;
begin
  if message.ephemeral_mode is null or message.author_id = auth.uid() or message.nonce = 'deleted' then
    raise exception 'Это вложение нельзя открыть.';
  end if;
  if first_open then
    update public.team_chat_messages
    set ephemeral_opened_at = now(), ephemeral_opened_by = auth.uid(),
      ephemeral_expires_at =
        case ephemeral_mode when 'timed' then now() + ephemeral_ttl_seconds * interval '1 second' end
    where id = p_message_id returning * into message;
  end if;
  return jsonb_build_object(
    'opened_at', message.ephemeral_opened_at, 'expires_at', message.ephemeral_expires_at,
    'consumed_at', message.ephemeral_consumed_at, 'first_open', first_open
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.block_chat_share_for(p_ids uuid[])
 RETURNS TABLE(user_id uuid, blocked boolean)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select id, block_chat_share from public.profiles where id = any (p_ids);
$function$;

CREATE OR REPLACE FUNCTION public.body_of_card(p_text text, p_movement_id uuid)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select jsonb_build_object('text', p_text, 'attachments', '[]'::jsonb, 'opEventId', p_movement_id);
$function$;

CREATE OR REPLACE FUNCTION public.bulk_plan_tasks(p_workspace_id uuid, p_tasks jsonb, p_due timestamp with time zone, p_priority text)
 RETURNS integer
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  planned uuid[];
  task public.tasks;
begin
  if not public.may_edit_tasks(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
  if p_priority is null or p_priority not in ('critical', 'high', 'normal', 'low') then
    raise exception 'Выберите приоритет.';
  end if;
  if coalesce(jsonb_typeof(p_tasks), '') <> 'array' or jsonb_array_length(p_tasks) not between 1 and 100 then
    raise exception 'Выберите от 1 до 100 задач.';
  end if;

  -- In one order, so that two such calls cannot wait for each other.
  perform from public.tasks
  where id in (select public.uuid_or_null(chosen ->> 'id') from jsonb_array_elements(p_tasks) as chosen)
    and workspace_id = p_workspace_id
  order by id for update;
  for task in
    select t.* from public.tasks t join jsonb_array_elements(p_tasks) as chosen
      on t.id = public.uuid_or_null(chosen ->> 'id') and t.updated_at = public.time_or_null(chosen ->> 'updated_at')
    where t.workspace_id = p_workspace_id and not t.is_archived
  loop
    planned := planned || task.id;
    if jsonb_typeof(task.repeat_rule) = 'object' then
      if p_due is null then raise exception 'Для повторения укажите первый срок.'; end if;
      if task.repeat_rule ->> 'until' < to_char(p_due at time zone interval '3 hours', 'YYYY-MM-DD') then
        raise exception 'Конец повторения не может быть раньше первого срока.';
      end if;
    end if;
  end loop;
  if coalesce(cardinality(planned), 0) <> jsonb_array_length(p_tasks) then
    raise exception 'Задачи уже изменились. Обновите выбор задач.';
  end if;

  -- A repeating task goes on from its new date: what the rule remembers of earlier ones is forgotten.
  update public.tasks
  set due_date = p_due, priority = p_priority,
    repeat_rule = case
      when jsonb_typeof(repeat_rule) = 'object' and due_date is distinct from p_due
        then repeat_rule - array['scheduled_due', 'month_day']
      else repeat_rule
    end
  where id = any (planned);
  return cardinality(planned);
end
$function$;

CREATE OR REPLACE FUNCTION public.call_preview(p_kind text, p_outcome text, p_duration_sec integer)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case p_outcome
    when 'completed' then
      case p_kind when 'video' then 'Исходящий видеозвонок' else 'Исходящий звонок' end
      || case
        when p_duration_sec > 0 then format(' · %s:%s', p_duration_sec / 60, lpad((p_duration_sec % 60)::text, 2, '0'))
        else ''
      end
    when 'missed' then 'Нет ответа'
    when 'declined' then case p_kind when 'video' then 'Видеозвонок отклонён' else 'Звонок отклонён' end
    when 'cancelled' then case p_kind when 'video' then 'Видеозвонок отменён' else 'Звонок отменён' end
    when 'busy' then 'Занято'
    when 'failed' then 'Соединение не удалось установить'
  end;
$function$;

CREATE OR REPLACE FUNCTION public.can_discuss_task(p_task_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.tasks where id = p_task_id and workspace_id in (select public.editor_workspaces('tasks'))
  ) or exists (select from public.assigned_tasks('accepted') as taken where taken = p_task_id);
$function$;

CREATE OR REPLACE FUNCTION public.can_edit_workspace(p_workspace_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select public.is_workspace_owner(p_workspace_id) or exists (
    select from public.team_members
    where workspace_id = p_workspace_id and member_id = auth.uid() and status = 'active' and can_edit
  );
$function$;

CREATE OR REPLACE FUNCTION public.can_exchange(p_workspace_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.workspaces
    where id = p_workspace_id and owner_id = auth.uid() and type = 'team' and purpose is distinct from 'family'
  );
$function$;

CREATE OR REPLACE FUNCTION public.can_listen(p_topic text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select case
    when p_topic = 'doroz-presence-v1' then auth.uid() is not null
    when p_topic like 'team-chat-%' then public.is_conversation_member(public.channel_id(p_topic, 'team-chat-'))
    when p_topic like 'inbox-%' then coalesce(public.channel_id(p_topic, 'inbox-') = auth.uid(), false)
    when p_topic like 'dm-call-ring-%' then coalesce(public.channel_id(p_topic, 'dm-call-ring-') = auth.uid(), false)
    when p_topic like 'dm-call-%' then public.is_direct_chat_member(public.channel_id(p_topic, 'dm-call-'))
    else false
  end;
$function$;

CREATE OR REPLACE FUNCTION public.can_read_chat_file(p_path text, p_created_at timestamp with time zone)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select p_created_at > (public.my_chat_history() ->> public.conversation_of_file(p_path)::text)::timestamptz
    and not exists (
      select from public.chat_locked_files file join public.team_chat_messages m on m.id = file.message_id
      where file.path = p_path and not case
        when m.nonce in ('deleted', 'burned') then false
        when m.author_id = auth.uid() then true
        when m.ephemeral_mode = 'view_once' then m.ephemeral_opened_by is not distinct from auth.uid()
        else m.ephemeral_opened_at is not null and coalesce(m.ephemeral_expires_at > now(), true)
      end
    );
$function$;

CREATE OR REPLACE FUNCTION public.can_see_person(p_user_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select coalesce(p_user_id = auth.uid(), false)
    or exists (
      select from public.workspaces
      where type = 'team' and owner_id = p_user_id and id in (select public.member_workspaces())
    )
    or exists (
      select from public.team_members
      where member_id = p_user_id and (
        (status = 'active' and workspace_id in (select public.member_workspaces()))
        or (status in ('pending', 'applied') and workspace_id in (select public.editor_workspaces()))
      )
    )
    or exists (
      select from public.team_conversations
      where kind = 'direct'
        and member_lo = least(p_user_id, auth.uid()) and member_hi = greatest(p_user_id, auth.uid())
    )
    or exists (
      select from public.direct_chat_requests
      where (from_id = p_user_id and to_id = auth.uid()) or (from_id = auth.uid() and to_id = p_user_id)
    );
$function$;

CREATE OR REPLACE FUNCTION public.can_see_tab(p_workspace_id uuid, p_tab text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select public.is_workspace_owner(p_workspace_id) or exists (
    select from public.team_members
    where workspace_id = p_workspace_id and member_id = auth.uid() and status = 'active'
      and (visible_tabs is null or p_tab = any (visible_tabs))
  );
$function$;

CREATE OR REPLACE FUNCTION public.can_send(p_topic text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select case
    when p_topic like 'team-chat-%' or (p_topic like 'dm-call-%' and p_topic not like 'dm-call-ring-%') then
      public.can_listen(p_topic) and not exists (
        select from public.team_conversations
        where id = coalesce(public.channel_id(p_topic, 'team-chat-'), public.channel_id(p_topic, 'dm-call-'))
          and kind = 'direct' and not public.is_open_direct_chat(id)
      )
    when p_topic like 'inbox-%' or p_topic like 'dm-call-ring-%' then
      public.can_listen(p_topic)
      or (p_topic like 'inbox-%' and public.share_team_space(auth.uid(), public.channel_id(p_topic, 'inbox-')))
      or exists (
        select from public.team_conversations c
        cross join coalesce(public.channel_id(p_topic, 'inbox-'), public.channel_id(p_topic, 'dm-call-ring-')) as person
        where c.member_lo = least(auth.uid(), person) and c.member_hi = greatest(auth.uid(), person)
          and public.is_open_direct_chat(c.id)
      )
    else public.can_listen(p_topic)
  end;
$function$;

CREATE OR REPLACE FUNCTION public.can_upload_chat_file(p_path text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select public.is_conversation_member(public.conversation_of_file(p_path)) and exists (
    select from public.team_conversations
    where id = public.conversation_of_file(p_path)
      and coalesce(workspace_id::text, 'direct') = split_part(p_path, '/', 2)
  );
$function$;

CREATE OR REPLACE FUNCTION public.cancel_dm_call(p_conversation_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_conversation(p_conversation_id);
  update public.dm_calls set ended_at = now()
  where conversation_id = p_conversation_id and caller_id = auth.uid() and caller_device is null and ended_at is null;
  update public.dm_calls set answered_at = now()
  where conversation_id = p_conversation_id and callee_id = auth.uid() and answered_at is null and ended_at is null;
  update public.notifications set is_read = true
  where entity_id = p_conversation_id and type = 'dm_call' and not is_read;
end
$function$;

CREATE OR REPLACE FUNCTION public.card_of_movement(p_movement inventory_events)
 RETURNS text
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  item public.assets;
  effect numeric := public.movement_effect(p_movement.event_type, p_movement.quantity_change);
  card text;
begin
  select * into item from public.assets where id = p_movement.asset_id;
  select string_agg(left(regexp_replace(replace(line, '[[', '['), '\s+', ' ', 'g'), 200), E'\n') into card
  from unnest(array[
    'Операция · ' || public.movement_label(p_movement.event_type),
    format(
      '%s%s %s · %s',
      case when effect < 0 then '−' when effect > 0 then '+' end,
      trim_scale(abs(p_movement.quantity_change)),
      -- Money is kept in roubles, whatever the unit of the account.
      case when item.kind <> 'goods' then '₽' else coalesce(nullif(trim(item.unit), ''), 'шт') end,
      coalesce(item.name, nullif(trim(p_movement.asset_name), ''), 'позиция')
    ),
    nullif(concat_ws(
      ' → ', nullif(trim(p_movement.source_location), ''),
      case when p_movement.event_type <> 'written_off' then nullif(trim(p_movement.target_location), '') end
    ), '')
  ]) as line;
  return case when not public.has_adult_content(card) then format(E'%s\n[[open:event:%s]]', card, p_movement.id) end;
end
$function$;

CREATE OR REPLACE FUNCTION public.carry_card(p_item_id uuid, p_quantity numeric, p_to text, p_from text DEFAULT NULL::text)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.assets card set section_id = shelf.id
  from public.asset_sections shelf
  where card.id = p_item_id and card.kind = 'goods' and card.quantity > 0 and card.quantity <= p_quantity
    and shelf.workspace_id = card.workspace_id and lower(shelf.name) = lower(p_to)
    and shelf.id is distinct from card.section_id
    and (p_from is null or exists (
      select from public.asset_sections where id = card.section_id and lower(name) = lower(p_from)
    ))
    and not exists (
      select from public.assets other where other.section_id = shelf.id and lower(other.name) = lower(card.name)
    )
$function$;

CREATE OR REPLACE FUNCTION public.carry_cards()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if tg_op <> 'INSERT' and old.event_type = 'transferred' then
    perform public.carry_card(old.asset_id, old.quantity_change, old.source_location, old.target_location);
  end if;
  if tg_op <> 'DELETE' and new.event_type = 'transferred' then
    perform public.carry_card(new.asset_id, new.quantity_change, new.target_location);
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.change_exchange_record(p_entity text, p_record_id uuid, p_fields jsonb, p_source text, p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  claims constant text := current_setting('request.jwt.claims', true);
begin
  if p_entity = 'tasks' then
    -- What a finished task brings is told in the name of whoever connected the other system.
    if auth.uid() is null then
      perform set_config('request.jwt.claims', jsonb_build_object('sub', p_user_id, 'role', 'authenticated')::text, true);
    end if;
    perform public.write_exchanged_task(p_record_id, p_fields);
    perform set_config('request.jwt.claims', coalesce(claims, ''), true);
  else perform public.write_exchanged_item(p_record_id, p_fields, p_source, p_user_id);
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.change_other_half()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  is_of_debt constant boolean := new.half_of in ('payment', 'reduction');
  other public.inventory_events;
  item public.assets;
begin
  select * into other from public.inventory_events where id = new.other_half_id;
  if public.movement_effect(new.event_type, 1) <> public.movement_effect(old.event_type, 1)
    or (new.event_type <> old.event_type and new.event_type = 'written_off')
    or (new.asset_id is distinct from old.asset_id and (
      new.half_of not in ('transfer', 'payment') or new.asset_id = other.asset_id
      or not exists (select from public.assets where id = new.asset_id and kind = 'account')
    ))
  then
    raise exception 'Операция записана двумя частями, и так одну из них не изменить. Удалите операцию и запишите новую.';
  end if;

  if new.half_of = 'reduction' and abs(new.quantity_change) > abs(old.quantity_change) then
    select * into item from public.assets where id = new.asset_id;
    if item.quantity + abs(old.quantity_change) - abs(new.quantity_change) <= -0.005 then
      raise exception 'На «%» столько нет: операция осталась прежней.', item.name;
    end if;
  end if;
  select * into item from public.assets where id = other.asset_id;
  update public.inventory_events set
    quantity_change = case
      when new.quantity_change = old.quantity_change then quantity_change
      -- A debt falls no lower than zero.
      when new.half_of = 'payment' and item.id is not null then
        least(abs(new.quantity_change), greatest(item.quantity + abs(quantity_change), 0))
      else new.quantity_change
    end,
    source_location = case when new.source_location = old.source_location then source_location else new.source_location end,
    target_location = case
      when is_of_debt or new.target_location = old.target_location then target_location
      else new.target_location
    end,
    note = case
      when is_of_debt then note
      when new.note <> old.note then new.note
      -- Each half names the account of the other.
      else replace(
        replace(note, format('со счёта %s.', old.source_location), format('со счёта %s.', new.source_location)),
        format('на счёт %s.', old.target_location), format('на счёт %s.', new.target_location)
      )
    end
  where id = other.id;

  if abs(new.quantity_change) > abs(old.quantity_change) and exists (
    select from public.assets where id = item.id and quantity < 0 and quantity < item.quantity
  ) then
    raise exception 'На «%» столько нет: операция осталась прежней.', item.name;
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.channel_id(p_topic text, p_prefix text)
 RETURNS uuid
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case when starts_with(p_topic, p_prefix) then public.uuid_or_null(substr(p_topic, length(p_prefix) + 1)) end;
$function$;

CREATE OR REPLACE FUNCTION public.check_chat_message()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  files jsonb;
begin
  if new.nonce <> 'plain' then return new; end if;
  if not public.is_chat_body(new.ciphertext) then
    raise exception 'Сообщение повреждено. Напишите его ещё раз.';
  end if;
  files := new.ciphertext::jsonb -> 'attachments';
  if jsonb_array_length(files) > 500
    and files is distinct from (case old.nonce when 'plain' then old.ciphertext::jsonb -> 'attachments' end)
  then
    raise exception 'В одном сообщении может быть до 500 файлов. Отправьте остальные следующим.';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.check_exchange_size(p_workspace_id uuid, p_entity text)
 RETURNS void
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
begin
  if (select count(*) from public.exchange_records where workspace_id = p_workspace_id and entity = p_entity) > 500 then
    raise exception 'В пространстве больше 500 таких записей, обмен рассчитан на 500.';
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.check_folder()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  above uuid := new.parent_id;
begin
  if new.parent_id = new.id then raise exception 'Нельзя положить документ в самого себя.'; end if;
  perform public.lock_folders(new.workspace_id);
  if not exists (
    select from public.documents
    where id = new.parent_id and workspace_id = new.workspace_id and (is_folder or format = 'folder')
      and not is_archived
  ) then
    raise exception 'Выберите папку этого пространства';
  end if;
  for depth in 1..100 loop
    select parent_id into above from public.documents where id = above;
    if above is null then return new; end if;
    if above = new.id then raise exception 'Нельзя положить документ в самого себя.'; end if;
  end loop;
  raise exception 'Папки вложены друг в друга слишком глубоко.';
end
$function$;

CREATE OR REPLACE FUNCTION public.check_item_section()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  space_id uuid;
begin
  select workspace_id into space_id from public.asset_sections where id = new.section_id;
  if not found then
    new.section_id := null;
  elsif space_id <> new.workspace_id then
    raise exception 'Выберите раздел этого пространства';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.check_membership_limit(p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if (select count(*) from public.team_members where member_id = p_user_id and status = 'active') < 3 then
    return;
  end if;
  if p_user_id = auth.uid() then
    raise exception 'Вы состоите в 3 командах, это предел.';
  end if;
  raise exception 'Этот человек состоит в 3 командах, это предел.';
end
$function$;

CREATE OR REPLACE FUNCTION public.check_moved_item()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- The lock holds off somebody who deletes the item right now.
  perform from public.assets where id = new.asset_id and workspace_id = new.workspace_id for key share;
  if not found then raise exception 'Позиция недоступна или удалена.'; end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.check_slang()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  select coalesce(json_object_agg(word, name order by place), '{}') into new.description
  from (
    select word, name #>> '{}' as name, place
    from json_each(new.description::json) with ordinality as entry (word, name, place)
    where json_typeof(name) = 'string' and word ~ '^[а-яa-z0-9./-]{2,32}$'
      and name #>> '{}' ~ '^[а-яёА-ЯЁa-zA-Z0-9./ -]{2,48}$'
    order by place limit 200
  ) as short;
  return new;
exception when data_exception then
  new.description := case tg_op when 'UPDATE' then old.description else '{}' end;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.checked_exchange_fields(p_entity text, p_sent jsonb, p_exported jsonb DEFAULT NULL::jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  checked jsonb;
begin
  select coalesce(jsonb_object_agg(field, case
    when p_exported ->> field = public.exchange_text(p_sent ->> field) then p_exported -> field
    -- Whoever has no room for a long name cuts it off, which is no edit.
    when field in ('title', 'name') and length(p_sent ->> field) >= 100
      and starts_with(p_exported ->> field, public.exchange_text(p_sent ->> field)) then p_exported -> field
    else public.checked_exchange_value(field, p_sent ->> field)
  end), '{}') into checked
  from jsonb_object_keys(public.new_exchange_state(p_entity)) as field
  where p_sent ? field and not (field = 'unit' and public.exchange_text(p_sent ->> field) = '');
  if public.exchange_title(checked) = '' then raise exception 'ID и название обязательны.'; end if;
  return checked;
end
$function$;

CREATE OR REPLACE FUNCTION public.checked_exchange_value(p_field text, p_given text)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  -- As the triggers of our tables keep names, or what they have changed would pass for an edit of ours.
  given constant text := public.exchange_text(
    case when p_field in ('title', 'name', 'unit') then public.on_one_line(p_given) else p_given end
  );
begin
  if length(given) > (case p_field when 'description' then 10000 else 500 end) then
    raise exception 'слишком длинное значение.';
  end if;
  case p_field
    when 'quantity' then
      if given !~ '^[0-9]+(\.[0-9]{1,6}0*)?$' then
        raise exception 'остаток должен быть неотрицательным числом, до 6 знаков после запятой.';
      end if;
      if given::numeric > 1e12 then raise exception 'слишком большой остаток.'; end if;
      return to_jsonb(trim_scale(given::numeric));
    when 'due_date' then
      -- The empty date of 1C.
      if given = '' or given like '0001-01-01%' then return 'null'; end if;
      if given !~ '^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(\.\d+)?(Z|[+-]\d\d:\d\d)$' then
        raise exception 'срок нужен в формате YYYY-MM-DD или ISO 8601 с часовым поясом.';
      end if;
      if public.time_or_null(given) is null then raise exception 'несуществующая дата.'; end if;
      return to_jsonb(public.exchange_time(given::timestamptz));
    when 'status' then
      if given not in ('todo', 'in_progress', 'review', 'done', 'blocked') then
        raise exception 'неизвестное значение поля «Статус».';
      end if;
    when 'priority' then
      if given not in ('low', 'normal', 'high', 'critical') then
        raise exception 'неизвестное значение поля «Приоритет».';
      end if;
    when 'unit' then
      if public.is_money_unit(given) then raise exception 'касса и денежные счета не участвуют в обмене.'; end if;
    when 'description' then
      -- Text from outside must neither pass for a hidden mark nor swallow the ones behind it.
      return to_jsonb(replace(replace(given, '<!--z', '<!-- z'), 'doroz-hold:', 'doroz-hold :'));
    else null;
  end case;
  return to_jsonb(given);
end
$function$;

CREATE OR REPLACE FUNCTION public.claim_conversation_e2ee_bootstrap(p_conversation_id uuid)
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_conversation(p_conversation_id);
  if exists (select from public.team_conversation_keys where conversation_id = p_conversation_id) and exists (
    select from public.team_chat_messages
    where conversation_id = p_conversation_id
      and nonce not in ('plain', 'deleted', 'burned') and ciphertext not like '{%'
  ) then
    return false;
  end if;
  insert into public.conversation_key_claims as last (conversation_id, claimed_at)
  values (p_conversation_id, clock_timestamp())
  on conflict (conversation_id) do update set claimed_at = excluded.claimed_at
    where last.claimed_at <= excluded.claimed_at - interval '5 seconds';
  return found;
end
$function$;

CREATE OR REPLACE FUNCTION public.clear_account()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from public.memory_events where user_id = old.id and event_type = 'doroz_fact';
  insert into public.file_removals (bucket, prefix)
  values ('avatars', old.id || '/'), ('support', old.id || '/')
  union all
  -- What the assistant made for him outside any space.
  select bucket_id, name from storage.objects
  where bucket_id = 'chat-attachments' and name like 'generated/%' and owner_id = old.id::text;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.clear_chat_history_for_me(p_conversation_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_conversation(p_conversation_id);
  perform public.lock_conversation(p_conversation_id);
  -- A message that came while we waited is not cleared, so the chat stays on the list for it.
  insert into public.chat_conversation_clears (user_id, conversation_id, cleared_at, inbox_hidden)
  select auth.uid(), id, now(), kind = 'direct' and updated_at <= now()
  from public.team_conversations where id = p_conversation_id
  on conflict (user_id, conversation_id) do update
    set cleared_at = excluded.cleared_at, inbox_hidden = excluded.inbox_hidden;
  perform public.forget_chat_notices(auth.uid(), p_conversation_id);
  perform public.touch_conversation(p_conversation_id);
end
$function$;

CREATE OR REPLACE FUNCTION public.clear_conversation()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- First, since whoever reads the chat right now holds his mark and goes on to his notices.
  delete from public.conversation_reads where conversation_id = old.id;
  delete from public.notifications
  where user_id in (old.member_lo, old.member_hi) and (
    entity_id = old.id or entity_id in (select id from public.direct_chat_requests where conversation_id = old.id)
  );
  insert into public.file_removals (bucket, prefix)
  values ('chat-attachments', format('team-chat/%s/%s/', coalesce(old.workspace_id::text, 'direct'), old.id));
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.clear_space()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.file_removals (bucket, prefix) values
    ('chat-attachments', old.id || '/'),
    ('chat-attachments', 'team-chat/' || old.id || '/'),
    ('avatars', 'ws/' || old.id || '/');
  delete from public.deleted_records where workspace_id = old.id;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.close_task(p_task_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  final_status constant text := public.closing_status(p_task_id);
begin
  update public.tasks set status = final_status where id = p_task_id;
  if final_status = 'blocked' then
    perform public.make_next_repeat(p_task_id);
  else
    insert into public.awaited_acts values (p_task_id) on conflict do nothing;
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.closing_status(p_task_id uuid)
 RETURNS text
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select case when count(*) > 0 and count(*) = count(*) filter (where outcome = 'failed') then 'blocked' else 'done' end
  from public.entity_assignees where entity_id = p_task_id and status <> 'declined';
$function$;

CREATE OR REPLACE FUNCTION public.column_count(p_table text)
 RETURNS integer
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select relnatts from pg_catalog.pg_class where relname = p_table and relnamespace = 'public'::regnamespace;
$function$;

CREATE OR REPLACE FUNCTION public.complete_item_kind()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  -- Two names for one thing; each writer knows one of them.
  new.category := coalesce(new.category, new.asset_type, 'material');
  new.asset_type := coalesce(new.asset_type, new.category);
  if coalesce(new.kind, '') = '' then
    new.kind := public.kind_from_words(
      new.name, new.unit, new.category, new.description,
      (select name from public.asset_sections where id = new.section_id)
    );
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.configure_shared_workspace(p_purpose text, p_name text)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  wanted_name constant text := nullif(trim(p_name), '');
  space_id uuid;
begin
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  if p_purpose is null or p_purpose not in ('family', 'team') then
    raise exception 'Выберите семью или команду.';
  end if;
  if length(wanted_name) > 80 then raise exception 'Название пространства: не больше 80 символов.'; end if;

  insert into public.workspaces (owner_id, type, purpose, name, join_code)
  values (
    auth.uid(), 'team', p_purpose,
    coalesce(wanted_name, case p_purpose when 'family' then 'Наша семья' else 'Наша команда' end),
    public.new_code()
  )
  on conflict do nothing returning id into space_id;
  if space_id is not null then return space_id; end if;

  update public.workspaces
  set name = coalesce(wanted_name, name), join_code = coalesce(join_code, public.new_code())
  where owner_id = auth.uid() and type = 'team' and coalesce(purpose, 'team') = p_purpose
  returning id into space_id;
  if space_id is null then raise exception 'Не удалось создать код пространства. Повторите.'; end if;
  return space_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.consume_ephemeral_chat_media(p_message_id uuid)
 RETURNS team_chat_messages
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
begin
  if message.ephemeral_opened_at is null or message.author_id = auth.uid() then
    raise exception 'Это вложение ещё не открывали.';
  end if;
  if message.ephemeral_consumed_at is null and message.nonce <> 'deleted' then
    perform public.remove_chat_files(array[message.id]);
    update public.team_chat_messages
    set ephemeral_consumed_at = now(), nonce = 'burned', ciphertext = '', notify_preview = null
    where id = p_message_id returning * into message;
    perform public.touch_conversation(message.conversation_id);
  end if;
  return message;
end
$function$;

CREATE OR REPLACE FUNCTION public.conversation_of_file(p_path text)
 RETURNS uuid
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case
    when p_path ~ '^team-chat/[^/]+/[^/]+/[^/]+$' then public.uuid_or_null(split_part(p_path, '/', 3))
  end;
$function$;

CREATE OR REPLACE FUNCTION public.conversation_people(p_conversation_id uuid)
 RETURNS SETOF uuid
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  return query
    select person
    from public.team_conversations c, lateral unnest(array[c.member_lo, c.member_hi]) person
    where c.id = p_conversation_id and c.kind = 'direct'
    union
    select w.owner_id from public.team_conversations c join public.workspaces w on w.id = c.workspace_id
    where c.id = p_conversation_id
    union
    select m.member_id from public.team_conversations c join public.team_members m on m.workspace_id = c.workspace_id
    where c.id = p_conversation_id and m.status = 'active' and m.member_id is not null;
end
$function$;

CREATE OR REPLACE FUNCTION public.conversation_reads_readers(mark conversation_reads)
 RETURNS SETOF uuid
 LANGUAGE sql
 STABLE
AS $function$
  select public.conversation_people(mark.conversation_id);
$function$;

CREATE OR REPLACE FUNCTION public.count_bytes(p_size numeric)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  -- Of what is shorter one in so many counts, for all of them.
  portion constant integer := 100000;
begin
  if abs(p_size) < random() * portion or not exists (select from auth.users where id = auth.uid()) then return; end if;
  delete from public.account_uses where ctid = any (array(
    select ctid from public.account_uses
    where user_id = auth.uid() and what = 'kilobytes' and hour < now() - interval '1 day' for update skip locked
  ));
  -- A row for each moment: in one for the whole hour, requests of one person would wait for each other, crosswise too.
  insert into public.account_uses as known (user_id, what, hour, times)
  values (auth.uid(), 'kilobytes', clock_timestamp(), sign(p_size) * greatest(abs(p_size), portion) / 1024)
  on conflict (user_id, what, hour) do update set times = known.times + excluded.times;
  perform public.has_room(false);
end
$function$;

CREATE OR REPLACE FUNCTION public.count_stored()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.count_bytes(
    (select coalesce(sum(pg_column_size(n.*)), 0) from new_rows n) * case tg_op when 'INSERT' then 1 else 0.1 end
  );
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.count_total_unread(p_workspace_ids uuid[])
 RETURNS integer
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  chats constant uuid[] := array(
    (select id from public.team_conversations where kind = 'direct' order by updated_at desc limit 50)
    union all
    select id from public.team_conversations where kind = 'team' and workspace_id = any (p_workspace_ids)
  );
begin
  return (select coalesce(sum(value::integer), 0) from jsonb_each(public.count_unread(chats)));
end
$function$;

CREATE OR REPLACE FUNCTION public.count_unread(p_conversation_ids uuid[])
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  me constant uuid := auth.uid();
begin
  return (
    select coalesce(jsonb_object_agg(chat.id, (
      select count(*) from (
        select from public.team_chat_messages m
        where m.conversation_id = chat.id and m.created_at > coalesce(mark.last_read_at, '-infinity')
          and m.author_id <> me and m.deleted_at is null
          and (m.call_event_id is null or m.ciphertext ~ '"outcome" ?: ?"(missed|cancelled|busy)"')
        order by m.created_at desc limit 500
      ) as unread
    )), '{}')
    from (select distinct unnest(p_conversation_ids)) as chat (id)
    left join public.conversation_reads mark on mark.user_id = me and mark.conversation_id = chat.id
    where chat.id is not null
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.count_use(p_user_id uuid, p_what text, p_hourly integer, p_daily integer)
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  this_hour constant timestamptz := date_trunc('hour', now());
  fits boolean;
begin
  perform pg_advisory_xact_lock(hashtextextended(concat_ws('|', 'use', p_user_id, p_what), 0));
  delete from public.account_uses
  where user_id = p_user_id and what = p_what and hour <= this_hour - interval '1 day';
  select coalesce(sum(times), 0) < p_daily and coalesce(sum(times) filter (where hour = this_hour), 0) < p_hourly
  into fits from public.account_uses where user_id = p_user_id and what = p_what;
  if fits then
    insert into public.account_uses as known (user_id, what, hour, times) values (p_user_id, p_what, this_hour, 1)
    on conflict (user_id, what, hour) do update set times = known.times + 1;
  end if;
  return fits;
end
$function$;

CREATE OR REPLACE FUNCTION public.create_exchange_record(p_workspace_id uuid, p_entity text, p_state jsonb, p_source text, p_user_id uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  new_id constant uuid := gen_random_uuid();
begin
  if p_entity = 'tasks' then
    insert into public.tasks (id, workspace_id, user_id, title, description, status, priority, due_date)
    values (
      new_id, p_workspace_id, p_user_id, p_state ->> 'title', p_state ->> 'description', p_state ->> 'status',
      p_state ->> 'priority', (p_state ->> 'due_date')::timestamptz
    );
  else
    insert into public.assets (id, workspace_id, user_id, kind, name, description, unit)
    values (
      new_id, p_workspace_id, p_user_id, 'goods', p_state ->> 'name', p_state ->> 'description', p_state ->> 'unit'
    );
    if p_state ? 'quantity' then
      perform public.write_exchanged_levels(jsonb_build_object(new_id, p_state -> 'quantity'), p_source, p_user_id);
    end if;
  end if;
  return new_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.cut_notice()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.title := left(new.title, 300);
  new.body := left(new.body, 2000);
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.cut_preview()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.notify_preview := left(new.notify_preview, 199) || '…';
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.decide_team_application(p_row_id uuid, p_accept boolean)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  application public.team_members;
begin
  select * into application from public.team_members where id = p_row_id;
  if not found then raise exception 'Заявка уже рассмотрена.'; end if;
  if not public.can_edit_workspace(application.workspace_id) then raise exception 'Недостаточно прав.'; end if;

  perform public.lock_memberships(application.member_id);
  perform from public.team_members where id = p_row_id and status = 'applied' for no key update;
  if not found then raise exception 'Заявка уже рассмотрена.'; end if;
  if p_accept then
    perform public.activate_member(p_row_id, application.member_id);
  else
    delete from public.team_members where id = p_row_id;
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.delete_direct_conversation(p_conversation_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_conversation(p_conversation_id);
  delete from public.team_conversations where id = p_conversation_id and kind = 'direct';
  if not found then raise exception 'Удалить можно только личный чат.'; end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.delete_own_account()
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  delete from auth.users where id = auth.uid();
end
$function$;

CREATE OR REPLACE FUNCTION public.differing_fields(p_state jsonb, p_other jsonb)
 RETURNS jsonb
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(p_state)
  where value is distinct from p_other -> key;
$function$;

CREATE OR REPLACE FUNCTION public.direct_conversation(p_one uuid, p_other uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.team_conversations (kind, member_lo, member_hi)
  values ('direct', least(p_one, p_other), greatest(p_one, p_other)) on conflict do nothing;
  return (
    select id from public.team_conversations
    where kind = 'direct' and member_lo = least(p_one, p_other) and member_hi = greatest(p_one, p_other)
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.dm_call_peer_device_count(p_conversation_id uuid)
 RETURNS integer
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_conversation(p_conversation_id);
  if not public.is_open_direct_chat(p_conversation_id) then return 0; end if;
  return (
    select count(*) from public.push_tokens
    where user_id in (select public.conversation_people(p_conversation_id)) and user_id <> auth.uid()
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.drop_repeated_line()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform pg_advisory_xact_lock(
    hashtextextended(concat_ws('|', 'line', new.user_id, new.entity_id, new.action, new.title), 0)
  );
  if exists (
    select from public.activity_log
    where entity_type = new.entity_type and entity_id = new.entity_id and user_id = new.user_id
      and action = new.action and title = new.title and details = new.details
      and created_at > clock_timestamp() - interval '2 seconds'
  ) then
    return null;
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.drop_repeated_notice()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform pg_advisory_xact_lock(
    hashtextextended(concat_ws('|', 'notice', auth.uid(), new.entity_id, new.title, new.body), 0)
  );
  if exists (
    select from public.notifications
    where entity_id = new.entity_id and not is_read and user_id = new.user_id
      and type = new.type and title = new.title and body = new.body
      and created_at > clock_timestamp() - interval '2 seconds'
  ) then
    return null;
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.drop_uploaded_file_texts()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if jsonb_typeof(new.attachments) = 'array' then
    new.attachments := coalesce((
      select jsonb_agg(case when coalesce(file ->> 'url', '') <> '' then file - 'dataUrl' else file end order by place)
      from jsonb_array_elements(new.attachments) with ordinality as files (file, place)
    ), '[]');
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.editor_workspaces(p_tab text DEFAULT NULL::text)
 RETURNS SETOF uuid
 LANGUAGE sql
 STABLE SECURITY DEFINER ROWS 5
 SET search_path TO ''
AS $function$
  select id from public.workspaces where owner_id = auth.uid()
  union all
  select workspace_id from public.team_members
  where member_id = auth.uid() and status = 'active' and can_edit
    and (p_tab is null or visible_tabs is null or p_tab = any (visible_tabs));
$function$;

CREATE OR REPLACE FUNCTION public.empty_conversation()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  messages uuid[];
begin
  if public.pause_triggers() then
    messages := array(select id from public.team_chat_messages where conversation_id = old.id);
    delete from public.team_chat_messages where conversation_id = old.id;
    delete from public.chat_locked_files where message_id = any (messages);
    delete from public.chat_message_hides where message_id = any (messages);
    perform public.resume_triggers();
  end if;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.empty_space()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task_ids uuid[];
begin
  if public.pause_triggers() then
    task_ids := array(select id from public.tasks where workspace_id = old.id);
    delete from public.push_queue where notification_id in (select id from public.notifications where workspace_id = old.id);
    delete from public.notifications where workspace_id = old.id;
    delete from public.chat_messages where workspace_id = old.id;
    delete from public.activity_log where workspace_id = old.id;
    delete from public.comments where workspace_id = old.id;
    delete from public.entity_assignees where workspace_id = old.id;
    delete from public.tasks where workspace_id = old.id;
    delete from public.awaited_acts where task_id = any (task_ids);
    delete from public.settled_materials where task_id = any (task_ids);
    update public.tasks set repeat_source_id = null where repeat_source_id = any (task_ids);
    delete from public.inventory_events where workspace_id = old.id;
    delete from public.assets where workspace_id = old.id;
    delete from public.deleted_items where workspace_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.end_dm_call(p_call_id uuid, p_device_id uuid, p_outcome text)
 RETURNS SETOF dm_calls
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  ended public.dm_calls;
begin
  -- Two who called each other may give up at the same moment, and each ends both calls.
  perform from public.dm_calls
  where conversation_id = (select conversation_id from public.dm_calls where id = p_call_id) and ended_at is null
  order by id for update;
  update public.dm_calls set ended_at = now(), outcome = p_outcome
  where id = p_call_id and ended_at is null and case auth.uid()
    when caller_id then caller_device is not distinct from p_device_id
    when callee_id then answered_at is null or callee_device is not distinct from p_device_id
  end
  returning * into ended;
  if ended.id is not null then
    perform public.silence_call(p_call_id);
    -- Two people who call each other at once both hear the ringing tone: the first to give up ends both calls.
    if ended.answered_at is null and ended.caller_id = auth.uid() then
      update public.dm_calls set ended_at = now(), outcome = 'missed'
      where conversation_id = ended.conversation_id and callee_id = auth.uid()
        and answered_at is null and ended_at is null;
    end if;
  end if;
  return query select * from public.dm_calls where id = p_call_id and auth.uid() in (caller_id, callee_id);
end
$function$;

CREATE OR REPLACE FUNCTION public.end_membership_state()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if old.status in ('pending', 'applied') then
    update public.notifications set is_read = true where entity_id = old.id and not is_read;
  elsif exists (select from public.workspaces where id = old.workspace_id) then
    perform public.release_assignee(old.workspace_id, old.member_id);
    update public.notifications set is_read = true
    where user_id = old.member_id and workspace_id = old.workspace_id and not is_read;
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.end_unanswered_calls()
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.dm_calls set ended_at = now(), outcome = 'missed'
  where auth.uid() in (caller_id, callee_id) and answered_at is null and ended_at is null
    and started_at < now() - interval '45 seconds';
$function$;

CREATE OR REPLACE FUNCTION public.ensure_asset_sections(p_workspace_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not public.is_workspace_member(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.ensure_team_group_conversation(p_workspace_id uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not public.is_workspace_member(p_workspace_id)
    or not exists (select from public.workspaces where id = p_workspace_id and type = 'team')
  then
    raise exception 'Чат недоступен';
  end if;
  insert into public.team_conversations (kind, workspace_id) values ('team', p_workspace_id) on conflict do nothing;
  return (select id from public.team_conversations where workspace_id = p_workspace_id and kind = 'team');
end
$function$;

CREATE OR REPLACE FUNCTION public.exchange_changes(p_ours jsonb, p_ours_before jsonb, p_theirs jsonb, p_theirs_before jsonb, OUT ours jsonb, OUT theirs jsonb, OUT agreed jsonb)
 RETURNS record
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select
    public.differing_fields(public.differing_fields(p_ours, p_ours_before), p_theirs),
    public.differing_fields(public.differing_fields(p_theirs, p_theirs_before), p_ours),
    public.differing_fields(p_theirs, public.differing_fields(p_theirs, p_ours));
$function$;

CREATE OR REPLACE FUNCTION public.exchange_field_names(p_fields jsonb)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select string_agg(label, ', ' order by place)
  from unnest(
    array['title', 'name', 'description', 'unit', 'quantity', 'status', 'priority', 'due_date'],
    array['Название', 'Название', 'Описание', 'Единица измерения', 'Остаток', 'Статус', 'Приоритет', 'Срок']
  ) with ordinality as named (field, label, place)
  where p_fields ? field;
$function$;

CREATE OR REPLACE FUNCTION public.exchange_history(p_workspace_id uuid, p_provider text, p_source text)
 RETURNS jsonb
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select coalesce(jsonb_agg(to_jsonb(newest) order by created_at desc), '[]')
  from (
    select id, provider, source, entity, direction, jsonb_build_object('count', count) as result, created_at
    from public.exchange_operations
    where (workspace_id, provider, source) = (p_workspace_id, p_provider, p_source)
    order by created_at desc limit 50
  ) as newest;
$function$;

CREATE OR REPLACE FUNCTION public.exchange_origin(c exchange_connections, p_record_id uuid)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select 'doroz:' || c.id || ':' || p_record_id;
$function$;

CREATE OR REPLACE FUNCTION public.exchange_outbox(p_connection_id uuid)
 RETURNS jsonb
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select coalesce(jsonb_agg(link.outbox || jsonb_build_object('link', link.id) order by link.id), '[]')
  from public.exchange_connections c, public.links_of(c) link
  where c.id = p_connection_id and c.direction <> 'in' and link.outbox is not null;
$function$;

CREATE OR REPLACE FUNCTION public.exchange_text(p_text text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select btrim(replace(coalesce(p_text, ''), E'\r\n', E'\n'), E' \t\r\n\u00a0');
$function$;

CREATE OR REPLACE FUNCTION public.exchange_time(p_time timestamp with time zone)
 RETURNS text
 LANGUAGE sql
 STABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select to_char(p_time at time zone interval '3 hours', 'YYYY-MM-DD"T"HH24:MI:SS"+03:00"');
$function$;

CREATE OR REPLACE FUNCTION public.exchange_title(p_state jsonb)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select coalesce(p_state ->> 'title', p_state ->> 'name', '');
$function$;

CREATE OR REPLACE FUNCTION public.exchange_write(c exchange_connections, p_record_id uuid, p_ours jsonb, p_change jsonb, p_theirs jsonb DEFAULT NULL::jsonb)
 RETURNS jsonb
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select jsonb_build_object(
    'key', gen_random_uuid(), 'ours', p_ours,
    'body', jsonb_build_object(
      'id', p_theirs -> 'id', 'originId', public.exchange_origin(c, p_record_id), 'expectedVersion', p_theirs -> 'version',
      'data', coalesce(p_theirs -> 'data', '{}') || p_change,
      'changed', (select jsonb_agg(field) from jsonb_object_keys(p_change) as field)
    )
  );
$function$;

CREATE OR REPLACE FUNCTION public.export_exchange_rows(p_workspace_id uuid, p_provider text, p_source text, p_entity text)
 RETURNS jsonb
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select public.check_exchange_size(p_workspace_id, p_entity);
  insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
  select workspace_id, p_provider, p_source, entity, id, id::text, state
  from public.exchange_records where workspace_id = p_workspace_id and entity = p_entity
  on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state;
  -- From the table again, which hands long texts to the sorting packed.
  select coalesce(jsonb_agg(
    file_state || jsonb_build_object('external_id', coalesce(external_id, record_id::text)) order by title, record_id
  ), '[]')
  from (
    select file_state, external_id, record_id, public.exchange_title(file_state) as title from public.exchange_links
    where workspace_id = p_workspace_id and provider = p_provider and source = p_source and entity = p_entity
      and record_id in (select id from public.exchange_records where workspace_id = p_workspace_id and entity = p_entity)
  ) as linked;
$function$;

CREATE OR REPLACE FUNCTION public.files_of_body(p_body jsonb)
 RETURNS jsonb
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select coalesce(jsonb_agg(jsonb_build_array(file ->> 'name', (
    select o.metadata -> 'size' from storage.objects o
    where o.bucket_id = 'chat-attachments' and o.name = file ->> 'path'
  )) order by place), '[]')
  from jsonb_array_elements(p_body -> 'attachments') with ordinality as files (file, place);
$function$;

CREATE OR REPLACE FUNCTION public.files_of_removal(removal file_removals)
 RETURNS SETOF text
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select name from storage.objects where bucket_id = removal.bucket and name = removal.prefix
  union all
  -- "0" is the sign after "/". The hosted platform has an index in this order.
  select name from storage.objects
  where removal.prefix like '%/' and bucket_id = removal.bucket
    and name collate "C" >= removal.prefix and name collate "C" < left(removal.prefix, -1) || '0';
$function$;

CREATE OR REPLACE FUNCTION public.files_to_remove()
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  removal public.file_removals;
  names text[];
  files jsonb := '[]';
begin
  for removal in select * from public.file_removals order by id loop
    names := array(select public.files_of_removal(removal) limit 500 - jsonb_array_length(files));
    if names = '{}' then
      delete from public.file_removals where id = removal.id;
    else
      files := files || (select jsonb_agg(jsonb_build_object('bucket', removal.bucket, 'name', name)) from unnest(names) name);
    end if;
    exit when jsonb_array_length(files) >= 500;
  end loop;
  return files;
end
$function$;

CREATE OR REPLACE FUNCTION public.finalize_task_outcome(p_task_id uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  progress constant jsonb := public.task_progress(p_task_id);
begin
  if not public.may_edit_tasks(task.workspace_id) and not exists (
    select from public.entity_assignees
    where entity_id = task.id and user_id = auth.uid() and status = 'accepted' and outcome is not null
  ) then
    raise exception 'Недостаточно прав.';
  end if;
  if (progress ->> 'closed')::boolean then return progress; end if;
  if progress ->> 'total' = '0' then raise exception 'У задачи нет исполнителей.'; end if;
  if progress ->> 'state' = 'ready' then perform public.close_task(task.id); end if;
  return public.task_progress(task.id);
end
$function$;

CREATE OR REPLACE FUNCTION public.find_exchange_link(c exchange_connections, p_item jsonb)
 RETURNS exchange_links
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  link public.exchange_links;
  origin constant uuid := public.uuid_or_null(right(p_item ->> 'originId', 36));
begin
  select * into link from public.links_of(c) where external_id = p_item ->> 'id';
  if not found and p_item ->> 'originId' = public.exchange_origin(c, origin) then
    -- A copy made over there carries the origin too, but is a record of its own.
    select * into link from public.links_of(c) where record_id = origin and remote_version is null;
  end if;
  return link;
end
$function$;

CREATE OR REPLACE FUNCTION public.finish_assistant_request(p_request_id uuid, p_user_message_id uuid, p_workspace_id uuid, p_message text, p_content text, p_response jsonb, p_status text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  request public.doroz_requests;
  question public.chat_messages;
  answer_id uuid := gen_random_uuid();
  answered_at timestamptz := clock_timestamp();
  actions constant jsonb := coalesce(nullif(p_response -> 'proposed_actions', 'null'), '[]');
  stored_actions jsonb;
  answer jsonb := p_response;
begin
  select * into request from public.doroz_requests where id = p_request_id and ready_at > clock_timestamp() for update;
  if not found then return null; end if;

  -- The lock holds off a person who clears the thread right now.
  select * into question from public.chat_messages
  where id = p_user_message_id and user_id = request.user_id for key share;

  -- The thread may have been cleared meanwhile: then the answer is given, but nothing is stored in it.
  if found then
    insert into public.chat_messages (id, role, content, mode, workspace_id, user_id, created_at, answers)
    values (
      answer_id, 'assistant', p_content, p_response ->> 'mode', question.workspace_id, request.user_id, answered_at,
      question.id
    );

    -- What an answer takes the place of waits no longer, whoever gets the answer.
    update public.pending_actions set status = 'rejected'
    where user_id = request.user_id and status = 'pending' and id::text in (
      select jsonb_array_elements_text(action #> '{payload,_replaces}') from jsonb_array_elements(actions) as action
      where jsonb_typeof(action #> '{payload,_replaces}') = 'array'
    );

    with taken as (
      delete from public.pending_actions
      where user_id = request.user_id and status = 'pending' and message_id is null
        and id::text in (select action ->> 'id' from jsonb_array_elements(actions) as action)
      returning id::text
    ), proposed as materialized (
      select gen_random_uuid() as id, action, place
      from jsonb_array_elements(actions) with ordinality as given (action, place)
      where not action ? 'id' or action ->> 'id' in (select id from taken)
    ), waiting as (
      insert into public.pending_actions
        (id, type, payload, shown_first, confidence, message, message_id, workspace_id, user_id, result, created_at)
      select id, action ->> 'type', coalesce(action -> 'payload', '{}'), coalesce(action ->> 'shown_first', 'false') = 'true',
        action ->> 'confidence', coalesce(action ->> 'message', p_message), answer_id, question.workspace_id,
        request.user_id, jsonb_build_object('target_workspace_id', p_workspace_id, 'awaiting_client', true),
        answered_at + place * interval '1 millisecond'
      from proposed
    )
    select coalesce(jsonb_agg(action || jsonb_build_object('id', id) order by place), '[]') into stored_actions
    from proposed;

    insert into public.pending_actions
      (type, payload, shown_first, confidence, message, workspace_id, user_id, result, created_at)
    select action ->> 'type', coalesce(action -> 'payload', '{}'), coalesce(action ->> 'shown_first', 'false') = 'true',
      action ->> 'confidence', p_message, question.workspace_id, request.user_id,
      jsonb_build_object('target_workspace_id', p_workspace_id), answered_at + place * interval '1 millisecond'
    from jsonb_array_elements(coalesce(p_response -> 'waiting_actions', '[]')) with ordinality as given (action, place);

    answer := answer || jsonb_build_object('server_message_id', answer_id, 'proposed_actions', stored_actions);
  end if;

  update public.doroz_requests set response = answer, status = p_status, ready_at = now() where id = p_request_id;
  return answer;
end
$function$;

CREATE OR REPLACE FUNCTION public.finish_exchange(p_connection_id uuid, p_lease timestamp with time zone, p_report jsonb, p_pending boolean)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.exchange_connections set
    status = case
      when status <> 'running' then status
      when p_report ->> 'error' <> '' then 'error'
      when p_report -> 'conflicts' <> '[]' then 'conflict'
      else 'ready'
    end,
    report = p_report, pending = p_pending, last_run = now(), lease_until = null
  where id = p_connection_id and lease_until = p_lease;
$function$;

CREATE OR REPLACE FUNCTION public.finish_pushes(p_results jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  result record;
begin
  for result in select * from jsonb_to_recordset(p_results) as (id uuid, done text[], gone text[], again boolean) loop
    if result.gone <> '{}' then delete from public.push_tokens where token = any (result.gone); end if;
    if result.again then
      update public.push_queue
      set done_tokens = done_tokens || result.done,
        next_try_at = now() + (array['30 seconds', '2 minutes', '10 minutes'])[tries]::interval
      where notification_id = result.id and tries <= 3;
      continue when found;
    end if;
    delete from public.push_queue where notification_id = result.id;
  end loop;
end
$function$;

CREATE OR REPLACE FUNCTION public.finish_task(p_task_id uuid, p_outcome text, p_reason text, p_materials jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  is_editor constant boolean := public.may_edit_tasks(task.workspace_id);
  progress jsonb := public.task_progress(p_task_id);
  mine public.entity_assignees;
  materials record;
begin
  select * into mine from public.entity_assignees where entity_id = task.id and user_id = auth.uid();
  if not is_editor and (mine.status is distinct from 'accepted' or coalesce(p_outcome, mine.outcome) is null) then
    raise exception 'Недостаточно прав.';
  end if;
  if (progress ->> 'closed')::boolean then return progress; end if;
  -- No description has room for as many, and nobody waits for a request that its news would refuse in the end.
  if jsonb_array_length(p_materials) > 1500 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.';
  end if;

  if p_outcome is not null then
    progress := public.report_assignee_outcome(task.id, p_outcome, p_reason);
    if mine.outcome is null and trim(p_reason) <> '' then perform public.keep_reason(task, trim(p_reason)); end if;
    if (progress ->> 'remaining')::integer > 0 then
      if mine.outcome is null then
        perform public.tell_news_of_task(
          task, case p_outcome when 'done' then 'Исполнитель отчитался' else 'Исполнитель не справился' end,
          case p_outcome when 'done' then 'reported' else 'unresolved' end,
          jsonb_build_object('outcome', p_outcome, 'reason', p_reason, 'remaining', progress -> 'remaining')
        );
      end if;
      return progress;
    end if;
  end if;
  if p_materials is null or (not is_editor and (progress ->> 'remaining')::integer > 0) then return progress; end if;

  materials := public.settle_materials(
    array[task.id],
    -- Whoever may not write the stock moves what the task says, and nothing else.
    array[case when public.can_see_tab(task.workspace_id, 'resources') then p_materials else public.planned_materials(task) end]
  );
  if materials.refusal is not null then
    perform public.tell_missing_materials(task, materials.missing);
    return progress || jsonb_build_object('refusal', materials.refusal);
  end if;
  perform set_config('duroz.finished_task', task.id::text, true);
  perform public.close_task(task.id);
  perform set_config('duroz.finished_task', '', true);
  progress := public.task_progress(task.id);
  perform public.tell_closing(task, progress, coalesce(p_outcome, mine.outcome), p_reason);
  return progress;
end
$function$;

CREATE OR REPLACE FUNCTION public.finish_with_status()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  began constant timestamptz := clock_timestamp();
  ids uuid[];
  task_id uuid;
  lines jsonb[] := '{}';
  movements integer := 0;
  size integer := 0;
  materials record;
begin
  if tg_op = 'INSERT' then
    ids := array(select id from new_rows where status = 'done' and description like '%<!--zv:%');
  else
    ids := array(
      select id from new_rows as task join old_rows as before using (id)
      where task.status = 'done' and before.status <> 'done'
        and id::text is distinct from current_setting('duroz.finished_task', true)
    );
  end if;
  if ids = '{}' then return null; end if;

  foreach task_id in array ids loop
    -- 500 tasks with ten materials each have half of that. Names are looked up among all goods, which can take long.
    if movements > 10000 or size > 16000000 or clock_timestamp() > began + interval '5 seconds' then
      raise exception 'Слишком много данных за один раз. Выберите меньше записей.';
    end if;
    lines := lines || (select public.planned_materials(task) from public.tasks as task where id = task_id);
    movements := movements + jsonb_array_length(lines[cardinality(lines)]);
    size := size + pg_column_size(lines[cardinality(lines)]);
  end loop;
  materials := public.settle_materials(ids, lines);
  if materials.refusal is not null then
    raise exception '%', materials.refusal using detail = materials.refused_task_id;
  end if;
  insert into public.awaited_acts select unnest(ids) on conflict do nothing;
  if auth.uid() is not null then
    perform public.tell_closing(task, public.progress_of_assignees(id), null, null)
    from public.tasks as task where id = any (ids);
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.fits_in_answer(p_size integer)
 RETURNS boolean
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  -- Ids, times and the names of columns take as much as a short text.
  size constant bigint := coalesce(nullif(current_setting('answer.size', true), '')::bigint, 0) + p_size + 1000;
begin
  if size > 16000000 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.' using errcode = '54R00';
  end if;
  perform set_config('answer.size', size::text, true);
  return true;
end
$function$;

CREATE OR REPLACE FUNCTION public.fold_text(p_text text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select translate(
    lower(p_text), 'АБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯё', 'абвгдеежзийклмнопрстуфхцчшщъыьэюяе'
  );
$function$;

CREATE OR REPLACE FUNCTION public.follow_answers()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task_id constant uuid := case when tg_op = 'DELETE' then old.entity_id else new.entity_id end;
  next_status constant text := public.status_by_answers(task_id);
begin
  update public.tasks set status = next_status
  where id = task_id and status <> next_status and status not in ('done', 'blocked', 'awaiting_confirm');
  if tg_op = 'DELETE' then
    update public.tasks set assignee_id = (
      select user_id from public.entity_assignees where entity_id = task_id order by assigned_at, user_id limit 1
    )
    where id = task_id and assignee_id = old.user_id;
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.follow_closing()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.make_next_repeat(new.id);
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.forget_askings()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from public.askings where old.id in (asker_id, asked_id);
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.forget_chat_notices(p_user_id uuid, p_conversation_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  delete from public.notifications
  where user_id = p_user_id and entity_id = p_conversation_id and type in ('direct_message', 'team_chat_message');
$function$;

CREATE OR REPLACE FUNCTION public.forget_old_answers()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from public.doroz_requests where user_id = new.user_id and created_at < (
    select created_at from public.doroz_requests where user_id = new.user_id order by created_at desc offset 500 limit 1
  );
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.forget_old_devices()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from public.push_tokens device
  where user_id = old.user_id and session_id is null and not exists (
    select from auth.sessions where user_id = old.user_id and created_at <= device.updated_at
  );
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.forget_outcomes(p_task_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.entity_assignees set outcome = null, outcome_note = '', outcome_at = null
  where entity_id = p_task_id and status <> 'declined' and outcome is not null;
  select public.release_absent(p_task_id);
$function$;

CREATE OR REPLACE FUNCTION public.forget_quotes()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  update public.team_chat_messages
  set ciphertext = jsonb_set(ciphertext::jsonb, '{replyTo,text}', '""')
  where public.quoted_message(nonce, ciphertext) = new.id::text and conversation_id = new.conversation_id;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.former_colleagues(p_workspace_id uuid)
 RETURNS TABLE(id uuid, full_name text)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select p.id, coalesce(nullif(trim(p.full_name), ''), p.nickname)
  from public.profiles p
  where p_workspace_id in (select public.member_workspaces())
    and p.id in (select user_id from public.entity_assignees where workspace_id = p_workspace_id)
    and p.id not in (select public.people_of(p_workspace_id));
$function$;

CREATE OR REPLACE FUNCTION public.furnish_account(p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  metadata jsonb;
  nickname text;
begin
  select coalesce(raw_user_meta_data, '{}') into metadata from auth.users where id = p_user_id;
  nickname := nullif(left(trim(metadata ->> 'nickname'), 40), '');

  -- Again in the rare case that somebody has the code already.
  while not exists (select from public.profiles where id = p_user_id) loop
    insert into public.profiles (id, full_name, nickname, use_nickname, avatar_url, invite_code)
    values (
      p_user_id,
      coalesce(nullif(trim(metadata ->> 'full_name'), ''), nullif(trim(metadata ->> 'name'), ''), ''),
      nickname,
      case when nickname is not null then metadata ->> 'use_nickname' = 'true' end,
      coalesce(nullif(metadata ->> 'avatar_url', ''), nullif(metadata ->> 'picture', '')),
      public.new_code()
    )
    on conflict (invite_code) do nothing;
  end loop;

  insert into public.workspaces (owner_id, type, name) values (p_user_id, 'personal', 'Личное') on conflict do nothing;
end
$function$;

CREATE OR REPLACE FUNCTION public.furnish_new_account()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.furnish_account(new.id);
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.give_up_code()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.given_up_codes (code) values (old.invite_code) on conflict do nothing;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.giver_of_task(p_workspace_id uuid, p_assigned_by uuid)
 RETURNS uuid
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select case
    when p_assigned_by in (select public.people_of(p_workspace_id)) then p_assigned_by
    else (select owner_id from public.workspaces where id = p_workspace_id)
  end;
$function$;

CREATE OR REPLACE FUNCTION public.hand_on_assignees(p_closed_id uuid, p_next_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  closed public.tasks;
  next_task public.tasks;
  people uuid[];
begin
  select * into closed from public.tasks where id = p_closed_id;
  select * into next_task from public.tasks where id = p_next_id;
  perform public.adopt_single_assignee(closed);

  with handed as (
    insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, assigned_by)
    select 'task', next_task.id, user_id, workspace_id, assigned_by
    from public.entity_assignees
    where entity_id = closed.id and status <> 'declined'
      and user_id in (select public.people_of(closed.workspace_id))
    returning user_id
  )
  select array_agg(user_id order by user_id is distinct from closed.assignee_id) into people from handed;
  update public.tasks set assignee_id = people[1] where id = next_task.id and people is not null;
  perform public.tell_assigned(next_task, people, null);
end
$function$;

CREATE OR REPLACE FUNCTION public.has_adult_content(p_text text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select public.fold_text(p_text) ~ any (array[
    '18\+|nsfw|(^|[^а-яa-z0-9])(porn|erotic|nudes?(?![а-яa-z0-9])|naked|lingerie|fetish|bdsm|(xxx|sex)(?![а-яa-z0-9]))',
    '(^|[^а-яa-z0-9])(секс(?!т)|эроти|порно|интимн|бдсм|фетиш|сперм|мастурб|дроч|минет(?![а-яa-z0-9])|оралк|чулочк|в\s+чулках)',
    '(^|[^а-яa-z0-9])(нагот[аыуе]|наготой|нюд(с|сы)?|сися|киск[аиу]|жоп[ауы]|попк[аиу]|конча|анал(ом|ьн[а-яa-z0-9]{1,3})?)(?![а-яa-z0-9])',
    '(^|[^а-яa-z0-9])(сиськ|трах([ан]|(?![а-яa-z0-9])))|хуй|пизд',
    '(^|[^а-яa-z0-9])гол(ая|ый|ые)\s+(девушк|девочк|женщин|мужчин|парн|фото|тел)',
    '(^|[^а-яa-z0-9])член[ауие]?([\s,.!?]|$)(?!\s?(команд|семь|бригад|коллектив|экипаж|правлен|совет|комисси|клуб|союз|сро|жюри|групп|кооператив))'
  ]);
$function$;

CREATE OR REPLACE FUNCTION public.has_room(p_for_files boolean)
 RETURNS boolean
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  megabytes constant bigint[] := string_to_array(
    coalesce((select value from public.backend_settings where name = 'file_limits'), '2000/5000'), '/'
  );
  of_hour numeric;
  of_day numeric;
begin
  select coalesce(sum(size) filter (where at > now() - interval '1 hour'), 0), coalesce(sum(size), 0)
  into of_hour, of_day
  from (
    -- The smallest file takes a block of the disk, and its line here takes another.
    select updated_at as at, ((metadata ->> 'size')::numeric + 8192) / 1048576 as size from storage.objects
    where p_for_files and owner_id = auth.uid()::text and updated_at > now() - interval '1 day'
    union all
    select hour, times / 1024.0 from public.account_uses
    where user_id = auth.uid() and what = 'kilobytes' and hour > now() - interval '1 day'
  ) as recent;
  if of_hour >= megabytes[1] or of_day >= megabytes[2] then
    raise exception 'Вы загрузили очень много файлов. Продолжите через час или завтра.';
  end if;
  return true;
end
$function$;

CREATE OR REPLACE FUNCTION public.has_room_for_files()
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$ select public.has_room(true) $function$;

CREATE OR REPLACE FUNCTION public.hide_last_seen()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.last_seen_at := null;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.hide_team_chat_messages(p_message_ids uuid[])
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  insert into public.chat_message_hides (user_id, message_id)
  select auth.uid(), m.id from public.team_chat_messages m
  where m.id = any (p_message_ids) and public.is_conversation_member(m.conversation_id)
  on conflict do nothing;
$function$;

CREATE OR REPLACE FUNCTION public.hold_exchange_record(p_workspace_id uuid, p_entity text, p_record_id uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if p_entity = 'tasks' then
    perform from public.tasks where id = p_record_id and workspace_id = p_workspace_id for no key update;
  else
    perform from public.assets where id = p_record_id and workspace_id = p_workspace_id for no key update;
  end if;
  return (
    select state from public.exchange_records
    where id = p_record_id and workspace_id = p_workspace_id and entity = p_entity
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.hold_until_accepted()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  request public.direct_chat_requests;
begin
  -- A message whose answer got lost is sent again: the client learns from the duplicate that it had arrived.
  if exists (select from public.team_chat_messages where id = new.id) then return new; end if;

  select * into request from public.direct_chat_requests
  where conversation_id = new.conversation_id order by created_at desc limit 1;
  if not found or request.status = 'accepted' or public.share_team_space(request.from_id, request.to_id) then
    return new;
  end if;

  if new.author_id = request.to_id then
    if request.status = 'pending' then raise exception 'Сначала примите приглашение.'; end if;
    update public.direct_chat_requests set status = 'accepted' where id = request.id;
  elsif request.status = 'rejected' then
    raise exception 'Собеседник отклонил приглашение.';
  elsif request.status = 'pending' and exists (
    select from public.team_chat_messages
    where conversation_id = new.conversation_id and author_id = new.author_id and deleted_at is null
      and created_at >= request.created_at
  ) then
    raise exception 'Собеседник ещё не принял приглашение.';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.id_of_other_half(p_id uuid)
 RETURNS uuid
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select (left(p_id::text, -1) || translate(right(p_id::text, 1), '0123456789abcdef', '1032547698badcfe'))::uuid;
$function$;

CREATE OR REPLACE FUNCTION public.invite_direct_chat(p_invite_code text)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  invited public.profiles;
  chat_id uuid;
  last_request public.direct_chat_requests;
  request_id uuid;
begin
  select * into invited from public.profiles where invite_code = upper(trim(p_invite_code));
  if not found then raise exception 'Пользователь с таким кодом не найден.'; end if;
  if invited.id = auth.uid() then raise exception 'Это ваш собственный код.'; end if;

  chat_id := (
    select id from public.team_conversations
    where kind = 'direct' and member_lo = least(invited.id, auth.uid()) and member_hi = greatest(invited.id, auth.uid())
  );
  if public.is_open_direct_chat(chat_id) then return chat_id; end if;
  if public.share_team_space(auth.uid(), invited.id) then
    return public.direct_conversation(auth.uid(), invited.id);
  end if;

  -- Two people may invite each other at the same moment: the second finds the request of the first.
  chat_id := public.direct_conversation(auth.uid(), invited.id);
  perform public.lock_conversation(chat_id);
  select * into last_request from public.direct_chat_requests
  where conversation_id = chat_id order by created_at desc limit 1;
  if last_request.status = 'accepted' or (last_request.status = 'pending' and last_request.from_id = auth.uid()) then
    return chat_id;
  end if;
  if last_request.status = 'pending' then return public.accept_direct_chat_request(last_request.id); end if;
  if invited.block_chat_invites then raise exception 'Этот человек не принимает приглашения в личный чат.'; end if;

  insert into public.direct_chat_requests (from_id, to_id, conversation_id)
  values (auth.uid(), invited.id, chat_id) returning id into request_id;
  perform public.notify_people(
    array[invited.id], 'chat_invite', 'chat_invite', request_id, null,
    public.shown_name(auth.uid()), 'Приглашает в личный чат', auth.uid()
  );
  return chat_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.invite_team_member(p_invite_code text, p_workspace_id uuid DEFAULT NULL::uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  space public.workspaces;
  invited public.profiles;
  present_status text;
  row_id uuid;
begin
  if p_workspace_id is null then
    select * into space from public.workspaces where owner_id = auth.uid() and type = 'team'
    order by purpose is not distinct from 'family' limit 1;
    if not found then raise exception 'Сначала создайте семью или команду в профиле.'; end if;
  else
    perform public.require_owner(p_workspace_id);
    select * into space from public.workspaces where id = p_workspace_id;
  end if;

  select * into invited from public.profiles where invite_code = upper(trim(p_invite_code));
  if not found then raise exception 'Человек с таким кодом не найден.'; end if;
  if invited.id = auth.uid() then raise exception 'Нельзя пригласить себя.'; end if;

  perform public.lock_memberships(invited.id);
  select status into present_status from public.team_members where workspace_id = space.id and member_id = invited.id;
  if present_status = 'active' then raise exception 'Этот человек уже в вашей команде.'; end if;
  if present_status = 'pending' then raise exception 'Приглашение ожидает ответа.'; end if;
  if present_status = 'applied' then
    raise exception 'Этот человек подал заявку. Примите её в списке заявок.';
  end if;
  if invited.block_team_invites then raise exception 'Этот человек запретил приглашения в команды.'; end if;
  perform public.check_membership_limit(invited.id);

  insert into public.team_members (workspace_id, member_id, status, invite_code)
  values (space.id, invited.id, 'pending', invited.invite_code) returning id into row_id;
  perform public.notify_people(
    array[invited.id], 'team_invite', 'team_invite', row_id, space.id,
    'Приглашение в пространство', format('«%s» ждёт вашего ответа', public.within_quotes(space.name)), auth.uid()
  );
  return row_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.is_chat_body(p_body text)
 RETURNS boolean
 LANGUAGE plpgsql
 IMMUTABLE
 SET search_path TO ''
AS $function$
declare
  body jsonb;
begin
  body := p_body;
  return coalesce(
    jsonb_typeof(body -> 'text') = 'string'
    and jsonb_typeof(body -> 'attachments') = 'array'
    and not jsonb_path_exists(body, '$.attachments[*] ? (@.type() != "object")'),
    false
  );
exception when data_exception then
  return false;
end
$function$;

CREATE OR REPLACE FUNCTION public.is_chat_declined(p_conversation_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select coalesce((
    select r.status = 'rejected' and r.from_id = auth.uid() and not public.share_team_space(r.from_id, r.to_id)
    from public.direct_chat_requests r
    where r.conversation_id = p_conversation_id order by r.created_at desc limit 1
  ), false)
$function$;

CREATE OR REPLACE FUNCTION public.is_chat_of_space(p_conversation_id uuid, p_workspace_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.team_conversations c
    where c.id = p_conversation_id and c.workspace_id is not distinct from p_workspace_id
  )
$function$;

CREATE OR REPLACE FUNCTION public.is_closed(p_status text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select p_status in ('done', 'blocked');
$function$;

CREATE OR REPLACE FUNCTION public.is_conversation_member(p_conversation_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.team_conversations c
    where c.id = p_conversation_id
      and (auth.uid() in (c.member_lo, c.member_hi) or (c.kind = 'team' and public.is_workspace_member(c.workspace_id)))
  )
$function$;

CREATE OR REPLACE FUNCTION public.is_direct_chat_member(p_conversation_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.team_conversations
    where id = p_conversation_id and kind = 'direct' and auth.uid() in (member_lo, member_hi)
  );
$function$;

CREATE OR REPLACE FUNCTION public.is_file_of_document(p_path text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.documents
    where file_url = p_path and file_url <> '' and (
      workspace_id = public.uuid_or_null(split_part(p_path, '/', 1))
      or workspace_id in (select public.member_workspaces())
    )
  );
$function$;

CREATE OR REPLACE FUNCTION public.is_line_for_owner(p_workspace_id uuid, p_user_id uuid, p_task_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select public.can_discuss_task(p_task_id) and exists (
    select from public.tasks t join public.workspaces w on w.id = t.workspace_id
    where t.id = p_task_id and w.id = p_workspace_id and w.owner_id = p_user_id
  )
$function$;

CREATE OR REPLACE FUNCTION public.is_money_record(p_entity_type text, p_entity_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select coalesce(
    case p_entity_type
      when 'asset' then (select kind <> 'goods' from public.assets where id = p_entity_id)
      when 'inventory_event' then (
        select coalesce(a.kind, e.deleted_item ->> 'kind', 'goods') <> 'goods'
        from public.inventory_events e left join public.assets a on a.id = e.asset_id where e.id = p_entity_id
      )
    end,
    (select is_money from public.deleted_records where entity_type = p_entity_type and entity_id = p_entity_id),
    false
  );
$function$;

CREATE OR REPLACE FUNCTION public.is_money_unit(p_unit text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select public.fold_text(trim(p_unit)) in (
    '₽', '$', '€', '£', '₸', '₴', 'руб', 'руб.', 'rub', 'rur',
    'usd', 'eur', 'kzt', 'byn', 'uah', 'amd', 'gel', 'uzs', 'kgs', 'azn', 'tjs', 'mdl', 'try', 'cny', 'gbp'
  );
$function$;

CREATE OR REPLACE FUNCTION public.is_name_of(p_user_id uuid, p_name text)
 RETURNS boolean
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  words constant text[] := regexp_split_to_array(trim(public.fold_text(p_name)), '\s+');
  person public.profiles;
  own text[];
begin
  if p_name = public.shown_name(p_user_id) then return true; end if;
  select * into person from public.profiles where id = p_user_id;
  if person.use_nickname and trim(person.nickname) <> '' then return false; end if;
  own := regexp_split_to_array(trim(public.fold_text(person.full_name)), '\s+');
  return coalesce(words[1] = any (own) and words[1] <> '' and not exists (
    select from unnest(words[2:]) as initial
    where initial !~ '^.[.]$' or left(initial, 1) not in (select left(word, 1) from unnest(own) as word)
  ), false);
end
$function$;

CREATE OR REPLACE FUNCTION public.is_name_of_assistant(p_name text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  with names as (
    select regexp_replace(
      normalize(translate(public.on_one_line(p_name), '™®©', ''), nfkc), '([[:lower:]])([[:upper:]])', '\1 \2', 'g'
    ) as name
  ),
  words as (
    select regexp_split_to_array(translate(
      regexp_replace(normalize(public.fold_text(name), nfkd), '[\u0300-\u036f]', '', 'g'),
      'дԁđðɖуυսᴜгрʀзᴢƶʐоοօσøɵ03', 'ddddduuuurrrzzzzoooooooz'
    ), '[^[:alpha:]]+') as list
    from names
  )
  select coalesce('duroz' = any (list) or array_to_string(list, '') in ('duroz', 'doroz'), false) from words
$function$;

CREATE OR REPLACE FUNCTION public.is_open_direct_chat(p_conversation_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (
    select from public.team_conversations c
    where c.id = p_conversation_id and c.kind = 'direct' and (
      coalesce((
        select r.status = 'accepted' from public.direct_chat_requests r
        where r.conversation_id = c.id order by r.created_at desc limit 1
      ), true)
      or public.share_team_space(c.member_lo, c.member_hi)
    )
  )
$function$;

CREATE OR REPLACE FUNCTION public.is_other_creator(p_new uuid, p_old uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select p_new is distinct from p_old and (p_new is not null or exists (select from auth.users where id = p_old));
$function$;

CREATE OR REPLACE FUNCTION public.is_reaction(p_text text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select length(p_text) <= 16 and p_text ~ (
    '^([0-9#*]\uFE0F?\u20E3|[\u00A9\u00AE\u200D\u203C-\u2BFF\u3030\u303D\u3297\u3299\uFE0F'
    || '\U0001F000-\U0001FAFF\U000E0020-\U000E007F])+$'
  );
$function$;

CREATE OR REPLACE FUNCTION public.is_space_path(p_path text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select p_path ~ '^(generated|[^/]+/(chat|files|generated|documents))/[^/]+$';
$function$;

CREATE OR REPLACE FUNCTION public.is_workspace_member(p_workspace_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select public.is_workspace_owner(p_workspace_id) or exists (
    select from public.team_members
    where workspace_id = p_workspace_id and member_id = auth.uid() and status = 'active'
  );
$function$;

CREATE OR REPLACE FUNCTION public.is_workspace_owner(p_workspace_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select exists (select from public.workspaces where id = p_workspace_id and owner_id = auth.uid());
$function$;

CREATE OR REPLACE FUNCTION public.items_named(p_workspace_id uuid, p_names text[])
 RETURNS TABLE(name text, asset_id uuid)
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  with goods as materialized (
    select id, public.fold_text(left(trim(a.name), 300)) as name from public.assets a
    where p_names <> '{}' and workspace_id = p_workspace_id and kind = 'goods' and not is_archived
  ),
  asked as materialized (
    select given.name, public.fold_text(left(given.name, 300)) as folded, stems.* from unnest(p_names) as given (name), lateral (
      select array_agg('%' || left(stem, 5) || '%') as likes, max(length(word)) as longest,
        -- «Кабель 10» is no «Кабель 16», and «клей» no «Наклейка».
        array_agg('\m' || regexp_replace(stem, '([^[:alnum:]])', '\\\1', 'g') || case when word ~ '[0-9]' then '\M' else '' end)
          as words
      from regexp_split_to_table(public.fold_text(left(given.name, 300)), '[[:space:][:punct:]«»]+') as word, lateral (
        select case when word ~ '[0-9]' then word else left(word, greatest(3, length(word) - 2)) end
      ) as cut (stem)
      where length(word) > 2 or word ~ '[0-9]'
    ) as stems
  ),
  same as materialized (
    select asked.name, array_agg(goods.id) as ids from asked join goods on goods.name = asked.folded group by 1
  )
  select same.name, ids[1] from same where cardinality(ids) = 1
  union all
  select alike.name, ids[1] from (
    -- Whoever names hundreds of materials that nobody has is refused for the first.
    select * from (
      -- Each word may be looked for in all goods, which takes long for a longer one than any language has.
      select *, sum(cardinality(likes)) over (rows unbounded preceding) as words_so_far from asked
      where longest <= 40 and asked.name not in (select same.name from same)
    ) as costly
    where words_so_far * (select sum(length(name)) from goods) < 2000000000 limit 100
  ) as unknown, lateral (
    -- The first comparison is far quicker, and leaves few for the second.
    select unknown.name, array_agg(id) as ids from goods
    where goods.name like all (unknown.likes) and goods.name ~ all (unknown.words)
  ) as alike
  where cardinality(ids) = 1;
$function$;

CREATE OR REPLACE FUNCTION public.join_halves()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  ids constant uuid[] := array(select id from new_rows where task_id is null);
  -- Both sides of a money operation arrive in one request.
  is_of_money constant boolean := cardinality(ids) = 2 and not exists (
    select from new_rows join public.assets a on a.id = asset_id where task_id is null and a.kind = 'goods'
  );
  other_ids constant uuid[] := case when is_of_money then array[ids[2], ids[1]]
    else array(select public.id_of_other_half(id) from unnest(ids) as id) end;
  typed_ids uuid[];
begin
  -- Most movements stand alone, and an update of no rows has its price too.
  if exists (select from public.inventory_events where id = any (other_ids)) then
    with halves as not materialized (
      select e.*, a.kind, public.movement_effect(e.event_type, 1) as direction
      from public.inventory_events e join public.assets a on a.id = e.asset_id
      where e.task_id is null and e.other_half_id is null
    ),
    joined as (
      select one.id, other.id as other_id, abs(other.quantity_change) as amount, one.kind,
        public.part_of_operation(one.kind, one.direction, other.kind, other.direction) as part
      from unnest(ids || other_ids, other_ids || ids) as pair (id, other_id)
      join halves one on one.id = pair.id join halves other on other.id = pair.other_id
      where other.workspace_id = one.workspace_id and other.user_id = one.user_id and other.asset_id <> one.asset_id
        and (abs(other.quantity_change) = abs(one.quantity_change) or other.direction = one.direction or one.kind = 'goods')
    )
    update public.inventory_events e set half_of = joined.part, other_half_id = joined.other_id,
      -- The first half may have been corrected while the second still waited on its device.
      quantity_change = case when joined.kind = 'goods' and e.id = any (ids) and joined.other_id <> all (ids) then joined.amount
        else e.quantity_change
      end
    from joined where e.id = joined.id and joined.part is not null;
  end if;

  typed_ids := array(
    select id from new_rows
    where task_id is null and public.fold_text(left(note, 50)) ~ '^\s*\[(перевод|погашение долга)\]'
  );
  if typed_ids <> '{}' then
    update public.inventory_events set note = note where id = any (typed_ids) and half_of is null;
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.joined_workspaces()
 RETURNS SETOF uuid
 LANGUAGE sql
 STABLE SECURITY DEFINER ROWS 5
 SET search_path TO ''
AS $function$
  select workspace_id from public.team_members where member_id = auth.uid();
$function$;

CREATE OR REPLACE FUNCTION public.keep_card_of_movement()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if tg_op = 'UPDATE' then return old; end if;
  if new.nonce = 'plain' and exists (
    select from public.team_chat_messages
    where movement_id = public.uuid_or_null(new.ciphertext::jsonb ->> 'opEventId')
      and conversation_id = new.conversation_id
  ) then
    return null;
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_correction()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  latest constant jsonb := old.corrections -> -1;
  today constant timestamptz := date_trunc('day', clock_timestamp(), 'Europe/Moscow');
  change numeric := new.quantity - old.quantity;
begin
  new.corrections := old.corrections;
  -- What a movement does to its item arrives from the movement's own trigger.
  if change = 0 or pg_trigger_depth() > 1 then return new; end if;
  if (latest ->> 'at')::timestamptz >= today then
    new.corrections := new.corrections - -1;
    change := change + (latest ->> 'change')::numeric;
  end if;
  if change <> 0 then
    new.corrections := new.corrections || jsonb_build_object('at', clock_timestamp(), 'change', change);
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_deleted_item()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  item constant jsonb := jsonb_build_object(
    'id', old.id, 'kind', old.kind, 'unit', left(old.unit, 100), 'category', left(old.category, 100)
  );
begin
  -- With its whole space gone, nobody reads of it any more.
  if not exists (select from public.workspaces where id = old.workspace_id) then return old; end if;
  insert into public.deleted_items as known values (old.id, old.workspace_id, to_jsonb(old))
  on conflict (id) do update set item = excluded.item, deleted_at = excluded.deleted_at
    where known.workspace_id = excluded.workspace_id;
  -- To find no movements is far quicker than to change none.
  if not exists (select from public.inventory_events where asset_id = old.id) then return old; end if;
  if public.pause_triggers() then
    update public.inventory_events set deleted_item = item, asset_id = null where asset_id = old.id;
    perform public.resume_triggers();
  else
    update public.inventory_events set deleted_item = item where asset_id = old.id;
  end if;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_filled_folder()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.lock_folders(new.workspace_id);
  if exists (select from public.documents where parent_id = new.id and not is_archived) then
    raise exception 'Сначала переместите содержимое папки.';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_how_membership_ended()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.ended_memberships (member_id, workspace_id, by_member)
  select person.id, space.id, person.id is not distinct from auth.uid()
  -- Neither is there any more when the membership goes with its space or its account.
  from auth.users person, public.workspaces space
  where person.id = old.member_id and space.id = old.workspace_id
  on conflict (member_id, workspace_id) do update set by_member = excluded.by_member;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_ids_apart()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if exists (
    select from new_rows n join public.deleted_records gone on gone.entity_type = tg_argv[0] and gone.entity_id = n.id
    where gone.workspace_id <> n.workspace_id
  ) then
    raise unique_violation using message = 'duplicate id: a deleted record of another space has it';
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_item_kind()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  debt constant text := 'Долг / Обязательство';
begin
  if coalesce(new.kind, '') = '' then new.kind := old.kind; end if;
  -- All other edits of a category come with an `asset_type`.
  if old.kind <> 'goods' and new.kind = old.kind and new.asset_type is not distinct from old.asset_type
    and new.category in ('Банк', 'Касса', 'Бюджет', 'Подотчет', debt)
    and (new.category = debt) is distinct from (old.category = debt)
  then
    new.kind := case when new.category = debt then 'debt' else 'account' end;
  end if;
  if new.kind <> old.kind and 'goods' in (new.kind, old.kind) then
    raise exception 'Товар не может стать счётом или долгом, а счёт и долг — товаром.';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_item_of_movement()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.deleted_item := case when tg_op = 'UPDATE' then old.deleted_item end;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_links()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.task_id := old.task_id;
  new.task_item_id := old.task_item_id;
  new.takes_back := old.takes_back;
  new.half_of := old.half_of;
  new.other_half_id := old.other_half_id;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_name_of_assistant()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not (public.is_name_of_assistant(new.full_name) or public.is_name_of_assistant(new.nickname)) then return new; end if;
  if tg_op = 'UPDATE' then raise exception 'Так зовут помощника. Назовите себя иначе.'; end if;
  -- An account may come with any name; its owner gives another one later.
  if public.is_name_of_assistant(new.full_name) then new.full_name := ''; end if;
  if public.is_name_of_assistant(new.nickname) then new.nickname := null; end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_newest_devices()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from public.push_tokens where user_id = new.user_id and token in (
    select token from public.push_tokens where user_id = new.user_id order by updated_at desc, token offset 20
  );
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_one_slang()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform pg_advisory_xact_lock(hashtextextended('slang ' || new.workspace_id, 0));
  update public.memory_events set description = new.description, is_archived = new.is_archived
  where workspace_id = new.workspace_id and title = 'doroz:jargon';
  if found then return null; end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_own_picture()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- A sign-up does not fail for its picture.
  if tg_op = 'UPDATE' and public.own_picture(new.avatar_url) is null then
    raise exception 'Загрузите картинку с устройства.';
  end if;
  new.avatar_url := public.own_picture(new.avatar_url);
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_reason(p_task tasks, p_reason text)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  note_title constant text := left('Не решено: ' || p_task.title, 80);
begin
  insert into public.comments (workspace_id, entity_type, entity_id, author_id, author_name, content, kind)
  values (p_task.workspace_id, 'task', p_task.id, auth.uid(), 'Исполнитель', p_reason, 'unresolved');
  if not public.has_adult_content(note_title || E'\n' || p_reason) then
    insert into public.memory_events (workspace_id, user_id, event_type, title, description, note)
    values (p_task.workspace_id, auth.uid(), 'card_note', note_title, p_reason, 'task:' || p_task.id);
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_to_own_words()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  sent jsonb;
  known jsonb;
  said jsonb;
  quote jsonb;
  caller uuid;
begin
  -- Refused by the access rules.
  if new.nonce <> 'plain' then return new; end if;
  sent := new.ciphertext;
  said := sent - array['reactions', 'opEventId', 'hockeyInvite', 'unavailable'];

  if tg_op = 'INSERT' then
    if not public.is_name_of(new.author_id, new.author_name) then
      new.author_name := public.shown_name(new.author_id);
    end if;
    if sent ? 'replyTo' then
      quote := public.true_quote(sent -> 'replyTo', new.conversation_id);
      said := case when quote is null then said - 'replyTo' else jsonb_set(said, '{replyTo}', quote) end;
    end if;
    if sent ? 'forwardFrom' then said := jsonb_set(said, '{forwardFrom}', public.true_origin(sent)); end if;
    if jsonb_typeof(sent -> 'callEvent') = 'object' then
      select caller_id into caller from public.dm_calls
      where id = new.call_event_id and conversation_id = new.conversation_id;
      said := jsonb_set(said, '{callEvent,callerId}', to_jsonb(coalesce(caller, new.author_id)));
    else
      new.call_event_id := null;
    end if;
  else
    known := case old.nonce when 'plain' then old.ciphertext else '{}' end;
    said := said - array['replyTo', 'forwardFrom', 'callEvent'] || (
      select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(known)
      where key = 'reactions' or (key in ('replyTo', 'forwardFrom') and sent ? key)
    );
    -- Whoever has read a message sees that it is another one now.
    new.edited_at := case when said = known then old.edited_at else now() end;
  end if;
  if said <> sent then new.ciphertext := said; end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.keep_version()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.document_versions (document_id, workspace_id, snapshot)
  values (
    old.id, old.workspace_id,
    jsonb_build_object(
      'title', old.title, 'subtitle', old.subtitle, 'content', old.content, 'format', old.format,
      'file_url', old.file_url, 'file_size', old.file_size
    )
  );
  -- Thousands of versions of a short one have room.
  if pg_column_size(old.content) > 10000 then perform public.thin_versions(old.id); end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.kind_from_words(p_name text, p_unit text, p_category text, p_description text, p_section text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select case
    when public.fold_text(p_name) ~
        '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|задолжен[а-я]*|выплат(а|ы|е|у|ой|ам|ами|ах)?)(?![а-яa-z0-9])'
      or public.fold_text(p_category) ~
        '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|обязательств[а-я]{0,3})(?![а-яa-z0-9])'
      or public.fold_text(p_description) ~
        '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|задолженность\s+перед)(?![а-яa-z0-9])'
      then 'debt'
    when public.is_money_unit(p_unit) or public.names_money(p_name) or public.names_money(p_section) then 'account'
    else 'goods'
  end;
$function$;

CREATE OR REPLACE FUNCTION public.last_day(p_month timestamp without time zone)
 RETURNS integer
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select extract(day from date_trunc('month', p_month) + interval '1 month - 1 day')::integer;
$function$;

CREATE OR REPLACE FUNCTION public.leave_work_to_others()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  delete from public.workspaces where owner_id = old.id;
  if public.pause_triggers() then
    delete from public.push_queue where notification_id in (select id from public.notifications where user_id = old.id);
    delete from public.notifications where user_id = old.id;
    delete from public.chat_messages where user_id = old.id;
    update public.notifications set actor_id = null where actor_id = old.id;
    update public.activity_log set user_id = null where user_id = old.id;
    update public.comments set author_id = null where author_id = old.id;
    update public.tasks set user_id = null where user_id = old.id;
    update public.inventory_events set user_id = null where user_id = old.id;
    update public.assets set user_id = null where user_id = old.id;
    perform public.resume_triggers();
  end if;
  return old;
end
$function$;

CREATE OR REPLACE PROCEDURE public.limit_text(IN p_table text, IN p_column text, IN p_size integer)
 LANGUAGE plpgsql
 SET search_path TO ''
AS $procedure$
begin
  execute format(
    'create trigger %I before insert on public.%I for each row
       when (pg_column_size(new.%I) > %s) execute function public.refuse_long_text()',
    'a_limit_new_' || p_column, p_table, p_column, p_size
  );
  execute format(
    'create trigger %I before update of %2$I on public.%3$I for each row
       when (pg_column_size(new.%2$I) > %4$s and new.%2$I is distinct from old.%2$I)
       execute function public.refuse_long_text()',
    'a_limit_' || p_column, p_column, p_table, p_size
  );
end
$procedure$;

CREATE OR REPLACE FUNCTION public.lines_given(p_task_ids uuid[], p_lines jsonb[])
 RETURNS TABLE(task_id uuid, id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, place integer, planned numeric)
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select task.id, line.id, line.asset_id, line.event_type, route.source_location, route.target_location, line.quantity,
    line.reason, line.place, sum(line.quantity) over (
      partition by task.id, line.asset_id, line.event_type, route.source_location, route.target_location order by line.place
    )
  from unnest(p_task_ids, p_lines) as task (id, lines), jsonb_to_recordset(task.lines) as line (
    id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text,
    place integer
  ), lateral (
    select trim(coalesce(line.source_location, '')), trim(coalesce(line.target_location, ''))
  ) as route (source_location, target_location)
  where line.asset_id is not null;
$function$;

CREATE OR REPLACE FUNCTION public.lines_kept(p_task_ids uuid[], p_lines jsonb[])
 RETURNS TABLE(task_id uuid, asset_id uuid, event_type text, source_location text, target_location text)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query select task_id, asset_id, event_type, source_location, target_location
  from public.settled_materials left join (
    select task_id, asset_id, event_type, source_location, target_location, max(planned) as planned
    from public.lines_given(p_task_ids, p_lines) group by 1, 2, 3, 4, 5
  ) as given using (task_id, asset_id, event_type, source_location, target_location)
  where task_id = any (p_task_ids)
  group by 1, 2, 3, 4, 5
  having sum(quantity) = coalesce(max(planned), 0);
end
$function$;

CREATE OR REPLACE FUNCTION public.lines_moved(p_task_ids uuid[])
 RETURNS TABLE(movement_id uuid, task_id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, asset_name text, created_at timestamp with time zone)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query
  with moved as (
    -- The item may be deleted since.
    select e.id, e.task_id, coalesce(public.moved_item(e.asset_id, e.deleted_item), e.task_item_id) as item, coalesce(returned, e.event_type) as type,
      trim(case when returned is null then e.source_location else e.target_location end) as source,
      trim(case when returned is null then e.target_location else e.source_location end) as target,
      returned is not null as is_return, abs(e.quantity_change) as quantity, e.asset_name, e.created_at
    from unnest(p_task_ids) as task (id), lateral (
      -- Each by its id alone: of several the planner may read all movements.
      select * from public.inventory_events where task_id = task.id offset 0
    ) as e, lateral (
      -- What somebody has corrected to go the same way again gives nothing back.
      select case when public.movement_effect(e.event_type, 1) = -public.movement_effect(e.takes_back, 1) then e.takes_back end
    ) as still (returned)
  ),
  compared as (
    select *, bool_and(is_return) over (partition by task_id, item, type, source, target) as is_elsewhere,
      first_value(source) over newest as last_source, first_value(target) over newest as last_target
    from moved window newest as (partition by task_id, item, type order by is_return, created_at desc)
  )
  -- Also when somebody has corrected its places, a return is one of what the task had moved.
  select id, task_id, item, type, case when is_elsewhere then last_source else source end,
    case when is_elsewhere then last_target else target end, case when is_return then -quantity else quantity end,
    asset_name, created_at
  from compared;
end
$function$;

CREATE OR REPLACE FUNCTION public.link_exported_records(c exchange_connections, p_items jsonb)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id)
  select workspace_id, c.provider, c.source, entity, id, id::text
  from public.exchange_records
  where workspace_id = c.workspace_id and entity = c.entity
    and id::text in (select item ->> 'id' from jsonb_array_elements(p_items) as item)
  on conflict do nothing;
$function$;

CREATE OR REPLACE FUNCTION public.links_of(c exchange_connections)
 RETURNS SETOF exchange_links
 LANGUAGE sql
 STABLE
AS $function$
  select * from public.exchange_links
  where workspace_id = c.workspace_id and provider = c.provider and source = c.source and entity = c.entity;
$function$;

CREATE OR REPLACE FUNCTION public.lock_conversation(p_conversation_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select from public.team_conversations where id = p_conversation_id for no key update;
$function$;

CREATE OR REPLACE FUNCTION public.lock_exchange(p_workspace_id uuid, p_source text)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select pg_advisory_xact_lock(hashtextextended('exchange:' || p_workspace_id || ':' || p_source, 0));
$function$;

CREATE OR REPLACE FUNCTION public.lock_folders(p_workspace_id uuid)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select pg_advisory_xact_lock(hashtextextended('folders ' || p_workspace_id, 0));
$function$;

CREATE OR REPLACE FUNCTION public.lock_items_of_operation()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform from public.assets
  where id in (old.asset_id, new.asset_id, (select asset_id from public.inventory_events where id = old.other_half_id))
  order by id for no key update;
  return coalesce(new, old);
end
$function$;

CREATE OR REPLACE FUNCTION public.lock_memberships(p_user_id uuid)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select pg_advisory_xact_lock(hashtextextended('memberships ' || p_user_id, 0));
$function$;

CREATE OR REPLACE FUNCTION public.lock_task(p_task_id uuid)
 RETURNS tasks
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  task public.tasks;
begin
  select * into task from public.tasks where id = p_task_id for update;
  if not found or not public.is_workspace_member(task.workspace_id) then
    raise exception 'Задача недоступна в этом пространстве.';
  end if;
  if task.is_archived then raise exception 'Задача в корзине.'; end if;
  perform public.adopt_single_assignee(task);
  select * into task from public.tasks where id = p_task_id;
  return task;
end
$function$;

CREATE OR REPLACE FUNCTION public.lock_task_to_edit(p_task_id uuid)
 RETURNS tasks
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
begin
  if not public.may_edit_tasks(task.workspace_id) then raise exception 'Недостаточно прав.'; end if;
  return task;
end
$function$;

CREATE OR REPLACE FUNCTION public.lock_vanishing_media(message team_chat_messages)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  insert into public.chat_locked_files (path, message_id)
  select path, message_id from public.own_chat_files(array[message.id]) where is_media
  on conflict do nothing;
$function$;

CREATE OR REPLACE FUNCTION public.log_activity(p_entity_type text, p_entity_id text DEFAULT NULL::text, p_action text DEFAULT ''::text, p_title text DEFAULT ''::text, p_details jsonb DEFAULT '{}'::jsonb, p_author_name text DEFAULT ''::text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  space_id constant uuid := public.space_of_record(p_entity_type, nullif(p_entity_id, ''), p_title, p_details);
begin
  if auth.uid() is null or (space_id is not null and not public.is_workspace_member(space_id)) then return; end if;
  insert into public.activity_log (workspace_id, entity_type, entity_id, action, title, details, user_id, author_name)
  values (
    space_id, p_entity_type, nullif(p_entity_id, ''), p_action, coalesce(p_title, ''),
    coalesce(p_details, '{}') || case
      when public.is_money_record(p_entity_type, public.uuid_or_null(p_entity_id)) then '{"kind": "finance"}'::jsonb
      else '{}'
    end,
    auth.uid(),
    coalesce(
      (select nullif(trim(full_name), '') from public.profiles where id = auth.uid()),
      (select email from auth.users where id = auth.uid()),
      ''
    )
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.log_dm_call_event(p_call_id uuid, p_conversation_id uuid, p_caller_id uuid, p_kind text, p_outcome text, p_started_at timestamp with time zone, p_duration_sec integer, p_device_id uuid DEFAULT NULL::uuid)
 RETURNS team_chat_messages
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  call_kind text := case p_kind when 'video' then 'video' else 'audio' end;
  call_outcome text := p_outcome;
  caller uuid;
  duration integer := greatest(coalesce(p_duration_sec, 0), 0);
  preview text := public.call_preview(call_kind, p_outcome, duration);
  state public.dm_calls;
  record public.team_chat_messages;
begin
  perform public.require_conversation(p_conversation_id);
  if p_call_id is null or preview is null or not exists (
    select from public.team_conversations
    where id = p_conversation_id and kind = 'direct' and p_caller_id in (member_lo, member_hi)
  ) then
    raise exception 'Звонок не записан: проверьте его данные.';
  end if;
  -- Nobody can have rung. A record in the name of who refused the chat would open it.
  if not public.is_open_direct_chat(p_conversation_id) then
    raise exception 'Собеседник ещё не принял приглашение.';
  end if;

  -- Pages that are being closed, and older ones, end a call with its record.
  select * into state from public.end_dm_call(p_call_id, p_device_id, p_outcome);
  if state.id is null and p_caller_id <> auth.uid() or state.conversation_id <> p_conversation_id then
    raise exception 'Звонок не записан: проверьте его данные.';
  end if;
  if state.id is not null then
    if state.ended_at is null then
      raise unique_violation using message = 'duplicate: the call goes on, and who holds it records it';
    end if;
    call_kind := state.kind;
    call_outcome := coalesce(state.outcome, p_outcome);
    preview := public.call_preview(call_kind, call_outcome, duration);
  end if;

  caller := coalesce(state.caller_id, p_caller_id);
  insert into public.team_chat_messages
    (conversation_id, author_id, author_name, ciphertext, nonce, notify_preview, call_event_id)
  values (
    p_conversation_id, caller, 'Участник',
    json_build_object('text', '', 'attachments', '[]'::json, 'callEvent', json_build_object(
      'id', p_call_id, 'kind', call_kind, 'outcome', call_outcome, 'callerId', caller,
      'startedAt', coalesce(state.started_at, p_started_at, now()), 'durationSec', duration
    )),
    'plain', preview, p_call_id
  )
  returning * into record;
  return record;
end
$function$;

CREATE OR REPLACE FUNCTION public.make_next_repeat(p_task_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  closed public.tasks;
  next_time record;
  next_id uuid;
begin
  select * into closed from public.tasks where id = p_task_id;
  if closed.due_date is null or closed.is_archived or coalesce(jsonb_typeof(closed.repeat_rule), '') <> 'object' then
    return;
  end if;
  -- A single repeat that was moved keeps its place in the series in `scheduled_due`.
  next_time := public.next_repeat_time(
    closed.repeat_rule, coalesce(public.time_or_null(closed.repeat_rule ->> 'scheduled_due'), closed.due_date)
  );
  if next_time.due is null then return; end if;

  insert into public.tasks (
    workspace_id, title, description, priority, estimated_hours, assignee_name, checklist, repeat_rule,
    due_date, repeat_source_id
  )
  values (
    closed.workspace_id,
    closed.title,
    public.remove_marks(public.remove_marks(closed.description, 'zv-fail'), 'doroz-hold'),
    closed.priority,
    closed.estimated_hours,
    closed.assignee_name,
    case when jsonb_typeof(closed.checklist) = 'array' then (
      select coalesce(jsonb_agg(item || '{"done": false}' order by place), '[]')
      from jsonb_array_elements(closed.checklist) with ordinality as items (item, place)
      where jsonb_typeof(item) = 'object'
    ) end,
    (closed.repeat_rule - 'scheduled_due')
      || case when next_time.month_day is null then '{}' else jsonb_build_object('month_day', next_time.month_day) end,
    next_time.due,
    closed.id
  )
  on conflict (repeat_source_id, workspace_id) do nothing returning id into next_id;
  if next_id is not null then perform public.hand_on_assignees(closed.id, next_id); end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.may_add_space_file(p_path text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select case
    when p_path ~ '^generated/[^/]+$' then true
    when split_part(p_path, '/', 2) = 'documents' then
      public.can_edit_workspace(space_id) and public.can_see_tab(space_id, 'documents')
    else public.is_workspace_member(space_id)
  end
  from public.uuid_or_null(split_part(p_path, '/', 1)) as space_id;
$function$;

CREATE OR REPLACE FUNCTION public.may_edit_tasks(p_workspace_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select public.can_edit_workspace(p_workspace_id) and public.can_see_tab(p_workspace_id, 'tasks');
$function$;

CREATE OR REPLACE FUNCTION public.may_keep_avatar(p_path text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select case
    when p_path ~ '^[^/]+/avatar[.][a-z0-9]+$' then split_part(p_path, '/', 1) = auth.uid()::text
    when p_path ~ '^ws/[^/]+/avatar[.][a-z0-9]+$' then exists (
      select from public.workspaces
      where id = public.uuid_or_null(split_part(p_path, '/', 2)) and type = 'team' and public.can_edit_workspace(id)
    )
    else false
  end;
$function$;

CREATE OR REPLACE FUNCTION public.may_read_space_file(p_path text)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select case
    when split_part(p_path, '/', 2) in ('chat', 'files') then public.is_workspace_member(space_id)
    else public.can_see_tab(space_id, 'documents') and (
      public.can_see_tab(space_id, 'analytics') or public.can_see_tab(space_id, 'resources')
      or not exists (
        select from public.documents
        where workspace_id = space_id and file_url = p_path and file_url <> '' and source_message like 'аналитика: %'
      )
    )
  end
  from public.uuid_or_null(split_part(p_path, '/', 1)) as space_id;
$function$;

CREATE OR REPLACE FUNCTION public.may_write_act(p_task_id uuid, p_workspace_id uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select public.may_edit_tasks(p_workspace_id) or exists (
    select from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid() and outcome = 'done'
  );
$function$;

CREATE OR REPLACE FUNCTION public.member_workspaces()
 RETURNS SETOF uuid
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER ROWS 5
 SET search_path TO ''
AS $function$
begin
  return query
    select id from public.workspaces where owner_id = auth.uid()
    union all
    select workspace_id from public.team_members where member_id = auth.uid() and status = 'active';
end
$function$;

CREATE OR REPLACE FUNCTION public.missing_movements(p_task_ids uuid[], p_lines jsonb[])
 RETURNS TABLE(task_id uuid, id uuid, asset_id uuid, event_type text, source_location text, target_location text, quantity numeric, reason text, takes_back text, place integer)
 LANGUAGE plpgsql
 STABLE ROWS 10
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query with kept as materialized (select * from public.lines_kept(p_task_ids, p_lines)),
  wanted as (
    select * from public.lines_given(p_task_ids, p_lines)
    where (task_id, asset_id, event_type, source_location, target_location) not in (select * from kept)
  ),
  -- Below zero where more was given back than taken.
  moved as (
    select now.task_id, now.asset_id, now.event_type, now.source_location, now.target_location, sum(now.quantity) as quantity
    from public.lines_moved(p_task_ids) as now left join public.settled_materials as before using (movement_id)
    where not exists (
      select from kept
      where (kept.task_id, kept.asset_id, kept.event_type, kept.source_location, kept.target_location)
        = (before.task_id, before.asset_id, before.event_type, before.source_location, before.target_location)
    )
    group by 1, 2, 3, 4, 5
  )
  -- What was moved counts for the first of two equal lines before it counts for the second.
  select w.task_id, coalesce((select gen_random_uuid() from public.inventory_events e where e.id = w.id), w.id),
    w.asset_id, w.event_type, w.source_location, w.target_location,
    w.planned - greatest(coalesce(m.quantity, 0), nullif(w.planned - w.quantity, 0)), w.reason, null, w.place
  from wanted w left join moved m using (task_id, asset_id, event_type, source_location, target_location)
  where w.planned > coalesce(m.quantity, 0)
  union all
  select m.task_id, gen_random_uuid(), m.asset_id,
    case when m.quantity < 0 then m.event_type else
      case sign(public.movement_effect(m.event_type, 1)) when -1 then 'returned' when 1 then 'issued' else m.event_type end
    end,
    case when m.quantity < 0 then m.source_location else m.target_location end,
    case when m.quantity < 0 then m.target_location else m.source_location end,
    abs(m.quantity - coalesce(max(w.planned), 0)), '', case when m.quantity > 0 then m.event_type end, -1
  from moved m left join wanted w using (task_id, asset_id, event_type, source_location, target_location)
  -- A deleted item takes nothing back, and an account to which somebody has moved the operation is none of the task's.
  where exists (select from public.assets a where a.id = m.asset_id and a.kind = 'goods')
  group by m.task_id, m.asset_id, m.event_type, m.source_location, m.target_location, m.quantity
  having m.quantity > coalesce(max(w.planned), 0) or m.quantity < 0 and count(w.planned) = 0;
end
$function$;

CREATE OR REPLACE FUNCTION public.move_section(p_section_id uuid, p_shown uuid[], p_step integer)
 RETURNS SETOF asset_sections
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  places uuid[];
  place integer;
begin
  perform from public.asset_sections where id = any (p_shown) order by id for no key update;
  places := array(
    select id from public.asset_sections where id = any (p_shown) order by sort_order, array_position(p_shown, id)
  );
  place := array_position(places, p_section_id) + p_step;
  if place is null then raise exception 'Раздел не обновился — проверьте имя.'; end if;
  if place between 1 and cardinality(places) then
    places := array_remove(places, p_section_id);
    places := places[:place - 1] || p_section_id || places[place:];
  end if;
  update public.asset_sections set sort_order = array_position(places, id) - 1
  where id = any (places) and sort_order <> array_position(places, id) - 1;
  return query select * from public.asset_sections where id = any (places);
end
$function$;

CREATE OR REPLACE FUNCTION public.moved_item(p_asset_id uuid, p_deleted_item jsonb)
 RETURNS uuid
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$ select coalesce(p_asset_id, (p_deleted_item ->> 'id')::uuid) $function$;

CREATE OR REPLACE FUNCTION public.moved_materials(p_task_id uuid)
 RETURNS TABLE(asset_id uuid, event_type text, source_location text, target_location text, asset_name text, quantity numeric)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  return query select asset_id, event_type, source_location, target_location,
    (array_agg(asset_name order by created_at desc))[1], sum(quantity)
  from public.lines_moved(array[p_task_id])
  group by asset_id, event_type, source_location, target_location
  having sum(quantity) > 0
  order by min(created_at), min(asset_name);
end
$function$;

CREATE OR REPLACE FUNCTION public.movement_effect(p_event_type text, p_quantity numeric)
 RETURNS numeric
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select case
    when public.fold_text(trim(p_event_type)) in (
      'received', 'incoming', 'check_in', 'returned', 'поступление', 'приход', 'приемка', 'возврат'
    ) then abs(p_quantity)
    when public.fold_text(trim(p_event_type)) in (
      'issued', 'written_off', 'consumed', 'выдача', 'списание', 'расход'
    ) then -abs(p_quantity)
    else 0
  end;
$function$;

CREATE OR REPLACE FUNCTION public.movement_label(p_event_type text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case p_event_type
    when 'received' then 'Приход' when 'incoming' then 'Приход' when 'check_in' then 'Приёмка'
    when 'returned' then 'Возврат' when 'issued' then 'Выдача' when 'consumed' then 'Расход'
    when 'transferred' then 'Перемещение' when 'written_off' then 'Списание' when 'audited' then 'Инвентаризация'
    else 'Движение'
  end;
$function$;

CREATE OR REPLACE FUNCTION public.my_chat_history()
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  return (
    select coalesce(jsonb_object_agg(c.id, coalesce(greatest(c.history_from, mine.cleared_at), '-infinity')), '{}')
    from public.team_conversations c
    left join public.chat_conversation_clears mine on mine.conversation_id = c.id and mine.user_id = auth.uid()
    where c.member_lo = auth.uid() or c.member_hi = auth.uid()
      or (c.kind = 'team' and c.workspace_id = any (array(select public.member_workspaces())))
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.my_conversations()
 RETURNS SETOF uuid
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  return query
    select c.id from public.team_conversations c
    where c.member_lo = auth.uid() or c.member_hi = auth.uid()
      or (c.kind = 'team' and c.workspace_id = any (array(select public.member_workspaces())));
end
$function$;

CREATE OR REPLACE FUNCTION public.my_dm_calls(p_call_id uuid DEFAULT NULL::uuid)
 RETURNS SETOF dm_calls
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.end_unanswered_calls();
  return query
    select * from public.dm_calls
    where id = p_call_id and auth.uid() in (caller_id, callee_id)
      or callee_id = auth.uid() and answered_at is null and ended_at is null
    order by started_at;
end
$function$;

CREATE OR REPLACE FUNCTION public.names_money(p_name text)
 RETURNS boolean
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select regexp_replace(
    translate(public.fold_text(p_name), E'\u00a0', ' '),
    '(^|[^а-яa-z0-9])для\s+([а-яa-z0-9-]+\s+)?([а-яa-z0-9]+-)?(кассы?|счет(а|ов)|денег|бюджет(а|ов))(?![а-яa-z0-9])',
    '', 'g'
  ) ~ '(^|[^а-яa-z0-9])((бюджет|счет|долг)(а|у|ом|е|ов|ам|ами|ах)?|бюджеты|долги|касс(а|ы|е|у|ой|ам|ами|ах)?|деньг(и|ам|ами|ах)|денег|задолжен[а-я]*)(?![а-яa-z0-9])';
$function$;

CREATE OR REPLACE FUNCTION public.new_code()
 RETURNS text
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select upper(left(replace(gen_random_uuid()::text, '-', ''), 8));
$function$;

CREATE OR REPLACE FUNCTION public.new_exchange_state(p_entity text)
 RETURNS jsonb
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select case p_entity
    when 'tasks' then '{"title": "", "description": "", "status": "todo", "priority": "normal", "due_date": null}'::jsonb
    else '{"name": "", "description": "", "unit": "шт", "quantity": 0}'
  end;
$function$;

CREATE OR REPLACE FUNCTION public.news_of_task(p_task_id uuid)
 RETURNS text
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task public.tasks;
  mine public.entity_assignees;
  failure public.entity_assignees;
  title text;
  reason text;
  materials text;
  remaining integer;
begin
  select * into task from public.tasks where id = p_task_id;
  select * into mine from public.entity_assignees where entity_id = p_task_id and user_id = auth.uid();
  select count(*) into remaining from public.entity_assignees
  where entity_id = p_task_id and status <> 'declined' and outcome is null;
  title := public.within_quotes(task.title);
  -- Whoever closes a task that others did not manage gives their reason.
  select * into failure from public.entity_assignees
  where entity_id = p_task_id and status <> 'declined' and outcome = 'failed'
  order by user_id = auth.uid() desc, outcome_at desc limit 1;
  reason := format(
    '«%s» (%s)', public.within_quotes(coalesce(nullif(trim(failure.outcome_note), ''), '—')),
    translate(public.shown_name(coalesce(failure.user_id, auth.uid())), '()', '[]')
  );

  if task.status = 'blocked' then return format('«%s» не выполнена: %s', title, reason); end if;
  if task.status = 'done' then
    select 'Ресурсы обновлены: ' || string_agg(
      format('%s × %s · %s', trim_scale(quantity), asset_name, public.movement_label(event_type)), E'\n'
    ) || '.' into materials
    from public.told_materials(p_task_id);
    if failure.user_id is null then return coalesce(materials, 'Задача завершена. Ресурсы без изменений.'); end if;
    return concat_ws('. ', format('«%s» завершена, но справились не все. Причина: %s', title, reason), materials);
  end if;
  return case
    when mine.outcome = 'done' then format('Результат по «%s» сохранён. Ждём ещё %s.', title, remaining)
    when mine.outcome = 'failed' then format('Не получилось выполнить «%s»: %s. Ждём ещё %s.', title, reason, remaining)
    when mine.status = 'accepted' then format('Принял «%s». Склад не трогала.', title)
  end;
end
$function$;

CREATE OR REPLACE FUNCTION public.next_repeat_time(p_rule jsonb, p_due timestamp with time zone, OUT due timestamp with time zone, OUT month_day integer)
 RETURNS record
 LANGUAGE plpgsql
 IMMUTABLE
 SET search_path TO ''
AS $function$
declare
  moscow constant interval := '3 hours';
  base constant timestamp := p_due at time zone moscow;
  step constant integer := case when p_rule ->> 'interval' ~ '^[0-9]{1,3}$' then (p_rule ->> 'interval')::integer end;
  wanted_day integer := case when p_rule ->> 'month_day' ~ '^[0-9]{1,2}$' then (p_rule ->> 'month_day')::integer end;
  month timestamp := date_trunc('month', base);
  next_time timestamp;
begin
  if step is null or step < 1 then return; end if;
  case p_rule ->> 'frequency'
    when 'daily' then next_time := base + step * interval '1 day';
    when 'weekly' then next_time := base + step * interval '7 days';
    when 'monthly' then
      if wanted_day is null or least(wanted_day, public.last_day(month)) <> extract(day from base) then
        wanted_day := extract(day from base);
      end if;
      month := month + step * interval '1 month';
      next_time := month + (least(wanted_day, public.last_day(month)) - 1) * interval '1 day' + base::time;
      month_day := wanted_day;
    else return;
  end case;
  if p_rule ->> 'until' ~ '^\d{4}-\d\d-\d\d$' and to_char(next_time, 'YYYY-MM-DD') > p_rule ->> 'until' then
    return;
  end if;
  due := next_time at time zone moscow;
end
$function$;

CREATE OR REPLACE FUNCTION public.notify_people(p_user_ids uuid[], p_type text, p_entity_type text, p_entity_id uuid, p_workspace_id uuid, p_title text, p_body text, p_actor_id uuid, p_created_at timestamp with time zone DEFAULT now())
 RETURNS uuid[]
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  is_chat constant boolean := p_type in ('direct_message', 'team_chat_message');
  addressees uuid[];
  notice_ids uuid[];
begin
  select array_agg(distinct person) into addressees
  from unnest(p_user_ids) as person
  where person is distinct from p_actor_id
    and exists (select from auth.users where id = person)
    and not (is_chat and exists (
      select from public.conversation_notification_mutes where user_id = person and conversation_id = p_entity_id
    ));
  if addressees is null then return '{}'; end if;

  if is_chat then
    update public.notifications set is_read = true
    where entity_id = p_entity_id and not is_read and type = p_type and user_id = any (addressees);
  end if;

  with written as (
    insert into public.notifications (
      user_id, type, entity_type, entity_id, workspace_id, title, body, created_at, actor_id
    )
    select person, p_type, p_entity_type, p_entity_id, p_workspace_id, coalesce(p_title, ''), coalesce(p_body, ''),
      p_created_at, p_actor_id
    from unnest(addressees) as person
    returning id
  )
  select array_agg(id) into notice_ids from written;
  return notice_ids;
end
$function$;

CREATE OR REPLACE FUNCTION public.notify_workspace_members(p_workspace_id uuid, p_type text, p_title text, p_body text, p_entity_type text DEFAULT ''::text, p_entity_id uuid DEFAULT NULL::uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  titles constant text[] := array[
    'Исполнитель отчитался', 'Исполнитель не справился', 'Все отчитались по задаче', 'Задача выполнена',
    'Задача завершена', 'Задача не выполнена'
  ];
  author constant text := public.shown_name(auth.uid());
  task public.tasks;
begin
  if p_type is null or p_type not in ('task', 'comment') then
    raise exception 'Так можно сообщать только о задачах.';
  end if;
  if p_entity_id is null then
    if not public.can_edit_workspace(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
    perform public.notify_people(
      array(select public.people_of(p_workspace_id)), 'task', 'task', null, p_workspace_id, author, p_body, auth.uid()
    );
    return;
  end if;

  select * into task from public.tasks where id = p_entity_id and workspace_id = p_workspace_id;
  if not found or not public.can_discuss_task(p_entity_id) then raise exception 'Недостаточно прав.'; end if;
  perform public.notify_people(
    public.readers_of_task(task), 'task', 'task', p_entity_id, p_workspace_id,
    case when p_type = 'comment' then 'Новый комментарий' when p_title = any (titles) then p_title else author end,
    coalesce(
      case p_type when 'task' then public.news_of_task(p_entity_id) end, format('%s: «%s»', author, task.title)
    ),
    auth.uid()
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.nudge_stale_assignments()
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  waiting record;
  reminded_id uuid;
  is_last boolean;
begin
  for waiting in
    with due as (
      select a.entity_id, a.user_id, t.title
      from public.entity_assignees a join public.tasks t on t.id = a.entity_id
      where a.workspace_id in (select public.member_workspaces())
        and a.status = 'pending' and a.escalated_at is null
        and a.assigned_at <= now() - interval '24 hours'
        and (
          a.nudged_at is null or a.nudged_at <= now() - interval '24 hours'
          or a.assigned_at <= now() - interval '72 hours'
        )
        and not t.is_archived and not public.is_closed(t.status)
      for update of a skip locked
    )
    update public.entity_assignees a
    set nudged_at = now(), escalated_at = case when a.assigned_at <= now() - interval '72 hours' then now() end
    from due where a.entity_id = due.entity_id and a.user_id = due.user_id
    returning a.*, due.title
  loop
    is_last := waiting.escalated_at is not null;
    reminded_id := case
      when not is_last then waiting.user_id
      else public.giver_of_task(waiting.workspace_id, nullif(waiting.assigned_by, waiting.user_id))
    end;
    -- Nobody who marks his notices read at this moment has to wait, or we for him.
    update public.notifications set is_read = true
    where id in (
      select id from public.notifications
      where entity_id = waiting.entity_id and user_id = reminded_id and not is_read
      for no key update skip locked
    );
    perform public.notify_people(
      array[reminded_id],
      case when is_last then 'assignment_escalation' else 'assignment_nudge' end,
      'task', waiting.entity_id, waiting.workspace_id,
      case when is_last then 'Нет ответа на назначение' else 'Ответьте на назначение' end,
      case
        when is_last then format('%s: «%s»', public.shown_name(waiting.user_id), waiting.title)
        else waiting.title
      end,
      case when is_last then waiting.user_id end
    );
  end loop;
end
$function$;

CREATE OR REPLACE FUNCTION public.offer_exchange_records(p_connection_id uuid, p_lease timestamp with time zone, p_known_ids text[])
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  c public.exchange_connections;
begin
  select * into c from public.exchange_connections where id = p_connection_id and enabled and lease_until = p_lease;
  if not found then return false; end if;
  if c.direction = 'in' then return true; end if;
  perform public.lock_exchange(c.workspace_id, c.source);
  perform public.check_exchange_size(c.workspace_id, c.entity);
  insert into public.exchange_links as link (workspace_id, provider, source, entity, record_id, outbox)
  select workspace_id, c.provider, c.source, c.entity, id, public.exchange_write(c, id, state, state)
  from public.exchange_records where workspace_id = c.workspace_id and entity = c.entity
  on conflict (workspace_id, provider, source, entity, record_id) do update set outbox = excluded.outbox
  where link.outbox is null and link.remote_version is null
    and coalesce(link.external_id, link.record_id::text) = link.record_id::text
    and link.record_id::text <> all (p_known_ids)
    and public.exchange_origin(c, link.record_id) <> all (p_known_ids);
  return true;
end
$function$;

CREATE OR REPLACE FUNCTION public.on_one_line(p_text text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select regexp_replace(
    regexp_replace(
      p_text, '[\u00ad\u034f\u061c\u115f\u1160\u180b-\u180f\u200b\u200e\u200f\u202a-\u202e\u2060-\u206f\u2800\u3164\ufeff\uffa0\ufff9-\ufffb]+',
      '', 'g'
    ),
    '[\u0001-\u001f\u007f-\u009f\u2028\u2029]+', ' ', 'g'
  );
$function$;

CREATE OR REPLACE FUNCTION public.open_or_create_direct_chat(p_other uuid)
 RETURNS uuid
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  existing uuid;
begin
  if p_other is null or p_other = auth.uid() then raise exception 'Чат с самим собой открыть нельзя.'; end if;
  select id into existing from public.team_conversations
  where kind = 'direct' and member_lo = least(p_other, auth.uid()) and member_hi = greatest(p_other, auth.uid());
  if found then return existing; end if;
  if not public.share_team_space(auth.uid(), p_other) then
    raise exception 'Общего пространства с этим человеком пока нет.';
  end if;
  return public.direct_conversation(auth.uid(), p_other);
end
$function$;

CREATE OR REPLACE FUNCTION public.own_chat_files(p_message_ids uuid[])
 RETURNS TABLE(message_id uuid, path text, is_media boolean)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
 SET enable_sort TO 'off'
 SET enable_incremental_sort TO 'off'
AS $function$
  with stored as materialized (
    select m.conversation_id, file ->> 'path' as path, (array_agg(m.id))[1] as message_id, bool_or(
      file ->> 'type' like any (array['image/%', 'video/%']) or lower(file ->> 'name') like '%videonote%'
    ) as is_media
    from public.team_chat_messages m, jsonb_array_elements(
      case when m.nonce = 'plain' and m.ciphertext like '%team-chat/%' then m.ciphertext::jsonb -> 'attachments' else '[]' end
    ) as file
    where m.id = any (p_message_ids) and m.author_id::text = (
      select owner_id from storage.objects where bucket_id = 'chat-attachments' and name = file ->> 'path'
    )
    group by 1, 2
  )
  select message_id, path, is_media from stored where public.conversation_of_file(path) = conversation_id;
$function$;

CREATE OR REPLACE FUNCTION public.own_picture(p_address text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select coalesce(
    substring(p_address from '/storage/v1/object/public/avatars/[^#\s]+$'),
    substring(p_address from '^https://[a-z0-9-]+[.]googleusercontent[.]com/[^#\s]+$')
  );
$function$;

CREATE OR REPLACE FUNCTION public.pace_calls()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  of_minute integer;
  of_hour integer;
begin
  perform pg_advisory_xact_lock(hashtextextended(concat_ws('|', 'call', new.user_id, new.entity_id), 0));
  select count(*) filter (where created_at > clock_timestamp() - interval '1 minute'), count(*) into of_minute, of_hour
  from public.notifications
  where user_id = new.user_id and is_read in (true, false) and created_at > clock_timestamp() - interval '1 hour'
    and entity_id = new.entity_id and type = 'dm_call';
  if of_minute >= 5 or of_hour >= 20 then
    raise exception 'Вы звоните этому человеку слишком часто. Подождите немного.';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.pace_memberships()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if new.status = 'active' then
    delete from public.askings
    where (asker_id, asked_id) in ((new.workspace_id, new.member_id), (new.member_id, new.workspace_id));
  elsif new.status = 'applied' then perform public.ask_once_more(new.member_id, new.workspace_id);
  else perform public.ask_once_more(new.workspace_id, new.member_id);
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.pace_requests_to_talk()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if tg_op = 'INSERT' then perform public.ask_once_more(new.from_id, new.to_id);
  else delete from public.askings where asker_id = new.from_id and asked_id = new.to_id;
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.part_of_operation(p_kind text, p_direction numeric, p_other_kind text, p_other_direction numeric)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select case
    when p_direction = -1 and p_other_direction = -1 then
      case when p_kind = 'account' and p_other_kind = 'debt' then 'payment'
        when p_kind = 'debt' and p_other_kind = 'account' then 'reduction' end
    when p_direction * p_other_direction = -1 and p_kind = p_other_kind then
      case p_kind when 'account' then 'transfer' when 'goods' then 'relocation' end
  end;
$function$;

CREATE OR REPLACE FUNCTION public.pause_triggers()
 RETURNS boolean
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if not (select rolsuper from pg_catalog.pg_roles where rolname = current_user) then return false; end if;
  perform set_config('session_replication_role', 'replica', true);
  return true;
end
$function$;

CREATE OR REPLACE FUNCTION public.people_of(p_workspace_id uuid, VARIADIC p_tabs text[] DEFAULT '{}'::text[])
 RETURNS SETOF uuid
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select owner_id from public.workspaces where id = p_workspace_id
  union all
  select member_id from public.team_members
  where workspace_id = p_workspace_id and status = 'active'
    and (p_tabs = '{}' or visible_tabs is null or visible_tabs && p_tabs);
$function$;

CREATE OR REPLACE FUNCTION public.place_item(p_asset_id uuid, p_ids uuid[], p_section_id uuid DEFAULT NULL::uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  -- In the order in which movements lock them.
  perform from public.assets where id = any (p_ids) order by id for no key update;
  update public.assets set section_id = p_section_id where id = p_asset_id;
  if not found then raise exception 'Ресурс не обновился — проверьте id или права.'; end if;
  update public.assets a set sort_order = place.number - 1
  from unnest(p_ids) with ordinality as place (id, number)
  where a.id = place.id and a.section_id is not distinct from p_section_id and a.sort_order <> place.number - 1;
end
$function$;

CREATE OR REPLACE FUNCTION public.plan_exchange_import(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_rows jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  plan jsonb[] := '{}';
  seen text[] := '{}';
  given jsonb;
  sent jsonb;
  their_id text;
  our_id uuid;
  link public.exchange_links;
  ours jsonb;
  changes record;
  step jsonb;
begin
  if jsonb_typeof(p_rows) is distinct from 'array' or p_rows = '[]' then raise exception 'В файле нет записей.'; end if;
  if jsonb_array_length(p_rows) > 500 then raise exception 'В одном файле допускается до 500 записей.'; end if;

  for given in select jsonb_array_elements(p_rows) loop
    begin
      their_id := public.exchange_text(given ->> 'external_id');
      if their_id = '' then raise exception 'ID и название обязательны.'; end if;
      if length(their_id) > 200 then raise exception 'слишком длинное значение.'; end if;
      our_id := public.uuid_or_null(their_id);
      -- An earlier export may have named the record by our own id, before a connection learnt theirs.
      select * into link from public.exchange_links
      where (workspace_id, provider, source, entity) = (p_workspace_id, p_provider, p_source, p_entity)
        and (external_id = their_id or record_id = our_id)
      order by external_id = their_id desc nulls last limit 1;
      if coalesce(link.id::text, their_id) = any (seen) then raise exception 'внешний ID повторяется.'; end if;
      seen := seen || coalesce(link.id::text, their_id);

      -- Our own export, loaded under another name of the base, holds no new records. What differs in it is a conflict.
      link.record_id := coalesce(link.record_id, our_id);
      ours := public.hold_exchange_record(p_workspace_id, p_entity, link.record_id);
      sent := public.checked_exchange_fields(p_entity, given, coalesce(link.file_state, link.local_state, ours));
    exception when raise_exception then
      raise exception 'Строка %: %', cardinality(plan) + 2, sqlerrm;
    end;
    sent := public.with_highest_priority(p_provider, sent, ours, coalesce(link.file_state, link.remote_state));
    if ours is null then
      step := jsonb_build_object(
        'action', case when link.id is null then 'create' else 'conflict' end,
        'after', public.new_exchange_state(p_entity) || sent
      );
    else
      changes := public.exchange_changes(
        ours, coalesce(link.file_state, link.local_state), sent, coalesce(link.file_state, link.remote_state)
      );
      step := jsonb_build_object(
        'action', case when changes.theirs = '{}' then 'unchanged' when changes.ours = '{}' then 'update' else 'conflict' end,
        'after', ours || changes.theirs,
        'change', changes.theirs,
        'file_state', coalesce(link.file_state, link.local_state, ours) || changes.agreed || changes.theirs
      );
    end if;
    plan := plan || (step || jsonb_build_object('external_id', their_id, 'before', ours, 'record_id', link.record_id));
  end loop;
  return to_jsonb(plan);
end
$function$;

CREATE OR REPLACE FUNCTION public.planned_materials(p_task tasks)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
declare
  kept jsonb;
begin
  begin
    kept := (regexp_match(p_task.description, '<!--zv:(.*?)-->'))[1]::jsonb;
  exception when others then return '[]';
  end;
  if kept is null then return '[]'; end if;
  kept := case
    when jsonb_typeof(kept) = 'array' then kept
    when jsonb_typeof(kept -> 'lines') = 'array' then kept -> 'lines'
    else jsonb_build_array(kept)
  end;
  return (
    with lines as materialized (
      select place, line.*, coalesce(
        -- By its id alone: in a newly imported stock the planner would read the whole space for each line.
        (select case when workspace_id = p_task.workspace_id then id end from public.assets where id = line.item_id),
        (select asset_id from public.settled_materials where task_id = p_task.id and asset_id = line.item_id limit 1)
      ) as known_id
      from jsonb_array_elements(kept) with ordinality as entries (entry, place), lateral (
        select public.uuid_or_null(entry ->> 'id'), trim(entry ->> 'n'), trim(coalesce(entry ->> 's', '')),
          trim(coalesce(entry ->> 't', '')), trim(coalesce(entry ->> 'r', '')),
          case when entry ->> 'op' in ('received', 'written_off', 'transferred') then entry ->> 'op' else 'issued' end,
          case when entry ->> 'qty' ~ '^[0-9]{1,15}([.][0-9]{1,15})?$' then (entry ->> 'qty')::numeric end
      ) as line (item_id, name, source, target, reason, op, quantity)
      where line.quantity > 0 and line.name <> ''
        -- Read from the task's words and never confirmed.
        and (line.item_id is not null or line.source <> '' or line.target <> '')
    )
    select coalesce(jsonb_agg(jsonb_build_object(
      'id', gen_random_uuid(), 'place', place, 'asset_id', coalesce(known_id, named.asset_id), 'asset_name', name,
      'event_type', op, 'quantity', quantity, 'source_location', source, 'target_location', target, 'reason', reason,
      'lacks_route', lower(source) = lower(target) or (source = '' and op <> 'received')
        or (target = '' and op <> 'written_off') or (reason = '' and op = 'written_off')
    ) order by place), '[]')
    from lines left join (
      select found.* from (select array_agg(distinct name) as names from lines where known_id is null) as unknown,
        lateral public.items_named(p_task.workspace_id, names) as found
      where names is not null
    ) as named using (name)
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.post_card_of_movement()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  card constant text := public.card_of_movement(new);
  chat_id uuid;
begin
  if card is null or not exists (select from public.workspaces where id = new.workspace_id and type = 'team') then
    return null;
  end if;
  insert into public.team_conversations (kind, workspace_id) values ('team', new.workspace_id) on conflict do nothing;
  select id into chat_id from public.team_conversations where workspace_id = new.workspace_id and kind = 'team';
  insert into public.team_chat_messages
    (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, movement_id)
  values (
    chat_id, new.workspace_id, new.user_id, public.shown_name(new.user_id), public.body_of_card(card, new.id), 'plain',
    new.id
  )
  on conflict do nothing;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.progress_of_assignees(p_task_id uuid)
 RETURNS jsonb
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select jsonb_build_object(
    'state', case
      when t.status = 'done' then 'done'
      when t.status = 'blocked' then 'failed'
      when live.total > 0 and live.total = live.reported then 'ready'
      else 'waiting'
    end,
    'status', t.status,
    'closed', public.is_closed(t.status),
    'needs_finalize', not public.is_closed(t.status) and live.total > 0 and live.total = live.reported,
    'total', live.total,
    'reported', live.reported,
    'remaining', live.total - live.reported,
    'done', live.done,
    'failed', live.reported - live.done
  )
  from public.tasks t, (
    select count(*) as total, count(outcome) as reported, count(*) filter (where outcome = 'done') as done
    from public.entity_assignees where entity_id = p_task_id and status <> 'declined'
  ) as live
  where t.id = p_task_id;
$function$;

CREATE OR REPLACE FUNCTION public.queue_pushes()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  insert into public.push_queue (notification_id)
  select id from new_notices n where exists (select from public.push_tokens where user_id = n.user_id);
  if found then perform public.wake_job('push'); end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.quoted_message(p_nonce text, p_body text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case when p_nonce = 'plain' then p_body::jsonb #>> '{replyTo,id}' end;
$function$;

CREATE OR REPLACE FUNCTION public.readable_message(p_message_id text)
 RETURNS team_chat_messages
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select m from public.team_chat_messages m
  where m.id = public.uuid_or_null(p_message_id)
    and m.created_at > (public.my_chat_history() ->> m.conversation_id::text)::timestamptz;
$function$;

CREATE OR REPLACE FUNCTION public.readers_of_task(p_task tasks)
 RETURNS uuid[]
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select array(
    select public.people_of(p_task.workspace_id, 'tasks')
    union
    select user_id from public.entity_assignees
    where entity_id = p_task.id and user_id in (select public.people_of(p_task.workspace_id))
  );
$function$;

CREATE OR REPLACE FUNCTION public.reconcile_exchange(p_connection_id uuid, p_lease timestamp with time zone, p_items jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  c public.exchange_connections;
  item jsonb;
  imported integer := 0;
  conflicts text[] := '{}';
begin
  select * into c from public.exchange_connections where id = p_connection_id and enabled and lease_until = p_lease;
  if not found then return null; end if;
  perform public.lock_exchange(c.workspace_id, c.source);
  if c.direction = 'in' then
    update public.exchange_links set outbox = null where id in (select id from public.links_of(c) where outbox is not null);
  end if;

  perform public.link_exported_records(c, p_items);
  for item in select jsonb_array_elements(p_items) loop
    -- The next cycle takes the others.
    exit when clock_timestamp() > statement_timestamp() + interval '3 seconds';
    begin
      if public.reconcile_exchange_item(c, item) then imported := imported + 1; end if;
    exception when raise_exception then
      conflicts := conflicts || format(
        '«%s»: %s', left(coalesce(nullif(public.exchange_title(item -> 'data'), ''), item ->> 'id'), 100), sqlerrm
      );
    end;
  end loop;
  return jsonb_build_object('imported', imported, 'conflicts', conflicts);
end
$function$;

CREATE OR REPLACE FUNCTION public.reconcile_exchange_item(c exchange_connections, p_item jsonb)
 RETURNS boolean
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  link public.exchange_links := public.find_exchange_link(c, p_item);
  theirs jsonb;
  ours jsonb;
  changes record;
  taken jsonb;
begin
  if link.outbox is not null or (link.id is null and c.direction = 'out') then return false; end if;
  theirs := public.checked_exchange_fields(c.entity, p_item -> 'data');

  if link.id is null then
    ours := public.new_exchange_state(c.entity) || theirs;
    insert into public.exchange_links (
      workspace_id, provider, source, entity, record_id, external_id, local_state, remote_state, remote_version
    )
    values (
      c.workspace_id, c.provider, c.source, c.entity,
      public.create_exchange_record(c.workspace_id, c.entity, ours, c.source, c.created_by),
      p_item ->> 'id', ours, theirs, p_item ->> 'version'
    );
    return true;
  end if;

  link.local_state := coalesce(link.local_state, link.file_state, '{}');
  -- Unknown since the migration below: at the version that our last write left, it is what they have now.
  link.remote_state := case
    when link.remote_state is null and link.remote_version = p_item ->> 'version' then theirs
    else coalesce(link.remote_state, link.local_state)
  end;
  ours := public.hold_exchange_record(c.workspace_id, c.entity, link.record_id);
  if ours is null then
    if c.direction = 'out' or public.differing_fields(theirs, link.remote_state) = '{}' then return false; end if;
    raise exception 'изменена во внешней системе, а здесь удалена.';
  end if;

  theirs := public.with_highest_priority(c.provider, theirs, ours, link.remote_state);
  changes := public.exchange_changes(ours, link.local_state, theirs, link.remote_state);
  if changes.ours <> '{}' and changes.theirs <> '{}' then
    raise exception 'изменена с обеих сторон (%). Приведите данные к одному виду в обеих системах.',
      public.exchange_field_names(changes.ours || changes.theirs);
  end if;
  taken := case when c.direction = 'out' then '{}' else changes.theirs end;
  if taken <> '{}' then perform public.change_exchange_record(c.entity, link.record_id, taken, c.source, c.created_by); end if;
  update public.exchange_links set
    external_id = p_item ->> 'id',
    remote_version = p_item ->> 'version',
    local_state = link.local_state || changes.agreed || taken,
    remote_state = link.remote_state || changes.agreed || taken,
    outbox = case when changes.ours <> '{}' and c.direction <> 'in' then
      public.exchange_write(c, link.record_id, ours, changes.ours, p_item || jsonb_build_object('data', theirs))
    end
  where id = link.id;
  return taken <> '{}';
end
$function$;

CREATE OR REPLACE FUNCTION public.refuse_given_up_code()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if exists (select from public.given_up_codes where code = new.invite_code) then
    raise unique_violation using message = 'duplicate invite code';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.refuse_long_text()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  raise exception 'Текст слишком длинный. Сократите его или приложите файлом.';
end
$function$;

CREATE OR REPLACE FUNCTION public.refuse_name_of_assistant()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if public.is_name_of_assistant(new.name) and (tg_op = 'INSERT' or new.name <> old.name) then
    raise exception 'Так зовут помощника. Назовите пространство иначе.';
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.refuse_new_origin()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  raise exception 'Нельзя изменять принадлежность карточки.';
end
$function$;

CREATE OR REPLACE FUNCTION public.refuse_status()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  raise exception 'Неизвестный статус задачи.';
end
$function$;

CREATE OR REPLACE FUNCTION public.reject_direct_chat_request(p_request_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  request public.direct_chat_requests;
begin
  perform public.lock_conversation(conversation_id) from public.direct_chat_requests where id = p_request_id;
  update public.direct_chat_requests set status = 'rejected'
  where id = p_request_id and to_id = auth.uid() and status <> 'accepted' returning * into request;
  if not found then raise exception 'Приглашение больше не действует.'; end if;
  perform public.vudo_entity_notifications_read(p_request_id);
  perform public.vudo_conversation_read(request.conversation_id, null);
  insert into public.chat_conversation_clears (user_id, conversation_id, inbox_hidden)
  values (auth.uid(), request.conversation_id, true)
  on conflict (user_id, conversation_id) do update set inbox_hidden = true;
end
$function$;

CREATE OR REPLACE FUNCTION public.reject_team_invite(p_invite_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  delete from public.team_members
  where p_invite_id in (id, workspace_id) and member_id = auth.uid() and status = 'pending';
$function$;

CREATE OR REPLACE FUNCTION public.release_absent(p_task_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  delete from public.entity_assignees a using public.tasks t
  where t.id = p_task_id and a.entity_id = t.id and a.outcome is null
    and a.user_id not in (select public.people_of(t.workspace_id));
  update public.tasks t set assignee_id = null
  where id = p_task_id and assignee_id not in (select public.people_of(t.workspace_id))
    and not exists (select from public.entity_assignees where entity_id = t.id);
$function$;

CREATE OR REPLACE FUNCTION public.release_assignee(p_workspace_id uuid, p_user_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select from public.tasks
  where workspace_id = p_workspace_id and (
    assignee_id = p_user_id
    or id in (select entity_id from public.entity_assignees where user_id = p_user_id)
  )
  order by id for update;
  delete from public.entity_assignees a using public.tasks t
  where a.workspace_id = p_workspace_id and a.user_id = p_user_id and a.outcome is null
    and t.id = a.entity_id and not public.is_closed(t.status);
  update public.tasks set assignee_id = null
  where workspace_id = p_workspace_id and assignee_id = p_user_id and not public.is_closed(status)
    and not exists (select from public.entity_assignees where entity_id = tasks.id);
$function$;

CREATE OR REPLACE FUNCTION public.remember_deleted()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  -- With its whole space gone, nobody reads the history any more.
  if not exists (select from public.workspaces where id = old.workspace_id) then return old; end if;
  insert into public.deleted_records as known (entity_type, entity_id, workspace_id, is_money)
  values (tg_argv[0], old.id, old.workspace_id, public.is_money_record(tg_argv[0], old.id))
  on conflict (entity_type, entity_id) do update
    set is_money = excluded.is_money, deleted_at = now() where known.workspace_id = excluded.workspace_id;
  return old;
end
$function$;

CREATE OR REPLACE FUNCTION public.remove_chat_files(p_message_ids uuid[])
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  with files as materialized (select * from public.own_chat_files(p_message_ids)),
  removed as (
    insert into public.file_removals (bucket, prefix) select 'chat-attachments', path from files
  )
  insert into public.chat_locked_files (path, message_id) select path, message_id from files
  on conflict (path) do update set message_id = excluded.message_id;
$function$;

CREATE OR REPLACE FUNCTION public.remove_files_now()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if exists (select from removals) then perform public.wake_job('files'); end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.remove_marks(p_description text, p_kind text)
 RETURNS text
 LANGUAGE plpgsql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
declare
  opening constant text := '<!--' || p_kind || ':';
  pieces text[];
begin
  if position(p_kind in p_description) = 0 then return p_description; end if;
  if p_kind = 'doroz-hold' then
    pieces := string_to_array(p_description, 'doroz-hold:');
    return pieces[1] || array_to_string(array(
      select case when length(piece) >= 36 then substr(piece, 37) else 'doroz-hold:' || piece end
      from unnest(pieces[2:]) as piece
    ), '');
  end if;
  -- What follows the last end is no mark.
  pieces := string_to_array(p_description, '-->');
  return array_to_string(array(
    select case when position(opening in piece) > 0 then split_part(piece, opening, 1) else piece || '-->' end
    from unnest(trim_array(pieces, 1)) as piece
  ), '') || pieces[cardinality(pieces)];
end
$function$;

CREATE OR REPLACE FUNCTION public.remove_team_member(p_row_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  space_id uuid;
begin
  select workspace_id into space_id from public.team_members where id = p_row_id;
  if not found then return; end if;
  perform public.require_owner(space_id);
  delete from public.team_members where id = p_row_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.renew_card_of_movement()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  corrector constant uuid := coalesce(auth.uid(), new.user_id);
  card text;
begin
  if not exists (select from public.team_chat_messages where movement_id = new.id) then return null; end if;
  card := public.card_of_movement(new);
  if card is null then return null; end if;
  update public.team_chat_messages
  set ciphertext = public.body_of_card(card, new.id), edited_at = now(), author_id = corrector,
    author_name = public.shown_name(corrector)
  where movement_id = new.id and case nonce when 'plain' then ciphertext::jsonb ->> 'text' end <> card;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.replace_visible_description(p_description text, p_text text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  with pieces as (
    select piece, place, place < count(*) over () as is_closed
    from unnest(string_to_array(coalesce(p_description, ''), '-->')) with ordinality as split (piece, place)
  )
  select p_text || coalesce(string_agg(mark[1] || case when mark[1] like '<!--%' then '-->' else '' end, '' order by place, nth), '')
  from pieces, regexp_matches(
    piece, case when is_closed then '<!--(?:zv|ztc:1|zv-fail):.*|doroz-hold:.{36}' else 'doroz-hold:.{36}' end, 'g'
  ) with ordinality as marks (mark, nth);
$function$;

CREATE OR REPLACE FUNCTION public.report_assignee_outcome(p_task_id uuid, p_outcome text, p_reason text)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  assignment public.entity_assignees;
begin
  select * into assignment from public.entity_assignees where entity_id = task.id and user_id = auth.uid();
  if assignment.status is distinct from 'accepted' then
    raise exception 'Отчитаться может только принявший исполнитель';
  end if;
  -- The first answer may have got lost on its way back.
  if assignment.outcome = p_outcome then return public.task_progress(task.id); end if;
  if assignment.outcome is not null then raise exception 'Вы уже отчитались по этой задаче.'; end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;
  if p_outcome is null or p_outcome not in ('done', 'failed') then
    raise exception 'Итог бывает «выполнено» или «не получилось».';
  end if;
  if length(p_reason) > 200 then raise exception 'Причина: не больше 200 символов.'; end if;

  update public.entity_assignees set outcome = p_outcome, outcome_note = coalesce(p_reason, ''), outcome_at = now()
  where entity_id = task.id and user_id = auth.uid();
  return public.task_progress(task.id);
end
$function$;

CREATE OR REPLACE FUNCTION public.require_conversation(p_conversation_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not public.is_conversation_member(p_conversation_id) then raise exception 'Чат недоступен'; end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.require_owner(p_workspace_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
begin
  if public.is_workspace_owner(p_workspace_id) then return; end if;
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  if not exists (select from public.workspaces where id = p_workspace_id) then
    raise exception 'Этого пространства больше нет.';
  end if;
  raise exception 'Это может только владелец пространства.';
end
$function$;

CREATE OR REPLACE FUNCTION public.require_task_type(p_entity_type text)
 RETURNS void
 LANGUAGE plpgsql
 IMMUTABLE
 SET search_path TO ''
AS $function$
begin
  if p_entity_type is distinct from 'task' then raise exception 'Назначать можно только задачи.'; end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.respond_to_assignment(p_entity_type text, p_entity_id uuid, p_accept boolean)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  answer constant text := case when p_accept then 'accepted' else 'declined' end;
  task public.tasks;
  assignment public.entity_assignees;
begin
  perform public.require_task_type(p_entity_type);
  task := public.lock_task(p_entity_id);
  select * into assignment from public.entity_assignees where entity_id = task.id and user_id = auth.uid();
  if not found then raise exception 'Вы не назначены на эту задачу.'; end if;
  if assignment.status = answer then return; end if;
  if assignment.status <> 'pending' then raise exception 'Вы уже ответили на это назначение.'; end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;

  update public.entity_assignees set status = answer where entity_id = task.id and user_id = auth.uid();
  perform public.notify_people(
    array[public.giver_of_task(task.workspace_id, assignment.assigned_by)],
    'assignment_' || answer, 'task', task.id, task.workspace_id,
    case when p_accept then 'Задача принята' else 'Отказ от задачи' end,
    format('%s: «%s»', public.shown_name(auth.uid()), task.title), auth.uid()
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.restore_item()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  gone public.deleted_items;
begin
  if tg_when = 'AFTER' then
    update public.inventory_events set asset_id = new.id
    where workspace_id = new.workspace_id and asset_id is null and deleted_item ->> 'id' = new.id::text;
    return null;
  end if;
  delete from public.deleted_items where id = new.id and workspace_id = new.workspace_id returning * into gone;
  if not found then return new; end if;
  new.created_at := least(new.created_at, (gone.item ->> 'created_at')::timestamptz);
  -- Between the two moments there was nothing of it.
  new.corrections := coalesce(gone.item -> 'corrections', '[]') || jsonb_build_array(
    jsonb_build_object('at', gone.deleted_at, 'change', -(gone.item ->> 'quantity')::numeric),
    jsonb_build_object('at', clock_timestamp(), 'change', new.quantity)
  );
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.resume_triggers()
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select set_config('session_replication_role', 'origin', true);
$function$;

CREATE OR REPLACE FUNCTION public.retry_task_assignee(p_task_id uuid, p_user_id uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task_to_edit(p_task_id);
  assignment public.entity_assignees;
begin
  select * into assignment from public.entity_assignees where entity_id = task.id and user_id = p_user_id;
  if not found or p_user_id not in (select public.people_of(task.workspace_id)) then
    raise exception 'Выберите участников этого пространства';
  end if;
  if assignment.status = 'pending' then return public.task_progress(task.id); end if;
  if assignment.status = 'accepted' and assignment.outcome is distinct from 'failed' then
    raise exception 'Повторить можно после отказа или неудачи.';
  end if;

  update public.entity_assignees
  set status = 'pending', outcome = null, outcome_note = '', outcome_at = null, nudged_at = null, escalated_at = null,
    assigned_by = auth.uid(), assigned_at = now()
  where entity_id = task.id and user_id = p_user_id;
  -- Nobody can accept or report on a closed task.
  update public.tasks set status = public.status_by_answers(task.id)
  where id = task.id and public.is_closed(status);
  perform public.tell_assigned(task, array[p_user_id], auth.uid());
  return public.task_progress(task.id);
end
$function$;

CREATE OR REPLACE FUNCTION public.reveal_chat_inbox(p_conversation_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_conversation(p_conversation_id);
  update public.chat_conversation_clears set inbox_hidden = false
  where user_id = auth.uid() and conversation_id = p_conversation_id and inbox_hidden;
end
$function$;

CREATE OR REPLACE FUNCTION public.ring_dm_call(p_conversation_id uuid, p_kind text, p_started_at timestamp with time zone, p_call_id uuid DEFAULT NULL::uuid)
 RETURNS text
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  callee uuid;
  call_id constant uuid := coalesce(p_call_id, gen_random_uuid());
begin
  perform public.require_conversation(p_conversation_id);
  if p_kind is null or p_kind not in ('audio', 'video') then raise exception 'Неизвестный вид звонка.'; end if;
  if not public.is_open_direct_chat(p_conversation_id) then
    raise exception 'Собеседник ещё не принял приглашение.';
  end if;
  if exists (select from public.dm_calls where id = p_call_id and caller_id = auth.uid()) then return call_id; end if;
  -- The page was closed before this request arrived: nobody waits for an answer.
  if exists (select from public.team_chat_messages where call_event_id = p_call_id) then return call_id; end if;

  select person into callee from public.conversation_people(p_conversation_id) person where person <> auth.uid();
  update public.dm_calls set ended_at = now(), outcome = 'cancelled'
  where conversation_id = p_conversation_id and caller_id = auth.uid() and answered_at is null and ended_at is null;
  update public.notifications set is_read = true
  where user_id = callee and entity_id = p_conversation_id and type = 'dm_call' and not is_read;

  insert into public.dm_calls (id, conversation_id, caller_id, callee_id, kind, caller_device)
  values (call_id, p_conversation_id, auth.uid(), callee, p_kind, p_call_id);
  -- Not by `notify_people`, which chooses the ids of notices itself.
  insert into public.notifications (id, user_id, type, entity_type, entity_id, title, body)
  values (
    call_id, callee, 'dm_call', 'dm_call_' || p_kind, p_conversation_id, public.shown_name(auth.uid()),
    case p_kind when 'video' then 'Входящий видеозвонок' else 'Входящий звонок' end
  );
  return call_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.rotate_team_chat_keys(p_workspace_id uuid, p_member_id uuid DEFAULT NULL::uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  chat_id uuid;
  concerned uuid[];
begin
  perform public.require_owner(p_workspace_id);
  chat_id := public.ensure_team_group_conversation(p_workspace_id);
  perform public.lock_conversation(chat_id);
  concerned := array(
    select person from public.conversation_people(chat_id) person where p_member_id is null or person = p_member_id
  );
  if concerned = '{}' then raise exception 'Этого человека нет в команде.'; end if;

  -- A new clear time also makes the open pages of these people drop what they keep.
  insert into public.chat_conversation_clears (user_id, conversation_id, cleared_at)
  select person, chat_id, now() from unnest(concerned) person
  on conflict (user_id, conversation_id) do update set cleared_at = excluded.cleared_at;
  delete from public.notifications
  where user_id = any (concerned) and entity_id = chat_id and type = 'team_chat_message';

  if p_member_id is null then
    update public.team_conversations set history_from = now() where id = chat_id;
    -- Stands where the old conversation was. A moment later, for it must be seen itself.
    insert into public.team_chat_messages
      (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, notify_preview, created_at)
    values (
      chat_id, p_workspace_id, auth.uid(), public.shown_name(auth.uid()),
      '{"text":"","attachments":[],"unavailable":true}', 'plain', 'Зашифровано', now() + interval '1 millisecond'
    );
  else
    perform public.touch_conversation(chat_id);
  end if;

  insert into public.activity_log (workspace_id, entity_type, entity_id, action, details, user_id, author_name)
  values (
    p_workspace_id, 'team', p_workspace_id, 'rotate_keys',
    case when p_member_id is null then '{"scope": "all"}' else jsonb_build_object('target_member_id', p_member_id) end,
    auth.uid(), public.shown_name(auth.uid())
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.rotate_team_join_code(p_workspace_id uuid)
 RETURNS text
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  fresh_code text;
begin
  perform public.require_owner(p_workspace_id);
  update public.workspaces set join_code = public.new_code()
  where id = p_workspace_id and type = 'team' returning join_code into fresh_code;
  if fresh_code is null then raise exception 'Код есть только у семьи и команды.'; end if;
  return fresh_code;
end
$function$;

CREATE OR REPLACE FUNCTION public.save_completed_task_act(p_task_id uuid, p_expected_updated_at timestamp with time zone, p_content text, p_file_size bigint, p_language text DEFAULT 'ru'::text, OUT id uuid, OUT created boolean)
 RETURNS record
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task constant public.tasks := public.lock_task(p_task_id);
  source constant text := 'task:' || p_task_id;
  words constant text[] := case p_language when 'en' then '{Certificate,task}' else '{Акт,задача}' end;
  act_title constant text := words[1] || ': ' || coalesce(nullif(trim(task.title), ''), words[2]);
begin
  if not public.may_write_act(task.id, task.workspace_id) then raise exception 'Недостаточно прав.'; end if;
  if task.status <> 'done' then raise exception 'Задача ещё не завершена'; end if;

  select d.id into id from public.documents d
  where d.workspace_id = task.workspace_id and d.source_message = source and not d.is_archived;
  created := id is null or exists (select from public.awaited_acts where task_id = task.id);
  if not created then return; end if;
  if task.updated_at is distinct from p_expected_updated_at then
    raise exception 'Задача изменилась. Создайте акт ещё раз.';
  end if;

  delete from public.awaited_acts where task_id = task.id;
  if id is not null then
    update public.documents d
    set title = act_title, content = coalesce(p_content, ''), file_size = coalesce(p_file_size, 0)
    where d.id = save_completed_task_act.id;
    return;
  end if;
  insert into public.documents (workspace_id, title, format, content, file_size, source_message)
  values (task.workspace_id, act_title, 'pdf', coalesce(p_content, ''), coalesce(p_file_size, 0), source)
  returning documents.id into id;
end
$function$;

CREATE OR REPLACE FUNCTION public.search_workspace(p_workspace_id uuid, p_query text)
 RETURNS TABLE(kind text, id uuid, title text, subtitle text)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  with wanted as materialized (select public.fold_text(left(trim(p_query), 200)) as words),
  -- To compare hundreds of thousands would hold up everybody.
  records as (
    (select 'task' as kind, t.id, t.title, t.updated_at, case t.status
      when 'todo' then 'Не в работе' when 'in_progress' then 'В работе' when 'review' then 'Ждёт подтверждения'
      when 'done' then 'Выполнено' when 'blocked' then 'Отложено'
      when 'awaiting_confirm' then 'Ожидает подтверждения'
    end as subtitle
    from public.tasks t
    where t.workspace_id = p_workspace_id and not t.is_archived and (select public.can_see_tab(p_workspace_id, 'tasks'))
    order by t.updated_at desc limit 20000)
    union all
    (select 'resource', a.id, a.name, a.updated_at, case when a.kind = 'goods' then
      replace(trim_scale(a.quantity)::text, '.', ',') || ' ' || a.unit
    end
    from public.assets a
    where a.workspace_id = p_workspace_id and not a.is_archived and (select public.can_see_tab(p_workspace_id, 'resources'))
    order by a.updated_at desc limit 20000)
    union all
    (select 'document', d.id, d.title, d.updated_at, nullif(d.subtitle, '')
    from public.documents d
    where d.workspace_id = p_workspace_id and not d.is_archived and (select public.can_see_tab(p_workspace_id, 'documents'))
      and (
        d.source_message not like 'аналитика: %'
        or (select public.can_see_tab(p_workspace_id, 'analytics')) or (select public.can_see_tab(p_workspace_id, 'resources'))
      )
    order by d.updated_at desc limit 20000)
  ),
  newest as (
    select *, sum(least(length(title), 1000)) over (order by updated_at desc rows unbounded preceding) as letters from records
  )
  select r.kind, r.id, r.title, r.subtitle
  from newest r, wanted
  where words <> '' and letters < 2500000 and position(words in public.fold_text(left(r.title, 1000))) > 0
  order by starts_with(public.fold_text(left(r.title, 200)), words) desc, r.updated_at desc
  limit 30;
$function$;

CREATE OR REPLACE FUNCTION public.set_creator()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.user_id := coalesce(auth.uid(), new.user_id);
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.set_entity_assignees(p_entity_type text, p_entity_id uuid, p_user_ids uuid[])
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task public.tasks;
  added uuid[];
  removed uuid[];
begin
  perform public.require_task_type(p_entity_type);
  task := public.lock_task_to_edit(p_entity_id);

  added := array(
    select distinct wanted from unnest(p_user_ids) as wanted
    where wanted is not null
      and wanted not in (select user_id from public.entity_assignees where entity_id = task.id)
  );
  if exists (
    select from unnest(added) as person
    where person not in (
      select public.people_of(id) from public.workspaces where id = task.workspace_id and type = 'team'
    )
  ) then
    raise exception 'Выберите участников этого пространства';
  end if;

  insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, assigned_by)
  select 'task', task.id, person, task.workspace_id, auth.uid() from unnest(added) as person;

  with gone as (
    delete from public.entity_assignees
    where entity_id = task.id and user_id <> all (coalesce(p_user_ids, '{}')) returning user_id
  )
  select array_agg(user_id) into removed from gone;
  update public.notifications set is_read = true
  where entity_id = task.id and user_id = any (removed) and not is_read
    and type in ('task_assigned', 'assignment_nudge');

  update public.tasks set assignee_id = p_user_ids[1]
  where id = task.id and assignee_id is distinct from p_user_ids[1];
  if task.status = 'done' or added = '{}' then return; end if;
  update public.tasks set status = public.status_by_answers(task.id) where id = task.id and status = 'blocked';
  perform public.tell_assigned(task, added, auth.uid());
end
$function$;

CREATE OR REPLACE FUNCTION public.set_task_checklist_item(p_task_id uuid, p_item_id text, p_expected boolean, p_done boolean)
 RETURNS tasks
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  task public.tasks := public.lock_task(p_task_id);
  place integer;
  present boolean;
begin
  if not public.can_discuss_task(task.id) then raise exception 'Недостаточно прав.'; end if;
  if public.is_closed(task.status) then raise exception 'Задача уже закрыта.'; end if;

  select number - 1, coalesce(item -> 'done' = 'true', false) into place, present
  from jsonb_array_elements(case when jsonb_typeof(task.checklist) = 'array' then task.checklist else '[]' end)
    with ordinality as items (item, number)
  where item ->> 'id' = p_item_id limit 1;
  if present = p_done then return task; end if;
  if place is null or p_done is null or present is distinct from p_expected then
    raise exception 'Пункт уже изменён. Обновите карточку.';
  end if;

  update public.tasks set checklist = jsonb_set(checklist, array[place::text, 'done'], to_jsonb(p_done))
  where id = task.id returning * into task;
  return task;
end
$function$;

CREATE OR REPLACE FUNCTION public.set_team_member_visible_tabs(p_team_member_id uuid, p_tabs text[])
 RETURNS text[]
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  -- A list even when it holds all four: null would also open sections that come later.
  opened constant text[] := array(
    select tab from unnest(array['tasks', 'resources', 'documents', 'analytics']) as tab where tab = any (p_tabs)
  );
  space_id uuid;
begin
  select workspace_id into space_id from public.team_members where id = p_team_member_id;
  perform public.require_owner(space_id);
  update public.team_members set visible_tabs = opened where id = p_team_member_id;
  return opened;
end
$function$;

CREATE OR REPLACE FUNCTION public.set_team_owner()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  select owner_id into new.team_owner_id from public.workspaces where id = new.workspace_id and type = 'team';
  if not found then raise exception 'В личном пространстве нет участников.'; end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.set_workspace_avatar(p_workspace_id uuid, p_url text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  folder constant text := '/storage/v1/object/public/avatars/ws/' || p_workspace_id;
begin
  if not public.can_edit_workspace(p_workspace_id)
    or not exists (select from public.workspaces where id = p_workspace_id and type = 'team')
  then
    raise exception 'Недостаточно прав.';
  end if;
  if p_url !~ ('^https?://[^/?#\s]+' || folder || '/[^/?#\s]+([?][^#\s]*)?$') then
    raise exception 'Загрузите картинку в папку этого пространства.';
  end if;
  update public.workspaces set avatar_url = p_url where id = p_workspace_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.set_workspace_currency(p_workspace_id uuid, p_currency text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not public.can_edit_workspace(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
  update public.workspaces set currency = p_currency where id = p_workspace_id and currency is distinct from p_currency;
exception when check_violation or not_null_violation then
  raise exception 'Такой валюты учёта нет.';
end
$function$;

CREATE OR REPLACE FUNCTION public.set_workspace_description(p_workspace_id uuid, p_description text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.require_owner(p_workspace_id);
  if length(p_description) > 500 then raise exception 'Описание пространства: не больше 500 символов.'; end if;
  update public.workspaces set description = p_description where id = p_workspace_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.settle_exchange_write(p_connection_id uuid, p_link_id uuid, p_key uuid, p_item jsonb DEFAULT NULL::jsonb)
 RETURNS boolean
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if p_item is not null then
    update public.exchange_links set
      external_id = p_item ->> 'id', remote_version = p_item ->> 'version', local_state = outbox -> 'ours',
      remote_state = (outbox #> '{body,data}') || public.stored_exchange_fields(entity, p_item -> 'data')
    where id = p_link_id and outbox ->> 'key' = p_key::text;
  end if;
  update public.exchange_links set outbox = null where id = p_link_id and outbox ->> 'key' = p_key::text;
  return exists (select from public.exchange_connections where id = p_connection_id and enabled);
end
$function$;

CREATE OR REPLACE FUNCTION public.settle_materials(p_task_ids uuid[], p_lines jsonb[], OUT refused_task_id uuid, OUT refusal text, OUT missing text)
 RETURNS record
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  ids uuid[];
  lines_of jsonb[];
begin
  select array_agg(id order by turn), array_agg(lines order by turn) into ids, lines_of
  from unnest(p_task_ids, p_lines) with ordinality as task (id, lines, turn), lateral (
    select count(*) as total, count(task_item_id) as marked from public.inventory_events where task_id = task.id
  ) as movements
  -- Before lines had marks of their own, one movement stood for them all.
  where marked = total and (lines <> '[]' or total > 0);
  if ids is null then return; end if;

  select task.id, format('Уточните, откуда и куда идёт «%s».', min(line ->> 'asset_name')),
    'Не указано, откуда и куда: ' || string_agg(line ->> 'asset_name', ', ')
  into refused_task_id, refusal, missing
  from unnest(ids, lines_of) with ordinality as task (id, lines, turn), jsonb_array_elements(lines) as line
  where line ->> 'lacks_route' = 'true'
  group by task.id, turn order by turn limit 1;
  if refusal is not null then return; end if;

  -- In the order in which movements lock them.
  perform from public.assets
  where id = any (array(
    select public.uuid_or_null(line ->> 'asset_id') from unnest(lines_of) as lines, jsonb_array_elements(lines) as line
    union
    select asset_id from public.lines_moved(ids)
  ))
  order by id for no key update;

  with lines as materialized (
    select task.id as task_id, turn, line ->> 'asset_name' as name, (line ->> 'quantity')::numeric as quantity,
      (line ->> 'place')::integer as place, public.uuid_or_null(line ->> 'asset_id') as item_id
    from unnest(ids, lines_of) with ordinality as task (id, lines, turn), jsonb_array_elements(lines) as line
  ),
  goods as materialized (
    select id, workspace_id from public.assets where id = any (array(select item_id from lines)) and kind = 'goods'
  ),
  wanted as materialized (
    select * from public.missing_movements(ids, lines_of)
  ),
  shifts as (
    select turn, asset_id, sum(effect) as effect, -sum(effect) filter (where effect < 0) as need
    from wanted join unnest(ids) with ordinality as task (task_id, turn) using (task_id),
      public.movement_effect(event_type, quantity) as effect
    group by 1, 2
  ),
  lacking as (
    select turn, line.name, '' as unit, 0 as have, coalesce(m.quantity, line.quantity) as need, false as is_known
    from lines as line join public.tasks t on t.id = task_id left join wanted m using (task_id, place)
    where t.id = any (ids) and (item_id is null or (item_id, t.workspace_id) not in (select id, workspace_id from goods))
      -- What was moved before its item was deleted lacks nothing.
      and (m.id is not null or item_id is null or (task_id, item_id) not in (
        select s.task_id, s.asset_id from public.settled_materials s where s.task_id = any (ids)
      ))
    union all
    -- First comes what is brought, then whoever takes least.
    select turn, name, unit, remains + need, need, true
    from (
      select turn, a.name, a.unit, need, effect,
        a.quantity + sum(effect) over (partition by a.id order by effect desc, turn) as remains
      from shifts join public.tasks t on t.id = ids[turn]
      join public.assets a on a.id = asset_id and a.workspace_id = t.workspace_id
    ) as one
    where effect < 0 and remains < 0
  ),
  refused as materialized (
    select ids[turn], (array_agg(case
      when is_known then format(
        'Нельзя уйти в минус: «%s» — на складе %s, пытаетесь списать %s. Уменьшите количество или оформите приход.',
        name, public.written_quantity(have), public.written_quantity(need)
      )
      else format('Не нашла «%s» на складе', name)
    end order by is_known, name))[1],
    'Не хватает: ' || string_agg(
      concat_ws(' ', name || ',', public.written_quantity(need - greatest(have, 0)), nullif(unit, '')), '; ' order by name
    )
    from lacking group by turn order by turn limit 1
  ),
  written as (
    insert into public.inventory_events (
      id, workspace_id, asset_id, asset_name, event_type, quantity_change, source_location, target_location, note,
      task_id, task_item_id, takes_back, user_id, created_at
    )
    select m.id, t.workspace_id, a.id, a.name, m.event_type, m.quantity, m.source_location, m.target_location,
      format('По задаче «%s»%s', t.title, ': ' || nullif(trim(m.reason), '')), t.id, a.id, m.takes_back,
      auth.uid(), now() + row_number() over (partition by t.id order by m.place) * interval '1 microsecond'
    from wanted m join public.assets a on a.id = m.asset_id join public.tasks t on t.id = m.task_id
    where not exists (select from refused)
  )
  select * into refused_task_id, refusal, missing from refused;
  if refusal is not null then return; end if;

  delete from public.settled_materials where task_id = any (ids)
    and (task_id, asset_id, event_type, source_location, target_location) not in (select * from public.lines_kept(ids, lines_of));
  insert into public.settled_materials
  select movement_id, task_id, asset_id, event_type, source_location, target_location, quantity
  from public.lines_moved(ids)
  on conflict do nothing;
end
$function$;

CREATE OR REPLACE FUNCTION public.share_chat_key()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if new.user_id = auth.uid() or auth.uid() is null or pg_trigger_depth() > 1 then return new; end if;
  if not public.is_conversation_member(new.conversation_id)
    or new.user_id not in (select public.conversation_people(new.conversation_id))
  then
    raise exception 'Чат недоступен';
  end if;
  insert into public.team_conversation_keys (conversation_id, user_id, wrapped_key, updated_at)
  values (new.conversation_id, new.user_id, new.wrapped_key, coalesce(new.updated_at, now()))
  on conflict (conversation_id, user_id) do update
    set wrapped_key = excluded.wrapped_key, updated_at = excluded.updated_at;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.share_team_space(p_one uuid, p_other uuid)
 RETURNS boolean
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  with spaces (person, id) as (
    select owner_id, id from public.workspaces where owner_id in (p_one, p_other) and type = 'team'
    union all
    select member_id, workspace_id from public.team_members where member_id in (p_one, p_other) and status = 'active'
  )
  select exists (select from spaces a join spaces b using (id) where a.person = p_one and b.person = p_other)
$function$;

CREATE OR REPLACE FUNCTION public.shift_balances(p_workspace_id uuid, p_asset_ids uuid[], p_effects numeric[], p_moved_at timestamp with time zone DEFAULT NULL::timestamp with time zone)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform from public.assets where id = any (p_asset_ids) and workspace_id = p_workspace_id order by id for no key update;
  update public.assets a
  set quantity = a.quantity + shift.effect,
    updated_at = case when p_moved_at > a.updated_at then p_moved_at else clock_timestamp() end
  from (
    select asset_id, sum(effect) as effect from unnest(p_asset_ids, p_effects) as given (asset_id, effect)
    group by asset_id
  ) as shift
  where a.id = shift.asset_id and a.workspace_id = p_workspace_id;
  -- A correction may reach back to an item that is gone.
  if p_moved_at is null then
    update public.deleted_items d
    set item = d.item || jsonb_build_object('quantity', (d.item ->> 'quantity')::numeric + shift.effect)
    from (
      select asset_id, sum(effect) as effect from unnest(p_asset_ids, p_effects) as given (asset_id, effect)
      group by asset_id
    ) as shift
    where d.id = shift.asset_id and d.workspace_id = p_workspace_id;
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.shown_name(p_user_id uuid)
 RETURNS text
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select coalesce(
    (
      select coalesce(case when use_nickname then nullif(trim(nickname), '') end, nullif(trim(full_name), ''))
      from public.profiles where id = p_user_id
    ),
    'Участник'
  );
$function$;

CREATE OR REPLACE FUNCTION public.sign_comment()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  full_name text;
  news text;
begin
  if auth.uid() is null then return new; end if;
  new.author_id := auth.uid();
  if new.author_name = 'Duroz' and new.kind is null and new.attachments = '[]' then
    news := public.news_of_task(new.entity_id);
    if news is not null then
      new.content := news;
      return new;
    end if;
  end if;

  select nullif(trim(p.full_name), '') into full_name from public.profiles p where p.id = auth.uid();
  new.author_name := case
    when full_name is not null then full_name
    when new.author_name in ('Участник', 'Исполнитель', (select email from auth.users where id = auth.uid()))
      then new.author_name
    else 'Участник'
  end;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.silence_call(p_call_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.notifications set is_read = true where id = p_call_id and not is_read;
$function$;

CREATE OR REPLACE FUNCTION public.soft_delete_team_chat_message(p_message_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select public.soft_delete_team_chat_messages(array[p_message_id]);
$function$;

CREATE OR REPLACE FUNCTION public.soft_delete_team_chat_messages(p_message_ids uuid[])
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  chats uuid[];
  chat record;
begin
  if (
    select count(*) from public.team_chat_messages
    where id = any (p_message_ids) and author_id = auth.uid() and call_event_id is null
  ) < (select count(distinct id) from unnest(p_message_ids) id) then
    raise exception 'Сообщения нельзя удалять';
  end if;
  chats := array(
    select distinct conversation_id from public.team_chat_messages
    where id = any (p_message_ids) and deleted_at is null order by 1
  );
  perform public.lock_conversation(chat_id), public.require_conversation(chat_id) from unnest(chats) as chat_id;
  perform from public.team_chat_messages where id = any (p_message_ids) and deleted_at is null order by id for no key update;
  perform public.remove_chat_files(p_message_ids);
  for chat in
    with deleted as (
      update public.team_chat_messages set deleted_at = now(), nonce = 'deleted', ciphertext = '', notify_preview = null
      where id = any (p_message_ids) and deleted_at is null returning conversation_id, created_at
    )
    select conversation_id as id, array_agg(created_at) as moments from deleted group by 1 order by 1
  loop
    delete from public.notifications
    where user_id = any (array(select public.conversation_people(chat.id))) and is_read in (true, false)
      and created_at = any (chat.moments) and entity_id = chat.id;
    perform public.touch_conversation(chat.id);
  end loop;
end
$function$;

CREATE OR REPLACE FUNCTION public.space_of_record(p_entity_type text, p_entity_id text, p_title text, p_details jsonb)
 RETURNS uuid
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select coalesce(
    case p_entity_type
      when 'task' then (select workspace_id from public.tasks where id = public.uuid_or_null(p_entity_id))
      when 'asset' then (select workspace_id from public.assets where id = public.uuid_or_null(p_entity_id))
      when 'inventory_event' then
        (select workspace_id from public.inventory_events where id = public.uuid_or_null(p_entity_id))
      when 'document' then (select workspace_id from public.documents where id = public.uuid_or_null(p_entity_id))
    end,
    (
      select workspace_id from public.deleted_records
      where entity_type = p_entity_type and entity_id = public.uuid_or_null(p_entity_id)
    ),
    -- An upload is logged without the id of its document.
    (
      select workspace_id from public.documents
      where p_entity_type = 'document' and p_entity_id is null
        and workspace_id in (select public.member_workspaces()) and user_id = auth.uid() and title = p_title
        and created_at > now() - interval '10 minutes'
      order by created_at desc limit 1
    ),
    public.uuid_or_null(p_details ->> 'workspace_id')
  );
$function$;

CREATE OR REPLACE FUNCTION public.spread_chat_message()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  update public.team_conversations set updated_at = greatest(updated_at, new.created_at) where id = new.conversation_id;
  -- Somebody took the chat off his list: it is back. Rows that say so already stay untouched, since each change makes
  -- an open thread load again.
  update public.chat_conversation_clears set inbox_hidden = false
  where conversation_id = new.conversation_id and inbox_hidden;
  if new.ephemeral_mode is not null then perform public.lock_vanishing_media(new); end if;
  if new.nonce = 'plain' then perform public.tell_of_chat_message(new); end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.stamp_change()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if new.updated_at is not distinct from old.updated_at then
    new.updated_at := clock_timestamp();
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.stamp_count()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.told_at := case
    -- What a movement does to its item arrives from the movement's own trigger.
    when pg_trigger_depth() > 1 then old.told_at
    when new.told_at is distinct from old.told_at then least(new.told_at, clock_timestamp())
    else clock_timestamp()
  end;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.status_by_answers(p_task_id uuid)
 RETURNS text
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select case
    when count(*) = 0 then null
    when count(*) = count(outcome) then 'review'
    when count(*) filter (where status = 'accepted') > 0 then 'in_progress'
    else 'todo'
  end
  from public.entity_assignees where entity_id = p_task_id and status <> 'declined';
$function$;

CREATE OR REPLACE FUNCTION public.stored_exchange_fields(p_entity text, p_data jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
begin
  return public.checked_exchange_fields(p_entity, p_data);
exception when raise_exception then
  return '{}';
end
$function$;

CREATE OR REPLACE FUNCTION public.tab_workspaces(VARIADIC p_tabs text[])
 RETURNS SETOF uuid
 LANGUAGE sql
 STABLE SECURITY DEFINER ROWS 5
 SET search_path TO ''
AS $function$
  select id from public.workspaces where owner_id = auth.uid()
  union all
  select workspace_id from public.team_members
  where member_id = auth.uid() and status = 'active' and (visible_tabs is null or visible_tabs && p_tabs);
$function$;

CREATE OR REPLACE FUNCTION public.take_back_reason()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  update public.comments set kind = null
  where entity_id = old.entity_id and author_id = old.user_id and kind = 'unresolved'
    and content = trim(old.outcome_note)
    -- What a deleted account leaves behind stays as it was.
    and exists (select from auth.users where id = old.user_id);
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.take_chat_message(p_message_id uuid)
 RETURNS team_chat_messages
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  message public.team_chat_messages;
begin
  select * into message from public.team_chat_messages where id = p_message_id;
  perform public.require_conversation(message.conversation_id);
  perform public.lock_conversation(message.conversation_id);
  select * into message from public.team_chat_messages where id = p_message_id for no key update;
  return message;
end
$function$;

CREATE OR REPLACE FUNCTION public.take_due_exchange(p_done uuid[])
 RETURNS jsonb
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.exchange_connections set status = 'running', lease_until = clock_timestamp() + interval '10 minutes'
  where id = (
    select id from public.exchange_connections c
    where enabled and coalesce(lease_until < now(), true)
      -- A little under the timer's five minutes, or every second turn would come too early.
      and (status = 'queued' or id <> all (p_done) and (pending or status = 'running' or last_run < now() - interval '4 minutes'))
      and not exists (
        select from public.exchange_connections other
        where other.created_by = c.created_by and other.lease_until > clock_timestamp()
      )
    order by
      (select max(own.last_run) from public.exchange_connections own where own.created_by = c.created_by) nulls first,
      last_run nulls first
    limit 1 for update skip locked
  )
  returning to_jsonb(exchange_connections);
$function$;

CREATE OR REPLACE FUNCTION public.take_due_pushes()
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  taken uuid[];
begin
  delete from public.push_queue q using public.notifications n
  where n.id = q.notification_id and q.next_try_at <= now() and (
    n.is_read or n.created_at < now() - case n.type when 'dm_call' then interval '45 seconds' else interval '1 day' end
  );

  with due as (
    select q.notification_id from public.push_queue q join public.notifications n on n.id = q.notification_id
    where q.next_try_at <= now()
    order by n.type <> 'dm_call', q.next_try_at
    limit 50 for update of q skip locked
  ), leased as (
    update public.push_queue q set next_try_at = now() + interval '2 minutes', tries = tries + 1
    from due where q.notification_id = due.notification_id returning q.notification_id
  )
  select array_agg(notification_id) into taken from leased;

  return (
    select coalesce(jsonb_agg(jsonb_build_object(
      'notice', to_jsonb(n),
      'devices', coalesce((
        select jsonb_agg(jsonb_build_object(
          'token', t.token, 'platform', t.platform, 'done', t.token = any (q.done_tokens)
        ))
        from public.push_tokens t where t.user_id = n.user_id
      ), '[]'),
      'caller', case n.type when 'dm_call' then (
        select jsonb_build_object('id', p.id, 'name', public.shown_name(p.id), 'avatar', p.avatar_url)
        from public.team_conversations c
        join public.profiles p on p.id in (c.member_lo, c.member_hi) and p.id <> n.user_id
        where c.id = n.entity_id
      ) end
    )), '[]')
    from public.push_queue q join public.notifications n on n.id = q.notification_id
    where q.notification_id = any (taken)
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.take_unsent_tickets()
 RETURNS SETOF support_tickets
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.support_tickets set mailing_until = now() + interval '10 minutes'
  where number in (
    select number from public.support_tickets
    where mailed_at is null and coalesce(mailing_until < now(), true)
    order by number limit 20 for update skip locked
  )
  returning *;
$function$;

CREATE OR REPLACE FUNCTION public.task_progress(p_task_id uuid)
 RETURNS jsonb
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select public.progress_of_assignees(p_task_id)
    || jsonb_build_object('has_moved_stock', exists (select from public.told_materials(p_task_id)));
$function$;

CREATE OR REPLACE FUNCTION public.tasks_awaiting_acts()
 RETURNS TABLE(id uuid, workspace_id uuid)
 LANGUAGE sql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
  select t.id, t.workspace_id
  from public.awaited_acts a join public.tasks t on t.id = a.task_id
  where t.workspace_id in (select public.member_workspaces()) and t.status = 'done' and not t.is_archived
    and public.may_write_act(t.id, t.workspace_id)
  order by t.updated_at limit 50;
$function$;

CREATE OR REPLACE FUNCTION public.team_chat_messages_readers(message team_chat_messages)
 RETURNS SETOF uuid
 LANGUAGE sql
 STABLE
AS $function$
  select public.conversation_people(message.conversation_id);
$function$;

CREATE OR REPLACE FUNCTION public.team_conversations_readers(chat team_conversations)
 RETURNS SETOF uuid
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
begin
  return query
    select unnest(array[chat.member_lo, chat.member_hi])
    union all
    select owner_id from public.workspaces where id = chat.workspace_id
    union all
    select member_id from public.team_members where workspace_id = chat.workspace_id;
end
$function$;

CREATE OR REPLACE FUNCTION public.team_exchange(p_workspace_id uuid, p_provider text, p_source text, p_entity text, p_mode text, p_rows jsonb DEFAULT NULL::jsonb, p_token text DEFAULT NULL::text, p_request_id uuid DEFAULT NULL::uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  base text := public.exchange_text(p_source);
  plan jsonb;
  token text;
  result jsonb;
begin
  if not public.can_exchange(p_workspace_id) then raise exception 'Обмен настраивает владелец команды.'; end if;
  if length(base) not between 1 and 100 then raise exception 'Укажите название базы, до 100 знаков.'; end if;
  base := coalesce((
    select source from (
      select distinct source from public.exchange_links where workspace_id = p_workspace_id and provider = p_provider
    ) as known
    where public.base_name_key(source) = public.base_name_key(base)
    order by source = base desc limit 1
  ), base);
  if (
    p_provider in ('1c', 'bitrix24') and p_entity in ('tasks', 'assets')
    and (p_mode in ('preview', 'history') or p_mode in ('apply', 'export') and p_request_id is not null)
  ) is not true then
    raise exception 'Такой обмен не поддерживается.';
  end if;
  if p_mode = 'history' then return public.exchange_history(p_workspace_id, p_provider, base); end if;

  perform public.lock_exchange(p_workspace_id, base);
  select answer into result from public.exchange_operations where id = p_request_id and workspace_id = p_workspace_id;
  if found then return result; end if;

  if p_mode = 'export' then
    result := jsonb_build_object('rows', public.export_exchange_rows(p_workspace_id, p_provider, base, p_entity));
  else
    plan := public.plan_exchange_import(p_workspace_id, p_provider, base, p_entity, p_rows);
    token := md5(jsonb_build_array(p_workspace_id, p_provider, base, p_entity, plan)::text);
    if p_mode = 'preview' then
      return jsonb_build_object('token', token, 'rows', (
        select jsonb_agg(step - '{record_id,change,file_state}'::text[] order by place)
        from jsonb_array_elements(plan) with ordinality as steps (step, place)
      ));
    end if;
    if p_token is distinct from token or plan @> '[{"action": "conflict"}]' then
      raise exception 'Данные изменились после проверки. Проверьте изменения ещё раз.';
    end if;
    perform public.apply_exchange_import(p_workspace_id, p_provider, base, p_entity, plan);
    result := jsonb_build_object('count', jsonb_array_length(plan));
  end if;

  -- Nobody repeats yesterday's request, and an answer can hold all records.
  update public.exchange_operations set answer = '{}'
  where workspace_id = p_workspace_id and created_at < now() - interval '1 day' and answer <> '{}';
  insert into public.exchange_operations (id, workspace_id, provider, source, entity, direction, count, answer, user_id)
  values (
    p_request_id, p_workspace_id, p_provider, base, p_entity, case p_mode when 'export' then 'export' else 'import' end,
    jsonb_array_length(coalesce(plan, result -> 'rows')), result, auth.uid()
  );
  return result;
end
$function$;

CREATE OR REPLACE FUNCTION public.tell_assigned(p_task tasks, p_user_ids uuid[], p_actor_id uuid)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  select public.notify_people(
    p_user_ids, 'task_assigned', 'task', p_task.id, p_task.workspace_id, 'Новая задача', p_task.title, p_actor_id
  );
$function$;

CREATE OR REPLACE FUNCTION public.tell_closing(p_task tasks, p_progress jsonb, p_outcome text, p_reason text)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  is_failed constant boolean := p_progress ->> 'state' = 'failed';
  is_reported constant boolean := p_progress ->> 'total' <> '0' and p_progress ->> 'remaining' = '0';
begin
  perform public.tell_news_of_task(
    p_task,
    case
      when is_failed then 'Задача не выполнена'
      when p_progress ->> 'failed' <> '0' then 'Исполнитель не справился'
      when is_reported then 'Задача завершена'
      else 'Задача выполнена'
    end,
    case when is_failed or p_outcome = 'failed' then 'unresolved' when is_reported then 'completed' end,
    jsonb_build_object('outcome', coalesce(p_outcome, 'done'), 'reason', p_reason, 'remaining', p_progress -> 'remaining')
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.tell_missing_materials(p_task tasks, p_missing text)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  owner constant uuid := (select owner_id from public.workspaces where id = p_task.workspace_id);
  news constant text := format('«%s» не закрыта. %s', regexp_replace(p_task.title, '\s+', ' ', 'g'), p_missing);
begin
  if exists (
    select from public.notifications n
    where n.user_id = owner and n.entity_id = p_task.id and not n.is_read and n.body = news
  ) then
    return;
  end if;
  perform public.notify_people(
    array[owner], 'task', 'task', p_task.id, p_task.workspace_id, 'Задача ждёт материалов', news, auth.uid()
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.tell_movement()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  item public.assets;
begin
  if not exists (select from public.workspaces where id = new.workspace_id and type = 'team') then return null; end if;
  select * into item from public.assets where id = new.asset_id;
  perform public.notify_people(
    array(select public.people_of(new.workspace_id, 'resources')),
    'inventory_created', 'inventory_event', new.id, new.workspace_id,
    case new.event_type
      when 'received' then 'Приход' when 'issued' then 'Выдача' when 'transferred' then 'Перемещение'
      when 'written_off' then 'Списание' when 'consumed' then 'Расход' else 'Движение'
    end,
    format(
      '%s, %s · %s',
      coalesce(item.name, new.asset_name, 'Позиция'),
      -- Money is kept in roubles, whatever the unit of the account.
      case when item.kind <> 'goods' then public.written_roubles(abs(new.quantity_change))
        else concat_ws(' ', public.written_quantity(abs(new.quantity_change)), item.unit)
      end,
      public.shown_name(new.user_id)
    ),
    new.user_id
  );
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.tell_news_of_task(p_task tasks, p_title text, p_action text, p_details jsonb DEFAULT '{}'::jsonb)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  news constant text := public.news_of_task(p_task.id);
begin
  insert into public.comments (workspace_id, entity_type, entity_id, author_id, author_name, content)
  values (p_task.workspace_id, 'task', p_task.id, auth.uid(), 'Duroz', news);
  insert into public.chat_messages (role, content, workspace_id, user_id, entity_type, entity_id)
  select 'assistant', news, p_task.workspace_id, person, 'task', p_task.id
  from (select auth.uid() as person union select owner_id from public.workspaces where id = p_task.workspace_id) as people;
  if p_title is not null then
    perform public.notify_people(
      public.readers_of_task(p_task), 'task', 'task', p_task.id, p_task.workspace_id, p_title, news, auth.uid()
    );
  end if;
  if p_action is not null then
    perform public.log_activity('task', p_task.id::text, p_action, p_task.title, p_details);
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.tell_of_chat_message(message team_chat_messages)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  chat public.team_conversations;
  body jsonb := message.ciphertext;
  call jsonb := body -> 'callEvent';
  title text := public.shown_name(message.author_id);
  preview text := coalesce(message.notify_preview, 'Новое сообщение');
begin
  select * into chat from public.team_conversations where id = message.conversation_id;
  if body ? 'opEventId' or body ? 'unavailable' then return; end if;
  if chat.kind = 'direct' and not public.is_open_direct_chat(chat.id) then return; end if;

  if jsonb_typeof(call) = 'object' then
    if call ->> 'outcome' not in ('missed', 'cancelled', 'busy') then return; end if;
    preview := case call ->> 'kind' when 'video' then 'Пропущенный видеозвонок' else 'Пропущенный звонок' end;
  end if;
  if chat.kind = 'team' then
    title := title || ' · ' || (select name from public.workspaces where id = chat.workspace_id);
  end if;

  perform public.notify_people(
    array(select public.conversation_people(chat.id)),
    case chat.kind when 'team' then 'team_chat_message' else 'direct_message' end,
    case chat.kind when 'team' then 'team_chat' else 'direct_chat' end,
    chat.id, chat.workspace_id, title, preview, message.author_id, message.created_at
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.tell_who_has_left()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  perform pg_notify('ended_memberships', old.member_id::text);
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.thin_versions(p_document_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  room constant bigint := 20 * 1048576;
  excess bigint;
  freed bigint;
begin
  loop
    select sum(pg_column_size(snapshot)) - room into excess
    from public.document_versions where document_id = p_document_id;
    exit when excess <= 0;
    with placed as materialized (
      select id, pg_column_size(snapshot) as size, row_number() over in_order as place,
        lead(created_at) over in_order - lag(created_at) over in_order as gap
      from public.document_versions where document_id = p_document_id
      window in_order as (order by created_at, id)
    ),
    closest as (
      select id, size, sum(size) over (order by gap, place) - size as freed_before from placed
      where gap is not null and place % 2 = (select place % 2 from placed order by gap, place limit 1)
    ),
    gone as (
      delete from public.document_versions
      where id in (select id from closest where freed_before < excess) returning pg_column_size(snapshot) as size
    )
    select sum(size) into freed from gone;
    exit when freed is null;
    perform public.count_bytes(-0.9 * freed);
  end loop;
end
$function$;

CREATE OR REPLACE FUNCTION public.tie_device_to_session()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  new.session_id := (auth.jwt() ->> 'session_id')::uuid;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.time_or_null(p_text text)
 RETURNS timestamp with time zone
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
begin
  return p_text::timestamptz;
exception when others then
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.toggle_team_chat_reaction(p_message_id uuid, p_emoji text, p_is_on boolean DEFAULT NULL::boolean)
 RETURNS jsonb
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  message public.team_chat_messages := public.take_chat_message(p_message_id);
  me text := auth.uid();
  all_reactions jsonb;
  people jsonb;
begin
  if message.nonce in ('deleted', 'burned') then raise exception 'Сообщение удалено.'; end if;
  -- Older clients kept reactions in the body.
  all_reactions := coalesce(
    message.reactions,
    case message.nonce when 'plain' then nullif(message.ciphertext::jsonb -> 'reactions', 'null') end,
    '{}'
  );
  if not all_reactions ? coalesce(p_emoji, '') then
    if not coalesce(public.is_reaction(p_emoji), false) then raise exception 'Выберите реакцию.'; end if;
    if (select count(*) from jsonb_object_keys(all_reactions)) >= 50 then
      raise exception 'Под сообщением уже много разных реакций. Выберите одну из них.';
    end if;
  end if;
  people := coalesce(all_reactions -> p_emoji, '[]');
  if people ? me is distinct from p_is_on then
    people := case when people ? me then people - me else people || to_jsonb(me) end;
  end if;
  all_reactions := all_reactions - p_emoji;
  if people <> '[]' then all_reactions := all_reactions || jsonb_build_object(p_emoji, people); end if;
  update public.team_chat_messages set reactions = all_reactions where id = p_message_id;
  return all_reactions;
end
$function$;

CREATE OR REPLACE FUNCTION public.told_materials(p_task_id uuid)
 RETURNS TABLE(quantity numeric, asset_name text, event_type text)
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
AS $function$
#variable_conflict use_column
begin
  if not exists (select from public.inventory_events where task_id = p_task_id) then return; end if;
  return query select m.quantity, m.asset_name, m.event_type from public.moved_materials(p_task_id) m;
  return query with own as materialized (select * from public.inventory_events where task_id = p_task_id)
    select sum(abs(e.quantity_change)), min(e.asset_name), e.event_type
    from own e
    where e.takes_back is not null and e.created_at > now()
      and e.asset_id not in (select m.asset_id from public.moved_materials(p_task_id) m where m.asset_id is not null)
    group by e.asset_id, e.event_type
    order by min(e.created_at);
end
$function$;

CREATE OR REPLACE FUNCTION public.touch_conversation(p_conversation_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.team_conversations set updated_at = updated_at + interval '1 millisecond' where id = p_conversation_id;
$function$;

CREATE OR REPLACE FUNCTION public.touch_my_last_seen()
 RETURNS timestamp with time zone
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  update public.profiles set last_seen_at = now() where id = auth.uid() and not hide_online;
  return now();
end
$function$;

CREATE OR REPLACE FUNCTION public.true_origin(p_body jsonb)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  original constant public.team_chat_messages := public.readable_message(p_body #>> '{forwardFrom,originalId}');
  body constant jsonb := case original.nonce when 'plain' then original.ciphertext end;
begin
  if body -> 'text' = p_body -> 'text' and public.files_of_body(body) = public.files_of_body(p_body)
    and not exists (select from public.profiles where id = original.author_id and block_chat_share)
  then
    return jsonb_build_object('authorName', original.author_name, 'originalId', original.id);
  end if;
  return '{"authorName": "Скрытый аккаунт", "hidden": true}';
end
$function$;

CREATE OR REPLACE FUNCTION public.true_quote(p_quote jsonb, p_conversation_id uuid)
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  quoted constant public.team_chat_messages := public.readable_message(p_quote ->> 'id');
  body constant jsonb := case quoted.nonce when 'plain' then quoted.ciphertext end;
  labels constant text[] := array['📎 Вложение', '📎 Attachment', '📹 Кружок', '📹 Video note'];
begin
  if quoted.conversation_id is distinct from p_conversation_id then return null; end if;
  return p_quote || jsonb_build_object('authorName', quoted.author_name, 'text', case
    when quoted.nonce in ('deleted', 'burned') then ''
    when body is null then 'Зашифровано'
    when p_quote ->> 'text' = any (labels) and body -> 'attachments' <> '[]' then p_quote ->> 'text'
    when body ->> 'text' = '' then labels[1]
    else left(body ->> 'text', 300)
  end);
end
$function$;

CREATE OR REPLACE FUNCTION public.upsert_push_token(p_token text, p_platform text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  insert into public.push_tokens (token, user_id, platform) values (p_token, auth.uid(), p_platform)
  on conflict (token) do update set user_id = excluded.user_id, platform = excluded.platform, updated_at = now();
end
$function$;

CREATE OR REPLACE FUNCTION public.uuid_or_null(p_text text)
 RETURNS uuid
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
AS $function$
  select case
    when p_text ~ '^[0-9a-fA-F]{8}-([0-9a-fA-F]{4}-){3}[0-9a-fA-F]{12}$' then p_text::uuid
  end;
$function$;

CREATE OR REPLACE FUNCTION public.visible_description(p_description text)
 RETURNS text
 LANGUAGE plpgsql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
declare
  visible text := coalesce(p_description, '');
  kind text;
begin
  foreach kind in array array['zv', 'ztc:1', 'zv-fail', 'doroz-hold'] loop
    visible := public.remove_marks(visible, kind);
  end loop;
  return case when visible ~ '\S' then visible else '' end;
end
$function$;

CREATE OR REPLACE FUNCTION public.vudo_all_my_notifications_read()
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  told constant integer := 1000;
  since constant timestamptz := (
    select created_at from public.notifications where user_id = auth.uid() and not is_read
    order by created_at desc offset told limit 1
  );
begin
  if since is not null and public.pause_triggers() then
    update public.notifications set is_read = true where user_id = auth.uid() and not is_read and created_at <= since;
    perform public.resume_triggers();
  end if;
  update public.notifications set is_read = true where id in (
    select id from public.notifications where user_id = auth.uid() and not is_read for no key update skip locked
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.vudo_chat_notifications_read(p_entity_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.notifications set is_read = true
  where user_id = auth.uid() and entity_id = p_entity_id and not is_read
    and type in ('direct_message', 'team_chat_message');
$function$;

CREATE OR REPLACE FUNCTION public.vudo_conversation_read(p_conversation_id uuid, p_message_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  read_until timestamptz := now();
begin
  perform public.require_conversation(p_conversation_id);
  if p_message_id is not null then
    select created_at into read_until from public.team_chat_messages
    where id = p_message_id and conversation_id = p_conversation_id;
    if not found then return; end if;
  end if;
  insert into public.conversation_reads as mine (user_id, conversation_id, last_read_at, last_read_message_id)
  values (auth.uid(), p_conversation_id, read_until, p_message_id)
  on conflict (user_id, conversation_id) do update
    set last_read_at = excluded.last_read_at, last_read_message_id = excluded.last_read_message_id
    where mine.last_read_at < excluded.last_read_at;
  update public.notifications set is_read = true
  where user_id = auth.uid() and entity_id = p_conversation_id and not is_read
    and type in ('direct_message', 'team_chat_message') and created_at <= read_until;
end
$function$;

CREATE OR REPLACE FUNCTION public.vudo_entity_notifications_read(p_entity_id uuid)
 RETURNS void
 LANGUAGE sql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
  update public.notifications set is_read = true
  where entity_id = p_entity_id and user_id = auth.uid() and not is_read;
$function$;

CREATE OR REPLACE FUNCTION public.wake_assignees()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.release_absent(new.id);
  if not exists (
    select from public.entity_assignees where entity_id = new.id and status <> 'declined' and outcome is null
  ) then
    perform public.forget_outcomes(new.id);
  end if;
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.wake_exchange()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  perform public.wake_job('exchange');
  return null;
end
$function$;

CREATE OR REPLACE FUNCTION public.wake_job(p_job text)
 RETURNS void
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
declare
  functions_url text;
begin
  perform pg_notify('jobs', p_job);
  if exists (select from pg_catalog.pg_extension where extname = 'pg_net') then
    select value into functions_url from public.backend_settings where name = 'functions_url';
    if functions_url is not null then
      execute 'select net.http_post(url := $1, body := $2)'
        using functions_url || '/jobs', jsonb_build_object('job', p_job);
    end if;
  end if;
exception when others then
  raise warning 'job % was not woken: %', p_job, sqlerrm;
end
$function$;

CREATE OR REPLACE FUNCTION public.warehouse_portions(p_workspace_id uuid, p_list text, p_names text[])
 RETURNS jsonb
 LANGUAGE plpgsql
 STABLE
 SET search_path TO ''
 SET "TimeZone" TO 'UTC'
AS $function$
begin
  case p_list
  when 'sections' then return (
    select coalesce(jsonb_agg(portion), '[]') from (
      select 'all' as name, count(*) || ':' || sum(s.xmin::text::bigint) || ':' || (select public.column_count('asset_sections')) as version, jsonb_agg(s) filter (
        where public.fits_in_answer(octet_length(s.name))
      ) as rows
      from public.asset_sections s where s.workspace_id = p_workspace_id having count(*) > 0
    ) as portion
  );
  when 'assets' then return (
    -- Bounds that are computed beforehand reach the index through the access rule.
    with wanted as materialized (
      select distinct name, rpad(name, 32, '0')::uuid as first_id, rpad(name, 32, 'f')::uuid as last_id
      from unnest(p_names) as name where name ~ '^[0-9a-f]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(a.xmin::text::bigint) || ':' || (select public.column_count('assets')) as version, jsonb_agg(a) filter (
        where public.fits_in_answer(
          octet_length(concat(a.name, a.unit, a.category, a.asset_type, a.serial_number, a.photo_url))
            + coalesce(octet_length(a.description), 0)
            + case when pg_column_size(a.serial_numbers) > 1000 then length(a.serial_numbers::text) else 0 end
        )
      ) as rows
      from public.assets a
      where a.workspace_id = p_workspace_id and a.id between wanted.first_id and wanted.last_id
      having count(*) > 0
    ) as portion
  );
  when 'deletedItems' then return (
    with wanted as materialized (
      select distinct name, rpad(name, 32, '0')::uuid as first_id, rpad(name, 32, 'f')::uuid as last_id
      from unnest(p_names) as name where name ~ '^[0-9a-f]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(d.xmin::text::bigint) as version, 
        jsonb_agg(d.item || jsonb_build_object('deleted_at', d.deleted_at)) filter (
          where public.fits_in_answer(length(d.item::text))
        ) as rows
      from public.deleted_items d
      where d.workspace_id = p_workspace_id and d.id between wanted.first_id and wanted.last_id
      having count(*) > 0
    ) as portion
  );
  when 'events' then return (
    with wanted as materialized (
      select distinct name, name::timestamptz as day_start, name::timestamptz + interval '1 day' as day_end
      from unnest(p_names) as name where name ~ '^[0-9]{4}-[0-9]{2}-[0-9]{2}$'
    )
    select coalesce(jsonb_agg(portion), '[]') from wanted, lateral (
      select wanted.name, count(*) || ':' || sum(e.xmin::text::bigint) || ':' || (select public.column_count('inventory_events')) as version, jsonb_agg(e) filter (
        where public.fits_in_answer(
          octet_length(concat(e.asset_name, e.event_type, e.source_location, e.target_location))
            + coalesce(octet_length(e.note), 0)
            + case when pg_column_size(e.deleted_item) > 1000 then length(e.deleted_item::text) else 0 end
        )
      ) as rows
      from public.inventory_events e
      where e.workspace_id = p_workspace_id and e.created_at >= wanted.day_start and e.created_at < wanted.day_end
      having count(*) > 0
    ) as portion
  );
  else raise exception 'Неизвестный список склада.';
  end case;
end
$function$;

CREATE OR REPLACE FUNCTION public.warehouse_versions(p_workspace_id uuid, p_with_movements boolean)
 RETURNS jsonb
 LANGUAGE sql
 STABLE
 SET search_path TO ''
AS $function$
  select coalesce(jsonb_agg(portions), '[]') from (
    select 'sections' as list, 'all' as name, count(*) as size,
      count(*) || ':' || sum(xmin::text::bigint) || ':' || (select public.column_count('asset_sections')) as version
    from public.asset_sections where workspace_id = p_workspace_id having count(*) > 0
    union all
    select 'assets', left(id::text, 2), count(*),
      count(*) || ':' || sum(xmin::text::bigint) || ':' || (select public.column_count('assets'))
    from public.assets where workspace_id = p_workspace_id group by 2
    union all
    select 'deletedItems', left(id::text, 2), count(*), count(*) || ':' || sum(xmin::text::bigint)
    from public.deleted_items where p_with_movements and workspace_id = p_workspace_id group by 2
    union all
    select 'events', to_char(day, 'YYYY-MM-DD'), size, size || ':' || written || ':' || (select public.column_count('inventory_events')) from (
      select (created_at at time zone 'UTC')::date as day, count(*) as size, sum(xmin::text::bigint) as written
      from public.inventory_events where p_with_movements and workspace_id = p_workspace_id group by 1
    ) as days
  ) as portions;
$function$;

CREATE OR REPLACE FUNCTION public.with_highest_priority(p_provider text, p_theirs jsonb, p_ours jsonb, p_before jsonb)
 RETURNS jsonb
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select p_theirs || case
    when p_provider = 'bitrix24' and p_theirs ->> 'priority' = 'high'
      and 'critical' in (p_ours ->> 'priority', p_before ->> 'priority') then '{"priority": "critical"}'::jsonb
    else '{}'
  end;
$function$;

CREATE OR REPLACE FUNCTION public.within_quotes(p_text text)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE PARALLEL SAFE
 SET search_path TO ''
AS $function$
  select translate(regexp_replace(public.on_one_line(p_text), '\s+', ' ', 'g'), '«»', '„“');
$function$;

CREATE OR REPLACE FUNCTION public.word_line_for_owner()
 RETURNS trigger
 LANGUAGE plpgsql
 SECURITY DEFINER
 SET search_path TO ''
AS $function$
begin
  if not public.is_line_for_owner(new.workspace_id, new.user_id, new.entity_id) then return new; end if;
  new.content := public.news_of_task(new.entity_id);
  new.created_at := now();
  new.mode := null;
  if new.content is null or exists (
    select from public.chat_messages
    where user_id = new.user_id and entity_id = new.entity_id and content = new.content
  ) then
    return null;
  end if;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.write_exchanged_item(p_asset_id uuid, p_fields jsonb, p_source text, p_user_id uuid)
 RETURNS void
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
begin
  if p_fields - 'quantity' <> '{}' then
    update public.assets set
      name = coalesce(p_fields ->> 'name', name),
      description = coalesce(p_fields ->> 'description', description),
      unit = coalesce(p_fields ->> 'unit', unit)
    where id = p_asset_id;
  end if;
  if p_fields ? 'quantity' then
    perform public.write_exchanged_levels(
      jsonb_build_object(p_asset_id, p_fields -> 'quantity'), p_source, p_user_id
    );
  end if;
end
$function$;

CREATE OR REPLACE FUNCTION public.write_exchanged_levels(p_levels jsonb, p_source text, p_user_id uuid)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  insert into public.inventory_events (workspace_id, asset_id, asset_name, event_type, quantity_change, note, user_id)
  select workspace_id, id, name, case when difference > 0 then 'received' else 'written_off' end, abs(difference),
    'Обмен: ' || p_source, p_user_id
  from jsonb_each_text(p_levels) as level join public.assets on id = key::uuid,
    lateral (select value::numeric - quantity as difference) as moved
  where difference <> 0;
$function$;

CREATE OR REPLACE FUNCTION public.write_exchanged_task(p_task_id uuid, p_fields jsonb)
 RETURNS void
 LANGUAGE sql
 SET search_path TO ''
AS $function$
  update public.tasks set
    title = coalesce(p_fields ->> 'title', title),
    description = case
      when p_fields ? 'description' then public.replace_visible_description(description, p_fields ->> 'description')
      else description
    end,
    status = coalesce(p_fields ->> 'status', status),
    priority = coalesce(p_fields ->> 'priority', priority),
    due_date = case when p_fields ? 'due_date' then (p_fields ->> 'due_date')::timestamptz else due_date end
  where id = p_task_id;
$function$;

CREATE OR REPLACE FUNCTION public.write_marks()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  task_mark constant text := '[Tt][Aa][Ss][Kk]:[0-9a-fA-F-]{36}(:[0-9a-fA-F-]{36})?';
  typed constant text := case
    -- Until all rows of the request are there, nobody knows whether they are halves (see join_halves).
    when tg_op = 'INSERT' and new.task_id is null then task_mark
    else task_mark || '|\[[Пп][Ее][Рр][Ее][Вв][Оо][Дд]\]|\[Погашение долга\]'
  end;
  words constant text := regexp_replace(new.note, format('^(\s*(%s))+\s*', typed), '');
  mark constant text := case
    when new.task_item_id is not null then format(E'task:%s:%s\n', new.task_id, new.task_item_id)
    when new.task_id is not null then format('task:%s ', new.task_id)
    when new.half_of = 'transfer' then '[Перевод] '
    when new.half_of = 'reduction' then '[Погашение долга] '
    else ''
  end;
begin
  new.note := case words when '' then rtrim(mark, E' \n') else mark || words end;
  return new;
end
$function$;

CREATE OR REPLACE FUNCTION public.write_on_one_line()
 RETURNS trigger
 LANGUAGE plpgsql
 SET search_path TO ''
AS $function$
declare
  field constant text := tg_argv[0];
begin
  return jsonb_populate_record(
    new, jsonb_build_object(field, btrim(public.on_one_line(to_jsonb(new) ->> field)))
  );
end
$function$;

CREATE OR REPLACE FUNCTION public.written_quantity(p_quantity numeric)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  select case when abs(p_quantity) < 10000 then whole else regexp_replace(whole, '(?<=\d)(?=(\d{3})+$)', U&'\00A0', 'g') end
    || coalesce(',' || nullif(fraction, ''), '')
  from (select trim_scale(round(p_quantity, 6))::text as figure) written,
    lateral (select split_part(figure, '.', 1) as whole, split_part(figure, '.', 2) as fraction) parts;
$function$;

CREATE OR REPLACE FUNCTION public.written_roubles(p_amount numeric)
 RETURNS text
 LANGUAGE sql
 IMMUTABLE
 SET search_path TO ''
AS $function$
  -- Half a rouble is «,50».
  select regexp_replace(public.written_quantity(round(p_amount, 2)), ',(\d)$', ',\10') || ' ₽';
$function$;
