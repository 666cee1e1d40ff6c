import { vi } from 'vitest';

/** What an account uses is counted by the hour, and none begins while a file's tests count. The clock goes on. */
export function stayWithinHour(): void {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date().setMinutes(10), shouldAdvanceTime: true });
}
