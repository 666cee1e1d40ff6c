import { trimText } from '../../../core/text/normalizeText.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';

/** The first of a payload's fields that says something: models name one thing in several ways. */
export function firstText(payload: ActionPayload, ...keys: string[]): string {
  return keys.map((key) => trimText(payload[key])).find(Boolean) ?? '';
}
