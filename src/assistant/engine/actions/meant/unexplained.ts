import { replaceAllMatches, russian } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { TIME_PHRASE } from '../../parser/russianTime.ts';
import { inUnitOf } from '../../parser/stock/inUnitOf.ts';
import type { KnownRecords } from './knownRecords.ts';
import { isMadeUp } from './leftOut.ts';
import { MISREAD_STOCK } from './misreadStock.ts';
import { MISREAD_TASKS } from './misreadTasks.ts';
import { saidMore } from './moreOfTheSame.ts';
import { nameCut, otherPerson, otherPlace } from './otherNamed.ts';
import { unnamedBeside } from './ownWords.ts';
import { peopleGiven, peopleNamed, withoutTeller } from './peopleNamed.ts';
import { amountsIn, saidAmounts } from './spokenAmounts.ts';
import { withoutBalances } from './spokenMovement.ts';
import { type Misreading, type Whole, wholeOf } from './whole.ts';

/**
 * What an answer as a whole takes for something else, told to the model in its own terms. The rules for each call know
 * what usually goes wrong there: this holds for all that comes out of them.
 */
export function misread(actions: readonly ProposedAction[], records: KnownRecords): string | null {
  const whole = wholeOf(actions, records);
  return (whole && [...MISREAD_TASKS, ...MISREAD_STOCK, ...OTHERS].find(([isIt]) => isIt(whole))?.[1]) ?? null;
}

const OTHERS: readonly Misreading[] = [
  [otherPerson, 'это о другом человеке'],
  [otherPlace, 'человек назвал другой счёт или другую полку'],
  [nameCut, 'название сказано целиком, а здесь только часть'],
  [unnamedBeside, 'одну из этих записей человек не назвал'],
];

/** Who and how many were named, and stand nowhere in the answer. */
export function forgotten(actions: readonly ProposedAction[], records: KnownRecords): string | null {
  const whole = wholeOf(actions, records);
  const left = whole && (forgottenPerson(whole) ?? forgottenNumber(whole));
  return left ? `человек назвал и ${left}, а в вызовах этого нет` : null;
}

/** Making or changing it, and neither its end nor what is said about it. */
const ordersWork = ({ type, payload }: ProposedAction): boolean =>
  type.includes('TASK') && type !== 'ADD_TASK_COMMENT' && payload.status !== 'done';

/** «Ворота на пятницу, и Тимура туда» with the day alone. Whoever is named beside somebody who gets it may only be spoken of. */
function forgottenPerson({ actions, text, written, people = [] }: Whole): string | undefined {
  const given = actions.some(ordersWork) ? peopleGiven(withoutTeller(text), people) : [];
  const told = peopleNamed(written, people, '');
  return given.some((person) => told.includes(person)) ? undefined : given[0];
}

const BOOKS = ['CREATE_INVENTORY_EVENT_DRAFT', 'CREATE_ASSET_DRAFT', 'TRANSFER_MONEY'];

const TIME = russian`\<${TIME_PHRASE}`;

/** A number that was said, and that nothing booked is or follows from. «Обе» counts, and says no number. */
function forgottenNumber({ actions, text, written, assets }: Whole): number | undefined {
  if (!actions.every(({ type }) => BOOKS.includes(type))) return undefined;
  const numbers = saidAmounts(written);
  const booked = assets.filter(({ id }) => actions.some(({ payload }) => payload.asset_id === id));
  const said = amountsIn(booked.reduce(inUnitOf, replaceAllMatches(withoutBalances(text), TIME, ' ')));
  const isKnown = (amount: number) =>
    written.includes(String(amount)) ||
    isMadeUp(amount, actions, { text, assets }) ||
    numbers.some((one) => [one % amount, one * 1000 - amount, one - amount * 1000].includes(0)) ||
    // «Утром 4, вечером 6» as 10
    [...said, ...numbers].some((other) => numbers.some((one) => [one + other, one - other].includes(amount)));
  // «10 утром, ещё 10 вечером» as 10
  const more = saidMore(text);
  const isTwice = more !== null && said.indexOf(more) < said.lastIndexOf(more);
  if (isTwice && numbers.filter((one) => one === more).length < 2 && !numbers.includes(more * 2)) return more;
  return said.find((one) => one > 2 && !isKnown(one));
}
