/*
 * Joins single edits of one kind into one batch action, kind by kind, but only while the list is
 * longer than PROPOSED_ACTIONS_MAX; a list that fits comes back as a copy with the same actions.
 */
import { PROPOSED_ACTIONS_MAX } from '../../../src/assistant/engine/actions/actionTypes.ts';
import { needsConfirmation } from '../../../src/assistant/engine/actions/confirmation.ts';
import { stepsBefore } from '../../../src/assistant/engine/actions/steps.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';

const BATCHES = [
  ['UPDATE_ASSET_DRAFT', 'UPDATE_ASSETS_BATCH'],
  ['UPDATE_DOCUMENT_DRAFT', 'UPDATE_DOCUMENTS_BATCH'],
];

/** The client takes only so many actions of one reply: single edits of one kind become one action when there are more. */
export function packEdits(actions: readonly ProposedAction[]): ProposedAction[] {
  let packed = [...actions];
  for (const [single, batch] of BATCHES) {
    const edits = packed.filter((action) => action.type === single && stepsBefore(action).length === 0);
    // Measured anew for each kind: were the maximum 10, 8 asset edits and 4 document edits would
    // shrink to 5 actions in the first pass, and the documents would stay single.
    if (packed.length <= PROPOSED_ACTIONS_MAX || edits.length < 2) continue;
    const payload = { items: edits.map((edit) => edit.payload) };
    const asked = { type: batch, payload, shown_first: edits.some((edit) => edit.shown_first) };
    const together = {
      ...asked,
      confidence: edits[0].confidence,
      requires_human_confirmation: needsConfirmation(asked),
    };
    // Edits are told apart by identity, and the batch stands where the first one stood.
    packed = packed.flatMap((action) => (action === edits[0] ? [together] : edits.includes(action) ? [] : [action]));
  }
  return packed;
}
