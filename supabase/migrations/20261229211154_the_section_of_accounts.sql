-- The application makes a section for the accounts. Without them only this column tells it from an empty shelf.
alter table public.asset_sections add column is_money boolean not null default false;

drop trigger stamp_change on public.asset_sections;
create trigger stamp_change before update of name, is_money, updated_at on public.asset_sections
  for each row execute function public.stamp_change();

alter table public.asset_sections disable trigger user;
update public.asset_sections s set is_money = true
where s.name = 'Счета и кассы' or (
  exists (select from public.assets a where a.section_id = s.id and a.kind <> 'goods')
  and not exists (select from public.assets a where a.section_id = s.id and a.kind = 'goods')
);
alter table public.asset_sections enable trigger user;
