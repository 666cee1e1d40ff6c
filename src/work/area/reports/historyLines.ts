/*
 * Reads the latest activity entries of a space, words them for display and filters them. Each raw
 * entry becomes a line with translated labels, a title, a summary and details, and the filter
 * compares against those shown words rather than the raw fields. Reading and filtering are
 * separate steps, so one loaded set serves any number of searches.
 */
import {
  type ActivityLogEntry,
  activityDetailItems,
  activityDomain,
  activitySummary,
  activityTitle,
} from '../../../core/activity/describeActivity.ts';
import { supabase } from '../../../core/backend/client.ts';
import { getLanguage } from '../../../core/i18n/language.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { formatDisplayName } from '../../../core/people/names.ts';
import { actionNamed, domainNamed } from './historyVocabulary.ts';

/**
 * The footer of the history dialog names this number in its text, so the two have to change
 * together.
 */
const NEWEST = 100;

/** Older rows name their space only in their details. */
export const activityOf = (workspaceId: string) =>
  supabase
    .from('activity_log')
    .select('*')
    .or(`workspace_id.eq.${workspaceId},and(workspace_id.is.null,details->>workspace_id.eq.${workspaceId})`);

export async function readHistory(workspaceId: string): Promise<ActivityLogEntry[]> {
  // Entries can share a timestamp. The second order by id settles their places, so the limit cuts
  // at the same entry each time.
  const newestFirst = activityOf(workspaceId).order('created_at', { ascending: false }).order('id');
  const { data, error } = await newestFirst.limit(NEWEST).overrideTypes<ActivityLogEntry[], { merge: false }>();
  // The client hands back a failed query as a value. Throwing turns it into a rejected promise, so
  // that it can't pass for an empty history.
  if (error) throw new Error(error.message);
  return data;
}

export type HistoryLine = ReturnType<typeof historyLine>;

/** An entry as the list, the search and the export word it. */
export function historyLine(entry: ActivityLogEntry) {
  const language = getLanguage();
  // Names that the vocabulary doesn't know get a neutral badge, so an entry of a new sort still
  // yields a full line.
  const [domain, action] = [domainNamed(activityDomain(entry)), actionNamed(entry.action)];
  return {
    id: entry.id,
    moment: new Date(entry.created_at),
    author: formatDisplayName(entry.author_name) || tx('Система'),
    domain: { ...domain, label: tx(domain.label, { context: domain.context }) },
    action: { ...action, label: tx(action.label) },
    title: activityTitle(entry, language),
    summary: activitySummary(entry, language),
    hasAmount: Boolean(entry.details?.quantity_change ?? entry.details?.quantity),
    details: activityDetailItems(entry.details, language),
  };
}

export function filterHistory(lines: readonly HistoryLine[], domain: string, search: string): HistoryLine[] {
  // A blank search becomes '', which every text includes, so only the domain decides. Otherwise
  // both sides are brought to one form: '1 500' in a summary turns into '1500' and is found by
  // either spelling.
  const wanted = search.trim() ? searched(search) : '';
  return lines.filter(
    (line) =>
      (domain === 'all' || line.domain.key === domain) &&
      [line.title, line.author, line.action.label, line.summary].some((text) => searched(text).includes(wanted)),
  );
}

/** An amount is found with and without its spaces. */
const searched = (text: string): string => text.toLowerCase().replace(/(\d)\s(?=\d)/g, '$1');
