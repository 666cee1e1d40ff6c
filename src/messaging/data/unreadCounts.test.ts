/*
 * Checks against one list of messages how the read mark decides what counts as unread.
 */
import { expect, test } from 'vitest';
import { countUnreadFromOthers } from './unreadCounts.ts';

const messages = [
  { author_id: 'anna', created_at: '2026-03-05T12:00:01+00:00' },
  { author_id: 'anna', created_at: '2026-03-05T11:00:00+00:00' },
  { author_id: 'me', created_at: '2026-03-05T12:00:02+00:00' },
  { author_id: null, created_at: '2026-03-05T12:00:03+00:00' },
  { author_id: 'petr', created_at: '?' },
];

// Read until 12:00:00, only the message of 12:00:01 counts; without a usable mark both of anna's
// do.
test.each([
  ['2026-03-05T12:00:00.000Z', 1],
  ['2026-03-05T13:00:00Z', 0],
  [null, 2],
  ['?', 2],
])('read until %s: %i unread', (readAt, count) => expect(countUnreadFromOthers('me', readAt, messages)).toBe(count));
