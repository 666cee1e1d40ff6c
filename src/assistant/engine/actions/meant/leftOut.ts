import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { AMOUNT } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../actionTypes.ts';
import { amountsIn } from './amountAsSaid.ts';
import { peopleInRow, peopleNamed } from './assigneesAsSaid.ts';
import { listenExactly, saysAll } from './heard.ts';

/** «Не 5, а 8» and «к 9 утра» */
const NO_AMOUNT = russian`\<(?:не ${AMOUNT}|${TIME_PHRASE}|на \d{1,2} (?:утра|дня|вечера))`;

/** «Не Нине, а Алле» */
const NOT_THEM = russian`\<не [а-яё]{2,20}`;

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
  if (recording.length === 0 || recording.length >= PROPOSED_ACTIONS_MAX) return null;
  const written = JSON.stringify(actions.map(({ payload }) => payload)).replace(NOT_WRITTEN, ' ');
  // «Заведи пять задач»
  const isNewTasks = recording.every(({ type }) => type === 'CREATE_TASK_DRAFT');
  const amount = isNewTasks ? undefined : paymentLeftOut(actions, told);
  const missing =
    amount ?? shareLeftOut(recording, told) ?? personLeftOut(written, isNewTasks, told) ?? itemLeftOut(actions, told);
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
  const heard = listenExactly(text);
  return assets.some((item) => isMoneyAccount(item) && !isDebt(item) && heard(item.name).length > 0);
}

const IN_CASH = russian`\<(?:налом|наличк|наличны)`;

/** «Купили 10 пачек, 3500 из кассы»: the sum that has left an account. */
function paymentLeftOut(actions: readonly ProposedAction[], told: Told): number | undefined {
  if (actions.some((action) => movesMoney(action, told)) || !(namesAccount(told) || says(told.text, IN_CASH))) {
    return undefined;
  }
  const written = actions.map(({ payload }) => Number(payload.quantity_change ?? payload.quantity));
  const said = amountsIn(replaceAllMatches(numeralsToDigits(told.text), NO_AMOUNT, ' '));
  return said.findLast((amount) => amount > 1 && !written.includes(amount));
}

/** «Выручка 9200: 5000 нал, остальное по картам» as one receipt of 9200. */
function shareLeftOut(actions: readonly ProposedAction[], told: Told): number | undefined {
  const written = actions.map(({ payload }) => Number(payload.quantity_change));
  const said = amountsIn(told.text).filter((amount) => amount >= SMALLEST_SUM);
  const isOnlyMoney = actions.every((action) => movesMoney(action, told));
  // «Две коробки по 500» as 1000
  const isWritten = (amount: number) => written.some((one) => one % amount === 0);
  return isOnlyMoney && said.includes(written[0]) ? said.find((amount) => !isWritten(amount)) : undefined;
}

/** What is less counts days, people or things. */
const SMALLEST_SUM = 100;

/** Of «Свете и Никите по 3000» nobody may be forgotten, and whoever is named beside a new task may get another one. */
function personLeftOut(written: string, isNewTask: boolean, { text, people = [] }: Told): string | undefined {
  if (written.includes('assignee_ids')) return undefined;
  const meant = replaceAllMatches(text, NOT_THEM, ' ');
  const named = isNewTask ? peopleNamed(meant, people) : peopleInRow(meant, people);
  return named.find((person) => !peopleNamed(written, people, '').includes(person));
}

const HAPPENED = russian`\<[а-яё]{3,20}л[аи]?\>`;

/** «Сергей забрал пылесос и стремянку» */
function itemLeftOut(actions: readonly ProposedAction[], { text, assets }: Told): string | undefined {
  const moved = actions.flatMap(({ type, payload }) =>
    type === 'CREATE_INVENTORY_EVENT_DRAFT' ? [payload.asset_id] : type === 'UPDATE_ASSET_DRAFT' ? [payload.id] : [],
  );
  const isGoods = (item: Asset) => !isMoneyAccount(item) && item.status !== 'written_off';
  const names = assets
    .filter((item) => moved.includes(item.id))
    .map(({ name }) => name)
    .join(' ');
  const isMoved = assets.some((item) => moved.includes(item.id) && isGoods(item));
  // «Купила какао, 4 кило» as the end of a task alone, «продали пальто за 2700» as money alone
  const isCounted = !isMoved && says(text, HAPPENED) && amountsIn(text).length === 1;
  if (!isMoved && !isCounted) return undefined;
  const heard = listenExactly(text);
  const isSaid = ({ name }: Asset) => heard(name).length > 0 && heard(name).length === listenExactly(name)(name).length;
  return assets.find((item) => isGoods(item) && !moved.includes(item.id) && !saysAll(names, item.name) && isSaid(item))
    ?.name;
}
