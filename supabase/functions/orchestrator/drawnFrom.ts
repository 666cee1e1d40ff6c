import { saysAll } from '../../../src/assistant/engine/orchestrator/heard.ts';
import { followsFrom, numbersIn } from '../../../src/assistant/engine/orchestrator/saidNumbers.ts';

/**
 * Whether a conclusion says what the records have answered: their figures, and beside them no others than those of the
 * request, or every record by its name.
 */
export function isDrawnFrom(text: string, found: string, request: string): boolean {
  const [told, answered] = [numbersIn(text), numbersIn(found)];
  const known = [...answered, ...numbersIn(request)];
  const names = [...found.matchAll(/^• ([^·\n]+)/gm)].map(([, name]) => name);
  return told.some((figure) => followsFrom(figure, answered))
    ? told.every((figure) => followsFrom(figure, known))
    : names.length > 0 && names.every((name) => saysAll(text, name));
}
