import { guessed } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { sparesText } from '../../../src/assistant/engine/actions/meant/sparedText.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { writtenToHtml } from '../../../src/reports/export/markdownLite.ts';
import { isAllOfIt, keepsLines } from './linesKept.ts';
import { type MergedText, mergedText } from './mergedText.ts';
import { NTH } from './pairedClauses.ts';
import type { RecordText } from './recordTexts.ts';
import { replacesAll } from './replacesAll.ts';
import { stepsAsSaid } from './stepsAsSaid.ts';
import { readLines, withJointsOf, withoutMarkup } from './textLines.ts';
import { readOrder, type TextOrder } from './textOrder.ts';

const STEPS = russian`\<(?:пункты|шаги|чек-?лист|список|план)\>`;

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
  const hints: string[] = [];
  // A comment has its content, too, and the id of its task.
  const fields = action.type === 'ADD_TASK_COMMENT' ? [] : (['description', 'content'] as const);
  const whole = (edit: ActionPayload): ActionPayload => {
    const text = textOf(String(edit.id));
    if (!text) return edit;
    const { held } = text;
    const order = readOrder(
      said,
      text.name,
      [held.description, held.content, edit.description, edit.content].join(' '),
    );
    const written = { ...edit };
    for (const field of fields) {
      if (!edit[field]) continue;
      const old = held[field] ?? '';
      const sent = String(edit[field]);
      const told = field === 'content' ? writtenToHtml(sent) : withoutTags(sent);
      const given = withJointsOf(old, withoutSpared(told, old, order));
      const merged = old ? joined(old, given, order) : { text: given, isSure: true };
      // What a model insists on is shown as it wrote it.
      written[field] = merged.isSure ? merged.text : given;
      if (!merged.isSure) hints.push(LOSES_TEXT);
    }
    if (Array.isArray(edit.checklist) && held.checklist) {
      const isWhole = order.rewrites && says(said, STEPS);
      const meant = stepsAsSaid({ title: text.name, steps: held.checklist }, edit.checklist, said, order);
      written.checklist = isWhole ? edit.checklist : meant.steps;
      if (!isWhole && meant.hint) hints.push(meant.hint);
    }
    return written;
  };
  const payload = whole(action.payload);
  if (Array.isArray(payload.items)) payload.items = payload.items.map(whole);
  return hints.length === 0 ? { ...action, payload } : guessed({ ...action, payload }, hints.join('; '));
}

/** What a text would lose that the user sees first: the card has no room for all of it. */
export function textLost(
  actions: readonly ProposedAction[],
  textOf: (id: string) => PresentText | undefined,
): string | null {
  const lost = actions.flatMap(({ payload }) => {
    const text = payload._to_confirm ? textOf(String(payload.id)) : undefined;
    return (['description', 'content'] as const).flatMap((field) => {
      const fresh = new Set(plainLines(String(payload[field])));
      const lines = payload[field] ? plainLines(text?.held[field] ?? '').filter((line) => !fresh.has(line)) : [];
      return lines.length > 0 ? `Из «${text?.name}» уйдёт: ${lines.join(' ').slice(0, LONGEST_LOSS)}` : [];
    });
  });
  return lost.join('\n') || null;
}

const LONGEST_LOSS = 500;
const plainLines = (text: string): string[] => text.split(LINE).flatMap((line) => line.trim() || []);

const CLAUSE = /<[^<>]*>|[.;,\n]/;
const LINE = /<[^<>]*>|\n/;
const CALLED_BY_PLACE = russian`\<(?:последн|предпоследн|остальн)`;

/** Whether a part of the old text is gone that nobody has spoken of. */
function losesUnsaid(old: string, fresh: string, { said, takes, adds, changes, swaps }: TextOrder): boolean {
  if (adds && !takes && !changes) {
    const left = new Set(nameStems(withoutMarkup(fresh)).split(' '));
    return nameStems(withoutMarkup(old))
      .split(' ')
      .some((word) => /[а-яa-z]{3}/i.test(word) && !left.has(word));
  }
  if (says(said, NTH) || says(said, CALLED_BY_PLACE)) return false;
  const listeners = [said, fresh].map((text) => listenTo(text));
  const isLost = (part: string) => listeners.every((heard) => heard(part).length === 0);
  return old.split(takes || swaps ? LINE : CLAUSE).some((part) => /[а-яa-z]{4}/i.test(part) && isLost(part));
}

const SENTENCE_END = /(<\/?[a-z][^<>]*>|\n|(?<=\D[.!?…])\s+(?=\p{Lu}))/u;

/** The new text without what only stands there in place of the old one. */
function withoutSpared(given: string, old: string, { said, changes }: TextOrder): string {
  const [fresh, olds] = [given, old].map((text) => text.split(SENTENCE_END));
  const sentences = [fresh, olds].map((pieces) => pieces.filter((piece, at) => at % 2 === 0 && piece.trim()));
  const isSpared = sparesText(sentences[0], sentences[1], said, changes);
  return fresh
    .map((piece, at) => (at % 2 === 0 && piece.trim() && isSpared(piece) ? '' : piece))
    .join('')
    .replace(/<(p|li)>\s{0,9}<\/\1>|<tr>(?:<td>\s{0,9}<\/td>)+<\/tr>/gi, '');
}

const LOSES_TEXT =
  'так из прежнего текста уйдёт и то, о чём человек не говорил. Повтори его целиком и измени только то, о чём сказано';

const withoutTags = (text: string): string =>
  text
    .replace(/<\/(?:p|div|li|h[1-6]|tr)>\s*(?=\S)|<br\b[^<>]*>/gi, '\n')
    .replace(/<\/?[a-z][^<>]*>/gi, '')
    .trim();

/** A text that was asked to be written anew takes the place of the old one, unless it is only a part of it. */
function joined(old: string, given: string, order: TextOrder): MergedText {
  const isWhole = given.length * 2 >= old.length || says(order.said, SHORTER);
  if ((order.rewrites && isWhole) || replacesAll(order, old)) return { text: given, isSure: true };
  if (readLines(given).lines.length === 0) return { text: old, isSure: !order.takes };
  if (isAllOfIt(old, given, order)) return { text: given, isSure: true };
  const merged = mergedText(old, given, order);
  const isWholeText = keepsLines(old, merged.text, given, order) && !losesUnsaid(old, merged.text, order);
  return { ...merged, isSure: merged.isSure && isWholeText };
}

const SHORTER = russian`\<(?:сократ|(?:по)?короче)`;
