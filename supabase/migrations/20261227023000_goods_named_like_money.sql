-- Screens tell accounts and debts also by their names (`passesForMoney` in src/core/money/ledger.ts, the same words).
-- Goods of such a name would leave the stock, and thirty pieces would count as 30 roubles.
create function public.passes_for_money(p_name text, p_description text) returns boolean
language sql immutable parallel safe set search_path = '' as $$
  select
    regexp_replace(
      public.fold_text(p_name),
      '(^|[^а-яa-z0-9])для\s+([а-яa-z0-9-]+\s+)?([а-яa-z0-9]+-)?(кассы?|счет(а|ов)|денег|бюджет(а|ов))(?![а-яa-z0-9])',
      '', 'g'
    ) ~ '(^|[^а-яa-z0-9])((бюджет|счет)(а|у|ом|е|ов|ам|ами|ах)?|бюджеты|касс(а|ы|е|у|ой|ам|ами|ах)?|деньг(и|ам|ами|ах)|денег)(?![а-яa-z0-9])'
    or public.fold_text(p_name) ~
      '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|задолжен[а-я]*|выплат(а|ы|е|у|ой|ам|ами|ах)?)(?![а-яa-z0-9])'
    or coalesce(public.fold_text(p_description) ~
      '(^|[^а-яa-z0-9])(долг(и|а|у|ом|е|ов|ам|ами|ах)?|задолженность\s+перед)(?![а-яa-z0-9])', false);
$$;

revoke execute on function public.passes_for_money from public, anon, authenticated;

-- The part of a state that the other side has sent. An empty unit counts as not sent.
create or replace function public.checked_exchange_fields(p_entity text, p_sent jsonb) returns jsonb
language plpgsql stable set search_path = '' as $$
declare
  checked jsonb;
begin
  select coalesce(jsonb_object_agg(field, public.checked_exchange_value(field, p_sent ->> field)), '{}') into checked
  from jsonb_object_keys(public.new_exchange_state(p_entity)) as field
  where p_sent ? field and not (field = 'unit' and public.exchange_text(p_sent ->> field) = '');
  if public.exchange_title(checked) = '' then raise exception 'ID и название обязательны.'; end if;
  if p_entity = 'assets' and public.passes_for_money(checked ->> 'name', checked ->> 'description') then
    raise exception
      'слова «касса», «счёт», «деньги», «бюджет» и «долг» отмечают счета и долги. Уберите их из названия и описания товара.';
  end if;
  return checked;
end
$$;
