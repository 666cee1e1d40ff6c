/*
 * Renders the day into an element and moves a fake clock on, first over midnight and then by
 * several days.
 */
import { act, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useDay } from './useDay.ts';

afterEach(() => void vi.useRealTimers());

const Today = () => <output>{useDay()}</output>;

test('a page that stays open moves on over midnight, after New Year too', () => {
  vi.useFakeTimers({ now: new Date(2026, 11, 31, 23, 58) });
  render(<Today />);
  const shown = () => screen.getByRole('status').textContent;
  expect(shown()).toBe('2026-12-31');
  // Three ticks, from 23:58 to 00:01.
  act(() => void vi.advanceTimersByTime(3 * 60_000));
  expect(shown()).toBe('2027-01-01');
  // The device slept: its timers stood still, its clock did not.
  vi.setSystemTime(new Date(2027, 0, 4, 9));
  // One tick is enough after any gap, because the date is read from the clock and not counted up.
  act(() => void vi.advanceTimersByTime(60_000));
  expect(shown()).toBe('2027-01-04');
});
