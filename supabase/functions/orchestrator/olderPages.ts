import { SHOWN_FIRST } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { markedInside, needsConfirmation } from '../../../src/assistant/engine/actions/confirmation.ts';
import { JOINED_STEPS, stepsOf } from '../../../src/assistant/engine/actions/steps.ts';
import { halvesOf } from '../../../src/assistant/engine/drafts/betweenShelves.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';

/** The actions as a page takes them that was opened before the service was renewed. */
export function forPage(actions: readonly ProposedAction[], capabilities: readonly string[]): ProposedAction[] {
  const known = capabilities.includes(JOINED_STEPS) ? [...actions] : actions.flatMap(stepsOf).flatMap(standingAlone);
  return capabilities.includes(SHOWN_FIRST) ? known : known.map(markedInside);
}

/** Such a page carries out each step alone, and joins the halves of a transfer itself. */
function standingAlone(action: ProposedAction): ProposedAction[] {
  const { _before, ...payload } = action.payload;
  const [first, second] = payload._arrives_on ? halvesOf(payload) : [payload];
  return [first, ...(second ? [{ ...second, _completes_last: true }] : [])].map((own) => ({
    ...action,
    payload: own,
    requires_human_confirmation: needsConfirmation({ ...action, payload: own }),
  }));
}
