-- Movements outlive their item. Without its unit and kind, what was paid from a deleted account would be read as
-- pieces of goods, and kilos as pieces.
alter table public.inventory_events add column deleted_item jsonb;

create function public.keep_deleted_item() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- With its whole space gone, nobody reads the movements any more.
  update public.inventory_events
  set deleted_item =
    jsonb_build_object('unit', old.unit, 'category', old.category, 'description', old.description)
  where asset_id = old.id and exists (select from public.workspaces where id = old.workspace_id);
  return old;
end
$$;

create trigger keep_deleted_item before delete on public.assets
  for each row execute function public.keep_deleted_item();

revoke execute on function public.keep_deleted_item from public, anon, authenticated;
