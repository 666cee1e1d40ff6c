import { taskIdFromNoteVudo } from '../tasks/materials/taskNote.ts';
import { replaceAllMatches, russian, says } from '../text/russianPattern.ts';
import { deletedItemOf } from '../warehouse/deletedItem.ts';
import { stockChange } from '../warehouse/stockVocabulary.ts';
import type { Asset, InventoryEvent } from '../warehouse/warehouseTypes.ts';
import { isMoneyUnit } from './currencies.ts';

/** Whole words with their case endings: «Счётчик воды» and «Краска долговечная» are goods. */
const CASE = '(?:а|у|ом|е|ов|ам|ами|ах)?';
const DEBT = `долг(?:и|${CASE})|задолжен\\w{0,9}`;
const MONEY_WORDS = russian`\<(?:бюджет(?:ы|${CASE})|касс(?:а|ы|е|у|ой|ам|ами|ах)?|счет${CASE}|деньг(?:и|ам|ами|ах)|денег|${DEBT})\>`;
/** «Лента для кассы» and «Резинки для денег» are goods: they serve money and are none. */
const FOR_MONEY = russian`\<для (?:[\w-]{1,20} )?(?:\w{1,12}-)?(?:кассы?|счет(?:а|ов)|денег|бюджет(?:а|ов))\>`;
const PAYOUT = 'выплат(?:а|ы|е|у|ой|ам|ами|ах)?';
const DEBT_NAME = russian`\<(?:${DEBT}|${PAYOUT})\>`;
const DEBT_CATEGORY = russian`\<(?:долг(?:и|${CASE})|обязательств\w{0,3})\>`;
const DEBT_DESCRIPTION = russian`\<(?:долг(?:и|${CASE})|задолженность перед)\>`;

type Texts<Field extends keyof Asset> = { [Key in Field]?: string | null };
type Movement = Pick<InventoryEvent, 'event_type'> & { note?: string | null };

/** Whether an item is a till, an account or a debt and no goods. */
export const isMoneyAccount = (item: Texts<'name' | 'unit'>, sectionName?: string | null): boolean =>
  isMoneyUnit(item.unit) || namesMoney(item.name) || namesMoney(sectionName);

const namesMoney = (name?: string | null): boolean =>
  says(name, MONEY_WORDS) && says(replaceAllMatches(String(name), FOR_MONEY), MONEY_WORDS);

export function isDebt(item: Texts<'name' | 'category' | 'description'> | string | null | undefined): boolean {
  if (!item || typeof item === 'string') return DEBT_NAME.test(item ?? '');
  return (
    DEBT_NAME.test(item.name ?? '') ||
    DEBT_CATEGORY.test(item.category ?? '') ||
    DEBT_DESCRIPTION.test(item.description ?? '')
  );
}

/** Whether goods with these texts would count as an account or a debt, and three pieces of them as 3 roubles. */
export const passesForMoney = ({ name, description }: Texts<'name' | 'description'>): boolean =>
  isMoneyAccount({ name }) || isDebt({ name, description });

/** What whoever named goods so is told. */
export const MONEY_NAME_REFUSAL =
  'Слова «касса», «счёт», «деньги», «бюджет» и «долг» отмечают счета и долги. Назовите товар иначе.';

export const excludeDebtAccounts = <Item extends Texts<'name' | 'category' | 'description'>>(items: Item[]): Item[] =>
  items.filter((item) => !isDebt(item));

/** Money that moves between two accounts of the workspace: neither income nor expense. */
export const isTransferEvent = ({ event_type, note }: Movement): boolean =>
  event_type === 'transfer' || /^\s*\[перевод\]/i.test(note ?? '');

/** What a money movement adds to its account's books. One that leaves the balance as it was brings no income either. */
export const ledgerAmount = (event: Movement & Pick<InventoryEvent, 'quantity_change'>): number =>
  isTransferEvent(event) ? 0 : stockChange(event.event_type, event.quantity_change);

export function ledgerEventKind(
  event: Movement & Pick<InventoryEvent, 'quantity_change'>,
): 'income' | 'expense' | 'transfer' {
  const amount = ledgerAmount(event);
  if (amount === 0) return 'transfer';
  return amount > 0 ? 'income' : 'expense';
}

export const ledgerArticleLabel = (event: Movement, article = ''): string =>
  isTransferEvent(event) ? 'Перевод' : article.trim() || 'Без статьи';

type PlacedMovement = Movement &
  Partial<Pick<InventoryEvent, 'asset_id' | 'asset_name' | 'deleted_item' | 'source_location' | 'target_location'>>;

/** Operations of accounts deleted long ago are known by the places that stand for "no counterparty". */
const isOfDeletedAccount = ({ asset_id, asset_name, source_location: from, target_location: to }: PlacedMovement) =>
  !asset_id && ((from === 'Поступление' && to === asset_name) || (from === asset_name && to === 'Получатель'));

/** Whether a movement belongs into the money journal: on an account, a transfer, or tagged as money. */
export function isCashFlowEvent(
  event: PlacedMovement,
  moneyAccountIds: ReadonlySet<string>,
  debtAccountIds: ReadonlySet<string>,
): boolean {
  const account = event.asset_id ?? '';
  const deleted = deletedItemOf(event);
  if (debtAccountIds.has(account) || isDebt(deleted)) return false;
  if (deleted && isMoneyAccount(deleted)) return true;
  if (moneyAccountIds.has(account)) return true;
  // People without a right to the money write these, and their notes hold the words of the task.
  if (taskIdFromNoteVudo(event.note)) return false;
  return isOfDeletedAccount(event) || isTransferEvent(event) || /\[(статья|контрагент):/i.test(event.note ?? '');
}

export const netOfDebt = (amount: number, debtTotal: number): number => (debtTotal > 0 ? amount - debtTotal : amount);

/** How much of a payment goes against a debt. */
export const debtRepaymentAmount = (amount: number, debt: number): number =>
  amount > 0 && debt > 0 ? Math.min(amount, debt) : 0;
