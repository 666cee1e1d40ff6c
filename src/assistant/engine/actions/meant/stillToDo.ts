import { isSameValue } from '../../../../core/records/sameValue.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { agreement } from '../../parser/answers.ts';
import { isSmallTalk } from '../../requests/smallTalk.ts';
import { isRecordingAction } from '../actionTypes.ts';

const GO_ON = russian`^(?:дальше|далее|продолж|остальн|ещ[её]$|следующ)`;

/** What an action is about: a movement without its amount could be any movement of that item. */
const TELLING = ['title', 'name', 'asset_id', 'asset_name', 'id', 'ids', 'entity_id', 'from_asset_id', 'debt_asset_id'];

type Done = readonly Pick<ProposedAction, 'type' | 'payload'>[];

/**
 * After «дальше» the rest is wanted, and so it is after the answer to a question that stood beside finished actions. A
 * model that begins anew would book the first ones a second time.
 */
export function stillToDo(
  actions: readonly ProposedAction[],
  text: string,
  done: Done,
  doneWhileAsking: Done = [],
): ProposedAction[] {
  const without = (finished: Done) =>
    actions.filter(
      (action) =>
        !isRecordingAction(action) ||
        !finished.some(({ type, payload }) => type === action.type && saysTheSame(action.payload, payload)),
    );
  // «Спасибо» orders nothing, and a small model calls its last tool again.
  const isThanks = isSmallTalk(text) && !agreement(text, false);
  if (isThanks || says(text, GO_ON)) return without(done);
  const rest = without(doneWhileAsking);
  // The same once more, and nothing else, is what «ещё одну» asks for.
  return rest.length > 0 ? rest : [...actions];
}

function saysTheSame(one: ActionPayload, other: ActionPayload): boolean {
  const shared = Object.keys(one).filter((key) => Object.hasOwn(other, key));
  return shared.some((key) => TELLING.includes(key)) && shared.every((key) => isSameValue(one[key], other[key]));
}
