-- A capital letter inside a word begins the next one: nobody is called DurozBot either.
create or replace function public.is_name_of_assistant(p_name text) returns boolean
language sql immutable parallel safe set search_path to '' as $$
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
  select coalesce('duroz' = any (list) or array_to_string(list, '') = 'duroz', false) from words
$$;
