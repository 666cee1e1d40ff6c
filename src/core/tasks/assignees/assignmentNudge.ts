const PAUSE_MS = 6 * 3_600_000;

/** Whether this tab may ask the backend for reminders: once in six hours for each person. */
export function shouldNudgeAssignments(userId: string): boolean {
  const key = `doroz_assign_nudge_at:${userId}`;
  try {
    if (Date.now() - Number(sessionStorage.getItem(key) ?? 0) < PAUSE_MS) return false;
    sessionStorage.setItem(key, String(Date.now()));
    return true;
  } catch {
    return false;
  }
}
