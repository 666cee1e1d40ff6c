import type { IncomingHttpHeaders } from 'node:http';
import { Refusal } from './refusal.ts';
import { OPTIONS } from './tableRequest.ts';

interface Understood {
  options: string[];
  filters: boolean;
  preferences: RegExp;
}

const READING: Understood = { options: ['select', 'order', 'limit', 'offset'], filters: true, preferences: /^count=/ };
const CHANGING: Understood = { options: ['select'], filters: true, preferences: /^(count|return)=/ };

/** By the request's method; procedures are called with POST too. */
const UNDERSTOOD: Record<string, Understood | undefined> = {
  GET: READING,
  HEAD: READING,
  POST: { options: ['select', 'columns', 'on_conflict'], filters: false, preferences: /^(count|return|resolution)=/ },
  PATCH: CHANGING,
  DELETE: CHANGING,
  procedure: { options: [], filters: false, preferences: /^return=representation$/ },
};

const PREFERENCE =
  /^(count=(exact|planned|estimated)|return=(minimal|representation)|resolution=(merge|ignore)-duplicates)$/;
const JSON_FORM = /(^|,)\s*(\*\/\*|application\/json)|^application\/vnd\.pgrst\.object\+json$/;

/** The client library can ask for more than this server does. Ignoring that would answer, or change, the wrong rows. */
export function refuseUnsupported(kind: string, query: URLSearchParams, headers: IncomingHttpHeaders): void {
  const understood = UNDERSTOOD[kind];
  if (!understood) return;
  for (const [key, value] of query) {
    if (key === 'select' && value === '*') continue;
    if (!OPTIONS.has(key) && !understood.filters) throw unsupported(`A filter on ${key}`);
    if (OPTIONS.has(key) && !understood.options.includes(key)) throw unsupported(`"${key}"`);
    if (OPTIONS.has(key) && query.getAll(key).length > 1) throw unsupported(`A second "${key}"`);
  }
  for (const preference of String(headers.prefer ?? '').match(/[^,\s]+/g) ?? []) {
    if (!PREFERENCE.test(preference) || !understood.preferences.test(preference)) throw unsupported(`"${preference}"`);
  }
  if (headers.range) throw unsupported('The header Range');
  if (headers.accept && !JSON_FORM.test(headers.accept)) throw unsupported(`An answer as ${headers.accept}`);
}

function unsupported(what: string): Refusal {
  return new Refusal(400, 'PGRST127', `${what.slice(0, 200)} is not supported in this request`);
}
