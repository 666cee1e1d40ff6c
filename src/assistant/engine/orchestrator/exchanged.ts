import { isMoneyAccount } from '../../../core/money/ledger.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { trimText } from '../../../core/text/normalizeText.ts';
import { partsOf } from '../dates/dueParts.ts';
import { listenTo } from './heard.ts';
import type { ProposedAction } from './requestTypes.ts';
import { type Answer, calledIn, itemOf, numbersOf, partsTold, peopleOf, recordsOf } from './said.ts';
import { amountsIn } from './saidNumbers.ts';
import { timesIn } from './saidTime.ts';

/** What one part of a message names of an order: how much it moves, for whom, until when, and words of what it is about. */
interface Heard {
  facts: readonly [amount: boolean, person: boolean, day: boolean];
  words: readonly string[];
}

function hearOrder(action: ProposedAction, { said, records }: Answer): Heard[] {
  const { payload } = action;
  const [amount] = numbersOf(payload);
  // «Оле 25 тысяч, Вере 18»
  const amounts = isMoneyAccount(itemOf(payload, records)) ? [amount, amount / 1000] : [amount];
  const people = peopleOf(payload, records);
  const due = partsOf(trimText(payload.due_date), said.timeZone)?.day;
  const { title, source_location, target_location } = payload;
  const names = [
    ...recordsOf(action, records).map(({ name }) => name),
    ...[itemOf(payload, records)?.name, title, source_location, target_location].map(trimText),
  ].join(' ');
  return partsTold(said.text).map((part) => ({
    facts: [
      amountsIn(part).some((one) => amounts.includes(one)),
      calledIn(part, people).length > 0,
      timesIn(part, said).days.some((day) => day === due),
    ],
    words: listenTo(part)(names),
  }));
}

/** The same, where nothing counts that the other order is called, too. */
const marksOf = ({ facts, words }: Heard, other: Heard): boolean[] => [
  ...facts,
  words.some((word) => !other.words.includes(word)),
];

/** Any two of the marks may stand beside each other. */
const PAIRS = [
  [0, 1],
  [0, 2],
  [0, 3],
  [1, 2],
  [1, 3],
  [2, 3],
] as const;

/** Whether a message says of one order what the other has, and the other way round. */
function areExchanged(one: readonly Heard[], other: readonly Heard[]): boolean {
  const told = one.map((part, at) => [marksOf(part, other[at]), marksOf(other[at], part)]);
  return PAIRS.some(([first, second]) => {
    const isCrossed = (own: boolean[], others: boolean[]) =>
      own[first] && others[second] && !own[second] && !others[first];
    return told.some(([own, others]) => isCrossed(own, others)) && told.some(([own, others]) => isCrossed(others, own));
  });
}

/** The orders of an answer that have exchanged what belongs to them: «Оле 500, Вере 900», where Оля gets the 900. */
export const exchangedIn = onceForEach((answer: Answer): readonly ProposedAction[] => {
  const heard = answer.actions.map((action) => ({ action, parts: hearOrder(action, answer) }));
  return heard
    .filter(({ action, parts }) =>
      heard.some((other) => other.action.type === action.type && areExchanged(parts, other.parts)),
    )
    .map(({ action }) => action);
});
