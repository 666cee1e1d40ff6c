/*
 * Writes one history entry as a signed-up person and reads the stored row back, then repeats the
 * call with its backend request broken.
 */
import { expect, test } from 'vitest';
import { signUp } from '../testing/accounts.ts';
import { createDevice } from '../testing/page.ts';
import { breakRequests, openServer } from '../testing/server.ts';

const server = await openServer();

test('The history names who acted, and a failure stays unnoticed', async () => {
  const { page, id } = await signUp(server, await createDevice(server), 'Сергей Петров');
  const { data: workspace } = await page.supabase.from('workspaces').select('id').single();
  const { logActivity } = await import('./logActivity.ts');
  // The empty entity id is stored as null and the missing title as an empty string. No user id is
  // passed, yet the row carries the person's.
  await logActivity('doroz', 'action_failed', '', undefined, { workspace_id: workspace!.id });
  const { data: rows } = await page.supabase
    .from('activity_log')
    .select('action, title, entity_id, user_id, author_name');
  expect(rows).toEqual([
    { action: 'action_failed', title: '', entity_id: null, user_id: id, author_name: 'Сергей Петров' },
  ]);
  breakRequests('log_activity');
  await expect(logActivity('task', 'deleted')).resolves.toBeUndefined();
});
