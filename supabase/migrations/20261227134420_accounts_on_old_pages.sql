-- In the form of an account its category alone used to say that it is a debt. Pages that were opened before items had a
-- kind still send no more, and what their users chose must not be undone.

create or replace function public.keep_item_kind() returns trigger
language plpgsql set search_path = '' as $$
declare
  debt constant text := 'Долг / Обязательство';
begin
  if coalesce(new.kind, '') = '' then new.kind := old.kind; end if;
  -- All other edits of a category come with an `asset_type`.
  if old.kind <> 'goods' and new.kind = old.kind and new.asset_type is not distinct from old.asset_type
    and new.category in ('Банк', 'Касса', 'Бюджет', 'Подотчет', debt)
    and (new.category = debt) is distinct from (old.category = debt)
  then
    new.kind := case when new.category = debt then 'debt' else 'account' end;
  end if;
  if new.kind <> old.kind and 'goods' in (new.kind, old.kind) then
    raise exception 'Товар не может стать счётом или долгом, а счёт и долг — товаром.';
  end if;
  return new;
end
$$;

drop trigger keep_kind on public.assets;
create trigger keep_kind before update on public.assets for each row
  when ((new.kind, new.category) is distinct from (old.kind, old.category)) execute function public.keep_item_kind();
