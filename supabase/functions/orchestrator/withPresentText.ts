import { DELETES } from '../../../src/assistant/engine/actions/meant/deletedTasks.ts';
import { guessed } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { AMOUNT } from '../../../src/core/text/amount.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { replaceAllMatches, russian, says } from '../../../src/core/text/russianPattern.ts';
import { writtenToHtml } from '../../../src/reports/export/markdownLite.ts';
import { type MergedText, mergedText } from './mergedText.ts';
import { NTH, type TextOrder } from './pairedClauses.ts';
import type { RecordText, TaskStep } from './recordTexts.ts';

const ADDS = russian`\<(?:добав|допиш|впиш|внес|дополн|припиш|продолж|еще|также)`;
const CHANGES = russian`\<(?:помен|переимен|смени|измен|исправ|поправ|замен|вместо|обнови|теперь|не .{1,40}?,? а )`;
/** All of the text is to be another one: «перепиши», «сократи», «вежливее». */
const REWRITES = russian`\<(?:пере(?:пи[сш]|дел|вед|став|фраз)|заново|сократ|короче|проще|мягче|[а-яё]{4,15}ее\>|замени(?:те)? (?:вс|пункты|текст|описание))`;

/** «Рукав на 3 см короче» speaks of the sleeve, and «в траншее» of a place. */
const NO_STYLE = russian`\<(?:на ${AMOUNT} ?[а-яё]{0,10}|во?|на|об?|по|при) [а-яё]{3,15}е\>`;

/** What a message wants done with the text of this record. */
export function readOrder(said: string, name: string): TextOrder {
  const named = new Set(nameStems(name).split(' '));
  // «Из договора с архивом» speaks of no clause.
  const spoken = said.replace(/[\p{L}\d]+/gu, (word) => (named.has(nameStems(word)) ? '' : word));
  // What follows is to be written, and orders nothing: «добавь пункт: …», «допиши, что …».
  const [order] = spoken.replace(/«[^»]*»/g, ' ').split(/:\s|,? чтоб?ы? /);
  return {
    said: spoken,
    adds: says(order, ADDS),
    changes: says(order, CHANGES),
    takes: says(order, DELETES),
    rewrites: says(replaceAllMatches(order, NO_STYLE, ' '), REWRITES),
  };
}

export type PresentText = Pick<RecordText, 'name' | 'held'>;

/**
 * An edit of a text with everything that is written there. Models are told to repeat it, and a weak one sends only what
 * is different: that would delete the rest, which nobody asked for.
 */
export function withPresentText(
  action: ProposedAction,
  textOf: (id: string) => PresentText | undefined,
  said: string,
): ProposedAction {
  let isSure = true;
  // A comment has its content, too, and the id of its task.
  const fields = action.type === 'ADD_TASK_COMMENT' ? [] : (['description', 'content'] as const);
  const whole = (edit: ActionPayload): ActionPayload => {
    const text = textOf(String(edit.id));
    if (!text) return edit;
    const { held } = text;
    const order = readOrder(said, text.name);
    const written = { ...edit };
    for (const field of fields) {
      if (!edit[field]) continue;
      const told = String(edit[field]).replace(AS_BEFORE, '');
      const given = (field === 'content' ? writtenToHtml : withoutTags)(told);
      const merged = held[field] ? joined(held[field], given, order) : { text: given, isSure: true };
      written[field] = merged.text;
      isSure &&= merged.isSure && (order.rewrites || !losesUnsaid(held[field] ?? '', merged.text, order));
    }
    if (Array.isArray(edit.checklist) && held.checklist) {
      written.checklist = withSteps(held.checklist, edit.checklist, order);
    }
    return written;
  };
  const payload = whole(action.payload);
  if (Array.isArray(payload.items)) payload.items = payload.items.map(whole);
  return isSure ? { ...action, payload } : guessed({ ...action, payload }, LOSES_TEXT);
}

const CLAUSE = /<[^<>]*>|[.;,\n]/;
const LINE = /<[^<>]*>|\n/;
const CALLED_BY_PLACE = russian`\<(?:последн|предпоследн|остальн)`;

/** Whether a part of the old text is gone that nobody has spoken of. */
function losesUnsaid(old: string, fresh: string, { said, takes, adds, changes }: TextOrder): boolean {
  if (adds && !takes && !changes) {
    const left = new Set(nameStems(fresh.replace(/<[^<>]*>/g, ' ')).split(' '));
    return nameStems(old.replace(/<[^<>]*>/g, ' '))
      .split(' ')
      .some((word) => /[а-яa-z]{4}/i.test(word) && !left.has(word));
  }
  if (says(said, NTH) || says(said, CALLED_BY_PLACE)) return false;
  const listeners = [said, fresh].map((text) => listenTo(text));
  const isLost = (part: string) => listeners.every((heard) => heard(part).length === 0);
  return old.split(takes ? LINE : CLAUSE).some((part) => /[а-яa-z]{4}/i.test(part) && isLost(part));
}

/** «(прежний текст)» or «…» in place of the text itself */
const AS_BEFORE =
  /[([](?:прежн|стар|предыдущ|остальн|текущ)[^()[\]]{0,40}[)\]]|<(p|li)>\s{0,9}(?:\.{3}|…)\s{0,9}<\/\1>|^[ \t]{0,9}(?:\.{3}|…)$/gim;

const LOSES_TEXT =
  'от прежнего текста почти ничего не осталось. Повтори его целиком и измени только то, о чём сказал человек';

const withoutTags = (text: string): string =>
  text
    .replace(/<\/(?:p|div|li|h[1-6]|tr)>\s*(?=\S)|<br\b[^<>]*>/gi, '\n')
    .replace(/<\/?[a-z][^<>]*>/gi, '')
    .trim();

/** A text that was asked to be written anew takes the place of the old one, unless it is only a part of it. */
function joined(old: string, given: string, order: TextOrder): MergedText {
  const isWhole = given.length * 2 >= old.length || says(order.said, SHORTER);
  return order.rewrites && isWhole ? { text: given, isSure: true } : mergedText(old, given, order);
}

const SHORTER = russian`\<(?:сократ|(?:по)?короче)`;

function withSteps(old: readonly TaskStep[], given: readonly TaskStep[], order: TextOrder): readonly TaskStep[] {
  const isSame = (one: TaskStep) => (other: TaskStep) => nameStems(one.text) === nameStems(other.text);
  const hears = listenTo(order.said);
  const isNamed = ({ text }: TaskStep) => (order.takes || order.changes) && hears(text).length > 0;
  const left = old.filter((step) => !given.some(isSame(step)));
  if (order.rewrites || left.every(isNamed)) return given;
  // Only what has to go was written.
  if (order.takes && given.every((step) => isNamed(step) && old.some(isSame(step))) && !left.some(isNamed)) return left;
  const kept = old.flatMap((step) => given.find(isSame(step)) ?? (isNamed(step) ? [] : step));
  return [...kept, ...given.filter((step) => !old.some(isSame(step)))];
}
