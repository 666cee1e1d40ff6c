import type { ActionPayload, ActionRecord, ProposedAction } from '../orchestrator/requestTypes.ts';

/** What an action needs first, and is decided on and carried out with it: the new item of a receipt. */
export type Step = Pick<ProposedAction, 'type' | 'payload'>;

/** Without it a client carries out each action of a reply alone. */
export const JOINED_STEPS = 'JOINED_STEPS';

interface Stepped {
  type: string;
  payload: ActionPayload;
  result?: ActionRecord | null;
}

export const stepsBefore = ({ payload }: Pick<Stepped, 'payload'>): Step[] =>
  Array.isArray(payload?._before) ? payload._before : [];

/** All that an action does, in this order, each with what became of it. */
export const stepsOf = <Action extends Stepped>(action: Action): Action[] => {
  const results = Array.isArray(action.result?.before) ? action.result.before : [];
  return [...stepsBefore(action).map((step, at) => ({ ...action, ...step, result: results[at] ?? null })), action];
};
