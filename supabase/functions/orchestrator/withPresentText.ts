import { guessed } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { mergedText } from './mergedText.ts';
import type { HeldText, RecordText, TaskStep } from './recordTexts.ts';

/** Words after which something that is written there may go. */
const REMOVES = russian`\<(?:замен|вместо|пере(?:пи|дел|вед)|заново|убер|убр|удал|вычерк|выкин|сотр|стер|очист|сократ|короче|только)`;
const ADDS = russian`\<(?:добав|допиш|впиш|внес|дополн|припиш|еще)`;

/**
 * An edit of a text with everything that is written there. Models are told to repeat it, and a weak one sends only what
 * is new: that would delete the rest, which nobody asked for.
 */
export function withPresentText(
  action: ProposedAction,
  texts: ReadonlyMap<string, RecordText>,
  said: string,
): ProposedAction {
  if (says(said, REMOVES) && keepsHalf(action.payload, texts)) return action;
  const whole = (edit: ActionPayload): ActionPayload => {
    const held = texts.get(String(edit.id))?.held;
    return held ? { ...edit, ...addedTo(held, edit, says(said, ADDS)) } : edit;
  };
  const payload = whole(action.payload);
  if (Array.isArray(payload.items)) payload.items = payload.items.map(whole);
  return says(said, REMOVES) ? guessed({ ...action, payload }, LOSES_TEXT) : { ...action, payload };
}

const LOSES_TEXT =
  'от прежнего текста почти ничего не осталось. Повтори его целиком и измени только то, о чём сказал человек';

const keepsHalf = (edit: ActionPayload, texts: ReadonlyMap<string, RecordText>): boolean =>
  (['content', 'description'] as const).every((field) => {
    const present = texts.get(String(edit.id))?.held[field];
    return !edit[field] || !present || repeats(present, String(edit[field]), HALF);
  });

function addedTo(
  held: HeldText,
  { description, content, checklist }: ActionPayload,
  isAddition: boolean,
): ActionPayload {
  return {
    ...(description && held.description
      ? { description: joined(held.description, String(description), isAddition) }
      : {}),
    ...(content && held.content ? { content: joined(held.content, String(content), isAddition) } : {}),
    ...(Array.isArray(checklist) && held.checklist ? { checklist: withSteps(held.checklist, checklist) } : {}),
  };
}

function withSteps(old: readonly TaskStep[], given: readonly TaskStep[]): readonly TaskStep[] {
  const isSame = (one: TaskStep) => (other: TaskStep) => nameStems(one.text) === nameStems(other.text);
  if (old.every((step) => given.some(isSame(step)))) return given;
  const kept = old.map((step) => given.find(isSame(step)) ?? step);
  return [...kept, ...given.filter((step) => !old.some(isSame(step)))];
}

const TAG = /<\/?[a-z][^>]*>/gi;

const HALF = 1 / 2;
const MOST = 3 / 4;

function repeats(old: string, given: string, share: number): boolean {
  const words = (text: string) => nameStems(text.replace(TAG, ' ')).split(' ');
  const repeated = new Set(words(given));
  const present = words(old);
  return present.filter((word) => repeated.has(word)).length >= share * present.length;
}

/** A text that repeats most of the words has been written anew; any other is only what changes in it. */
const joined = (old: string, given: string, isAddition: boolean): string =>
  repeats(old, given, MOST) ? given : mergedText(old, given, isAddition);
