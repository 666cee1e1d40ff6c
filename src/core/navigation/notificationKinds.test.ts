/*
 * Checks how notices are sorted into inbox entries and calls, and how a raw push is flattened into
 * one fixed set of text fields. The functions are called directly with literal rows and need no
 * setup.
 */
import { expect, test } from 'vitest';
import { isCallNotificationType, isInboxNotification, looksLikeCallText } from './notificationKinds.ts';
import { normalizePushPayload } from './pushPayload.ts';

// The two problem rows fail for different reasons: `problem_assigned` is an unlisted type, while
// `task` is listed but shut out by its `entity_type`.
test.each([
  [{ type: 'team_invite', is_read: false }, true],
  [{ type: 'team_invite', is_read: true }, false],
  [{ type: 'problem_assigned', is_read: false }, false],
  [{ type: 'task', entity_type: 'problem', is_read: false }, false],
  [{ type: 'dm_call', is_read: false }, false],
])('The inbox shows %j: %s', (row, shown) => expect(isInboxNotification(row)).toBe(shown));

test('A chat message about an incoming call does not ring', () => {
  expect(looksLikeCallText('Анна', 'Входящий видеозвонок')).toBe(true);
  // The body does match the call pattern; only the listed type passed as third argument turns the
  // answer to false.
  expect(looksLikeCallText('Анна', 'у меня был входящий звонок', 'direct_message')).toBe(false);
  expect(isCallNotificationType(null, 'dm_call_video')).toBe(true);
});

test('A push is read from wherever its sender put the fields, and keeps nothing else', () => {
  // The word 'undefined' counts as no type, so `notification_type` is used. `data` arrives as JSON
  // text and supplies the conversation, its null workspace becomes an empty string, and `sound` is
  // dropped.
  const payload = normalizePushPayload({
    type: 'undefined',
    notification_type: 'direct_message',
    entityId: 'outer',
    fromId: ' u1 ',
    data: ' {"conversation_id": "c1", "workspaceId": null}',
    sound: 'doroz',
  });
  expect(payload).toEqual({
    type: 'direct_message',
    entity_type: '',
    entity_id: 'outer',
    workspace_id: '',
    notification_id: '',
    title: '',
    body: '',
    kind: '',
    from_id: 'u1',
    from_name: '',
    conversationId: 'c1',
  });
  // Valid JSON that is not an object gives empty fields instead of an error.
  expect(normalizePushPayload('[]').type).toBe('');
});
