import { isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { amountsIn } from './amountAsSaid.ts';
import { peopleInRow, peopleNamed } from './assigneesAsSaid.ts';
import { listenTo, saidAmounts, saysAll } from './heard.ts';

/** «Не 5, а 8» and «к 9 утра» */
const NO_AMOUNT = russian`\<(?:не ${AMOUNT}|${TIME_PHRASE}|на \d{1,2} (?:утра|дня|вечера))`;

/** Ids, and what JSON puts around the words. */
const NOT_WRITTEN = /[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}|[",:{}[\]]/g;

interface Told {
  text: string;
  assets: readonly Asset[];
  people?: readonly string[];
}

/** «Купили 10 пачек за 3500 из кассы» as a receipt alone: what no action speaks of is an order that was left out. */
export function leftOut(actions: readonly ProposedAction[], told: Told): { hint: string; ask?: string } | null {
  const recording = actions.filter(isRecordingAction);
  if (recording.length === 0) return null;
  // A sum that stands in the note of a receipt has left no account.
  const isUnpaid = !actions.some((action) => movesMoney(action, told)) && namesAccount(told);
  const written = actions
    .map(({ payload: { note, ...rest } }) => JSON.stringify(isUnpaid ? rest : { ...rest, note }))
    .map((fields) => fields.replace(NOT_WRITTEN, ' '))
    .join(' ');
  // «Заведи пять задач»
  const isNewTasks = recording.every(({ type }) => type === 'CREATE_TASK_DRAFT');
  const amount = isNewTasks ? undefined : amountLeftOut(actions, written, told);
  const missing = amount ?? personLeftOut(written, isNewTasks, told) ?? itemLeftOut(actions, told);
  if (missing === undefined) return null;
  return {
    ...(amount && { ask: `«${amount}» я никуда не записала. Что с этим сделать?` }),
    hint: `человек назвал и ${missing}, а в вызовах этого нет. Если это ещё одно действие, добавь вызов`,
  };
}

const movesMoney = ({ type, payload }: ProposedAction, { assets }: Told): boolean =>
  ['TRANSFER_MONEY', 'PAY_DEBT'].includes(type) ||
  assets.some((item) => item.id === payload.asset_id && isMoneyAccount(item));

/** «За 2400 с карты» */
function namesAccount({ text, assets }: Told): boolean {
  const heard = listenTo(text);
  return assets.some((item) => isMoneyAccount(item) && heard(item.name).length > 0);
}

function amountLeftOut(
  actions: readonly ProposedAction[],
  written: string,
  { text, assets }: Told,
): number | undefined {
  const ids = new Set(actions.flatMap(({ payload }) => [payload.id, payload.asset_id]));
  const items = assets.filter(({ id }) => ids.has(id));
  const known = [
    ...saidAmounts(numeralsToDigits(written)),
    ...items.flatMap(({ name, quantity }) => [Number(quantity), ...saidAmounts(name)]),
    // «Пересчитал: 132» as a write-off of 8.
    ...items.flatMap(({ quantity }) =>
      actions.map(({ payload }) => Number(quantity) - Number(payload.quantity_change ?? 0)),
    ),
  ];
  const told = amountsIn(replaceAllMatches(numeralsToDigits(text), NO_AMOUNT, ' '));
  return told.find((amount) => amount > 1 && !known.includes(amount));
}

/** Of «Свете и Никите по 3000» nobody may be forgotten, and whoever is named beside a new task may get another one. */
function personLeftOut(written: string, isNewTask: boolean, { text, people = [] }: Told): string | undefined {
  if (written.includes('assignee_ids')) return undefined;
  const named = isNewTask ? peopleNamed(text, people) : peopleInRow(text, people);
  return named.find((person) => !peopleNamed(written, people).includes(person));
}

/** «Сергей забрал пылесос и стремянку» */
function itemLeftOut(actions: readonly ProposedAction[], { text, assets }: Told): string | undefined {
  const moved = actions.flatMap(({ type, payload }) =>
    type === 'CREATE_INVENTORY_EVENT_DRAFT' ? [payload.asset_id] : [],
  );
  const isGoods = (item: Asset) => !isMoneyAccount(item) && item.status !== 'written_off';
  const names = assets.filter((item) => moved.includes(item.id)).map(({ name }) => name);
  if (names.length === 0 || !assets.some((item) => moved.includes(item.id) && isGoods(item))) return undefined;
  return assets.find(
    (item) => isGoods(item) && !moved.includes(item.id) && !names.includes(item.name) && saysAll(text, item.name),
  )?.name;
}
