/*
 * Checks that the week on show follows the calendar until the user turns to another one, using a
 * faked clock and the first column's label.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { TaskWeekBoard } from './TaskWeekBoard.tsx';

afterEach(() => void vi.useRealTimers());

test('a board that stays open over Sunday night shows the new week, or the one that was turned to', () => {
  vi.useFakeTimers({ now: new Date('2027-01-03T23:58+03:00') });
  render(<TaskWeekBoard mode="week" tasks={[]} assignees={new Map()} names={new Map()} onOpen={() => {}} />);
  const monday = () => screen.getAllByRole('region')[0]?.getAttribute('aria-label');
  const passDay = () => {
    // Setting the system time fires no timers, so the extra minute is what lets the board notice
    // the new day.
    vi.setSystemTime(Date.now() + 86_400_000);
    act(() => void vi.advanceTimersByTime(60_000));
  };
  expect(monday()).toMatch(/28/);
  passDay();
  expect(monday()).toMatch(/ 4\b/);
  fireEvent.click(screen.getByRole('button', { name: 'Предыдущая неделя' }));
  passDay();
  expect(monday()).toMatch(/28/);
});
