import { vi } from 'vitest';

/**
 * What an account uses is counted by the hour, and none begins while a file's tests count. The clock goes on, in steps so
 * small that what happens later is later.
 */
export function stayWithinHour(): void {
  const goesOn = { shouldAdvanceTime: true, advanceTimeDelta: 1 };
  vi.useFakeTimers({ toFake: ['Date'], now: new Date().setMinutes(10), ...goesOn });
}
