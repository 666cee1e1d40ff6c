import { tabValues } from '../../storage/storedValues.ts';

const PAUSE_MS = 6 * 3_600_000;

/** Whether this tab may ask the backend for reminders: once in six hours for each person. */
export function shouldNudgeAssignments(userId: string): boolean {
  const key = `doroz_assign_nudge_at:${userId}`;
  return Date.now() - Number(tabValues.read(key) ?? 0) >= PAUSE_MS && tabValues.write(key, String(Date.now()));
}
