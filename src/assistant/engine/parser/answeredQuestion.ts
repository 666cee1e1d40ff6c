import { AMOUNT } from '../../../core/text/amount.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { findAssets } from '../../../core/warehouse/findAssets.ts';
import { isQuestion } from '../requests/questions.ts';
import { isSmallTalk } from '../requests/smallTalk.ts';
import type { IntentContext, IntentResult } from './intentTypes.ts';
import { isReceiver } from './stock/spokenTail.ts';
import { UNIT_WORD } from './stock/units.ts';
import { pickCardFromAnswer } from './tasks/whichCard.ts';

/** Questions of the assistant that name what to choose from. */
const CHOICE = russian`^(?:какая позиция|какая задача|с какого счета|на какой счет|какой кассу|какой долг): (?<names>.{1,2000})\?$`;

const COUNT = russian`${AMOUNT} ?${UNIT_WORD}`;
const withPreposition = (preposition: string, answer: string): string =>
  says(answer, PLACE) || isReceiver(answer) ? answer : `${preposition} ${answer}`;
const PLACE = russian`^(?:со?|из|на|во?|для|от) `;

/** Questions for one detail, with the place of the answer in the order. */
const DETAILS: readonly [question: RegExp, complete: (order: string, answer: string, unit: string) => string][] = [
  [russian`^уточни количество для`, (order, answer) => `${order} ${answer}`],
  [russian`^укажи причину списания`, (order, answer) => `${order}, ${answer}`],
  [russian`^куда `, (order, answer) => `${order} ${withPreposition('на', answer)}`],
  [russian`^откуда `, (order, answer) => `${order} ${withPreposition('с', answer)}`],
  [
    russian`ведем в (?<unit>\S{1,9})\. сколько это`,
    (order, answer, unit) => order.replace(COUNT, () => `${answer.replace(/[^\d.,\s]/g, '').trim()} ${unit}`),
  ],
];

const isOpenQuestion = (text: string): boolean =>
  [CHOICE, ...DETAILS.map(([wording]) => wording)].some((wording) => says(text, wording));

const REFUSAL = russian`^(?:не |нет\>|отмен|стоп|забудь|потом)`;
const ANSWER_MAX_LENGTH = 80;

/**
 * The order that the assistant asked about in its last message, completed by the answer: «выдай 5 кирпичей», «Куда или
 * кому выдать?», «Иванову». Null when the text answers nothing.
 */
export function answerQuestion(
  answer: string,
  context: IntentContext,
  read: (order: string, context: IntentContext) => IntentResult | null,
): IntentResult | null {
  const { lastAssistant = '', recentUser = '', ...known } = context;
  const question = lastAssistant.trim();
  const choice = question.match(CHOICE)?.groups?.names;
  const detail = DETAILS.find(([wording]) => says(question, wording));
  if (!(choice || detail) || answer.length > ANSWER_MAX_LENGTH) return null;
  if (isSmallTalk(answer) || isQuestion(answer) || says(answer, REFUSAL)) return null;

  const narrowed = choice ? withChosen(answer.replace(PLACE, ''), choice, known) : known;
  if (!narrowed) return null;
  for (const order of ordersBefore(answer, recentUser)) {
    const completed = detail?.[1](order, answer, question.match(detail[0])?.groups?.unit ?? '') ?? order;
    const result = read(completed, narrowed);
    if (result && (result.actions.length > 0 || (result.say !== question && isOpenQuestion(result.say)))) return result;
  }
  return null;
}

/** The last message, or the last ones together: the answers to earlier questions belong to the order. */
function ordersBefore(answer: string, recentUser: string): string[] {
  const said = recentUser.split('\n').filter((line) => line.trim());
  if (said[said.length - 1]?.trim() === answer) said.pop();
  return said.map((_, index) => said.slice(index).join(' ')).reverse();
}

/** The same records without those that the answer did not choose. */
function withChosen(answer: string, names: string, context: IntentContext): IntentContext | null {
  const offered = context.assets.filter(({ name }) => name && names.includes(name));
  const found = findAssets(offered, answer);
  const chosen = found.length === 1 ? found[0] : pickCardFromAnswer(offered, answer);
  return chosen && { ...context, assets: context.assets.filter((card) => card === chosen || !offered.includes(card)) };
}
