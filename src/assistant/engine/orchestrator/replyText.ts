import { trimText } from '../../../core/text/normalizeText.ts';
import type { ProposedAction } from './requestTypes.ts';

/** A model's answer as plain text, whatever it was wrapped in. */
export function unwrapAssistantText(text: unknown): string {
  return stripEmbeddedActions(unwrapReplyJson(text)).text;
}

const MOST_WRAPPERS = 3;
const MESSAGE_KEY = /"user_message"\s{0,20}:/i;
const MESSAGE_VALUE = /"(?:user_message|USER_MESSAGE|userMessage)"\s{0,20}:\s{0,20}"([^"\\]*(?:\\[\s\S][^"\\]*)*)/;

/** The text of an answer that came as JSON or inside a code fence, also when the JSON was cut off. */
export function unwrapReplyJson(text: unknown): string {
  let reply = trimText(text);
  for (let pass = 0; pass < MOST_WRAPPERS; pass += 1) {
    const candidate = withoutCodeFence(reply);
    if (!candidate.startsWith('{') && !MESSAGE_KEY.test(candidate)) break;
    const inner = messageOfJson(candidate) ?? messageReadByHand(candidate);
    if (!inner) break;
    reply = inner;
  }
  return reply;
}

function withoutCodeFence(text: string): string {
  if (!text.startsWith('```')) return text;
  const inside = text.slice(3).replace(/^json/i, '');
  return inside.split('```', 1)[0].trim();
}

const SAID = ['user_message', 'userMessage', 'reply', 'answer', 'response', 'message', 'text'];

function messageOfJson(text: string): string | null {
  try {
    const reply = JSON.parse(text) as Record<string, unknown> | null;
    const message = SAID.map((key) => reply?.[key]).find(
      (value) => typeof value === 'string' && value.trim() !== '' && value !== text,
    );
    return message ? trimText(message) : null;
  } catch {
    return null;
  }
}

/** Of an answer that broke off, its text as far as it came. */
function messageReadByHand(text: string): string | null {
  const written = text.match(MESSAGE_VALUE)?.[1] ?? '';
  const escapes: Record<string, string> = { n: '\n', t: '\t', r: '\r' };
  return written.replace(/\\([\s\S])/g, (_, letter) => escapes[letter] ?? letter).trim() || null;
}

const EMBEDDED_CALL = /\b(GENERATE_IMAGE|GENERATE_DOCUMENT)\s{0,20}\(/gi;

/** Takes picture and document requests that the model wrote into its text out of it. */
export function stripEmbeddedActions(text: unknown): { text: string; actions: ProposedAction[] } {
  const source = String(text ?? '');
  const actions: ProposedAction[] = [];
  let rest = '';
  let done = 0;
  for (const { name, from, to, inside } of callsInCode(source, EMBEDDED_CALL)) {
    if (from < done) continue;
    actions.push(embeddedAction(name.toUpperCase(), attributesOf(inside)));
    rest += source.slice(done, from);
    done = to;
  }
  return { text: tidyLines(rest + source.slice(done)), actions };
}

interface CodeCall {
  name: string;
  from: number;
  to: number;
  inside: string;
}

/** `CREATE_TASK_DRAFT(title="…", quantity=5)`: `start` finds the name with its bracket. */
export function callsInCode(text: string, start: RegExp, isMeant = (_name: string) => true): CodeCall[] {
  const starts = [...text.matchAll(start)].filter(([, name]) => isMeant(name));
  const ends = starts.length > 0 ? argumentListEnds(text) : [];
  return starts.flatMap(({ 0: opening, 1: name, index: from }) => {
    const opened = from + opening.length;
    const closed = ends[opened];
    return closed < 0 ? [] : [{ name, from, to: closed + 1, inside: text.slice(opened, closed).trim() }];
  });
}

/**
 * For each position, where an argument list that begins there ends: at the first ")" outside quotes, or -1. Worked out
 * from the back in one pass, so that a text full of calls that never close is read once and not once for each call.
 */
function argumentListEnds(text: string): Int32Array {
  const outside = new Int32Array(text.length + 2).fill(-1);
  const inDouble = new Int32Array(text.length + 2).fill(-1);
  const inSingle = new Int32Array(text.length + 2).fill(-1);
  for (let at = text.length - 1; at >= 0; at -= 1) {
    const character = text[at];
    const next = at + 1;
    inDouble[at] = character === '\\' ? inDouble[at + 2] : (character === '"' ? outside : inDouble)[next];
    inSingle[at] = character === '\\' ? inSingle[at + 2] : (character === "'" ? outside : inSingle)[next];
    if (character === ')') outside[at] = at;
    else if (character === '"') outside[at] = inDouble[next];
    else if (character === "'") outside[at] = inSingle[next];
    else outside[at] = outside[next];
  }
  return outside;
}

const ATTRIBUTE =
  /([A-Za-z_]{1,64})\s{0,9}[=:]\s{0,9}(?:"((?:[^"\\]|\\.){0,20000})"|'((?:[^'\\]|\\.){0,20000})'|(\[[^\]]{0,20000}\]|[^\s,)]{1,200}))/g;

/** Every `name="value"`; the last one of a name counts. */
export const attributesOf = (text: string): Record<string, string> =>
  Object.fromEntries(
    [...text.matchAll(ATTRIBUTE)].map(([, name, double, single, plain]) => [
      name,
      (double ?? single)?.replace(/\\(.)/g, '$1') ?? plain,
    ]),
  );

function embeddedAction(type: string, given: Record<string, string>): ProposedAction {
  const payload =
    type === 'GENERATE_IMAGE'
      ? {
          query: given.query || given.prompt || '',
          subject: given.subject ?? '',
          mood: given.mood ?? '',
          image_url: '',
        }
      : { title: given.title || 'Документ', format: given.format || 'doc', content: given.content ?? '' };
  return { type, payload, confidence: 'HIGH', requires_human_confirmation: false };
}

function tidyLines(text: string): string {
  return text
    .split('\n')
    .map((line) => line.trimEnd())
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
