-- The size of a text column in bytes, two for a Russian letter: far above what people write, and below what would hold up
-- everybody who opens the list that it stands in. What was longer before may stay as it is.
create procedure public.limit_text(p_table text, p_column text, p_size integer)
language plpgsql set search_path = '' as $$
begin
  execute format(
    'create trigger %I before insert on public.%I for each row
       when (pg_column_size(new.%I) > %s) execute function public.refuse_long_text()',
    'limit_new_' || p_column, p_table, p_column, p_size
  );
  execute format(
    'create trigger %I before update of %2$I on public.%3$I for each row
       when (pg_column_size(new.%2$I) > %4$s and new.%2$I is distinct from old.%2$I)
       execute function public.refuse_long_text()',
    'limit_' || p_column, p_column, p_table, p_size
  );
end
$$;
revoke execute on procedure public.limit_text from public, anon, authenticated;
