-- A pattern looked for the end of each mark anew, and a description can hold thousands that have none.
create or replace function public.remove_marks(p_description text, p_kind text) returns text
language sql immutable parallel safe set search_path = '' as $$
  select case
    when position(p_kind in p_description) = 0 then p_description
    when p_kind = 'doroz-hold' then (
      select string_agg(
        case
          when place = 1 then piece
          when length(piece) >= 36 then substr(piece, 37)
          else 'doroz-hold:' || piece
        end, '' order by place
      )
      from unnest(string_to_array(p_description, 'doroz-hold:')) with ordinality as split (piece, place)
    )
    else (
      select string_agg(
        case
          when not is_closed then piece
          when position(opening in piece) > 0 then left(piece, position(opening in piece) - 1)
          else piece || '-->'
        end, '' order by place
      )
      from (
        select piece, place, place < count(*) over () as is_closed, '<!--' || p_kind || ':' as opening
        from unnest(string_to_array(p_description, '-->')) with ordinality as split (piece, place)
      ) as pieces
    )
  end;
$$;
