/*
 * Runs the sound decision over a table of cases. Focus and visibility are passed in with each row,
 * so neither the module's own focused chat nor the document is consulted.
 */
import { expect, test } from 'vitest';
import { shouldPlayNotificationSound } from './notificationSound.ts';

/**
 * The focus is `conv:` plus the entityId `c1`, so messages in `c2` sound unless `me` wrote them.
 */
const READING = { userId: 'me', focus: 'conv:c1', visible: true };

test.each([
  ['a message to the conversation on screen', { type: 'direct_message', entityId: 'c1' }, READING, false],
  [
    'the same with the page in the background',
    { type: 'direct_message', entityId: 'c1' },
    { ...READING, visible: false },
    true,
  ],
  ['a message to another conversation', { type: 'team_chat_message', entityId: 'c2' }, READING, true],
  ['what I wrote myself', { type: 'direct_message', entityId: 'c2', authorId: 'me' }, READING, false],
  ['a task given to me', { type: 'task_assigned', authorId: 'anna' }, READING, true],
  ['an accepted task', { type: 'assignment_accepted', authorId: 'anna' }, READING, false],
])('%s', (_, notification, now, sounds) => {
  expect(shouldPlayNotificationSound(notification, now)).toBe(sounds);
});
