-- They went one by one, each after a look at all others: a short document that had grown long after ten thousand saves
-- held the embedded database for a minute, and on an ordinary one no save of it ever ended. No two neighbours go at once,
-- so every stretch of time keeps some.
create or replace function public.thin_versions(p_document_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  room constant bigint := 20 * 1048576;
  excess bigint;
  freed bigint;
begin
  loop
    select sum(pg_column_size(snapshot)) - room into excess
    from public.document_versions where document_id = p_document_id;
    exit when excess <= 0;
    with placed as materialized (
      select id, pg_column_size(snapshot) as size, row_number() over in_order as place,
        lead(created_at) over in_order - lag(created_at) over in_order as gap
      from public.document_versions where document_id = p_document_id
      window in_order as (order by created_at, id)
    ),
    closest as (
      select id, size, sum(size) over (order by gap, place) - size as freed_before from placed
      where gap is not null and place % 2 = (select place % 2 from placed order by gap, place limit 1)
    ),
    gone as (
      delete from public.document_versions
      where id in (select id from closest where freed_before < excess) returning pg_column_size(snapshot) as size
    )
    select sum(size) into freed from gone;
    exit when freed is null;
    perform public.count_bytes(-0.9 * freed);
  end loop;
end
$$;
