-- A name or a text of a megabyte would hold up everybody who opens the list that it stands in. The sizes are in bytes, two
-- for a Russian letter, and far above what people write. What was longer before may stay as it is.
create function public.refuse_long_text() returns trigger
language plpgsql set search_path = '' as $$
begin
  raise exception 'Текст слишком длинный. Сократите его или приложите файлом.';
end
$$;
revoke execute on function public.refuse_long_text from public, anon, authenticated;

do $$
declare
  name_size constant integer := 4000;
  text_size constant integer := 100000;
  list_size constant integer := 400000;
  field record;
begin
  for field in
    select * from (values
      ('team_chat_messages', 'ciphertext', text_size),
      ('team_chat_messages', 'author_name', name_size),
      ('chat_messages', 'content', list_size),
      ('comments', 'content', text_size),
      ('comments', 'author_name', name_size),
      ('tasks', 'title', name_size),
      ('tasks', 'description', text_size),
      ('tasks', 'assignee_name', name_size),
      ('tasks', 'checklist', list_size),
      ('assets', 'name', name_size),
      ('assets', 'category', name_size),
      ('assets', 'unit', name_size),
      ('assets', 'description', text_size),
      ('assets', 'serial_numbers', list_size),
      ('asset_sections', 'name', name_size),
      ('inventory_events', 'asset_name', name_size),
      ('inventory_events', 'source_location', name_size),
      ('inventory_events', 'target_location', name_size),
      ('inventory_events', 'note', text_size),
      ('memory_events', 'title', text_size),
      ('memory_events', 'description', text_size),
      ('memory_events', 'note', text_size),
      ('documents', 'title', name_size),
      ('documents', 'subtitle', text_size),
      ('activity_log', 'title', text_size),
      ('profiles', 'full_name', name_size),
      ('profiles', 'nickname', name_size)
    ) as fields (of_table, name, size)
  loop
    execute format(
      'create trigger %I before insert on public.%I for each row
         when (pg_column_size(new.%I) > %s) execute function public.refuse_long_text()',
      'limit_new_' || field.name, field.of_table, field.name, field.size
    );
    execute format(
      'create trigger %I before update of %2$I on public.%3$I for each row
         when (pg_column_size(new.%2$I) > %4$s and new.%2$I is distinct from old.%2$I)
         execute function public.refuse_long_text()',
      'limit_' || field.name, field.name, field.of_table, field.size
    );
  end loop;
end
$$;

-- The line of a message in the list of chats and in its notice.
create function public.cut_preview() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.notify_preview := left(new.notify_preview, 199) || '…';
  return new;
end
$$;
revoke execute on function public.cut_preview from public, anon, authenticated;
create trigger cut_preview before insert or update of notify_preview on public.team_chat_messages
  for each row when (length(new.notify_preview) > 200) execute function public.cut_preview();
