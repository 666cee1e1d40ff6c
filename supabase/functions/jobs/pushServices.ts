import type { PushPayload } from './pushPayload.ts';

export type Platform = 'web' | 'android' | 'ios' | 'ios_voip';

/** `gone`: the device is no longer there. `later`: passing trouble. `refused`: another try would not help. */
export type Outcome = 'sent' | 'gone' | 'later' | 'refused';

/** Sends one push to one device of the person. */
export type PushService = (token: string, payload: PushPayload, personId: string) => Promise<Outcome>;

/** By the status of the service's answer. */
export function outcomeOf(status: number): Outcome {
  if (status >= 200 && status < 300) return 'sent';
  if (status === 404 || status === 410) return 'gone';
  return status === 429 || status >= 500 ? 'later' : 'refused';
}

/** Data messages of phones carry texts only. */
export function asTexts(payload: PushPayload): Record<string, string> {
  return Object.fromEntries(
    Object.entries(payload)
      .filter(([, value]) => value !== null && value !== undefined)
      .map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  );
}
