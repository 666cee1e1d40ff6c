-- A name stands inside the sentences of others: of the assistant, of notices, of the history. A line break or a sign that
-- turns the writing round would let it go on as their words.
create function public.write_on_one_line() returns trigger language plpgsql set search_path = '' as $$
declare
  field constant text := tg_argv[0];
  name constant text := to_jsonb(new) ->> field;
begin
  return jsonb_populate_record(new, jsonb_build_object(
    field, btrim(regexp_replace(name, '[\s\u0001-\u001f\u007f-\u009f\u200b\u200e\u200f\u2028-\u202e\u2060-\u2069\ufeff]+', ' ', 'g'))
  ));
end
$$;
revoke execute on function public.write_on_one_line from public, anon, authenticated;

do $$
declare
  signs constant text := '[\u0001-\u001f\u007f-\u009f\u200b\u200e\u200f\u2028-\u202e\u2060-\u2069\ufeff]';
  place text[];
begin
  foreach place slice 1 in array array[
    ['profiles', 'full_name'], ['profiles', 'nickname'], ['workspaces', 'name'], ['tasks', 'title'],
    ['tasks', 'assignee_name'], ['assets', 'name'], ['assets', 'unit'], ['asset_sections', 'name'],
    ['inventory_events', 'asset_name'], ['inventory_events', 'source_location'],
    ['inventory_events', 'target_location'], ['documents', 'title']
  ] loop
    execute format(
      'create trigger b_one_line_%2$s before insert or update of %2$I on public.%1$I for each row when (new.%2$I ~ %3$L)
       execute function public.write_on_one_line(%2$L)',
      place[1], place[2], signs
    );
    -- Older names too. Nothing has happened to their records, so nobody hears of it.
    execute format('alter table public.%I disable trigger user', place[1]);
    execute format('alter table public.%I enable trigger b_one_line_%s', place[1], place[2]);
    execute format(
      'update public.%1$I set %2$I = %2$I where %2$I ~ %3$L',
      place[1], place[2], signs
    );
    execute format('alter table public.%I enable trigger user', place[1]);
  end loop;
end
$$;

-- Signs of other alphabets that look or sound like the letters of the assistant's name count as those.
create function public.is_name_of_assistant(p_name text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  with words as (
    select regexp_split_to_array(translate(
      regexp_replace(normalize(public.fold_text(normalize(p_name, nfkc)), nfkd), '[\u0300-\u036f]', '', 'g'),
      'дԁуυսᴜгрʀзᴢоοօ0', 'dduuuurrrzzoooo'
    ), '[^[:alnum:]]+') as list
  )
  select coalesce('duroz' = any (list) or array_to_string(list, '') = 'duroz', false) from words
$$;
revoke execute on function public.is_name_of_assistant from public, anon, authenticated;

create function public.keep_name_of_assistant() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if not (public.is_name_of_assistant(new.full_name) or public.is_name_of_assistant(new.nickname)) then return new; end if;
  if tg_op = 'UPDATE' then raise exception 'Так зовут помощника. Назовите себя иначе.'; end if;
  -- An account may come with any name; its owner gives another one later.
  if public.is_name_of_assistant(new.full_name) then new.full_name := ''; end if;
  if public.is_name_of_assistant(new.nickname) then new.nickname := null; end if;
  return new;
end
$$;
revoke execute on function public.keep_name_of_assistant from public, anon, authenticated;

update public.profiles set full_name = '' where public.is_name_of_assistant(full_name);
update public.profiles set nickname = null where public.is_name_of_assistant(nickname);

create trigger c_keep_name_of_assistant before insert or update of full_name, nickname on public.profiles
for each row execute function public.keep_name_of_assistant();
