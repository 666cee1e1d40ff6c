/*
 * Keeps the object and client of a task in a hidden marker of its description, and finds both in
 * the words of a request. Writing and reading share one encoded JSON form. Extraction is
 * independent of the marker: it cuts the text at label words, and readValue trims each piece down
 * to a value or rejects it.
 */
import { allMatches, russian, textAfter } from '../../text/russianPattern.ts';
import { formatMarker, readMarkers, removeMarkers } from './markers.ts';

/** Where and for whom a task is done. */
export interface TaskContext {
  object: string;
  client: string;
}

const VALUE_MAX = 240;

/** The last marker that can be read holds. */
export function readTaskContext(description: string | null | undefined): TaskContext {
  return readMarkers(description, 'context').reduce((found, content) => decode(content) ?? found, {
    object: '',
    client: '',
  });
}

/**
 * The context is replaced as a whole: a field left out is dropped, not taken over from the old
 * marker.
 */
export function writeTaskContext(description: string | null | undefined, context: Partial<TaskContext>): string {
  const object = context.object?.trim();
  const client = context.client?.trim();
  const rest = removeMarkers(description, ['context']);
  if (!object && !client) return rest;
  const content = JSON.stringify({ ...(object && { o: object }), ...(client && { c: client }) });
  // The encoding turns ">" into "%3E", so a value containing "-->" cannot close the marker early.
  return rest + formatMarker('context', encodeURIComponent(content));
}

export const formatTaskContext = ({ object, client }: TaskContext): string =>
  [object && `Объект/адрес: ${object}`, client && `Клиент/контакт: ${client}`].filter(Boolean).join('\n');

function decode(content: string): TaskContext | null {
  try {
    // A broken escape, invalid JSON and a JSON null all throw here, and readTaskContext then keeps
    // what an earlier marker gave.
    const { o, c } = JSON.parse(decodeURIComponent(content));
    return { object: trimmed(o), client: trimmed(c) };
  } catch {
    return null;
  }
}

const trimmed = (value: unknown): string => (typeof value === 'string' ? value.trim() : '');

const LABEL = russian`(?:^|[\s,;.!?()])(?<label>(?:на )?объект(?:е|а|у)?|(?:по )?адрес(?:у)?|клиент(?:а|у|ом)?|контакт(?:а|у)?)\> ?[:—–-]?`;
const QUOTED = /^[«"]([^»"\r\n]{1,240})[»"]/;
/**
 * «позвони клиенту по поводу оплаты», «забери с объекта на склад», «встретить клиента завтра», «встретить клиента,
 * взять ключи». «на объект в Химках» does name a place.
 */
const NO_VALUE =
  /^(?:[,.)]|(?:сегодня|завтра|послезавтра)(?![а-яё])|(?:по|к|ко|о|об|про|за|до|от|для|и|со?|из|на|во?)\s+[а-яё\d])/;
const TASK_STEMS = '(?:созда|добав|завед|постав|задач|приоритет|срок|сегодня|завтра|послезавтра)';
const TASK_WORD_AFTER_COMMA = russian`, ?${TASK_STEMS}\w{0,12}(?:[\s,.:;!?]|$)`;
const TASK_WORD = russian`\s${TASK_STEMS}`;

/** Object and client as a request names them: «на объект Ленина 5, клиент Иванов». */
export function extractTaskContext(text: string): TaskContext {
  // Sets keep a value that is named twice from appearing twice; different values are joined with "
  // · ".
  const found = { object: new Set<string>(), client: new Set<string>() };
  const labels = allMatches(text, LABEL);
  labels.forEach((label, index) => {
    // A piece ends where the next label begins: in «объект Ленина 5, клиент Иванов» the object
    // gets «Ленина 5,», and readValue removes the comma.
    const end = labels[index + 1]?.index ?? text.length;
    const value = readValue(textAfter(label).slice(0, end - (label.index ?? 0) - label[0].length));
    const kind = /объект|адрес/i.test(label.groups?.label ?? '') ? 'object' : 'client';
    if (value) found[kind].add(value);
  });
  return { object: [...found.object].join(' · '), client: [...found.client].join(' · ') };
}

function readValue(raw: string): string {
  const text = raw.replace(/^[\s:—–-]+/, '');
  // A quoted value is taken before the other cuts, so task words and punctuation inside the quotes
  // stay.
  const quoted = text.match(QUOTED)?.[1];
  if (quoted) return quoted.trim();
  if (NO_VALUE.test(text)) return '';
  // The trailing preposition belongs to the next label: «Лесная для», cut before «клиента»,
  // becomes «Лесная».
  return upTo(upTo(text.split(/[\r\n;!?]/, 1)[0], TASK_WORD_AFTER_COMMA), TASK_WORD)
    .replace(/(?:\s(?:для|у|от|к|с|и|по|на))?[\s,.:—–-]*$/, '')
    .slice(0, VALUE_MAX)
    .trim();
}

function upTo(text: string, end: RegExp): string {
  const at = text.search(end);
  return at < 0 ? text : text.slice(0, at);
}
