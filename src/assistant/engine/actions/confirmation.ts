import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { isAutoRunnableType } from './actionTypes.ts';
import { stepsOf } from './steps.ts';
import { specOf } from './table/actions.ts';
import { toolSpecForAction } from './toolName.ts';

type Asked = Pick<ProposedAction, 'type' | 'payload' | 'shown_first'>;

/** Whether an action waits for the user before it runs. */
export const needsConfirmation = (action: Asked): boolean =>
  isShownFirst(action) ||
  stepsOf(action).some(
    ({ type, payload }) =>
      (specOf(type)?.asks?.(payload ?? {}) || toolSpecForAction(type, payload)?.needsConfirm) ?? false,
  );

/** Whether an action runs at once with the reply; types that nobody knows wait for the user. */
export const runsWithoutConfirmation = (action: Asked): boolean =>
  action.type === 'QUERY_WORKSPACE' || (isAutoRunnableType(action.type) && !needsConfirmation(action));

/** The same action as a card that the user decides on before anything is stored. */
export const toConfirm = (action: ProposedAction): ProposedAction => ({
  ...action,
  shown_first: true,
  requires_human_confirmation: true,
});

/** Cards that were stored earlier have the mark inside, and pages that were opened earlier look for it there. */
export const isShownFirst = ({ shown_first, payload }: Asked): boolean =>
  shown_first === true || payload?._to_confirm === true;

export const markedInside = (action: ProposedAction): ProposedAction =>
  action.shown_first ? { ...action, payload: { ...action.payload, _to_confirm: true } } : action;
