import { guessed } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { escapeHtml } from '../../../src/core/html/escape.ts';
import { AMOUNT } from '../../../src/core/text/amount.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { allMatches, russian, says } from '../../../src/core/text/russianPattern.ts';
import type { HeldText, RecordText, TaskStep } from './recordTexts.ts';

/** Words after which something that is written there may go. */
const CHANGES = russian`\<(?:замен|смен|помен|измен|исправ|поправ|вместо|пере(?:пи|дел|вед|имен)|заново|убер|убр|удал|вычерк|выкин|сотр|стер|очист|сократ|короче|обнов|только)`;

/**
 * An edit of a text with everything that is written there. Models are told to repeat it, and a weak one sends only what
 * is new: that would delete the rest, which nobody asked for.
 */
export function withPresentText(
  action: ProposedAction,
  texts: ReadonlyMap<string, RecordText>,
  said: string,
): ProposedAction {
  if (says(said, CHANGES)) return keepsHalf(action.payload, texts) ? action : guessed(action, LOSES_TEXT);
  const whole = (edit: ActionPayload): ActionPayload => {
    const held = texts.get(String(edit.id))?.held;
    return held ? { ...edit, ...addedTo(held, edit) } : edit;
  };
  const payload = whole(action.payload);
  if (Array.isArray(payload.items)) payload.items = payload.items.map(whole);
  return { ...action, payload };
}

const LOSES_TEXT =
  'от прежнего текста почти ничего не осталось. Повтори его целиком и измени только то, о чём сказал человек';

const keepsHalf = (edit: ActionPayload, texts: ReadonlyMap<string, RecordText>): boolean =>
  (['content', 'description'] as const).every((field) => {
    const present = texts.get(String(edit.id))?.held[field];
    return !edit[field] || !present || repeats(present, String(edit[field]), HALF);
  });

function addedTo(held: HeldText, { description, content, checklist }: ActionPayload): ActionPayload {
  return {
    ...(description && held.description ? { description: joined(held.description, String(description)) } : {}),
    ...(content && held.content ? { content: joined(held.content, String(content)) } : {}),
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

const VALUE = russian`(?<label>[^\d<>.,;]{3,60}?) ?[—–:=-]? ?${AMOUNT}`;

/** «Полка 2500 ₽» where «Полка 2200 ₽» is written: the same with its new number. */
function withNewNumber(old: string, given: string): string | null {
  const [value, ...others] = allMatches(given.replace(TAG, ' '), VALUE);
  const isSame = ({ groups }: RegExpMatchArray) =>
    nameStems(groups?.label ?? '') === nameStems(value?.groups?.label ?? '');
  const [known, ...rivals] = value && others.length === 0 ? allMatches(old, VALUE).filter(isSame) : [];
  if (!known || rivals.length > 0) return null;
  const end = (known.index ?? 0) + known[0].length;
  return `${old.slice(0, end - (known.groups?.amount.length ?? 0))}${value.groups?.amount}${old.slice(end)}`;
}

/** A text that repeats most of the words has been written anew; any other is only what comes to it. */
function joined(old: string, given: string): string {
  if (repeats(old, given, MOST)) return given;
  const corrected = withNewNumber(old, given);
  if (corrected) return corrected;
  const isHtml = old.search(TAG) >= 0;
  return isHtml ? `${old}${given.search(TAG) >= 0 ? given : `<p>${escapeHtml(given)}</p>`}` : `${old}\n${given}`;
}
