import { supabase } from '../backend/client.ts';
import { formatDisplayName, formatFirstName } from '../people/names.ts';
import { fetchProfileNameRows } from '../people/profileRows.ts';
import { loadPendingAssignments } from './assignees/invitations.ts';
import { startOfDay } from './taskFocus.ts';

/** What is late in a space, and who has not answered. Both texts are the assistant's and so Russian. */
export interface TeamBriefing {
  overdue: number;
  /** How many people have not confirmed an assignment. */
  silent: number;
  line: string;
  /** The question to put to the assistant. */
  prompt: string;
}

export async function loadTeamBriefing(workspaceId: string): Promise<TeamBriefing> {
  const [overdue, pending] = await Promise.all([countOverdue(workspaceId), loadPendingAssignments(workspaceId)]);
  const people = [...new Set(pending.map(({ user_id }) => user_id))];
  return writeBriefing(overdue, people.length, await readFirstNames(people));
}

/** A failed count tells of nothing overdue. */
async function countOverdue(workspaceId: string): Promise<number> {
  const { count } = await supabase
    .from('tasks')
    .select('id', { count: 'exact', head: true })
    .eq('workspace_id', workspaceId)
    .eq('is_archived', false)
    .not('status', 'in', '(done,blocked,awaiting_confirm)')
    .lt('due_date', new Date(startOfDay(new Date())).toISOString());
  return count ?? 0;
}

const LOOKS_LIKE_ID = /^[0-9a-f]{8}-[0-9a-f-]{4,}/i;

async function readFirstNames(ids: string[]): Promise<string[]> {
  const rows = new Map((await fetchProfileNameRows(ids)).map((row) => [row.id, row.full_name]));
  const names = ids.map((id) => formatFirstName(rows.get(id)) || formatDisplayName(rows.get(id)));
  return [...new Set(names)].filter((name) => name && !LOOKS_LIKE_ID.test(name));
}

export function writeBriefing(overdue: number, pendingPeople: number, names: readonly string[]): TeamBriefing {
  const silent = names.length || pendingPeople;
  const phrases = [overduePhrase(overdue), names.length > 0 ? namedPhrase(names) : countedPhrase(silent)].filter(
    Boolean,
  );
  if (phrases.length === 0) {
    return { overdue, silent, line: 'Срочных событий нет', prompt: 'Срочного нет. С чего начать?' };
  }
  const prompt = `По обстановке: ${phrases.join('. ')}. Кого дёрнуть первым? Коротко.`;
  return { overdue, silent, line: phrases.join(' · '), prompt };
}

function overduePhrase(count: number): string {
  if (count === 0) return '';
  return count === 1 ? 'одна просрочена' : `просрочено ${count}`;
}

function namedPhrase(names: readonly string[]): string {
  if (names.length === 1) return `${names[0]} не подтвердил`;
  const people = names.length === 2 ? names.join(' и ') : `${names[0]}, ${names[1]} +${names.length - 2}`;
  return `${people} не подтвердили`;
}

function countedPhrase(count: number): string {
  if (count === 0) return '';
  return count === 1 ? 'ожидает подтверждения' : `ожидают подтверждения: ${count}`;
}
