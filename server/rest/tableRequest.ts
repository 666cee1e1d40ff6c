import type { IncomingHttpHeaders } from 'node:http';
import { type Filter, readFilter } from './filter.ts';
import { boundFilters } from './filterBounds.ts';
import { malformed, Refusal } from './refusal.ts';

/** Longer lists are read page by page. */
export const MAX_ROWS = 1000;

/** What a request asks of a table, apart from the rows that it brings. */
export interface TableRequest {
  filters: Filter[];
  select: string | null;
  order: string | null;
  limit: number;
  offset: number;
  columns: string[] | undefined;
  conflictColumns: string[] | undefined;
  /** Exactly one row, answered as an object. */
  single: boolean;
  counted: boolean;
  returned: boolean;
  duplicates: 'refuse' | 'merge' | 'ignore';
}

/** Every other name in the address is a filter. */
export const OPTIONS = new Set(['select', 'order', 'limit', 'offset', 'columns', 'on_conflict']);

export function readTableRequest(asked: URLSearchParams, headers: IncomingHttpHeaders): TableRequest {
  const preferences = String(headers.prefer ?? '');
  return {
    filters: boundFilters([...asked].filter(([key]) => !OPTIONS.has(key)).map(([key, text]) => readFilter(key, text))),
    select: asked.get('select'),
    order: asked.get('order'),
    limit: Math.min(readAmount('limit', asked.get('limit')) ?? MAX_ROWS, MAX_ROWS),
    offset: readAmount('offset', asked.get('offset')) ?? 0,
    columns: readNames(asked.get('columns')),
    conflictColumns: readNames(asked.get('on_conflict')),
    single: wantsObject(headers),
    counted: /count=(exact|planned|estimated)/.test(preferences),
    returned: preferences.includes('return=representation'),
    duplicates: (preferences.match(/resolution=(merge|ignore)-duplicates/)?.[1] as 'merge' | 'ignore') ?? 'refuse',
  };
}

export function wantsObject({ accept }: IncomingHttpHeaders): boolean {
  return accept?.includes('application/vnd.pgrst.object') ?? false;
}

function readAmount(what: string, text: string | null): number | undefined {
  if (text === null) return undefined;
  if (/^-\d+$/.test(text)) throw new Refusal(416, 'PGRST103', 'Requested range not satisfiable');
  if (!/^\d{1,15}$/.test(text)) throw malformed(what, text);
  return Number(text);
}

function readNames(text: string | null): string[] | undefined {
  return text?.split(',').map((name) => name.trim().replace(/^"(.*)"$/, '$1'));
}
