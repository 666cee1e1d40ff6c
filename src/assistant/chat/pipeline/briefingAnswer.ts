/*
 * Answers the banner's question from the tasks themselves, without a model: it lists who still
 * owes an answer, grouped by person. When the question also mentions overdue tasks, a query for
 * these goes along as an action.
 */
import { supabase } from '../../../core/backend/client.ts';
import { groupBy } from '../../../core/records/groupBy.ts';
import { inSlices } from '../../../core/records/idSlices.ts';
import { loadUnanswered, readFirstNames } from '../../../core/tasks/briefing.ts';
import { startOfDay } from '../../../core/tasks/taskFocus.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import type { LocalReply, Turn } from './turn.ts';

/**
 * Both parts must be there, the fixed opening at the very start and the mention of silence at most
 * 300 characters behind it; otherwise the message isn't taken up here.
 */
const ABOUT_SILENT = russian`^по обстановке:.{0,300}(?:не подтверди|ожида)`;
const ABOUT_OVERDUE = russian`просроч`;

/** What the banner above the chat asks: who has not answered, and about which tasks. What is late is looked up behind it. */
export async function answerBriefing({ text, workspaceId }: Turn): Promise<LocalReply | null> {
  if (!says(text, ABOUT_SILENT)) return null;
  // Overdue means a due date up to the start of today, so a task due later today isn't late yet.
  // Tasks that are done, blocked or awaiting confirmation are left out.
  const overdue = {
    ...{
      entity: 'tasks',
      operation: 'list',
      date_field: 'due_date',
      to: new Date(startOfDay(currentTime())).toISOString(),
    },
    exclude_statuses: ['done', 'blocked', 'awaiting_confirm'],
  };
  return {
    text: await describeUnanswered(workspaceId),
    ...(says(text, ABOUT_OVERDUE) && { actions: [{ type: 'QUERY_WORKSPACE', payload: overdue }] }),
  };
}

async function describeUnanswered(workspaceId: string): Promise<string> {
  const unanswered = await loadUnanswered(workspaceId);
  if (unanswered.length === 0) return 'Все уже ответили на свои задачи.';
  const titles = await readTitles(unanswered.map(({ entity_id }) => entity_id));
  // Each line is a promise, as the name is looked up per person; `Promise.all` below keeps the
  // people in the order of their groups.
  const lines = Array.from(
    groupBy(unanswered, ({ user_id }) => user_id),
    async ([userId, tasks]) => {
      const [name = 'Участник'] = await readFirstNames([userId]);
      return `• ${name}: ${tasks.map(({ entity_id }) => `«${titles.get(entity_id) ?? 'Без названия'}»`).join(', ')}`;
    },
  );
  return `Ещё не подтвердили:\n${(await Promise.all(lines)).join('\n')}`;
}

async function readTitles(ids: readonly string[]): Promise<Map<string, string>> {
  // One task can wait for several people, so its id is asked for once, and the ids go out in
  // slices to keep each query short.
  const parts = await Promise.all(
    inSlices([...new Set(ids)]).map((slice) => supabase.from('tasks').select('id, title').in('id', slice)),
  );
  // A slice that brings no data adds no titles, and its tasks are then shown as «Без названия».
  return new Map(parts.flatMap(({ data }) => data ?? []).map(({ id, title }) => [id, title]));
}
