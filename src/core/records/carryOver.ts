import { isSameValue } from './sameValue.ts';
import type { CardEdit } from './useCardForm.ts';

/**
 * A draft of an older row goes on from the card as it is now: others' changes show, and what was typed can be saved. Of
 * a list that both have changed, both changes hold. What both have changed differently stays as it was typed, and the
 * form says so.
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
    isReplacing ||= !isAlone && (!isList || isContested(old, typed, theirs));
  }
  return { baseline: card, form: merged, ...(isReplacing && { replacesOthers: true }) };
}

/** Steps have an id, lines of materials a key, and an id of a person is its own. */
function keyOf(entry: unknown): string {
  const { id, key } = (entry ?? {}) as { id?: unknown; key?: unknown };
  return String(id ?? key ?? JSON.stringify(entry));
}

type Lists = [before: readonly unknown[], typed: readonly unknown[], theirs: readonly unknown[]];
const byKey = (lists: Lists) => lists.map((list) => new Map(list.map((entry) => [keyOf(entry), entry])));

/** Their list with what was added, changed and taken out here. */
function mergeLists(...lists: Lists): unknown[] {
  const [, typed, theirs] = lists;
  const [old, own, present] = byKey(lists);
  const kept = theirs.flatMap((entry) => {
    const key = keyOf(entry);
    if (!own.has(key)) return old.has(key) ? [] : [entry];
    return [isObject(entry) ? { ...entry, ...changesOf(old.get(key), own.get(key)) } : entry];
  });
  const isOwn = (entry: unknown) => !present.has(keyOf(entry)) && !isSameValue(entry, old.get(keyOf(entry)));
  return [...kept, ...typed.filter(isOwn)];
}

/** Whether an entry was changed here and differently there, or changed by one and taken out by the other. */
function isContested(...lists: Lists): boolean {
  const [old, own, present] = byKey(lists);
  return Array.from(old).some(([key, entry]) => {
    const [mine, theirs] = [own.get(key), present.get(key)];
    if ([mine, theirs].some((one) => isSameValue(one, entry)) || isSameValue(mine, theirs)) return false;
    if (!isObject(mine) || !isObject(theirs)) return true;
    const changed = Object.entries(changesOf(entry, theirs));
    return changed.some(
      ([field, value]) => field in changesOf(entry, mine) && !isSameValue(value, Reflect.get(mine, field)),
    );
  });
}

const isObject = (entry: unknown): entry is object => typeof entry === 'object' && entry !== null;

const changesOf = (old: unknown, own: unknown): object =>
  Object.fromEntries(
    Object.entries(own ?? {}).filter(
      ([field, value]) => !isSameValue(value, (old as Record<string, unknown>)?.[field]),
    ),
  );
