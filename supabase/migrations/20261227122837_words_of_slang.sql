-- The slang of a space holds short names only, and not without end: the assistant reads it with every member's question.

create function public.check_slang() returns trigger
language plpgsql set search_path = '' as $$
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
$$;

create trigger check_slang before insert or update of description on public.memory_events
  for each row when (new.title = 'doroz:jargon') execute function public.check_slang();

update public.memory_events set description = description where title = 'doroz:jargon';

revoke execute on function public.check_slang from public, anon, authenticated;
