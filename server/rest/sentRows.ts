import { isObject, parseJson } from '../json.ts';
import { Refusal, tooIntricate } from './refusal.ts';

/** Rows as the client sent them: the text goes to the database as it is, so that no number loses a digit. */
export interface SentRows {
  json: string;
  keys: string[];
  isList: boolean;
}

export function readSentRows(json: string, mostRows = Number.POSITIVE_INFINITY): SentRows {
  const sent = parseJson(json);
  const isList = Array.isArray(sent);
  const rows: unknown[] = isList ? sent : [sent];
  if (!rows.every(isObject)) throw invalidJson();
  if (rows.length > mostRows) throw tooIntricate(`${mostRows} rows`);
  return { json, isList, keys: [...new Set(rows.flatMap(Object.keys))] };
}

/** Those of a procedure: one object, or nothing at all. */
export function readArguments(json: string): SentRows {
  const sent = readSentRows(json || '{}');
  if (sent.isList) throw invalidJson();
  return sent;
}

function invalidJson(): Refusal {
  return new Refusal(400, 'PGRST102', 'Empty or invalid json');
}
