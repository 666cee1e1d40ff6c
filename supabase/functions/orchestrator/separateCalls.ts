import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { readNumbers } from '../../../src/assistant/engine/actions/meant/readNumbers.ts';
import { timesSaid } from '../../../src/assistant/engine/actions/meant/spokenAmounts.ts';
import { withKnownNames } from '../../../src/assistant/engine/orchestrator/fieldNames.ts';
import { findTool, type ModelTool } from '../../../src/assistant/engine/orchestrator/modelTools.ts';
import { changedFields } from '../../../src/assistant/engine/orchestrator/readFields.ts';
import type { ModelCall } from '../../../src/assistant/engine/orchestrator/writtenCalls.ts';
import { isSameValue } from '../../../src/core/records/sameValue.ts';
import type { WorkspaceRecords } from './records.ts';
import { allNames } from './searchWords.ts';

/** «100 утром, и вечером ещё 100» are two calls that look alike, and a small model may write any call twice. */
export function withoutRepeats(calls: readonly ModelCall[], said: string): ModelCall[] {
  const { text } = readNumbers(said, []);
  return calls.filter((call, place) => {
    const before = calls.slice(0, place).filter((other) => isSameValue(other, call)).length;
    const { quantity_change } = (call.given ?? {}) as Record<string, unknown>;
    return before < Math.max(1, quantity_change ? timesSaid(quantity_change, text) : 1);
  });
}

/** «т4, т6» in a field for one record: a call for each. */
export function oneByOne(call: ModelCall, offered: readonly ModelTool[]): ModelCall[] {
  const fields = findTool(call.type, offered)?.function.parameters.properties;
  const { id, task_id = id, ...others } = (call.given ?? {}) as Record<string, unknown>;
  const ids = String(task_id ?? '').split(/\s*,\s*/);
  return fields?.id && !fields.ids && ids.length > 1 && ids.every((one) => /^\p{L}\d{1,5}$/u.test(one))
    ? ids.map((one) => ({ ...call, given: { ...others, id: one } }))
    : [call];
}

/** A comment among the fields of a task is no description: it is a call of its own, beside what else changes. */
export function commentApart(call: ModelCall, offered: readonly ModelTool[]): ModelCall[] {
  const tool = findTool(call.type, offered)?.function;
  const { comment, ...others } = (call.given ?? {}) as Record<string, unknown>;
  if (tool?.name !== 'UPDATE_TASK_DRAFT' || !comment) return [call];
  const edit = withKnownNames(others, tool.parameters.properties ?? {});
  const isEdited = changedFields(edit).some((field) => edit[field]);
  return [
    { type: 'ADD_TASK_COMMENT', given: { ...edit, content: comment } },
    ...(isEdited ? [{ ...call, given: others }] : []),
  ];
}

/** «Мука и сахар» in one search, which finds only what holds all its letters: a question for each. */
export function askedApart(call: ModelCall, records: WorkspaceRecords): ModelCall[] {
  const { search, asset_name, ...others } = (call.given ?? {}) as Record<string, unknown>;
  const things = String(search || asset_name || '').split(/\s*,\s*|\s+и\s+/);
  const heard = things.map(listenTo);
  const thingsIn = (name: string) => heard.filter((saidIn) => saidIn(name).length > 0);
  if (things.length === 1 || allNames(records).some((name) => thingsIn(name).length > 1)) return [call];
  // «Касса и счёт вместе» is all the money there is: one sum.
  const accounts = records.assets.filter(({ kind }) => kind === 'account').map(({ name }) => thingsIn(name));
  const isAllMoney =
    accounts.every((found) => found.length > 0) && heard.every((thing) => accounts.flat().includes(thing));
  if (isAllMoney) return [{ ...call, given: { ...others, domain: 'money' } }];
  return things.map((thing) => ({ ...call, given: { ...others, search: thing } }));
}
