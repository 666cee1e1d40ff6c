/*
 * Weighs a model's answer against the message it replies to and returns at most one instruction
 * for another attempt; an empty list lets the answer stand. Needless questions are looked for
 * first, whatever `isTrue` says. After that the message is sorted into talk or order, and the
 * records it names are looked up. A false `isTrue` or a denial of access is enough for a problem
 * by itself.
 */
import { listenTo, recordsHeard, saysHalf } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { INFINITIVE } from '../../../src/assistant/engine/actions/meant/sameWork.ts';
import { saysWhen } from '../../../src/assistant/engine/actions/meant/withoutUnsaid.ts';
import { beginsTakingBack } from '../../../src/assistant/engine/parser/takesBack.ts';
import { isQuestion, wantsAnswer } from '../../../src/assistant/engine/requests/questions.ts';
import { isOnlyTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { WorkspaceRecords } from './records.ts';

const SHOWN = 3;
/** A text to send, or an explanation. */
const WANTS_WORDS = russian`^(?:напиши|набросай|сочини|придумай|посоветуй)(?:те)?\>|\<с(?:кольк|кок)[оа]\>`;

const ORDERED = russian`^(?:поставь|запиши|добавь|напомни|созда|заведи|спиши|выдай|перенеси|удали)`;

const MAKES_TASK = russian`^(?:поставь|запиши|добавь|созда[а-яё]{1,3}|заведи|сделай)(?:те)? (?:[а-яё]{2,12} )?задач`;
const REMINDS = russian`^напомни`;
const ABOUT_OPTIONAL = russian`\<(?:дат[аеуы]\>|врем[яе]|сколько\>|срок|когда|кому\>|исполнител|ответственн|приоритет)`;
const ABOUT_TASK = russian`\<(?:задач|поруч|исполнител|ответственн|приоритет)`;
/** «На какую дату?» after «Сделай задачу заказать воду», «кому поручить?» after «завтра съездить на склад» */
function asksTooMuch(said: string, answer: string): boolean {
  // A reminder counts as complete only once the message says when; without that, «Во сколько
  // напомнить?» is a fair question.
  const isOrder = says(said, MAKES_TASK) || (says(said, REMINDS) && saysWhen(said));
  const asked = (answer.match(/[^.!?]{1,500}\?/g) ?? []).filter((question) => says(question, ABOUT_OPTIONAL));
  // «Сколько пар выдать?» is about an optional detail but not about a task, so after «выдать Пете
  // перчатки», which is no order here, it passes.
  return (
    says(said, INFINITIVE) && !wantsAnswer(said) && asked.some((question) => isOrder || says(question, ABOUT_TASK))
  );
}

/** «У меня нет доступа к данным о складе» */
const DENIES = russian`\<(?:нет|не имею) (?:[а-яё]{2,12} )?доступа`;

/** The answer claims work without a call, or only talks where somebody has told of a record or ordered something. */
export function leftUndone(
  said: string,
  answer: string,
  isTrue: boolean,
  { tasks, assets }: WorkspaceRecords,
): string[] {
  if (asksTooMuch(said, answer)) return [NOTHING_MORE_NEEDED];
  const isTalk =
    [isQuestion, wantsAnswer, isOnlyTalk, beginsTakingBack].some((is) => is(said)) || says(said, WANTS_WORDS);
  // An answer that asks something back is not held to have skipped the order.
  const isOrder = said && !isTalk && !answer.includes('?');
  const all = [...tasks.map(({ id, title }) => ({ id, name: title })), ...assets];
  const isDenied = says(answer, DENIES);
  const isNamed = ({ name }: { name: string }) => saysHalf(said, name, listenTo);
  // A denial has the records looked up even when the message is a question.
  const named = isOrder || isDenied ? recordsHeard(all, said).filter(isNamed) : [];
  // A true answer is still reported if the order names a known record or opens with a verb from
  // `ORDERED`.
  if (isTrue && !isDenied && named.length === 0 && !(isOrder && says(said, ORDERED))) return [];
  const listed = named
    .slice(0, SHOWN)
    .map(({ id, name }) => `${id} «${name}»`)
    .join(', ');
  const problem = isDenied ? RECORDS_KNOWN : NOTHING_CALLED;
  return [listed ? `${problem} Может быть, речь о записях: ${listed}` : problem];
}

const NOTHING_MORE_NEEDED = 'Срок, исполнитель и приоритет не обязательны: поставь задачу без них.';
const RECORDS_KNOWN = 'Записи перечислены в начале разговора. Ответь по ним, а чего там нет, спроси: QUERY_WORKSPACE.';
const NOTHING_CALLED =
  'Инструмент не вызван, поэтому ничего не изменилось. Если человек что-то поручил или рассказал, что сделано, вызови инструмент. Если нет, ответь ещё раз.';
