import { type ModelReply, words, wordsAndCalls } from '../../../supabase/functions/_shared/testing/modelPeer.ts';

/** What a language model can read in one request: whoever plays it knows nothing else. */
export interface Seen {
  /** All messages, without the tools. */
  text: string;
  /** How the request numbers the record of this name; with a shelf, the one that lies there. */
  ref(name: string, shelf?: string): string | undefined;
  /** Whether a tool is offered, and with this field. */
  has(tool: string, field?: string): boolean;
  /** The last answer was sent back. */
  isRefused: boolean;
  /** The name of the person who is speaking, if the request says who it is. */
  speaker: string | undefined;
}

/** An answer that follows from the request alone. */
export type Played = (seen: Seen) => ModelReply;

export const say =
  (text: string): Played =>
  () =>
    words(text);

type Payload = object | ((seen: Seen) => object);

type Wanted = [tool: string, payload: Payload];

export const call = (...wanted: Wanted[]): Played => sayAndCall(null, ...wanted);

export const sayAndCall =
  (content: string | null, ...wanted: Wanted[]): Played =>
  (seen) =>
    wordsAndCalls(
      content,
      ...wanted.map(
        ([tool, payload]) => [tool, typeof payload === 'function' ? payload(seen) : payload] as [string, unknown],
      ),
    );

interface Request {
  messages: { role: string; content: unknown }[];
  tools?: { function: { name: string; parameters: { properties?: Record<string, unknown> } } }[];
}

export function readSeen(body: string): Seen {
  const { messages, tools = [] } = JSON.parse(body) as Request;
  const text = messages.map(({ content }) => textOf(content)).join('\n');
  const ref = (name: string, shelf?: string): string | undefined => {
    const lines = text.split(/\n|(?<=\}),(?=\{)/);
    const shelfRef = shelf && ref(shelf);
    const isThere = (line: string) => !shelf || line.includes(shelf) || Boolean(shelfRef && line.includes(shelfRef));
    const names = lines.filter((line) => line.includes(name) && isThere(line));
    return names.map((line) => numberOf(line, name)).find(Boolean);
  };
  return {
    text,
    ref,
    has: (name, field) =>
      tools.some(
        ({ function: tool }) =>
          tool.name === name && (!field || Object.hasOwn(tool.parameters.properties ?? {}, field)),
      ),
    isRefused: messages
      .slice(messages.findLastIndex(({ role }) => role === 'assistant'))
      .some(({ content }) => textOf(content).startsWith('Не принято')),
    speaker: /(?:Пользователь|Говорит|Пишет)[^\n.]{0,20}?([А-ЯЁ][а-яё]+ [А-ЯЁ][а-яё]+)/.exec(text)?.[1],
  };
}

/** The id or short number that stands before a name in its own record. */
function numberOf(line: string, name: string): string | undefined {
  const before = line.slice(0, line.indexOf(name));
  const ids = [...before.matchAll(/"id":\s*"([^"]+)"|(?<![а-яёa-z\d])([а-яёa-z]{1,2}\d{1,5})(?![а-яёa-z\d])/gi)];
  return ids.at(-1)?.slice(1).find(Boolean);
}

const textOf = (content: unknown): string =>
  typeof content === 'string'
    ? content
    : Array.isArray(content)
      ? content.map((part) => part?.text ?? '').join('\n')
      : '';
