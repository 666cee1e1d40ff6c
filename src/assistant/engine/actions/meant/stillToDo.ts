import { isSameValue } from '../../../../core/records/sameValue.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isRecordingAction } from '../actionTypes.ts';

const GO_ON = russian`^(?:дальше|далее|продолж|остальн|ещ[её]$|следующ)`;

/** What an action is about: a movement without its amount could be any movement of that item. */
const TELLING = ['title', 'name', 'asset_id', 'asset_name', 'id', 'ids', 'entity_id', 'from_asset_id', 'debt_asset_id'];

/** After «дальше» the rest is wanted. A model that begins anew would book the first actions a second time. */
export function stillToDo(
  actions: readonly ProposedAction[],
  text: string,
  done: readonly Pick<ProposedAction, 'type' | 'payload'>[],
): ProposedAction[] {
  if (!says(text, GO_ON)) return [...actions];
  return actions.filter(
    (action) =>
      !isRecordingAction(action) ||
      !done.some(({ type, payload }) => type === action.type && saysTheSame(action.payload, payload)),
  );
}

function saysTheSame(one: ActionPayload, other: ActionPayload): boolean {
  const shared = Object.keys(one).filter((key) => Object.hasOwn(other, key));
  return shared.some((key) => TELLING.includes(key)) && shared.every((key) => isSameValue(one[key], other[key]));
}
