import { listenTo } from '../../../src/assistant/engine/orchestrator/heard.ts';
import type { HistoryEntry } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import {
  type JudgedRecords,
  onlyAsks,
  peopleNamed,
  type Said,
} from '../../../src/assistant/engine/orchestrator/said.ts';
import { numbersIn, pricesIn } from '../../../src/assistant/engine/orchestrator/saidNumbers.ts';
import { asksUser } from '../../../src/assistant/engine/requests/questions.ts';
import { COURTESIES, replyToTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { amountIn, type Books } from '../../../src/core/money/bookCurrency.ts';
import { parseBookCurrency } from '../../../src/core/money/currencies.ts';
import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { orderedBefore, wordsOfReply } from './history.ts';
import type { Told } from './readAnswer.ts';
import { namesOf } from './recordIds.ts';
import type { WorkspaceRecords } from './records.ts';
import type { RecordText } from './recordTexts.ts';
import type { Conversation } from './reply.ts';

/** Nobody repeats what the last messages were about. */
const MESSAGES_HEARD = 6;
/** A text may be long, and what was said last tells most. */
const LENGTH_HEARD = 20_000;

const KINDS = ['assets', 'asset_sections', 'tasks', 'documents'] as const;

/** The records as the model has read them, with money as the books show it. */
export const judged = (
  records: WorkspaceRecords,
  books: Books | null,
  texts: ReadonlyMap<string, RecordText> = new Map(),
): JudgedRecords & Pick<WorkspaceRecords, 'sections'> => ({
  ...records,
  lines: new Map([...texts].map(([id, { held }]) => [id, linesOf(held)])),
  materials: new Map([...texts].map(([id, { materials = [] }]) => [id, materials])),
  assets: records.assets.map((item) =>
    books && isMoneyAccount(item) ? { ...item, quantity: amountIn(books, item.quantity) } : item,
  ),
  named: KINDS.flatMap((kind) =>
    namesOf(kind, records)
      .filter(({ id }) => kind !== 'tasks' || records.tasks.some((task) => task.id === id && task.status !== 'done'))
      .map((one) => ({ id: one.id, name: one.name, kind: kind === 'assets' ? `${kind} ${one.kind}` : kind })),
  ),
});

/** Nobody names a longer paragraph, and what is compared with a sentence is kept. */
const LONGEST_LINE = 500;

const linesOf = ({ description, checklist, content }: RecordText['held']): string[] =>
  [...checklist.map(({ text }) => text), ...`${description}\n${content}`.split(/\n|<br[^<>]*>|<\/(?:p|li|tr|h\d|div)>/)]
    .map((line) => line.replace(/<[^<>]*>/g, ' ').trim())
    .filter((line) => line && line.length <= LONGEST_LINE);

/** «Да», «закажи столько», «по той же цене»: what is meant stands further up, perhaps in the assistant's own words. */
const REFERS_BACK = russian`\<(?:да|ага|угу|давай(?:те)?|ок|окей|верно|точно|столько|то ?же|тоже|(?:т(?:от|а|ой|у|ому|ем)|так[а-яё]{1,2}) же|прежн[а-яё]{2,3}|эт[аиоу]|этого|этой|этих|их|его|ее|всех?|оба|обе)\>`;

/** «Спасибо» orders nothing, and neither does «ок», unless something was offered in words. */
function isCourtesy(text: string, history: readonly HistoryEntry[]): boolean {
  const replies = history.slice(history.findLastIndex(({ role }) => role !== 'assistant') + 1);
  const isAsked = replies.some(({ content }) => wordsOfReply(content).includes('?'));
  const answer = replyToTalk(text);
  return answer !== null && !isAsked && (orderedBefore(replies).length > 0 || answer !== COURTESIES.agreed);
}

/** What the person has said in this conversation. What the assistant has said or done counts only where it is meant. */
export function saidIn(
  { asked, access, caller }: Conversation,
  { records, texts, message, hasPictures, sent }: Told,
): Said {
  const [order, reply] = asked.history.slice(-2);
  const told = reply?.role === 'assistant' ? wordsOfReply(reply.content) : '';
  // «Взял 2 сетки», «Какие?», «70х140»
  const isAnswer = asksUser(told.trim());
  const refersBack = isAnswer || says(asked.text, REFERS_BACK);
  const people = asked.history.filter(({ role }) => role !== 'assistant').slice(-MESSAGES_HEARD);
  const before = [...people.map(({ content }) => content), refersBack ? told : ''];
  const spoken = [...before, message].join(' ').slice(-LENGTH_HEARD);
  // «Занятие стоит 1500», also in a price list
  const lines = [...texts.values()].flatMap(({ held }) => linesOf(held));
  const notes = records.notes.map(({ title }) => title).filter((note) => listenTo(spoken)(note).length > 0);
  const text = isAnswer ? `${order.content}, ${asked.text}` : asked.text;
  return {
    text,
    isQuestion: onlyAsks(asked.text),
    isTalk: asked.attachments.length === 0 && isCourtesy(asked.text, asked.history),
    spoken,
    meant: refersBack ? spoken : text,
    // «Ещё 6» behind an order of 60 means 6, and «половину» a part of the 60.
    counted: !refersBack && numbersIn(asked.text).some((number) => number >= 1) ? [message] : [...before, message],
    prices: [...new Set([...pricesIn([spoken, ...lines].join('\n')), ...notes.flatMap(numbersIn)])],
    ordered: hasPictures ? [] : orderedBefore(asked.history),
    read: sent,
    people: peopleNamed(spoken, records, notes, caller.user.id),
    isUnderstood: !hasPictures && (/[а-яё]/i.test(text) || !/[a-z]/i.test(text)),
    currency: parseBookCurrency(access.workspace.currency),
    now: asked.saidAt,
    timeZone: asked.timeZone,
    speakerId: caller.user.id,
  };
}
