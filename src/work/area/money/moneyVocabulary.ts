import { tx } from '../../../core/i18n/translate.ts';
import type { Asset, ItemKind } from '../../../core/warehouse/warehouseTypes.ts';

export type MoneyOperationType = 'income' | 'expense' | 'transfer';

const FINANCE_KIND_LABELS: Record<MoneyOperationType, string> = {
  income: 'Приход',
  expense: 'Расход',
  transfer: 'Перевод',
};

/** In Russian goods come and go under the same words as money; in English they don't. */
export const financeKindLabel = (kind: MoneyOperationType): string =>
  tx(FINANCE_KIND_LABELS[kind], { context: 'money' });

export const financeKinds = () =>
  (['income', 'expense', 'transfer'] as const).map((value) => ({ value, label: financeKindLabel(value) }));

// Articles are stored in Russian, and translated where they are shown.
const TEAM_INCOME_CATEGORIES = ['Оплата от заказчика', 'Аванс / Предоплата', 'Доплата по акту', 'Прочие поступления'];
const TEAM_EXPENSE_CATEGORIES = [
  'Закупка материалов и ТМЦ',
  'Оплата субподрядчикам',
  'Зарплата и выплаты бригаде',
  'ГСМ, доставка и логистика',
  'Аренда инструмента и техники',
  'Хозяйственные и расходники',
  'Прочие расходы',
];
const HOME_INCOME_CATEGORIES = ['Зарплата', 'Подарки', 'Возврат долга', 'Прочие поступления'];
const HOME_EXPENSE_CATEGORIES = [
  'Продукты',
  'Дом',
  'Транспорт',
  'Здоровье',
  'Отдых',
  'Возврат долга',
  'Прочие расходы',
];

export function articlesOf(type: 'income' | 'expense', isBusiness: boolean): string[] {
  if (type === 'income') return isBusiness ? TEAM_INCOME_CATEGORIES : HOME_INCOME_CATEGORIES;
  return isBusiness ? TEAM_EXPENSE_CATEGORIES : HOME_EXPENSE_CATEGORIES;
}

export const debtPaymentArticle = (isBusiness: boolean): string =>
  isBusiness ? 'Зарплата и выплаты бригаде' : 'Возврат долга';

export const DEBT_CATEGORY = 'Долг / Обязательство';

/** What a new account can be. Only a business hands out money to be accounted for. */
export const accountKinds = (isBusiness: boolean) => [
  { value: 'Банк', label: 'Банк (Безнал)' },
  { value: 'Касса', label: 'Наличные' },
  { value: 'Бюджет', label: 'Общий бюджет' },
  ...(isBusiness ? [{ value: 'Подотчет', label: 'Подотчёт' }] : []),
];

export const ACCOUNT_CATEGORIES = [
  { value: 'Банк', label: 'Банковский расчётный счёт' },
  { value: 'Касса', label: 'Наличная касса' },
  { value: 'Бюджет', label: 'Общий бюджет / Фонд' },
  { value: 'Подотчет', label: 'Подотчётное лицо' },
  { value: DEBT_CATEGORY, label: 'Обязательство / Долг сотрудникам' },
];

type Account = Pick<Asset, 'kind' | 'category'>;

/** The choice that stands for an account as it is now. Categories that people never chose may say something else. */
export function accountCategory({ kind, category }: Account): string {
  const isChoice = ACCOUNT_CATEGORIES.some(({ value }) => value === category);
  const isDebtChoice = category === DEBT_CATEGORY;
  if (kind === 'debt') return !category || (isChoice && !isDebtChoice) ? DEBT_CATEGORY : category;
  return !category || isDebtChoice ? 'Касса' : category;
}

/** What the account becomes with a category. Only a new choice makes it a debt, or ends that. */
export function kindOfCategory(category: string, account: Account): ItemKind {
  if (category === accountCategory(account)) return account.kind;
  return category === DEBT_CATEGORY ? 'debt' : 'account';
}
