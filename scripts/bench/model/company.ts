import type { chatScene } from '../../../src/assistant/chat/testing/chatScene.ts';
import type { Person } from '../../../supabase/tests/people.ts';

/** Its people live by the clock of Moscow, wherever the test runs. */
process.env.TZ = 'Europe/Moscow';

type Scene = Awaited<ReturnType<typeof chatScene>>;

const MOSCOW_MS = 3 * 3_600_000;

/** A day from today on, as the database keeps the days of tasks. */
export const dayIn = (days: number): string =>
  new Date(Date.now() + MOSCOW_MS + days * 86_400_000).toISOString().slice(0, 10);

/** Those who work in the team beside its owner and Пётр; all others leave. */
export async function hire({ teamId, petr, rows }: Scene, staff: readonly Person[]): Promise<void> {
  await rows('delete from team_members where workspace_id = $1 and member_id <> $2', teamId, petr.id);
  for (const { id } of staff) {
    await rows(
      `insert into team_members (workspace_id, team_owner_id, member_id, status, can_edit, visible_tabs)
       select id, owner_id, $2, 'active', true, null from workspaces where id = $1`,
      teamId,
      id,
    );
  }
}
