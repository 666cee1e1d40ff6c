/*
 * Picks up to two example phrases for a message. A topic found in its words, or else a record
 * named in it, chooses the list that ownExamples has built; a message that wantsAnswer accepts
 * gets questions, any other gets orders. A candidate is returned only if it is understood and the
 * caller's allows lets its actions through.
 */
import { russian, says } from '../../../core/text/russianPattern.ts';
import { UNIT_WORD } from '../../../core/text/unitWords.ts';
import { isFinanceReportRequest } from '../../../reports/requests/documentRequests.ts';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { wantsAnswer } from '../requests/questions.ts';
import { isStockInfoRequest } from '../requests/stockInfoRequest.ts';
import { WRITE_OFF_STEM } from '../requests/stockMove.ts';
import type { IntentContext } from './intentTypes.ts';
import { ownExamples, type Topic, topicNamed } from './ownExamples.ts';
import { parseLocalIntent } from './parseLocalIntent.ts';

/** What somebody has spoken of who was not understood; the first that fits counts. */
const TOPICS: readonly [Topic, RegExp][] = [
  ['goods', russian`\d ?${UNIT_WORD}`],
  [
    'money',
    russian`руб(?:л[а-яё]{1,3})?\>|₽|\<(?:касс|счет[аеу]?\>|счета[хм]\>|деньг|денег|бюджет|баланс|расход(?!ник)|долг|должн|оплат|заплат|зарплат|аванс|выручк|наличн|потрат|купил|перев[ео]д)`,
  ],
  [
    'goods',
    russian`\<(?:склад|полк|остат|остал|выда|отда|отгру|${WRITE_OFF_STEM}|прив[ео]з|пришл|товар|материал|инструмент)`,
  ],
  ['tasks', russian`\<(?:задач|поруч|напомн|срок|дедлайн|просроч|сделать|дел[ао]?\>|в работе|отлож|назнач)`],
];

const EXAMPLES_GIVEN = 2;
const TEXT_READ = 500;

/**
 * Orders and questions that work, of the kind that was spoken of, with the workspace's own records. Each is read by the
 * parser before it is offered.
 */
export function orderExamples(
  said: string,
  context: IntentContext,
  allows: (action: Pick<ProposedAction, 'type' | 'payload'>) => boolean,
): string[] {
  const text = said.slice(0, TEXT_READ);
  const topic = TOPICS.find(([, words]) => says(text, words))?.[0];
  const { orders, questions } = ownExamples(text, context);
  const asked = topic ?? topicNamed(text, context);
  const ofKind = wantsAnswer(text) ? questions : orders;
  // Without a topic the first example of each kind is wanted, tasks before goods before money, and
  // the limit of two may cut the last.
  const wanted = asked ? ofKind[asked] : [ofKind.tasks[0], ofKind.goods[0], ofKind.money[0]];
  // Report and stock requests have their own checks, so only the permission is asked for them. For
  // the rest, the length must be tested too, because every is true for an empty list.
  const works = (example: string) => {
    if (isFinanceReportRequest(example)) return allows({ type: 'GENERATE_DOCUMENT', payload: {} });
    if (isStockInfoRequest(example)) return allows({ type: 'QUERY_WORKSPACE', payload: { entity: 'assets' } });
    const actions = parseLocalIntent(example, context)?.actions ?? [];
    return actions.length > 0 && actions.every(allows);
  };
  const examples: string[] = [];
  for (const example of [...wanted, ...orders.tasks, ...questions.tasks]) {
    // The task examples at the end are a fallback. Once a wanted example works, the first unwanted
    // one ends the loop; if none works, a single task example is returned, since the next one
    // meets this same break.
    if (examples.length === EXAMPLES_GIVEN || (examples.length > 0 && !wanted.includes(example))) break;
    if (!examples.includes(example) && works(example)) examples.push(example);
  }
  return examples;
}
