import { AMOUNT } from '../../../../core/text/amount.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian } from '../../../../core/text/russianPattern.ts';
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { amountsIn } from './amountAsSaid.ts';
import { peopleInRow, peopleNamed } from './assigneesAsSaid.ts';
import type { Doubt } from './doubt.ts';
import { saidAmounts } from './heard.ts';

/** «Не 5, а 8» and «к 9 утра» */
const NO_AMOUNT = russian`\<(?:не ${AMOUNT}|${TIME_PHRASE})`;

/** Ids, and what JSON puts around the words. */
const NOT_WRITTEN = /[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}|[",:{}[\]]/g;

interface Told {
  text: string;
  assets: readonly Asset[];
  people?: readonly string[];
}

/** «Купили 10 пачек за 3500 из кассы» as a receipt alone: what no action speaks of is an order that was left out. */
export function leftOut(actions: readonly ProposedAction[], told: Told): Doubt | null {
  // «Заведи пять задач»
  if (actions.every((action) => !isRecordingAction(action) || action.type === 'CREATE_TASK_DRAFT')) return null;
  const written = actions.map(({ payload }) => JSON.stringify(payload).replace(NOT_WRITTEN, ' ')).join(' ');
  const missing = amountLeftOut(actions, written, told) ?? personLeftOut(written, told);
  if (missing === undefined) return null;
  return {
    ask: `«${missing}» я никуда не записала. Что с этим сделать?`,
    hint: `человек назвал и ${missing}, а в вызовах этого нет. Если это ещё одно действие, добавь вызов`,
  };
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
  ];
  const told = amountsIn(replaceAllMatches(numeralsToDigits(text), NO_AMOUNT, ' '));
  return told.find((amount) => amount > 1 && !known.includes(amount));
}

/** Of «Свете и Никите по 3000» nobody may be forgotten. */
const personLeftOut = (written: string, { text, people = [] }: Told): string | undefined =>
  written.includes('assignee_ids')
    ? undefined
    : peopleInRow(text, people).find((person) => !peopleNamed(written, people).includes(person));
