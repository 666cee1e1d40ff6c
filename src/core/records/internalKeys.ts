/** What the assistant's planner writes into a payload for itself, beside the marks that begin with "_". */
const INTERNAL_KEYS = new Set(['asset_ref', 'client_ref', 'depends_on', 'depends_on_ref', 'ref', 'asset_kind']);

/** A copy of an action's payload without them. */
export const stripInternalPayloadKeys = (payload: object): Record<string, unknown> =>
  Object.fromEntries(Object.entries(payload).filter(([key]) => !INTERNAL_KEYS.has(key) && !key.startsWith('_')));
