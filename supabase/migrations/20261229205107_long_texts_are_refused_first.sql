-- Triggers run in the order of their names. A text that is too long is refused before any other one reads it.
create or replace procedure public.limit_text(p_table text, p_column text, p_size integer)
language plpgsql set search_path = '' as $$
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
$$;

do $$
declare
  known record;
begin
  for known in
    select tgrelid::regclass as of_table, tgname as name from pg_trigger
    where tgfoid = 'public.refuse_long_text()'::regprocedure and tgname not like 'a\_%'
  loop
    execute format('alter trigger %I on %s rename to %I', known.name, known.of_table, 'a_' || known.name);
  end loop;
end
$$;

call public.limit_text('chat_identity_backups', 'priv_wrapped', 100000);
call public.limit_text('chat_messages', 'entity_type', 4000);
call public.limit_text('chat_messages', 'mode', 4000);
call public.limit_text('comments', 'entity_type', 4000);
call public.limit_text('comments', 'kind', 4000);
call public.limit_text('memory_events', 'event_type', 4000);
call public.limit_text('pending_actions', 'confidence', 4000);
call public.limit_text('pending_actions', 'message', 100000);
call public.limit_text('pending_actions', 'type', 4000);
call public.limit_text('push_tokens', 'token', 4000);

-- In one pass: each piece but the last ends where a mark closes, so what opens first in it is a whole mark. One search for
-- both would go through the rest of the text at every opening that nothing closes.
create or replace function public.replace_visible_description(p_description text, p_text text) returns text
language sql immutable parallel safe set search_path = '' as $$
  with pieces as (
    select piece, place, place < count(*) over () as is_closed
    from unnest(string_to_array(coalesce(p_description, ''), '-->')) with ordinality as split (piece, place)
  )
  select p_text || coalesce(string_agg(mark[1] || case when mark[1] like '<!--%' then '-->' else '' end, '' order by place, nth), '')
  from pieces, regexp_matches(
    piece, case when is_closed then '<!--(?:zv|ztc:1|zv-fail):.*|doroz-hold:.{36}' else 'doroz-hold:.{36}' end, 'g'
  ) with ordinality as marks (mark, nth);
$$;
