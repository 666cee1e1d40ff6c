/*
 * Checks the pure rules behind the feed: search, grouping by day, counting authors, the typing
 * line and timer labels. Each test calls the function directly on small message objects, with no
 * rendering.
 */
import { expect, test } from 'vitest';
import type { ChatMessage } from '../data/messageTypes.ts';
import { burnTimerLabel } from './ephemeral/burnTimer.ts';
import { groupByDay } from './groupByDay.ts';
import { hasSeveralAuthors } from './messageKinds.ts';
import { visibleMessages } from './searchFilter.ts';
import { typingText } from './typing.ts';

/**
 * Fills in just the text and attachments that the search reads without a check. The cast hides the
 * other missing fields, so a rule that starts to read a new one may need it added here.
 */
const message = (fields: object) => ({ text: '', attachments: [], ...fields }) as unknown as ChatMessage;

test('a search looks into words and file names, never into sticker markers, calls or deleted messages', () => {
  const messages = [
    message({ id: 'text', text: 'Новый WORK-план' }),
    message({ id: 'file', attachments: [{ name: 'work.pdf' }] }),
    message({ id: 'sticker', text: '[[doroz:work]]' }),
    message({ id: 'deleted', text: 'work', deleted: true }),
    message({ id: 'call', text: 'work', callEvent: {} }),
  ];
  // The padded, mixed-case query also proves that it is trimmed and that case is ignored on both
  // sides.
  expect(visibleMessages(messages, ' Work ').map(({ id }) => id)).toEqual(['text', 'file']);
});

test('days change at the midnight of the device, and a lagging clock opens no earlier day', () => {
  // The times have no zone, so they are parsed as local and the test holds in any time zone. The
  // last one lies a day before the third and must still join its group.
  const times = ['05T23:59:59', '06T00:00:00', '09T10:00:00', '08T23:00:00'];
  const days = groupByDay(times.map((time) => message({ created_at: `2026-03-${time}` })));
  expect(days.map(({ indexes }) => indexes)).toEqual([[0], [1], [2, 3]]);
});

test('a group that shrank to two people still shows who wrote what', () => {
  const by = (...authors: string[]) => authors.map((author_id) => message({ author_id }));
  // Without the user "я" two distinct authors remain, which is enough; in the next case only one
  // does.
  expect(hasSeveralAuthors(by('я', 'мама', 'я', 'ушедший'), 'я')).toBe(true);
  expect(hasSeveralAuthors(by('я', 'мама', 'мама'), 'я')).toBe(false);
});

test('who is typing', () => {
  expect([['А'], ['А', 'Б'], ['А', 'Б', 'В']].map(typingText)).toEqual([
    'А печатает…',
    'А и Б печатают…',
    'А и ещё 2 печатают…',
  ]);
});

test('a timer changes its unit at a minute and at an hour', () => {
  // The values sit on both sides of each limit: 59 and 60 for the minute, 3599 just below the
  // hour.
  expect([0, -1, 59, 60, 3599, 86_400].map(burnTimerLabel)).toEqual([
    '',
    '1 просмотр',
    '59 сек',
    '1 мин',
    '59 мин',
    '24 ч',
  ]);
});
