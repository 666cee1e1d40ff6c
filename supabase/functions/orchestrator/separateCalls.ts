import { findTool, type ModelTool } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import type { ModelCall } from '../../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';

export const withoutRepeats = (calls: readonly ModelCall[]): ModelCall[] =>
  calls.filter((call, place) => calls.findIndex((other) => isSameValue(other, call)) === place);

/** «т4, т6» in a field for one record: a call for each. */
export function oneByOne(call: ModelCall, offered: readonly ModelTool[]): ModelCall[] {
  const fields = findTool(call.type, offered)?.function.parameters.properties;
  const { id, task_id = id, ...others } = (call.given ?? {}) as Record<string, unknown>;
  const ids = String(task_id ?? '').split(/\s*,\s*/);
  return fields?.id && !fields.ids && ids.length > 1 && ids.every((one) => /^\p{L}\d{1,5}$/u.test(one))
    ? ids.map((one) => ({ ...call, given: { ...others, id: one } }))
    : [call];
}
