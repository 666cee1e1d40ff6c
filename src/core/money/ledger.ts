import { personAsCalled } from '../people/firstNames.ts';
import { isNameOf } from '../tasks/assignees/assigneeMatching.ts';
import { taskIdFromNoteVudo } from '../tasks/materials/taskNote.ts';
import { findNamed } from '../text/findNamed.ts';
import { normalizeText } from '../text/normalizeText.ts';
import { russian, says } from '../text/russianPattern.ts';
import { deletedItemOf } from '../warehouse/deletedItem.ts';
import { stockChange } from '../warehouse/stockVocabulary.ts';
import type { InventoryEvent, ItemKind } from '../warehouse/warehouseTypes.ts';

/** Before the name of an account people say what it is: «на счёте Сбер», though the card may be called «Карта Сбер». */
export const ACCOUNT_WORD = russian`^(?:касс[уыаей]{0,2}|счет[аеу]?|бюджет[а-я]{0,2}|долг[ауие]?)\> ?`;

const TILL = russian`^касс`;
/** «Основная», as the form and «добавь кассу Основная» name a till */
const CALLED_LIKE_TILL = russian`^[а-я]{2,30}[ая]я\>`;
const CASH = russian`^наличн[а-яё]{2,3}$`;

/** Beside other accounts «касса» means the only till; none for several, or for another word. */
export function tillMeant<Item extends { name: string }>(said: string, accounts: readonly Item[]): Item | undefined {
  if (!says(said, TILL) || said.replace(ACCOUNT_WORD, '').trim()) return undefined;
  const tills = [TILL, CALLED_LIKE_TILL, CASH].map((wording) => accounts.filter(({ name }) => says(name, wording)));
  const [till, another] = tills.find(({ length }) => length > 0) ?? [];
  return another ? undefined : till;
}

type Kinded = { kind: ItemKind };
type Movement = Pick<InventoryEvent, 'event_type'> & { note?: string | null };

/** Whether an item is a till, an account or a debt and no goods. */
export const isMoneyAccount = (item?: Kinded | null): boolean => item?.kind === 'account' || isDebt(item);

export const isDebt = (item?: Kinded | null): boolean => item?.kind === 'debt';

/** «Марине» is no «Арина», however alike they look, and «Ивану» no «Иванов». */
export function notOfOthers<Item extends { name: string }>(accounts: readonly Item[], said: string): Item[] {
  const people = said.split(' ').filter((word) => personAsCalled(word.toLowerCase()));
  return accounts.filter(({ name }) => people.every((person) => isNameOf(person, name)));
}

const OF_EITHER = /(?:[ое]в|[иы]н)[ау](?![а-яё])/i;
const BORNE_BY_MAN = /(?:[ое]в|[иы]н)(?![а-яё])/i;

/** «Сидорову» and «долг Сидорова» may be of a Сидоров as well as of a Сидорова. */
export const menCalled = <Item extends { name: string }>(accounts: readonly Item[], said: string): Item[] =>
  OF_EITHER.test(said) ? accounts.filter(({ name }) => BORNE_BY_MAN.test(name) && isNameOf(said, name)) : [];

/** «Сбер» is the «Сбербанк» too, though nothing else is called by half a word: «Иван» is no «Иванов». */
export function accountsNamed<Item extends Kinded & { name: string }>(all: readonly Item[], said: string): Item[] {
  const accounts = notOfOthers(all, said);
  const named = findNamed(accounts, said);
  // «Карта Оли» has too few letters for an ending.
  const called = said.split(' ').map((word) => personAsCalled(word) ?? word);
  const found = named.length > 0 ? named : findNamed(accounts, called.join(' '));
  const beginning = normalizeText(said).replace(/[аеиоуыюя]$|[ео]м$/, '');
  const begins = (account: Item) =>
    beginning.length > 3 && !isDebt(account) && normalizeText(account.name).startsWith(beginning);
  return found.length > 0 ? [...new Set([...found, ...menCalled(accounts, said)])] : accounts.filter(begins);
}

export const excludeDebtAccounts = <Item extends Kinded>(items: Item[]): Item[] =>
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
