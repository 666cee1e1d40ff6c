import { isSameValue } from './sameValue.ts';
import type { CardEdit } from './useCardForm.ts';

/**
 * A draft of an older row goes on from the card as it is now: others' changes show, and what was typed can be saved. Of
 * a list that both have changed, both changes hold. Any other field keeps what was typed, and the form says so.
 */
export function carryOver<Card, Form>(
  { form, baseline, replacesOthers = false }: CardEdit<Card, Form>,
  card: Card,
  formOf: (card: Card) => Form,
): CardEdit<Card, Form> {
  const before = formOf(baseline);
  const now = formOf(card);
  const merged = { ...now };
  let isReplacing = replacesOthers;
  for (const field of Object.keys(form as object) as (keyof Form)[]) {
    const [old, typed, theirs] = [before[field], form[field], now[field]];
    if (isSameValue(typed, old)) continue;
    const isAlone = isSameValue(theirs, old) || isSameValue(theirs, typed);
    const isList = Array.isArray(old) && Array.isArray(typed) && Array.isArray(theirs);
    merged[field] = isAlone || !isList ? typed : (mergeLists(old, typed, theirs) as Form[keyof Form]);
    isReplacing ||= !isAlone && !isList;
  }
  return { baseline: card, form: merged, ...(isReplacing && { replacesOthers: true }) };
}

const keyOf = (entry: unknown): string => String((entry as { id?: unknown } | null)?.id ?? JSON.stringify(entry));

/** Their list with what was added, changed and taken out here. */
function mergeLists(before: readonly unknown[], typed: readonly unknown[], theirs: readonly unknown[]): unknown[] {
  const [old, own, present] = [before, typed, theirs].map(
    (list) => new Map(list.map((entry) => [keyOf(entry), entry])),
  );
  const kept = theirs.flatMap((entry) => {
    const key = keyOf(entry);
    if (!own.has(key)) return old.has(key) ? [] : [entry];
    return [isObject(entry) ? { ...entry, ...changesOf(old.get(key), own.get(key)) } : entry];
  });
  return [...kept, ...typed.filter((entry) => !old.has(keyOf(entry)) && !present.has(keyOf(entry)))];
}

const isObject = (entry: unknown): entry is object => typeof entry === 'object' && entry !== null;

const changesOf = (old: unknown, own: unknown): object =>
  Object.fromEntries(
    Object.entries(own ?? {}).filter(
      ([field, value]) => !isSameValue(value, (old as Record<string, unknown>)?.[field]),
    ),
  );
