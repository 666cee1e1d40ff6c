-- «Исправь последнюю операцию» looks for the speaker's own, however many others have written since.
create index inventory_events_workspace_id_user_id_created_at_idx
  on public.inventory_events (workspace_id, user_id, created_at desc);
