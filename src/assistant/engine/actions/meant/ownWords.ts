import { isDebt, isMoneyAccount } from '../../../../core/money/ledger.ts';
import { readAmount } from '../../../../core/text/amount.ts';
import { normalizeForMatch, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { BORDER } from './clauses.ts';
import { listenExactly, listenTo } from './heard.ts';
import type { KnownRecords } from './knownRecords.ts';
import { withoutPeople } from './peopleNamed.ts';
import { EACH, timesSaid } from './spokenAmounts.ts';
import { tellsOfDeed } from './spokenMovement.ts';

/** All that an answer would change, and every word that it writes. */
interface Whole extends KnownRecords {
  actions: readonly ProposedAction[];
  written: string;
}

/**
 * «Маяк отвезли» as the end of «Отвезти заказ в Маяк» and of «Отвезти заказ в Бублик»: whatever changes beside something
 * that was named has words of its own.
 */
export function unnamedBeside(whole: Whole): boolean {
  const subjects = subjectsOf(whole);
  const heardIn = (text: string) => subjects.map(({ name }) => listenTo(name)(text));
  const now = heardIn(whole.text);
  // «До среды» completes what was said before.
  const isNamed = now.some(isHeard);
  const heard = isNamed ? now : heardIn(whole.earlier);
  const tasks = subjects.filter(({ isTask }) => isTask);
  const said = isNamed ? whole.text : whole.earlier;
  // «Ходики Савчука» begin as those of the Савельевы do.
  const isLess = [listenTo, listenExactly].some((listen) => {
    const listeners = tasks.map(({ name }) => listen(name));
    return listeners.some((one) => listeners.some((other) => saysLess(said, one, other)));
  });
  if (isLess) return true;
  return heard.some(isHeard) && !heard.every(isHeard) && !(isNamed && saysMore(whole));
}

type Listener = ReturnType<typeof listenTo>;

/** «Сними Глеба с рояля, Лиане купить струны для рояля» speaks of the first task in a clause of its own. */
function saysLess(text: string, one: Listener, other: Listener): boolean {
  const isLess = (clause: string) =>
    one(clause).length < other(clause).length && one(clause).every((word) => other(clause).includes(word));
  return isLess(text) && text.split(BORDER).every((clause) => !isHeard(one(clause)) || isLess(clause));
}

const isHeard = (words: readonly string[]): boolean => words.length > 0;

/** What each of the actions is about. An account may be left unnamed. */
const subjectsOf = ({ actions, tasks, assets, documents = [] }: Whole): { name: string; isTask: boolean }[] =>
  actions.flatMap(eachOf).flatMap(({ type, payload }) => {
    const id = payload.id ?? payload.asset_id ?? payload.entity_id;
    const item = assets.find((one) => one.id === id);
    if (item && isMoneyAccount(item)) return [];
    const title = [...tasks, ...documents].find((one) => one.id === id)?.title;
    const name = trimText(item?.name ?? title ?? payload.title ?? payload.name);
    return name ? { name, isTask: type.includes('TASK') } : [];
  });

/** One call may delete or change several. */
function eachOf({ type, payload }: ProposedAction): ProposedAction[] {
  const listed = payload.id ? [payload] : [payload.ids ?? payload.items ?? payload].flat();
  return listed.map((one) => ({ type, payload: typeof one === 'string' ? { id: one } : (one as ActionPayload) }));
}

/** «Матовый топ и пачку эмок»: a word that stands nowhere in the answer may be somebody's own name for a thing. */
function saysMore({ text, written, people = [] }: Whole): boolean {
  const hears = listenTo(written);
  const isOther = (word: string) => word.length > 2 && hears(word).length === 0 && !tellsOfDeed(word);
  return normalizeForMatch(numeralsToDigits(withoutPeople(text, people)))
    .split(' ')
    .some((word) => isOther(word) && unitOfWord(word) === null && readAmount(word) === null);
}

const AS_MANY = russian`\<(?:столько же|тоже|также)\>`;

/** «20 чебуреков привезли» as 20 of them and 20 roubles that were paid, «900 на батарейки и лампочки» as 900 for each: one number counts one thing. */
export function numberTwice({ actions, assets, text }: Whole): boolean {
  if (says(numeralsToDigits(text), EACH) || says(text, AS_MANY)) return false;
  const booked = actions.flatMap(({ payload }) => {
    const item = assets.find(({ id }) => id === payload.asset_id);
    const amount = Number(payload.quantity_change ?? payload.quantity);
    // What was borrowed is owed as well.
    const isOwed = payload.asset_kind === 'debt' || (item && isDebt(item));
    const isGoods = !item || !isMoneyAccount(item);
    return amount > 1 && !isOwed ? { amount, thing: isGoods ? (item?.name ?? trimText(payload.name)) : payload } : [];
  });
  return booked.some(({ amount }) => {
    const counted = new Set(booked.filter((one) => one.amount === amount).map(({ thing }) => thing));
    const times = timesSaid(amount, text);
    return times > 0 && counted.size > times;
  });
}
