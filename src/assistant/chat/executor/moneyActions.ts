/*
 * Moves money between two accounts, or from an account to a debt, as a pair of inventory movements
 * written in one batch. Both executors check the payload, ask `pairOf` for the two movement ids
 * and for what is already stored under them, and only then check balances and write. The stored
 * rows make a repeated run recognisable: a complete pair is reported as already saved, and a
 * partial one stops the run with a request to check the journal. Errors are thrown with texts
 * meant for the user.
 */
import { answerOf } from '../../../core/backend/answerOf.ts';
import { supabase } from '../../../core/backend/client.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { formatMoney } from '../../../core/money/formatMoney.ts';
import { isDebt, isMoneyAccount } from '../../../core/money/ledger.ts';
import { debtPaymentMovements, roublesWithin, transferMovements } from '../../../core/money/moneyOperations.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { createInventoryBatch, type NewMovement } from '../../../core/warehouse/movements.ts';
import type { Asset } from '../../../core/warehouse/warehouseTypes.ts';
import { type ActionRun, type Executor, newRowId } from './actionRun.ts';
import { findRecordForAction, readRow } from './findRecord.ts';
import { spokenCurrency, takeFromAccount } from './spokenMoney.ts';

/**
 * Number() turns a missing amount into NaN and an empty one into 0; both are refused here, as are
 * negative and infinite amounts.
 */
const isAmount = (amount: number): boolean => Number.isFinite(amount) && amount > 0;

export const transferMoney: Executor = async (run) => {
  const { payload, workspaceId } = run;
  const amount = Number(payload.quantity_change);
  const accountIds = [trimText(payload.from_asset_id), trimText(payload.to_asset_id)];
  if (!accountIds.every(Boolean) || accountIds[0] === accountIds[1] || !isAmount(amount)) {
    throw new Error('Укажите два разных счёта и положительную сумму перевода.');
  }
  // The look-up of an earlier run needs the server, so a transfer is not queued offline.
  if (isBrowserOffline()) throw new Error('Для связанной финансовой операции нужно подключение к сети.');
  // Comes before the accounts are read: a repeat of a saved transfer should say so, even if the
  // source no longer holds enough money.
  const pair = await pairOf(run, ['outgoing_id', 'incoming_id']);
  const result = { id: pair.ids[0], offline: false };
  if (pair.stored.length === 2) return { ...result, summary: tx('Перевод уже сохранён.') };
  // One row of two: writing again could double one side, so the user has to look first.
  if (pair.stored.length > 0) throw new Error('Результат перевода неоднозначен. Проверьте журнал перед повтором.');

  const [from, to] = await Promise.all(accountIds.map((id) => readRow<Asset>('assets', workspaceId, id)));
  // To pay off a debt is no transfer: the debt would grow.
  if (!isAccount(from) || !isAccount(to)) {
    throw new Error('Перевод доступен только между денежными счетами этого пространства.');
  }
  // Units are compared after normalising, so two spellings of one currency may still match.
  if (spokenCurrency(from.unit, workspaceId) !== spokenCurrency(to.unit, workspaceId)) {
    throw new Error('Выберите счета в одной валюте.');
  }
  const currency = spokenCurrency(payload.unit, workspaceId);
  const roubles = takeFromAccount(from, amount, currency);
  const note = trimText(payload.note);
  const notes = { outgoing: note || 'Списание', incoming: note || 'Зачисление' };
  await pair.write(transferMovements({ from, to, roubles, notes }));
  const moved = { amount: formatMoney(amount, currency), from: from.name, to: to.name };
  return { ...result, summary: tx('Переведено {amount}: «{from}» → «{to}».', moved) };
};

/**
 * Debts are excluded even though they may be money accounts. An undefined item, as `readRow`
 * returns for an unknown id, gives false.
 */
const isAccount = (item: Asset | undefined): item is Asset =>
  Boolean(item && !item.is_archived && isMoneyAccount(item) && !isDebt(item));

