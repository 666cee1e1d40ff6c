/*
 * Checks the pure list functions of the inbox: size limit, duplicates, changes and read times.
 */
import { expect, test } from 'vitest';
import { INBOX_SIZE, isReadInChat, type Notice, withChangedNotice, withNewNotice, withReadTime } from './inboxRows.ts';

const notice = (id: string, more: Partial<Notice> = {}) =>
  ({ id, type: 'direct_message', entity_id: 'chat', created_at: '2026-03-05T11:07:00+00:00', ...more }) as Notice;

test('new notices go on top, once, and push the oldest out', () => {
  let rows: readonly Notice[] = [];
  // Each id is added twice and must count once. Of 50 notices the limit of 40 keeps 50 down to 11.
  for (let id = 1; id <= 50; id++) rows = withNewNotice(withNewNotice(rows, notice(`${id}`)), notice(`${id}`));
  expect([rows.length, rows[0].id, rows.at(-1)?.id]).toEqual([INBOX_SIZE, '50', '11']);
});

test('a change replaces or removes a listed notice and adds none', () => {
  const rows = [notice('1'), notice('2')];
  expect(withChangedNotice(rows, notice('2', { body: 'Иначе' }))[1].body).toBe('Иначе');
  // A notice that became read no longer belongs in the inbox, so the change removes it.
  expect(withChangedNotice(rows, notice('1', { is_read: true }))).toEqual([rows[1]]);
  expect(withChangedNotice(rows, notice('3'))).toEqual(rows);
});

test('a thread has read the notices of its own conversation up to its latest report', () => {
  // 14:07 at +03:00 is 11:07 UTC, exactly the notice's time. The second report, 10:00 UTC, is
  // earlier and must not move the mark back.
  const times = withReadTime(withReadTime({}, 'chat', '2026-03-05T14:07:00+03:00'), 'chat', '2026-03-05T10:00:00Z');
  expect(isReadInChat(notice('1'), times)).toBe(true);
  expect(isReadInChat(notice('2', { created_at: '2026-03-05T11:07:01Z' }), times)).toBe(false);
  expect(isReadInChat(notice('3', { entity_id: 'other' }), times)).toBe(false);
  expect(isReadInChat(notice('4', { type: 'chat_invite' }), times)).toBe(false);
});
