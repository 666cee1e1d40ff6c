import type { MessagePart, ModelMessage } from './askModel.ts';
import { type RecordList, writeLists } from './recordLines.ts';

export interface ModelInput {
  /** The rules, which never change. */
  instructions: string;
  /** How much the descriptions of the tools take. */
  toolsSize: number;
  /** When, where and who. */
  situation: string;
  lists: readonly RecordList[];
  /** Earlier turns, each with the answers to its calls. */
  history: readonly ModelMessage[][];
  message: string;
  pictures: readonly string[];
}

const CONTEXT_LIMIT = 60_000;

/** The most characters that one request may hold beside a longer text of the person; models differ in how much they can read. */
export const contextLimit = (): number => Number(process.env.ASSISTANT_CONTEXT_CHARS) || CONTEXT_LIMIT;

/**
 * The conversation for the model, what stays the same first: services keep the beginning and read only the rest. When it
 * is too long, old messages go first, then the ends of the lists of records.
 */
export function modelMessages(input: ModelInput, limit = contextLimit()): ModelMessage[] {
  const { instructions, toolsSize, situation, lists, history, message, pictures } = input;
  const room = limit - toolsSize - instructions.length - situation.length - message.length;
  const records = writeLists(lists, room);
  const text = [situation, records, `Сообщение:\n${message}`].filter(Boolean).join('\n\n');
  const turns = joinTurns([...newestWithin(history, room - records.length).flat(), { role: 'user', content: text }]);
  const asked = String(turns.pop()?.content);
  return [
    { role: 'system', content: instructions },
    ...turns,
    { role: 'user', content: pictures.length > 0 ? withPictures(asked, pictures) : asked },
  ];
}

function newestWithin(history: readonly ModelMessage[][], room: number): ModelMessage[][] {
  let left = room;
  let first = history.length;
  while (first > 0 && sizeOf(history[first - 1]) <= left) {
    first -= 1;
    left -= sizeOf(history[first]);
  }
  // A conversation begins with the person: some services refuse any other.
  while (first < history.length && history[first][0].role !== 'user') first += 1;
  return history.slice(first);
}

const sizeOf = (messages: readonly ModelMessage[]): number =>
  messages.reduce(
    (size, { content, tool_calls }) => size + content.length + JSON.stringify(tool_calls ?? '').length,
    0,
  );

/**
 * One message of the user after the other, each answered by one text behind its calls: some services refuse a
 * conversation in any other order.
 */
function joinTurns(messages: readonly ModelMessage[]): ModelMessage[] {
  const turns: ModelMessage[] = [];
  let words: unknown[] = [];
  for (const message of messages) {
    if (message.role === 'tool') turns.push(message);
    else if (message.role === 'assistant') {
      words.push(message.content);
      if (message.tool_calls) turns.push({ ...message, content: '' });
    } else {
      const last = turns.at(-1);
      const reply = words.filter(Boolean).join('\n\n') || (last?.role === 'tool' && last.content);
      words = [];
      if (reply) turns.push({ role: 'assistant', content: reply });
      if (reply || !last) turns.push({ ...message });
      else last.content = `${last.content}\n\n${message.content}`;
    }
  }
  return turns;
}

const withPictures = (text: string, pictures: readonly string[]): MessagePart[] => [
  { type: 'text', text },
  ...pictures.map((url) => ({ type: 'image_url' as const, image_url: { url } })),
];

/** What stands in a message beside its pictures. */
export const textIn = ({ content }: ModelMessage): string =>
  typeof content === 'string' ? content : content.map((part) => (part.type === 'text' ? part.text : '')).join('');
