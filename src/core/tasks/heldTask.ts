import { findHoldMarker } from '../offline/heldEdits.ts';
import type { Task } from './taskTypes.ts';

/** Stands for an edit made without a network that waits for a confirmation before its team sees it. */
export const isHeldTask = ({ status, description }: Pick<Task, 'status' | 'description'>): boolean =>
  status === 'awaiting_confirm' || findHoldMarker(description) !== undefined;
