-- An item whose section was deleted before the item arrived stands outside the sections, as it does when the section goes
-- later: whoever wrote it, with an open form or without a network, could not know.

create or replace function public.check_item_section()
returns trigger
language plpgsql security definer set search_path = '' as $$
declare
  space_id uuid;
begin
  select workspace_id into space_id from public.asset_sections where id = new.section_id;
  if not found then
    new.section_id := null;
  elsif space_id <> new.workspace_id then
    raise exception 'Выберите раздел этого пространства';
  end if;
  return new;
end
$$;
