import type { HistoryEntry } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import type { MessagePart, ModelMessage } from './askModel.ts';
import { type Summary, writeSummary } from './summary.ts';

export interface ModelInput {
  instructions: string;
  summary: Summary;
  history: readonly HistoryEntry[];
  message: string;
  pictures: readonly string[];
}

const CONTEXT_LIMIT = 60_000;

/** The most characters that one request may hold; models differ in how much they can read. */
const contextLimit = (): number => Number(process.env.ASSISTANT_CONTEXT_CHARS) || CONTEXT_LIMIT;

/** The conversation for the model. When it is too long, old messages go first, then the ends of the lists of records. */
export function modelMessages(
  { instructions, summary, history, message, pictures }: ModelInput,
  limit = contextLimit(),
): ModelMessage[] {
  const room = limit - instructions.length - message.length;
  const records = writeSummary(summary, room);
  const remembered = newestWithin(history, room - records.length);
  const turns = joinTurns([...remembered, { role: 'user', content: message }]);
  const asked = turns.pop()?.content ?? message;
  return [
    { role: 'system', content: `${instructions}\n\nЗаписи пространства:\n${records}` },
    ...(turns as ModelMessage[]),
    { role: 'user', content: pictures.length > 0 ? withPictures(asked, pictures) : asked },
  ];
}

function newestWithin(history: readonly HistoryEntry[], room: number): HistoryEntry[] {
  let first = history.length;
  let left = room;
  while (first > 0 && history[first - 1].content.length <= left) {
    first -= 1;
    left -= history[first].content.length;
  }
  // A conversation begins with the person: some services refuse any other.
  while (first < history.length && history[first].role !== 'user') first += 1;
  return history.slice(first);
}

/** Neighbours of one role become one message: some services demand that the roles alternate. */
function joinTurns(entries: readonly HistoryEntry[]): HistoryEntry[] {
  const turns: HistoryEntry[] = [];
  for (const { role, content } of entries) {
    const last = turns.at(-1);
    if (last?.role === role) last.content += `\n\n${content}`;
    else turns.push({ role, content });
  }
  return turns;
}

const withPictures = (text: string, pictures: readonly string[]): MessagePart[] => [
  { type: 'text', text },
  ...pictures.map((url) => ({ type: 'image_url' as const, image_url: { url } })),
];
