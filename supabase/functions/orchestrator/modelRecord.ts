import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import type { ModelService } from '../_shared/modelServices.ts';

const REMEMBERED = 20;
/** A good model has to be corrected in 3 answers of 1000, and a small one in 3 of 10. */
const FORGIVEN = 1;

/** Which of their last answers had to be put right. It begins anew with the server. */
const records = new Map<string, boolean[]>();

const nameOf = ({ address, model }: ModelService): string => `${address} ${model}`;

export function noteAnswer(service: ModelService, isCorrected: boolean): void {
  const known = records.get(nameOf(service)) ?? [];
  records.set(nameOf(service), [...known, isCorrected].slice(-REMEMBERED));
}

/** Whoever is often corrected is wrong now and then where nobody notices: its writes are shown first. */
export const isOftenCorrected = (service: ModelService): boolean =>
  (records.get(nameOf(service)) ?? []).filter(Boolean).length > FORGIVEN;

/** What follows from the records is filled in for every model. */
const FILLED_IN = /^_|_location$|^(?:note|asset_name)$/;

/** Whether the words have made something else of the actions that the model has sent. What it left out may be added. */
export const wasCorrected = (sent: readonly ProposedAction[], meant: readonly ProposedAction[]): boolean =>
  sent.length !== meant.length || !sent.every((action, at) => isKept(action, meant[at]));

const isKept = (sent: ProposedAction, meant: ProposedAction): boolean =>
  sent.type === meant.type &&
  Object.entries(sent.payload).every(
    ([field, value]) => FILLED_IN.test(field) || isSameValue(value, meant.payload[field]),
  );
