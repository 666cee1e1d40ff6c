-- A finished task with forty materials whose names had nine hundred letters was compared for a minute with two hundred
-- goods of such names, and the embedded database served nobody else meanwhile.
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
