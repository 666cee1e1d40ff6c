import { supabase } from '../../core/backend/client.ts';
import { tx } from '../../core/i18n/translate.ts';
import type { NavigationRequest } from '../../core/navigation/views.ts';
import { formatQuantity } from '../../core/text/formatQuantity.ts';
import { normalizeUnit } from '../../core/warehouse/stockVocabulary.ts';
import { sectionAllowed } from '../../core/workspace/visibleTabs.ts';

export const SHORTEST_QUERY = 2;

export interface SearchResult {
  kind: 'task' | 'resource' | 'account' | 'document';
  id: string;
  title: string;
  subtitle: string | null;
}

interface ResultKind {
  label: string;
  place: NavigationRequest;
  /** The section that a member must see. */
  tab: string;
}

export const RESULT_KINDS: Readonly<Record<SearchResult['kind'], ResultKind>> = {
  task: { label: 'Задача', place: 'tasks', tab: 'tasks' },
  resource: { label: 'Ресурс / Склад', place: 'resources', tab: 'resources' },
  account: { label: 'Касса', place: { view: 'tasks', tab: 'kassa' }, tab: 'resources' },
  document: { label: 'Документ', place: 'documents', tab: 'documents' },
};

/** The records of a space whose names hold the query. A failure finds nothing. */
export async function searchWorkspace(
  workspaceId: string | null,
  query: string,
  visibleTabs: readonly string[] | null,
): Promise<SearchResult[]> {
  const words = query.trim();
  if (!workspaceId || words.length < SHORTEST_QUERY) return [];
  const { data, error } = await supabase.rpc('search_workspace', { p_workspace_id: workspaceId, p_query: words });
  if (error) console.error('search_workspace', error);
  return Array.isArray(data) ? filterSearchResults(data, visibleTabs) : [];
}

/** Keeps the kinds that the palette knows and that the member may see. */
export function filterSearchResults(
  rows: readonly { kind: string; subtitle?: string | null }[],
  visibleTabs: readonly string[] | null,
): SearchResult[] {
  return (rows as SearchResult[])
    .map((row) => (isAccount(row) ? { ...row, kind: 'account' as const } : row))
    .filter(({ kind }) => Object.hasOwn(RESULT_KINDS, kind) && sectionAllowed(visibleTabs, RESULT_KINDS[kind].tab));
}

/** The line below a result. The database writes an item's quantity and a task's status in Russian. */
export function describeResult({ kind, subtitle }: SearchResult): string {
  const label = tx(RESULT_KINDS[kind].label);
  if (!subtitle) return label;
  const [, written, unit] = (kind === 'resource' && subtitle.match(/^(-?[\d,]+) (.+)$/)) || [];
  const quantity = Number(written?.replace(',', '.'));
  const detail = written ? `${formatQuantity(quantity)} ${normalizeUnit(unit, quantity)}` : subtitle;
  return `${label} · ${kind === 'task' ? tx(detail) : detail}`;
}

/** Accounts and debts are kept among the goods, and are the only ones found without a quantity. */
const isAccount = ({ kind, subtitle }: SearchResult): boolean => kind === 'resource' && subtitle === null;
