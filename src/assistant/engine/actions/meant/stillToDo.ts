import { isSameValue } from '../../../../core/records/sameValue.ts';
import { trimText } from '../../../../core/text/normalizeText.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { agreement, amountIn } from '../../parser/answers.ts';
import { takesBack } from '../../parser/takesBack.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { hasQuestionForm } from '../../requests/questions.ts';
import { isOnlyTalk } from '../../requests/smallTalk.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { listenTo } from './heard.ts';
import { tellsOfDeed } from './spokenMovement.ts';

const AGAIN = russian`\d|\<(?:еще|снова|опять|повтор|столько|так ?же|то же|тоже)\>`;
const GO_ON = russian`^(?:дальше|далее|продолж|остальн|ещ[её]$|следующ)`;

/** What an action is about: a movement without its amount could be any movement of that item. */
const TELLING = ['title', 'name', 'asset_id', 'asset_name', 'id', 'ids', 'entity_id', 'from_asset_id', 'debt_asset_id'];

/** «Больших», «в пятницу» */
const ONE_WORD = russian`^(?:(?:во?|на|ко?|со?|для|до|из|у) )?[^ ]{3,40}$`;

/**
 * Whether a message has no order of its own, and only completes or corrects the one before: «20», «больших», «ой, в
 * пятницу», but not «ещё 20».
 */
export function changesLast(text: string, before: string): boolean {
  const isOrder = tellsOfDeed(text) || hasQuestionForm(text);
  const isTalk = isOnlyTalk(text) || takesBack(text) || agreement(text, false) !== null;
  return (
    wordsInstead(text, before) !== null ||
    amountIn(text) !== null ||
    (says(text.trim(), ONE_WORD) && !isOrder && !isTalk && !says(text, GO_ON))
  );
}

type Done = readonly Pick<ProposedAction, 'type' | 'payload'>[];

/**
 * After «дальше» the rest is wanted, and so it is where the next message answers a question or adds something: «и
 * дождевиков 4». A model that begins anew would book the first ones a second time.
 */
export function stillToDo(
  actions: readonly ProposedAction[],
  text: string,
  done: Done,
  justDone: Done = [],
): ProposedAction[] {
  const isDone = (action: ProposedAction, finished: Done, ignored?: RegExp) =>
    isRecordingAction(action) &&
    finished.some(({ type, payload }) => type === action.type && saysTheSame(action, payload, ignored));
  // «Не надо» orders nothing, and a small model calls its last tool again.
  if (takesBack(text) || says(text, GO_ON)) {
    return actions.filter((action) => !isDone(action, done, BESIDE));
  }
  const heard = listenTo(text);
  const isNamed = ({ payload: { asset_name, title, name } }: ProposedAction) =>
    heard(trimText(asset_name ?? title ?? name)).length > 0;
  // «И ещё Кириллу в пятницу»: that day is not the one of the task before, which a model may repeat.
  const ignored = actions.length > 1 ? /^_|^due_date$/ : undefined;
  const rest = actions.filter((action) => isNamed(action) || !isDone(action, justDone, ignored));
  // The same once more is what «ещё одну» asks for, and «супер» does not.
  return rest.length > 0 || !(says(text, AGAIN) || agreement(text, false)) ? rest : [...actions];
}

/** Where it went and why may be told in other words the second time. */
const BESIDE = /^_|_location$|^note$/;

/** A task with its deadline says more than the one without: only movements may be told in fewer fields. */
function saysTheSame({ type, payload: one }: ProposedAction, other: ActionPayload, ignored = /^_/): boolean {
  const given = Object.keys(one).filter((key) => !ignored.test(key));
  const shared = given.filter((key) => Object.hasOwn(other, key));
  const isWhole = type === 'CREATE_INVENTORY_EVENT_DRAFT' || shared.length === given.length;
  return (
    isWhole && shared.some((key) => TELLING.includes(key)) && shared.every((key) => isSameValue(one[key], other[key]))
  );
}
