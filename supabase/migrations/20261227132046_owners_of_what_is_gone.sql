-- Whoever owned a space that has been deleted meanwhile, as with his account on another device, is told just that.
create or replace function public.require_owner(p_workspace_id uuid) returns void
language plpgsql stable set search_path = '' as $$
begin
  if public.is_workspace_owner(p_workspace_id) then return; end if;
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  if not exists (select from public.workspaces where id = p_workspace_id) then
    raise exception 'Этого пространства больше нет.';
  end if;
  raise exception 'Это может только владелец пространства.';
end
$$;
