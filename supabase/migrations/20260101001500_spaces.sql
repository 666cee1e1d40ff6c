-- Spaces and memberships: who reads them, and everything that happens between an invitation and leaving.

-- Spaces -----------------------------------------------------------------------------------------------------------

grant select, update (name, currency, updated_at) on public.workspaces to authenticated;

-- Also where the caller is only invited or has applied: he sees the name of the space.
create function public.joined_workspaces() returns setof uuid
language sql stable security definer set search_path = '' rows 5 as $$
  select workspace_id from public.team_members where member_id = auth.uid();
$$;

-- Clients read their spaces without a filter: this rule alone picks the rows.
create policy "people see their own spaces and those they joined or were invited to" on public.workspaces
  for select to authenticated
  using (owner_id = (select auth.uid()) or id = any (array(select public.joined_workspaces())));
create policy "owners change their spaces" on public.workspaces
  for update to authenticated using (owner_id = (select auth.uid()));

create trigger stamp_change before update on public.workspaces for each row execute function public.stamp_change();

-- What no reference takes along.
create function public.clear_space() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  insert into public.file_removals (bucket, prefix) values
    ('chat-attachments', old.id || '/'),
    ('chat-attachments', 'team-chat/' || old.id || '/'),
    ('avatars', 'ws/' || old.id || '/');
  delete from public.deleted_records where workspace_id = old.id;
  return null;
end
$$;

create trigger clear_space after delete on public.workspaces for each row execute function public.clear_space();

-- Members ----------------------------------------------------------------------------------------------------------

grant select, delete, update (can_edit, uchastok) on public.team_members to authenticated;

create policy "people see their memberships, members each other, editors also who wants to join" on public.team_members
  for select to authenticated
  using (
    member_id = (select auth.uid())
    or workspace_id = any (array(select public.editor_workspaces()))
    or (status = 'active' and workspace_id = any (array(select public.member_workspaces())))
  );
create policy "owners change their members' rights" on public.team_members
  for update to authenticated using (team_owner_id = (select auth.uid()));
create policy "owners remove members, and members leave" on public.team_members
  for delete to authenticated using ((select auth.uid()) in (team_owner_id, member_id));

create function public.set_team_owner() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  select owner_id into new.team_owner_id from public.workspaces where id = new.workspace_id and type = 'team';
  if not found then raise exception 'В личном пространстве нет участников.'; end if;
  return new;
end
$$;

create trigger set_team_owner before insert on public.team_members
  for each row execute function public.set_team_owner();

-- Whatever road an invitation or application took, its notices are done with. Who leaves a space loses its notices, and
-- nobody waits for him any longer on its open tasks.
create function public.end_membership_state() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  if old.status in ('pending', 'applied') then
    update public.notifications set is_read = true where entity_id = old.id and not is_read;
  elsif exists (select from public.workspaces where id = old.workspace_id) then
    perform public.release_assignee(old.workspace_id, old.member_id);
    update public.notifications set is_read = true
    where user_id = old.member_id and workspace_id = old.workspace_id and not is_read;
  end if;
  return null;
end
$$;

create trigger end_membership_state after delete on public.team_members
  for each row execute function public.end_membership_state();
create trigger end_invitation after update on public.team_members
  for each row when (old.status <> new.status) execute function public.end_membership_state();

-- Memberships of one person change one after another, so that two roads at once cannot pass his limit of spaces.
create function public.lock_memberships(p_user_id uuid) returns void
language sql set search_path = '' as $$
  select pg_advisory_xact_lock(hashtextextended('memberships ' || p_user_id, 0));
$$;

create function public.check_membership_limit(p_user_id uuid) returns void
language plpgsql set search_path = '' as $$
begin
  if (select count(*) from public.team_members where member_id = p_user_id and status = 'active') < 3 then
    return;
  end if;
  if p_user_id = auth.uid() then
    raise exception 'Вы состоите в 3 командах, это предел.';
  end if;
  raise exception 'Этот человек состоит в 3 командах, это предел.';
end
$$;

-- The one step in which an invitation or application becomes a membership. It begins without sections, which the owner
-- opens; the edit right may have been set on the invitation already. The new member's page learns of the space by the
-- change of `workspaces`, the only table it listens to for that.
create function public.activate_member(p_row_id uuid, p_user_id uuid) returns void
language plpgsql set search_path = '' as $$
begin
  perform public.check_membership_limit(p_user_id);
  update public.team_members set status = 'active', visible_tabs = '{}', joined_at = now() where id = p_row_id;
  update public.workspaces set updated_at = clock_timestamp()
  where id = (select workspace_id from public.team_members where id = p_row_id);
end
$$;

create function public.require_owner(p_workspace_id uuid) returns void
language plpgsql stable set search_path = '' as $$
begin
  if not public.is_workspace_owner(p_workspace_id) then
    raise exception 'Это может только владелец пространства.';
  end if;
end
$$;

-- Setting a space up -----------------------------------------------------------------------------------------------

