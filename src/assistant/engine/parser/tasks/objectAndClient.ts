import { extractTaskContext } from '../../../../core/tasks/description/taskContext.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import { readListedMaterials } from './listedMaterials.ts';
import { withoutDeadline } from './withoutDeadline.ts';

/**
 * Where and for whom a task is done, as its order says it. Where its materials go is no place of work, and when it is
 * due no part of its address.
 */
export function objectAndClient(order: string): ActionPayload {
  const { object, client } = extractTaskContext(withoutDeadline(readListedMaterials(order).task));
  return { ...(object && { object_context: object }), ...(client && { client_context: client }) };
}

/** «Клиент попросил» must not take the place of the client that a task has: a name begins with a capital letter. */
export const newObjectAndClient = (change: string): ActionPayload =>
  Object.fromEntries(Object.entries(objectAndClient(change)).filter(([, name]) => /^[^а-яёa-z]/.test(String(name))));
