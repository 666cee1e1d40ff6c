import { DELETES } from '../../../src/assistant/engine/actions/meant/deletedTasks.ts';
import { guessed } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { writtenToHtml } from '../../../src/reports/export/markdownLite.ts';
import { type MergedText, mergedText } from './mergedText.ts';
import type { TextOrder } from './pairedClauses.ts';
import type { RecordText, TaskStep } from './recordTexts.ts';

const ADDS = russian`\<(?:добав|допиш|впиш|внес|дополн|припиш|продолж|еще|также)`;
const CHANGES = russian`\<(?:помен|смени|измен|исправ|поправ|замен|вместо|обнови|теперь|не .{1,40}?,? а )`;
/** All of the text is to be another one: «перепиши», «сократи», «вежливее». */
const REWRITES = russian`\<(?:пере(?:пи[сш]|дел|вед|став|фраз)|заново|сократ|короче|проще|мягче|[а-яё]{4,15}ее\>|замени(?:те)? (?:вс|пункты|текст|описание))`;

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
    rewrites: says(order, REWRITES),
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
      const given = (field === 'content' ? writtenToHtml : withoutTags)(String(edit[field]));
      const merged = held[field] ? joined(held[field], given, order) : { text: given, isSure: true };
      written[field] = merged.text;
      isSure &&= merged.isSure;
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
