import {
  type JudgedRecords,
  onlyAsks,
  peopleNamed,
  type Said,
} from '../../../src/assistant/engine/orchestrator/said.ts';
import { asksUser } from '../../../src/assistant/engine/requests/questions.ts';
import { amountIn, type Books } from '../../../src/core/money/bookCurrency.ts';
import { parseBookCurrency } from '../../../src/core/money/currencies.ts';
import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import type { Told } from './readAnswer.ts';
import { namesOf } from './recordIds.ts';
import type { WorkspaceRecords } from './records.ts';
import type { RecordText } from './recordTexts.ts';
import type { Conversation } from './reply.ts';

/** Nobody repeats what the last messages were about. */
const MESSAGES_HEARD = 10;
/** A text may be long, and what was said last tells most. */
const LENGTH_HEARD = 20_000;

const KINDS = ['assets', 'asset_sections', 'tasks', 'documents'] as const;

/** The records as the model has read them, with money as the books show it. */
export const judged = (
  records: WorkspaceRecords,
  books: Books | null,
  texts: ReadonlyMap<string, RecordText> = new Map(),
): JudgedRecords => ({
  ...records,
  lines: new Map([...texts].map(([id, { held }]) => [id, linesOf(held)])),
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

/** What the person has said in this conversation. */
export function saidIn({ asked, access, caller }: Conversation, { records, message, hasPictures, sent }: Told): Said {
  const before = asked.history.slice(-MESSAGES_HEARD).map(({ content }) => content);
  const spoken = [...before, message].join(' ').slice(-LENGTH_HEARD);
  // «Взял 2 сетки», «Какие?», «70х140»
  const [order, question] = asked.history.slice(-2);
  const isAnswer = question?.role === 'assistant' && asksUser(question.content.trim());
  const notes = records.notes.map(({ title }) => title);
  const text = isAnswer ? `${order.content}, ${asked.text}` : asked.text;
  return {
    text,
    isQuestion: onlyAsks(asked.text),
    spoken,
    read: sent,
    people: peopleNamed(spoken, records, notes, caller.user.id),
    isUnderstood: !hasPictures && (/[а-яё]/i.test(text) || !/[a-z]/i.test(text)),
    currency: parseBookCurrency(access.workspace.currency),
    timeZone: asked.timeZone,
  };
}
