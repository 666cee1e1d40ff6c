import type { ActionType } from '../../../../core/records/actionTypes.ts';
import type { ActionSpec } from './actionSpec.ts';
import { DOCUMENT_ACTIONS } from './documentActions.ts';
import { MOVEMENT_ACTIONS } from './movementActions.ts';
import { STOCK_ACTIONS } from './stockActions.ts';
import { TASK_ACTIONS } from './taskActions.ts';
import { WORKSPACE_ACTIONS } from './workspaceActions.ts';

/** All that the assistant can do. How it is done stands in `EXECUTORS`, what its cards are called in `ACTION_TYPE_LABELS`. */
export const ACTIONS: Readonly<Record<ActionType, ActionSpec>> = {
  ...WORKSPACE_ACTIONS,
  ...TASK_ACTIONS,
  ...STOCK_ACTIONS,
  ...MOVEMENT_ACTIONS,
  ...DOCUMENT_ACTIONS,
} satisfies Record<ActionType, ActionSpec>;

export const ACTION_TYPES = Object.keys(ACTIONS) as ActionType[];

/** A stored or proposed action may have a type that no longer exists, or never did. */
export const specOf = (type: string): ActionSpec | undefined =>
  Object.hasOwn(ACTIONS, type) ? ACTIONS[type as ActionType] : undefined;
