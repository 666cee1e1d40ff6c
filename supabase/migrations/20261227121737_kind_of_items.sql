-- Whether an item is goods, a money account or a debt. Writers say it; for those who don't, older clients among them, it
-- is told once from the item's words, when the row is written. No later change of a word changes it.

-- `kindFromWords` (src/core/warehouse/kindFromWords.ts) is the same rule, for copies that devices have kept.
create function public.names_money(p_name text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select regexp_replace(
    translate(public.fold_text(p_name), E'\u00a0', ' '),
    '(^|[^а-яa-z0-9])для\s+([а-яa-z0-9-]+\s+)?([а-яa-z0-9]+-)?(кассы?|счет(а|ов)|денег|бюджет(а|ов))(?![а-яa-z0-9])',
    '', 'g'
  ) ~ '(^|[^а-яa-z0-9])((бюджет|счет|долг)(а|у|ом|е|ов|ам|ами|ах)?|бюджеты|долги|касс(а|ы|е|у|ой|ам|ами|ах)?|деньг(и|ам|ами|ах)|денег|задолжен[а-я]*)(?![а-яa-z0-9])';
$$;

create function public.kind_from_words(
  p_name text, p_unit text, p_category text, p_description text, p_section text
) returns text
language sql immutable parallel safe set search_path = '' as $$
  select case
    when public.fold_text(p_name) ~
        '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|задолжен[а-я]*|выплат(а|ы|е|у|ой|ам|ами|ах)?)(?![а-яa-z0-9])'
      or public.fold_text(p_category) ~
        '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|обязательств[а-я]{0,3})(?![а-яa-z0-9])'
      or public.fold_text(p_description) ~
        '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|задолженность\s+перед)(?![а-яa-z0-9])'
      then 'debt'
    when public.is_money_unit(p_unit) or public.names_money(p_name) or public.names_money(p_section) then 'account'
    else 'goods'
  end;
$$;

-- Empty means that the writer didn't say.
alter table public.assets add column kind text default '';

create or replace function public.complete_item_kind() returns trigger
language plpgsql set search_path = '' as $$
begin
  -- Two names for one thing; each writer knows one of them.
  new.category := coalesce(new.category, new.asset_type, 'material');
  new.asset_type := coalesce(new.asset_type, new.category);
  if coalesce(new.kind, '') = '' then
    new.kind := public.kind_from_words(
      new.name, new.unit, new.category, new.description,
      (select name from public.asset_sections where id = new.section_id)
    );
  end if;
  return new;
end
$$;

create function public.keep_item_kind() returns trigger
language plpgsql set search_path = '' as $$
begin
  if coalesce(new.kind, '') = '' then new.kind := old.kind; end if;
  if new.kind <> old.kind and 'goods' in (new.kind, old.kind) then
    raise exception 'Товар не может стать счётом или долгом, а счёт и долг — товаром.';
  end if;
  return new;
end
$$;

create trigger keep_kind before update on public.assets for each row
  when (new.kind is distinct from old.kind) execute function public.keep_item_kind();

-- Rows of before ---------------------------------------------------------------------------------------------------
-- No trigger may take this for a change that somebody made: forms that are open and edits made offline still fit.

alter table public.assets disable trigger user;
update public.assets a set kind = public.kind_from_words(
  a.name, a.unit, a.category, a.description, (select s.name from public.asset_sections s where s.id = a.section_id)
);
alter table public.assets enable trigger user;
alter table public.assets alter column kind set not null, add check (kind in ('goods', 'account', 'debt'));

-- Movements of deleted items keep their kind too. Of items that were deleted before anything was kept, only the name is
-- left: one that names money is none of the goods.
create or replace function public.keep_deleted_item() returns trigger
language plpgsql security definer set search_path = '' as $$
begin
  -- With its whole space gone, nobody reads the movements any more.
  update public.inventory_events
  set deleted_item = jsonb_build_object(
    'kind', old.kind, 'unit', old.unit, 'category', old.category, 'description', old.description
  )
  where asset_id = old.id and exists (select from public.workspaces where id = old.workspace_id);
  return old;
end
$$;

alter table public.inventory_events disable trigger user;
update public.inventory_events set deleted_item = deleted_item || jsonb_build_object('kind', public.kind_from_words(
  asset_name, deleted_item ->> 'unit', deleted_item ->> 'category', deleted_item ->> 'description', null
))
where deleted_item is not null;
-- One without the places or tags of an operation stands in no journal, like that of a debt.
update public.inventory_events set deleted_item = jsonb_build_object('unit', '₽', 'kind', case when task_id is null and (
  (source_location = 'Поступление' and target_location = asset_name)
  or (source_location = asset_name and target_location = 'Получатель')
  or event_type = 'transfer' or public.fold_text(note) ~ '^\s*\[перевод\]|\[(статья|контрагент):'
) then 'account' else 'debt' end)
where asset_id is null and deleted_item is null and public.names_money(asset_name);
alter table public.inventory_events enable trigger user;

revoke execute on function public.keep_item_kind from public, anon, authenticated;
revoke execute on function public.names_money, public.kind_from_words from public, anon;
grant execute on function public.names_money, public.kind_from_words to authenticated;
