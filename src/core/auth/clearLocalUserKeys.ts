import { deviceValues, tabValues } from '../storage/storedValues.ts';

const KEYS = [
  'doroz_chat_session',
  'vezeviri_chat_session',
  'doroz_briefing_dismissed',
  'doroz_workspace_id',
  'vezeviri_workspace_id',
  'doroz_guardian_conversations',
  'vezeviri_guardian_conversations',
];
const PREFIXES = [
  'doroz_workspace_id:',
  'doroz_guardian_conversations:',
  'vezeviri_guardian_conversations:',
  'doroz_dm_seeded:',
];

/** Removes what the page has stored for a person, and keeps the device's own settings such as the language. */
export function clearLocalUserKeys(userId: string | null): void {
  for (const values of [deviceValues, tabValues]) {
    for (const key of values.keys()) if (belongsToUser(key, userId)) values.remove(key);
  }
}

function belongsToUser(key: string, userId: string | null): boolean {
  if (KEYS.includes(key) || PREFIXES.some((prefix) => key.startsWith(prefix))) return true;
  return userId !== null && key.includes(userId) && /doroz_|vezeviri_/.test(key);
}
