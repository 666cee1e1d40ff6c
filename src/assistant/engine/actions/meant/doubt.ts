import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isRecordingAction } from '../actionTypes.ts';

/** What stands in the way of an action. */
export interface Doubt {
  /** The question to the user. */
  ask: string;
  /** For the model, where the user's words or the records may hold the answer. Without it only the user can say. */
  hint?: string;
}

export type Outcome = ProposedAction[] | Doubt;

export const isDoubt = (outcome: ProposedAction | Outcome): outcome is Doubt => 'ask' in outcome;

export const actionsOf = (outcome: Outcome): ProposedAction[] => (isDoubt(outcome) ? [] : outcome);

/** All of them, or the first question. */
export const joined = (outcomes: readonly Outcome[]): Outcome => outcomes.find(isDoubt) ?? outcomes.flatMap(actionsOf);

/** The user sees it before it is written. */
export const toConfirm = (action: ProposedAction): ProposedAction => ({
  ...action,
  payload: { ...action.payload, _to_confirm: true },
});

export const shownFirst = (action: ProposedAction): ProposedAction =>
  isRecordingAction(action) ? toConfirm(action) : action;

/** An action put right by a guess. The model is told first; if it knows no better, the user sees the guess before it is written. */
export const guessed = (action: ProposedAction, hint: string): ProposedAction => ({
  ...action,
  payload: { ...action.payload, _to_confirm: true, _hint: hint },
});

/** The same actions without the hints, which are for the model only. */
export function takeHints(actions: readonly ProposedAction[]): { actions: ProposedAction[]; hints: string[] } {
  const hints = actions.flatMap(({ type, payload }) => (payload._hint ? [`${type}: ${payload._hint}`] : []));
  const plain = actions.map((action) => {
    const { _hint, ...payload } = action.payload;
    return _hint ? { ...action, payload } : action;
  });
  return { actions: plain, hints: [...new Set(hints)] };
}
