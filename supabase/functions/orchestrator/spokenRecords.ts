import type { asMeant } from '../../../src/assistant/engine/actions/meant/asMeant.ts';
import { saidDirections } from '../../../src/assistant/engine/actions/meant/spokenMovement.ts';
import type { TaskStep } from '../../../src/assistant/engine/actions/meant/stepsNamed.ts';
import type { HistoryEntry } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { ModelCall } from '../../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { withCorrection, wordsInstead } from '../../../src/assistant/engine/parser/wordsInstead.ts';
import { asksUser, hasQuestionForm } from '../../../src/assistant/engine/requests/questions.ts';
import { carriedOut } from './history.ts';
import type { Told } from './readAnswer.ts';
import type { SpokenRecords } from './recordIds.ts';
import type { RecordNumbers } from './recordNumbers.ts';
import type { Conversation } from './reply.ts';

/** A shelf that the person named in one of the last messages still holds. */
const OWN_MESSAGES = 2;
/** Nobody repeats what the last messages were about. */
const MESSAGES_HEARD = 10;
/** A text may be long, and what was said last tells most. */
const LENGTH_HEARD = 20_000;

/** The records, with what was said of them. */
export function spokenRecords(
  { asked, caller }: Conversation,
  calls: readonly ModelCall[],
  { records, numbers, message, hasPictures }: Told,
): SpokenRecords {
  const ownWords = asked.history.filter(({ role }) => role === 'user').slice(-OWN_MESSAGES);
  const messages = asked.history.slice(-MESSAGES_HEARD).map(({ content }) => content.replace(RESULTS, ''));
  return {
    ...records,
    said: orderSaid(asked),
    earlier: ownWords.map(({ content }) => content).join(' '),
    timeZone: asked.timeZone,
    heard: [...messages, message].join(' ').slice(-LENGTH_HEARD),
    hasPictures,
    speakerId: caller.user.id,
    called: recordsCalled(calls, numbers),
  };
}

/** The answer to a question with the order that it completes: «Взял 2 сетки», «Какие?», «70х140». */
function orderSaid({ text, history }: Conversation['asked']): string {
  const said = [text];
  let at = history.length - 1;
  while (said.length <= OWN_MESSAGES && isQuestionAlone(history[at]) && history[at - 1]?.role === 'user') {
    said.unshift(history[at - 1].content);
    at -= 2;
  }
  const before = said.slice(0, -1);
  // «Ой, не йода, ивермека»
  const corrected = withCorrection(before, text);
  if (corrected) return corrected.join(', ');
  const isOther = said.some(hasQuestionForm) || saidDirections(text).length > 0 || wordsInstead(text, '') !== null;
  return isOther ? text : said.join(', ');
}

/** Whoever has acted has not only asked. */
const isQuestionAlone = (reply?: HistoryEntry): boolean =>
  reply?.role === 'assistant' && !RESULTS.test(reply.content) && asksUser(reply.content.trim());

/** The same for the rules that hold actions against the words. */
export function heardBy(
  { asked, access }: Conversation,
  spoken: SpokenRecords,
  steps: ReadonlyMap<string, readonly TaskStep[]>,
): Parameters<typeof asMeant>[1] {
  return {
    ...spoken,
    tasks: spoken.tasks.map((task) => ({ ...task, steps: steps.get(task.id) })),
    text: spoken.said,
    answer: spoken.said.endsWith(`, ${asked.text}`) ? asked.text : undefined,
    people: spoken.people.map(({ full_name }) => full_name),
    members: spoken.people,
    speaker: spoken.people.find(({ id }) => id === spoken.speakerId)?.full_name,
    currency: access.workspace.currency,
    carriedOut: carriedOut(asked.history).map(({ type, payload = {} }) => ({ type, payload })),
  };
}

const RESULTS = /\n?Результаты действий: \[.*$/s;

/** The records that the calls name by their numbers, wherever they do. */
function recordsCalled(calls: readonly ModelCall[], numbers: RecordNumbers): ReadonlySet<string> {
  const called = new Set<string>();
  JSON.stringify(calls, (_key, value) => {
    const id = typeof value === 'string' && (numbers.idOf(value) ?? value);
    if (id) called.add(id);
    return value;
  });
  return called;
}
