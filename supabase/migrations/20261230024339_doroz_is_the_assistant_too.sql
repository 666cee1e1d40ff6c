-- In English, and in some Russian texts, the application calls its assistant "Doroz". Beside a first name it is a surname,
-- «Игорь Дороз».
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
  select coalesce('duroz' = any (list) or array_to_string(list, '') in ('duroz', 'doroz'), false) from words
$$;

-- Both at once: a row that still holds one of them would be refused.
update public.profiles set
  full_name = case when public.is_name_of_assistant(full_name) then '' else full_name end,
  nickname = case when public.is_name_of_assistant(nickname) then null else nickname end
where public.is_name_of_assistant(full_name) or public.is_name_of_assistant(nickname);
