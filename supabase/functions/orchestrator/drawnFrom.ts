import { saysAll } from '../../../src/assistant/engine/orchestrator/heard.ts';
import { followingFrom, numbersIn } from '../../../src/assistant/engine/orchestrator/saidNumbers.ts';

/**
 * Whether a conclusion says what the records have answered: their figures, and beside them no others than those of the
 * request, or every record by its name.
 */
export function isDrawnFrom(text: string, found: string, request: string): boolean {
  const [told, answered] = [numbersIn(text), numbersIn(found)];
  const known = [...answered, ...numbersIn(request)];
  const names = [...found.matchAll(/^• ([^·\n]+)/gm)].map(([, name]) => name);
  return told.some(followingFrom(answered))
    ? told.every(followingFrom(known))
    : names.length > 0 && names.every((name) => saysAll(text, name));
}
