-- What a task has moved is also asked by devices, with their own rights.
grant execute on function public.moved_item(uuid, jsonb), public.movement_effect(text, numeric) to authenticated;
