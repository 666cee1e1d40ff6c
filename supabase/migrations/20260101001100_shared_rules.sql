-- Rules that many tables share.

-- The version stamp. Clients keep the value that they sent and guard their next change with it, so a new value stays;
-- a writer that sends none gets the present moment.
create function public.stamp_change() returns trigger
language plpgsql set search_path = '' as $$
begin
  if new.updated_at is not distinct from old.updated_at then
    new.updated_at := clock_timestamp();
  end if;
  return new;
end
$$;

-- Whose a record is: its creator, whatever was sent. The server's own writes name theirs.
create function public.set_creator() returns trigger
language plpgsql set search_path = '' as $$
begin
  new.user_id := coalesce(auth.uid(), new.user_id);
  return new;
end
$$;

-- An account that ends leaves its records behind without a creator.
create function public.is_other_creator(p_new uuid, p_old uuid) returns boolean
language sql stable security definer set search_path = '' as $$
  select p_new is distinct from p_old and (p_new is not null or exists (select from auth.users where id = p_old));
$$;

create function public.refuse_new_origin() returns trigger
language plpgsql set search_path = '' as $$
begin
  raise exception 'Нельзя изменять принадлежность карточки.';
end
$$;

-- A record never moves to another space, creator or time of creation. Offline edits send the same values again, so only
-- different ones are refused.
do $$
declare
  record_table text;
begin
  foreach record_table in array array['tasks', 'assets', 'inventory_events', 'documents'] loop
    execute format(
      'create trigger set_creator before insert on public.%I for each row execute function public.set_creator()',
      record_table
    );
    execute format(
      'create trigger keep_origin before update on public.%I for each row
        when (
          new.workspace_id <> old.workspace_id or new.created_at <> old.created_at
          or public.is_other_creator(new.user_id, old.user_id)
        )
        execute function public.refuse_new_origin()',
      record_table
    );
  end loop;
end
$$;

-- History, notices and marks in texts name a record by its id alone, so an id never changes: the old one would be free
-- for anybody to take, with all that hangs on it.
do $$
declare
  record_table text;
begin
  foreach record_table in array array[
    'tasks', 'asset_sections', 'assets', 'inventory_events', 'documents', 'pending_actions'
  ] loop
    execute format(
      'create trigger keep_id before update of id on public.%I for each row when (new.id <> old.id)
        execute function public.refuse_new_origin()',
      record_table
    );
  end loop;
end
$$;

-- How others see a person.
create function public.shown_name(p_user_id uuid) returns text
language sql stable security definer set search_path = '' as $$
  select coalesce(
    (
      select coalesce(case when use_nickname then nullif(trim(nickname), '') end, nullif(trim(full_name), ''))
      from public.profiles where id = p_user_id
    ),
    'Участник'
  );
$$;

-- Codes that people tell each other: 8 characters 0-9 A-F.
create function public.new_code() returns text
language sql volatile set search_path = '' as $$
  select upper(left(replace(gen_random_uuid()::text, '-', ''), 8));
$$;

-- Names are compared without regard to case and "ё". The database's own lower() may leave Russian letters as they are.
create function public.fold_text(p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select translate(
    lower(p_text), 'АБВГДЕЁЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯё', 'абвгдеежзийклмнопрстуфхцчшщъыьэюяе'
  );
$$;

-- Ids inside texts (paths, notes): null instead of an error for anything else.
create function public.uuid_or_null(p_text text) returns uuid
language sql immutable parallel safe set search_path = '' as $$
  select case
    when p_text ~ '^[0-9a-fA-F]{8}-([0-9a-fA-F]{4}-){3}[0-9a-fA-F]{12}$' then p_text::uuid
  end;
$$;

revoke execute on function
  public.stamp_change, public.set_creator, public.refuse_new_origin, public.shown_name, public.new_code
  from public, anon, authenticated;
revoke execute on function public.is_other_creator, public.fold_text, public.uuid_or_null from public, anon;
-- Conditions of triggers and access rules are tested with the rights of whoever writes.
grant execute on function public.is_other_creator, public.fold_text, public.uuid_or_null to authenticated;