create function public.configure_shared_workspace(p_purpose text, p_name text) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  wanted_name constant text := nullif(trim(p_name), '');
  space_id uuid;
begin
  if auth.uid() is null then raise exception 'Войдите в аккаунт.'; end if;
  if p_purpose is null or p_purpose not in ('family', 'team') then
    raise exception 'Выберите семью или команду.';
  end if;
  if length(wanted_name) > 80 then raise exception 'Название пространства: не больше 80 символов.'; end if;

  insert into public.workspaces (owner_id, type, purpose, name, join_code)
  values (
    auth.uid(), 'team', p_purpose,
    coalesce(wanted_name, case p_purpose when 'family' then 'Наша семья' else 'Наша команда' end),
    public.new_code()
  )
  on conflict do nothing returning id into space_id;
  if space_id is not null then return space_id; end if;

  update public.workspaces
  set name = coalesce(wanted_name, name), join_code = coalesce(join_code, public.new_code())
  where owner_id = auth.uid() and type = 'team' and coalesce(purpose, 'team') = p_purpose
  returning id into space_id;
  if space_id is null then raise exception 'Не удалось создать код пространства. Повторите.'; end if;
  return space_id;
end
$$;

create function public.set_workspace_description(p_workspace_id uuid, p_description text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  perform public.require_owner(p_workspace_id);
  if length(p_description) > 500 then raise exception 'Описание пространства: не больше 500 символов.'; end if;
  update public.workspaces set description = p_description where id = p_workspace_id;
end
$$;

-- Only a picture that lies in the space's own folder, or none.
create function public.set_workspace_avatar(p_workspace_id uuid, p_url text) returns void
language plpgsql security definer set search_path = '' as $$
declare
  folder constant text := '/storage/v1/object/public/avatars/ws/' || p_workspace_id;
begin
  if not public.can_edit_workspace(p_workspace_id)
    or not exists (select from public.workspaces where id = p_workspace_id and type = 'team')
  then
    raise exception 'Недостаточно прав.';
  end if;
  if p_url !~ ('^https?://[^/?#\s]+' || folder || '/[^/?#\s]+([?][^#\s]*)?$') then
    raise exception 'Загрузите картинку в папку этого пространства.';
  end if;
  update public.workspaces set avatar_url = p_url where id = p_workspace_id;
end
$$;

create function public.set_workspace_currency(p_workspace_id uuid, p_currency text) returns void
language plpgsql security definer set search_path = '' as $$
begin
  if not public.can_edit_workspace(p_workspace_id) then raise exception 'Недостаточно прав.'; end if;
  update public.workspaces set currency = p_currency where id = p_workspace_id and currency is distinct from p_currency;
exception when check_violation or not_null_violation then
  raise exception 'Такой валюты учёта нет.';
end
$$;

create function public.rotate_team_join_code(p_workspace_id uuid) returns text
language plpgsql security definer set search_path = '' as $$
declare
  fresh_code text;
begin
  perform public.require_owner(p_workspace_id);
  update public.workspaces set join_code = public.new_code()
  where id = p_workspace_id and type = 'team' returning join_code into fresh_code;
  if fresh_code is null then raise exception 'Код есть только у семьи и команды.'; end if;
  return fresh_code;
end
$$;

-- Joining ----------------------------------------------------------------------------------------------------------

create function public.invite_team_member(p_invite_code text, p_workspace_id uuid default null) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  space public.workspaces;
  invited public.profiles;
  present_status text;
  row_id uuid;
begin
  if p_workspace_id is null then
    select * into space from public.workspaces where owner_id = auth.uid() and type = 'team'
    order by purpose is not distinct from 'family' limit 1;
    if not found then raise exception 'Сначала создайте семью или команду в профиле.'; end if;
  else
    perform public.require_owner(p_workspace_id);
    select * into space from public.workspaces where id = p_workspace_id;
  end if;

  select * into invited from public.profiles where invite_code = upper(trim(p_invite_code));
  if not found then raise exception 'Человек с таким кодом не найден.'; end if;
  if invited.id = auth.uid() then raise exception 'Нельзя пригласить себя.'; end if;

  perform public.lock_memberships(invited.id);
  select status into present_status from public.team_members where workspace_id = space.id and member_id = invited.id;
  if present_status = 'active' then raise exception 'Этот человек уже в вашей команде.'; end if;
  if present_status = 'pending' then raise exception 'Приглашение ожидает ответа.'; end if;
  if present_status = 'applied' then
    raise exception 'Этот человек подал заявку. Примите её в списке заявок.';
  end if;
  if invited.block_team_invites then raise exception 'Этот человек запретил приглашения в команды.'; end if;
  perform public.check_membership_limit(invited.id);

  insert into public.team_members (workspace_id, member_id, status, invite_code)
  values (space.id, invited.id, 'pending', invited.invite_code) returning id into row_id;
  perform public.notify_people(
    array[invited.id], 'team_invite', 'team_invite', row_id, space.id,
    'Приглашение в пространство', format('«%s» ждёт вашего ответа', space.name), auth.uid()
  );
  return row_id;
end
$$;

-- The profile sends the row's id, the inbox either that or the space's.
create function public.accept_team_invite(p_invite_id uuid) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  invitation public.team_members;
begin
  perform public.lock_memberships(auth.uid());
  select * into invitation from public.team_members
  where p_invite_id in (id, workspace_id) and member_id = auth.uid() and status in ('pending', 'active')
  for no key update;
  if not found then raise exception 'Приглашение больше не действует.'; end if;
  if invitation.status = 'pending' then
    perform public.activate_member(invitation.id, auth.uid());
  end if;
  return invitation.workspace_id;
end
$$;

create function public.reject_team_invite(p_invite_id uuid) returns void
language sql security definer set search_path = '' as $$
  delete from public.team_members
  where p_invite_id in (id, workspace_id) and member_id = auth.uid() and status = 'pending';
$$;

create function public.apply_to_team(p_join_code text) returns uuid
language plpgsql security definer set search_path = '' as $$
declare
  space public.workspaces;
  applicant public.profiles;
  row_id uuid;
begin
  select * into applicant from public.profiles where id = auth.uid();
  if not found then raise exception 'Войдите в аккаунт.'; end if;
  select * into space from public.workspaces where join_code = upper(trim(p_join_code));
  if not found then raise exception 'Пространство с таким кодом не найдено.'; end if;
  if space.owner_id = applicant.id then raise exception 'Нельзя подать заявку в свою команду.'; end if;

  perform public.lock_memberships(applicant.id);
  if exists (select from public.team_members where workspace_id = space.id and member_id = applicant.id) then
    raise exception 'Вы уже в этом пространстве, или ваша заявка уже отправлена.';
  end if;
  perform public.check_membership_limit(applicant.id);

  insert into public.team_members (workspace_id, member_id, status, invite_code)
  values (space.id, applicant.id, 'applied', applicant.invite_code) returning id into row_id;
  perform public.notify_people(
    array(
      select space.owner_id
      union all
      select member_id from public.team_members where workspace_id = space.id and status = 'active' and can_edit
    ),
    'team_application', 'team_application', row_id, space.id,
    'Заявка в пространство', format('%s хочет вступить в «%s»', public.shown_name(applicant.id), space.name),
    applicant.id
  );
  return row_id;
end
$$;

create function public.decide_team_application(p_row_id uuid, p_accept boolean) returns void
language plpgsql security definer set search_path = '' as $$
declare
  application public.team_members;
begin
  select * into application from public.team_members where id = p_row_id;
  if not found then raise exception 'Заявка уже рассмотрена.'; end if;
  if not public.can_edit_workspace(application.workspace_id) then raise exception 'Недостаточно прав.'; end if;

  perform public.lock_memberships(application.member_id);
  perform from public.team_members where id = p_row_id and status = 'applied' for no key update;
  if not found then raise exception 'Заявка уже рассмотрена.'; end if;
  if p_accept then
    perform public.activate_member(p_row_id, application.member_id);
  else
    delete from public.team_members where id = p_row_id;
  end if;
end
$$;

-- Members' rights --------------------------------------------------------------------------------------------------

create function public.remove_team_member(p_row_id uuid) returns void
language plpgsql security definer set search_path = '' as $$
declare
  space_id uuid;
begin
  select workspace_id into space_id from public.team_members where id = p_row_id;
  if not found then return; end if;
  perform public.require_owner(space_id);
  delete from public.team_members where id = p_row_id;
end
$$;

create function public.set_team_member_visible_tabs(p_team_member_id uuid, p_tabs text[]) returns text[]
language plpgsql security definer set search_path = '' as $$
declare
  -- A list even when it holds all four: null would also open sections that come later.
  opened constant text[] := array(
    select tab from unnest(array['tasks', 'resources', 'documents', 'analytics']) as tab where tab = any (p_tabs)
  );
  space_id uuid;
begin
  select workspace_id into space_id from public.team_members where id = p_team_member_id;
  perform public.require_owner(space_id);
  update public.team_members set visible_tabs = opened where id = p_team_member_id;
  return opened;
end
$$;

revoke execute on function
  public.joined_workspaces, public.clear_space, public.set_team_owner, public.end_membership_state,
  public.lock_memberships, public.check_membership_limit, public.activate_member, public.require_owner,
  public.configure_shared_workspace, public.set_workspace_description, public.set_workspace_avatar,
  public.set_workspace_currency, public.rotate_team_join_code, public.invite_team_member, public.accept_team_invite,
  public.reject_team_invite, public.apply_to_team, public.decide_team_application, public.remove_team_member,
  public.set_team_member_visible_tabs
  from public, anon, authenticated;
grant execute on function
  public.joined_workspaces, public.configure_shared_workspace, public.set_workspace_description,
  public.set_workspace_avatar, public.set_workspace_currency, public.rotate_team_join_code, public.invite_team_member,
  public.accept_team_invite, public.reject_team_invite, public.apply_to_team, public.decide_team_application,
  public.remove_team_member, public.set_team_member_visible_tabs
  to authenticated;
