import { russian } from '../../../../core/text/russianPattern.ts';
import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { BORDER } from './clauses.ts';
import { guessed } from './doubt.ts';
import { amountsIn } from './spokenAmounts.ts';
import { MOVE, saidDirections, tellsOfDeed } from './spokenMovement.ts';

/** What is told of each number by a verb of its own: «40 раздала, а 6 залило, выбросила»; empty where they share one. */
function toldApart(text: string): string[] {
  const clauses: string[] = [];
  for (const part of text.split(BORDER)) {
    const last = clauses.at(-1);
    if (last === undefined || (amountsIn(part).length > 0 && amountsIn(last).length > 0)) clauses.push(part);
    else clauses[clauses.length - 1] = last + part;
  }
  return clauses.length > 1 && clauses.every(tellsOfDeed) ? clauses : [];
}

/** The words that tell of this number, or all of them. */
export function wordsOfNumber(text: string, amount: unknown): string {
  const own = toldApart(text).filter((words) => amountsIn(words).includes(Number(amount)));
  return own.length === 1 ? own[0] : text;
}

const VERB = russian`\<(?<verb>[а-яё]{2,20})л[аио]?(?:с[ья])?\>`;

/** «Два подарила, один порвался» as three that were given away, and «привезли 40, 3 разбились» as 37: each number went its own way. */
export function eachItsWay(action: ProposedAction, text: string): ProposedAction[] | null {
  const { event_type, quantity_change: given, target_location, ...others } = action.payload;
  const parts = action.type === MOVE ? toldApart(text) : [];
  const amounts = parts.map((words) => amountsIn(words));
  const isTotal = [1, -1].some(
    (sign) => amounts.reduce((sum, [one], at) => sum + (at ? sign * one : one), 0) === given,
  );
  const isOwn = amounts.some(([one, ...more]) => one === given || more.length > 0);
  if (parts.length < 2 || !isTotal || isOwn) return null;
  const ways = parts.map((words) => saidDirections(words)[0] ?? words.match(VERB)?.groups?.verb);
  if (new Set(ways).size === 1) return null;
  const hint = `${amounts.join(' и ')} — это разное: запиши каждое отдельно`;
  const isLost = ways.map((way) => way === 'written_off');
  if (new Set(isLost).size === 1) return [guessed(action, hint)];
  const gone = event_type === 'written_off' ? 'issued' : event_type;
  return amounts.map(([quantity_change], at) => {
    const way = isLost[at] ? { event_type: 'written_off' } : { event_type: gone, target_location };
    return guessed({ ...action, payload: { ...others, ...way, quantity_change } }, hint);
  });
}
