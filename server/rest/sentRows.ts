import { isObject, parseJson } from '../json.ts';
import { Refusal, tooIntricate } from './refusal.ts';
import { MAX_ROWS } from './tableRequest.ts';

/** Rows as the client sent them: the text goes to the database as it is, so that no number loses a digit. */
export interface SentRows {
  json: string;
  keys: string[];
  isList: boolean;
}

/** A procedure does some work for each item of a list. */
const LONGEST_ARGUMENT = 5000;
/** Many a procedure goes through a text several times. Only one of them stores a whole document. */
const LONGEST_TEXT = 50_000;
const DOCUMENT = 'p_content';

/** Our own functions have looked at what they send, here and below. */
export function readSentRows(json: string, isOurs: boolean): SentRows {
  const sent = parseJson(json);
  const isList = Array.isArray(sent);
  const rows: unknown[] = isList ? sent : [sent];
  if (!rows.every(isObject)) throw invalidJson();
  if (rows.length > MAX_ROWS && !isOurs) throw tooIntricate(`${MAX_ROWS} rows`);
  return { json, isList, keys: [...new Set(rows.flatMap(Object.keys))] };
}

/** Those of a procedure: one object, or nothing at all. */
export function readArguments(json: string, isOurs: boolean): SentRows {
  const text = json || '{}';
  const sent = parseJson(text);
  if (!isObject(sent)) throw invalidJson();
  const read = { json: text, isList: false, keys: Object.keys(sent) };
  if (isOurs) return read;
  // The database takes the items of lists within a list as one list.
  const lists = Object.values(sent).filter(Array.isArray);
  if (lists.some((list) => list.flat(Number.POSITIVE_INFINITY).length > LONGEST_ARGUMENT)) {
    throw tooIntricate(`${LONGEST_ARGUMENT} items in a list`);
  }
  if (Object.entries(sent).some(([name, value]) => isLongText(value) && name !== DOCUMENT)) {
    throw new Refusal(400, 'P0001', 'Текст слишком длинный. Сократите его или приложите файлом.');
  }
  return read;
}

function isLongText(value: unknown): boolean {
  return typeof value === 'string' && value.length > LONGEST_TEXT;
}

function invalidJson(): Refusal {
  return new Refusal(400, 'PGRST102', 'Empty or invalid json');
}
