/*
 * Pins the wording of a person's status at its time limits, and the board's rule for when a change
 * of the channel calls for a redraw.
 */
import { expect, test, vi } from 'vitest';
import { createPresenceBoard } from './presenceBoard.ts';
import { describePresence } from './presenceStatus.ts';

/**
 * Built from local time, since the expected labels show local clock times: an hour before is
 * 13:00.
 */
const NOW = new Date(2026, 2, 5, 14, 0).getTime();
const ago = (ms: number) => ({ lastSeenAt: new Date(NOW - ms).toISOString() });
const HOUR = 3_600_000;

test.each([
  [{ hidden: true, online: true, ...ago(0) }, 'онлайн скрыт'],
  [{ online: true, ...ago(HOUR) }, 'в сети'],
  [ago(179_999), 'в сети'],
  [ago(180_000), 'был(а) 3 мин. назад'],
  [ago(HOUR), 'был(а) в 13:00'],
  [ago(15 * HOUR), 'был(а) вчера в 23:00'],
  [ago(48 * HOUR), 'был(а) 03 мар. в 14:00'],
  [{ lastSeenAt: 'когда-то' }, 'был(а) недавно'],
])('%j is «%s»', (person, label) => expect(describePresence(person, NOW).label).toBe(label));

test('the channel says who is here; a heartbeat redraws nothing, and one page that hides is enough', () => {
  const redraw = vi.fn();
  const board = createPresenceBoard(redraw);
  // The number 7 is no valid user id, so the entry falls back to its key, petr.
  board.showChannel({ anna: [{ last_seen_at: 'раньше' }], petr: [{ user_id: 7, hide_online: {} }] });
  board.showChannel({ anna: [{ last_seen_at: 'позже' }], petr: [{}] });
  expect(redraw).toHaveBeenCalledTimes(1);

  // Anna is gone and petr now hides: two changes, but a single redraw. Anna keeps the time
  // announced last.
  board.showChannel({ petr: [{ hide_online: false }, { hide_online: true }] });
  expect(board.personOf('anna')).toEqual({ online: false, hidden: false, lastSeenAt: 'позже' });
  expect(board.personOf('petr')).toMatchObject({ online: true, hidden: true });
  expect(redraw).toHaveBeenCalledTimes(2);
});
