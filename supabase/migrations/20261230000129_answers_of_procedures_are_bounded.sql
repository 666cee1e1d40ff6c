-- Somebody could ask for all portions at once: 200,000 movements held up the embedded database for ten seconds.
create or replace function public.fits_in_answer(p_size integer) returns boolean
language plpgsql set search_path to '' as $$
declare
  -- Ids, times and the names of columns take as much as a short text.
  size constant bigint := coalesce(nullif(current_setting('answer.size', true), '')::bigint, 0) + p_size + 1000;
begin
  if size > 16000000 then
    raise exception 'Слишком много данных за один раз. Выберите меньше записей.' using errcode = '54R00';
  end if;
  perform set_config('answer.size', size::text, true);
  return true;
end
$$;

create or replace function public.export_exchange_rows(
  p_workspace_id uuid, p_provider text, p_source text, p_entity text
) returns jsonb
language sql set search_path to '' as $$
  select public.check_exchange_size(p_workspace_id, p_entity);
  insert into public.exchange_links (workspace_id, provider, source, entity, record_id, external_id, file_state)
  select workspace_id, p_provider, p_source, entity, id, id::text, state
  from public.exchange_records where workspace_id = p_workspace_id and entity = p_entity
  on conflict (workspace_id, provider, source, entity, record_id) do update set file_state = excluded.file_state;
  -- From the table again, which hands long texts to the sorting packed.
  select coalesce(jsonb_agg(
    file_state || jsonb_build_object('external_id', coalesce(external_id, record_id::text)) order by title, record_id
  ), '[]')
  from (
    select file_state, external_id, record_id, public.exchange_title(file_state) as title from public.exchange_links
    where workspace_id = p_workspace_id and provider = p_provider and source = p_source and entity = p_entity
      and record_id in (select id from public.exchange_records where workspace_id = p_workspace_id and entity = p_entity)
  ) as linked;
$$;
