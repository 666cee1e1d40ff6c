-- A pattern looked for the end of each mark anew, and a description can hold thousands that have none.
create or replace function public.remove_marks(p_description text, p_kind text) returns text
language plpgsql immutable parallel safe set search_path = '' as $$
declare
  opening constant text := '<!--' || p_kind || ':';
  pieces text[];
begin
  if position(p_kind in p_description) = 0 then return p_description; end if;
  if p_kind = 'doroz-hold' then
    pieces := string_to_array(p_description, 'doroz-hold:');
    return pieces[1] || array_to_string(array(
      select case when length(piece) >= 36 then substr(piece, 37) else 'doroz-hold:' || piece end
      from unnest(pieces[2:]) as piece
    ), '');
  end if;
  -- What follows the last end is no mark.
  pieces := string_to_array(p_description, '-->');
  return array_to_string(array(
    select case when position(opening in piece) > 0 then split_part(piece, opening, 1) else piece || '-->' end
    from unnest(trim_array(pieces, 1)) as piece
  ), '') || pieces[cardinality(pieces)];
end
$$;