export const payDebt: Executor = async (run) => {
  const { payload, workspaceId } = run;
  const amount = Number(payload.quantity_change);
  if (!isAmount(amount)) throw new Error('Укажите положительную сумму выплаты в рублях.');
  // An empty unit counts as roubles; otherwise only «руб», «руб.», rub, rur and ₽ pass, in either
  // case. Nothing is converted.
  if (!/^(?:руб\.?|rub|rur|₽)?$/i.test(trimText(payload.unit))) {
    throw new Error('Укажите сумму выплаты в рублях; курс не угадываю.');
  }
  // Takes a full id or a name that fits exactly one record; an ambiguous or unknown name throws.
  const debt = await findRecordForAction('assets', workspaceId, payload.debt_asset_id, payload.debt_name);
  if (!isDebt(debt)) throw new Error('Выберите существующий денежный долг.');
  const account = await findRecordForAction('assets', workspaceId, payload.cash_asset_id, payload.cash_name);
  // Since an account may not be a debt, this also rules out the same record on both sides.
  if (!isAccount(account)) throw new Error('Выберите денежную кассу для выплаты, а не счёт долга.');

  const pair = await pairOf(run, ['payment_id', 'debt_event_id']);
  const [id] = pair.ids;
  if (pair.stored.length > 0) {
    // The rows may come back in any order, so each side is found by its id: the account under the
    // first, the debt under the second. For a payment of 1500 both must be `consumed` rows of 1500
    // on the right records; another amount or record under these ids is a conflict, not a repeat.
    const isPaid = [account, debt].every((payer, side) =>
      pair.stored.some(
        (row) =>
          row.id === pair.ids[side] &&
          row.asset_id === payer.id &&
          row.event_type === 'consumed' &&
          Math.abs(row.quantity_change - amount) < KOPECK,
      ),
    );
    if (!isPaid) throw new Error('Результат выплаты неоднозначен. Проверьте журнал перед повтором.');
    return { id, summary: tx('Выплата {amount} руб. по долгу «{debt}» уже сохранена.', { amount, debt: debt.name }) };
  }

  // Checked after the stored pair, because a repeat of the payment that cleared the debt would
  // find 0 here.
  if (debt.quantity <= 0) throw new Error('Долг уже погашен. Обновите данные перед оплатой.');
  // The smaller balance is the limit: with 3000 in the account and a debt of 2000, no more than
  // 2000 can be paid.
  const roubles = roublesWithin(Math.min(account.quantity, debt.quantity), amount, 'RUB');
  if (roubles === null) throw new Error('Сумма превышает остаток долга или доступные деньги в кассе. Уточните сумму.');
  const note = { category: 'Выплата долга', counterparty: debt.name, comment: trimText(payload.note) };
  await pair.write(debtPaymentMovements({ account, roubles, note }, debt, `payment_id=${id} ${note.comment}`));
  const names = { amount, account: account.name, debt: debt.name };
  return { id, summary: tx('Выплачено {amount} руб. из «{account}»: долг «{debt}» уменьшен на ту же сумму.', names) };
};

/**
 * Amounts are compared with this tolerance because fractions in floating point may differ
 * slightly.
 */
const KOPECK = 0.01;

/** The two movements of an operation: their ids, what an earlier run has stored under them, and their one write. */
async function pairOf(run: ActionRun, keys: [string, string]) {
  // Finding an earlier run depends on a repeated run getting the same ids for these keys.
  const ids = [await newRowId(run, keys[0]), await newRowId(run, keys[1])];
  // With equal ids the two movements could not be told apart in the journal or in the check above.
  if (ids[0] === ids[1]) throw new Error('Некорректный идентификатор выплаты.');
  const stored = await answerOf(
    supabase
      .from('inventory_events')
      .select('id,asset_id,event_type,quantity_change')
      .eq('workspace_id', run.workspaceId)
      .in('id', ids),
  );
  // Ids are given out by position, so the movements must come in the order of `keys`: outgoing
  // before incoming, payment before debt.
  const write = (movements: [NewMovement, NewMovement]) =>
    createInventoryBatch(
      run.workspaceId,
      movements.map((movement, side) => ({ ...movement, id: ids[side] })),
    );
  return { ids, stored, write };
}
