/*
 * Counts a workspace's overdue tasks and finds the people whose assignments stand unanswered, then
 * words both as a line for the user and a question for the assistant. The two reads run side by
 * side; the assignments are reduced to distinct people, whose names are looked up before
 * writeBriefing puts everything together without a request of its own. Overdue and silent phrases
 * are made by separate helpers that return an empty string when there is nothing to tell, so an
 * empty part drops out of both texts.
 */
import { supabase } from '../backend/client.ts';
import { getLanguage, type LanguageCode } from '../i18n/language.ts';
import { tx } from '../i18n/translate.ts';
import { formatDisplayName, formatFirstName } from '../people/names.ts';
import { fetchProfileNameRows } from '../people/profileRows.ts';
import { fetchAllPages } from '../records/pagedReads.ts';
import { currentTime } from '../time/currentTime.ts';
import { loadPendingAssignments, type PendingAssignment } from './assignees/invitations.ts';
import { dueBefore } from './dueFilters.ts';
import { startOfDay } from './taskFocus.ts';

/** What is late in a space, and who has not answered. */
export interface TeamBriefing {
  overdue: number;
  /** How many people have not confirmed an assignment. */
  silent: number;
  /** In the user's language. */
  line: string;
  /** The question to put to the assistant, who speaks Russian. */
  prompt: string;
}

export async function loadTeamBriefing(workspaceId: string): Promise<TeamBriefing> {
  const [overdue, unanswered] = await Promise.all([countOverdue(workspaceId), loadUnanswered(workspaceId)]);
  // One person may hold several unanswered assignments, so people are counted by user id and not
  // by rows.
  const people = [...new Set(unanswered.map(({ user_id }) => user_id))];
  return writeBriefing(overdue, people.length, await readFirstNames(people));
}

/** The assignments that nobody has answered, of tasks that are still there. */
export async function loadUnanswered(workspaceId: string): Promise<PendingAssignment[]> {
  const [pending, trashed] = await Promise.all([loadPendingAssignments(workspaceId), readTrashedIds(workspaceId)]);
  return pending.filter(({ entity_id }) => !trashed.has(entity_id));
}

async function readTrashedIds(workspaceId: string): Promise<Set<string>> {
  // The order by id gives the pages a fixed sequence; without it a row could be repeated or
  // skipped between two ranges.
  const rows = await fetchAllPages<{ id: string }>((first, last) =>
    supabase
      .from('tasks')
      .select('id')
      .eq('workspace_id', workspaceId)
      .eq('is_archived', true)
      .order('id')
      .range(first, last),
  );
  return new Set(rows.map(({ id }) => id));
}

/** A failed count tells of nothing overdue. */
async function countOverdue(workspaceId: string): Promise<number> {
  const open = supabase
    .from('tasks')
    .select('id', { count: 'exact', head: true })
    .eq('workspace_id', workspaceId)
    .eq('is_archived', false)
    .not('status', 'in', '(done,blocked,awaiting_confirm)');
  // The limit is the start of the current day, not the present moment, so a deadline earlier today
  // does not count as late yet.
  const { count } = await dueBefore(open, new Date(startOfDay(currentTime())).toISOString());
  return count ?? 0;
}

/**
 * Matches what begins like a UUID, such as "3f2a9c10-7b1e", so that a raw id standing in for a
 * name is kept out of the sentence.
 */
const LOOKS_LIKE_ID = /^[0-9a-f]{8}-[0-9a-f-]{4,}/i;

export async function readFirstNames(ids: string[]): Promise<string[]> {
  const rows = new Map((await fetchProfileNameRows(ids)).map((row) => [row.id, row.full_name]));
  const names = ids.map((id) => formatFirstName(rows.get(id)) || formatDisplayName(rows.get(id)));
  return [...new Set(names)].filter((name) => name && !LOOKS_LIKE_ID.test(name));
}

export function writeBriefing(overdue: number, pendingPeople: number, names: readonly string[]): TeamBriefing {
  const silent = names.length || pendingPeople;
  const phrasesIn = (language: LanguageCode): string[] =>
    [overduePhrase(overdue, language), silentPhrase(silent, names, language)].filter(Boolean);
  // Whether a phrase is empty depends on the numbers and names, not on the language, so the
  // Russian phrases can decide this for both texts.
  if (phrasesIn('ru').length === 0) {
    return { overdue, silent, line: tx('Срочных событий нет'), prompt: 'Срочного нет. С чего начать?' };
  }
  const prompt = `По обстановке: ${phrasesIn('ru').join('. ')}. Кого дёрнуть первым? Коротко.`;
  return { overdue, silent, line: phrasesIn(getLanguage()).join(' · '), prompt };
}

function overduePhrase(n: number, language: LanguageCode): string {
  if (n === 0) return '';
  return n === 1 ? tx('одна просрочена', {}, language) : tx('просрочено {n}', { n }, language);
}

/** Two people are named, more are counted; all are counted when nobody's name is known. */
function silentPhrase(n: number, names: readonly string[], language: LanguageCode): string {
  // With five names the text shows the first two and "+3". The number n matters just when the list
  // of names is empty.
  const [a, b] = names;
  if (names.length === 1) return tx('{a} не подтвердил', { a }, language);
  if (names.length === 2) return tx('{a} и {b} не подтвердили', { a, b }, language);
  if (names.length > 2) return tx('{a}, {b} +{n} не подтвердили', { a, b, n: names.length - 2 }, language);
  if (n === 0) return '';
  return n === 1 ? tx('ожидает подтверждения', {}, language) : tx('ожидают подтверждения: {n}', { n }, language);
}
