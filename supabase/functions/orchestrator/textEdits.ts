import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { editTaskTexts, type TaskTextEdit, taskTextsAfter } from '../../../src/core/tasks/editTaskTexts.ts';
import { type Passage, pageAfter, replacePassages } from '../../../src/core/text/editText.ts';
import { normalizeForMatch } from '../../../src/core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../src/core/text/numerals.ts';
import type { Stock } from './records.ts';
import { type RecordText, readTexts, textOfItem } from './recordTexts.ts';
import type { Conversation } from './reply.ts';

const TEXTS_OF: Record<string, 'tasks' | 'documents' | 'assets'> = {
  UPDATE_ASSET_DRAFT: 'assets',
  UPDATE_ASSETS_BATCH: 'assets',
  UPDATE_TASK_DRAFT: 'tasks',
  UPDATE_DOCUMENT_DRAFT: 'documents',
  UPDATE_DOCUMENTS_BATCH: 'documents',
};

const editsOf = ({ payload }: ProposedAction): ActionPayload[] =>
  Array.isArray(payload.items) ? (payload.items as ActionPayload[]) : [payload];

/** Reads the texts that these actions edit, as far as the model has not seen them. */
export async function readEdited(
  conversation: Conversation,
  actions: readonly ProposedAction[],
  { assets }: Pick<Stock, 'assets'>,
  seen: Map<string, RecordText>,
): Promise<void> {
  const idsIn = (table: (typeof TEXTS_OF)[string]) =>
    actions
      .filter(({ type }) => TEXTS_OF[type] === table)
      .flatMap(editsOf)
      .filter((edit) => edit.replace || edit.description || edit.content || edit.checklist)
      .flatMap(({ id }) => (typeof id === 'string' && !seen.has(id) ? id : []));
  const items = idsIn('assets');
  for (const item of assets) if (items.includes(item.id)) seen.set(item.id, textOfItem(item));
  const planned = actions.flatMap(({ type, payload: { id } }) =>
    type === 'UPDATE_TASK_RESOURCES' && typeof id === 'string' && !seen.has(id) ? id : [],
  );
  const texts = await readTexts(conversation, {
    tasks: [...idsIn('tasks'), ...planned],
    documents: idsIn('documents'),
  });
  for (const [id, text] of texts) seen.set(id, text);
}

/** An edit of texts with its steps by their words, and with what has to go back: quotations that aren't there, and lost text. */
export function withTexts(
  action: ProposedAction,
  texts: ReadonlyMap<string, RecordText>,
): { action: ProposedAction; faults: Fault[] } {
  if (!Object.hasOwn(TEXTS_OF, action.type)) return { action, faults: [] };
  const faults: Fault[] = [];
  const read = (edit: ActionPayload): ActionPayload => {
    const text = texts.get(String(edit.id));
    if (!text) return edit;
    const passages = (edit.replace ?? []) as Passage[];
    const { missing } =
      TEXTS_OF[action.type] === 'documents'
        ? replacePassages(text.held.content, passages)
        : editTaskTexts(text.held, { replace: passages } satisfies TaskTextEdit);
    for (const quote of missing) {
      const told = `${action.type}: места «${quote}» там нет, или оно не одно. Процитируй дословно:\n${text.lines.join('\n')}`;
      faults.push({ check: 'quotation', told, question: `Что именно изменить в «${text.name}»?` });
    }
    const written = normalizeForMatch(withoutTags(String(edit.description ?? edit.content))).split(' ');
    const held = text.held.description || text.held.content;
    const present = normalizeForMatch(withoutTags(held));
    if (edit._adds_text && saysOtherwise(String(edit.description ?? edit.content), held))
      faults.push({ check: 'text again', told: `${action.type}: ${ONLY_NEW}` });
    if (!edit._adds_text || !present || !repeats(written, present.split(' '))) {
      return { ...edit, ...stepsByWords(edit, text) };
    }
    // Whoever writes the text again means the whole of it. What is missing there would be lost.
    if (!written.join(' ').includes(present)) faults.push({ check: 'text again', told: `${action.type}: ${ONLY_NEW}` });
    return { ...edit, ...stepsByWords(edit, text), _adds_text: false };
  };
  const { items } = action.payload;
  const payload = Array.isArray(items) ? { ...action.payload, items: items.map(read) } : read(action.payload);
  return { action: { ...action, payload }, faults };
}

/** The same action for a page that was opened before texts could be edited in part: it stores them whole. */
export function withWholeTexts(action: ProposedAction, texts: ReadonlyMap<string, RecordText>): ProposedAction {
  const table = TEXTS_OF[action.type];
  // They have always taken the descriptions of items in part.
  if (!table || table === 'assets') return action;
  const whole = (edit: ActionPayload): ActionPayload => {
    const held = texts.get(String(edit.id))?.held;
    const { replace, _adds_text, _adds_steps, ...fields } = edit;
    if (!held || !(replace || _adds_text || _adds_steps)) return edit;
    if (table === 'documents') return { ...fields, content: pageAfter(held.content, edit).text };
    const { description, checklist } = taskTextsAfter(held, edit);
    return { ...fields, description, checklist };
  };
  const { items } = action.payload;
  return {
    ...action,
    payload: Array.isArray(items) ? { ...action.payload, items: items.map(whole) } : whole(action.payload),
  };
}

const STEP_NUMBER = /^№?\s?(\d{1,3})[.)]?$/;

/** «Пункт 3» by its number in the request */
function stepsByWords({ checklist }: ActionPayload, { held }: RecordText): ActionPayload {
  if (!Array.isArray(checklist)) return {};
  const wordsOf = (text: string) => held.checklist[Number(text.match(STEP_NUMBER)?.[1]) - 1]?.text ?? text;
  return { checklist: checklist.map((step) => ({ ...step, text: wordsOf(String(step.text)) })) };
}

/** All rows of a table have the same tags. */
const withoutTags = (text: string): string => text.replace(/<[^<>]*>/g, ' ');

const ONLY_NEW =
  'текст там уже есть, и часть его пропадёт. Присылай только новое, а чтобы заменить или убрать место, процитируй его в replace';

/** Whether most words of a text stand in what should be added to it. */
const repeats = (written: readonly string[], present: readonly string[]): boolean =>
  present.filter((word) => written.includes(word)).length > present.length / 2;

const WORDS = /\p{L}{3,}/gu;

/** «Лак: 650 ₽» beside «Лак: 600 ₽»: one of the two is old. */
const saysOtherwise = (...texts: [written: string, present: string]): boolean => {
  const [written, present] = texts.map(numeralsToDigits);
  const wordsIn = (line: string): string[] => normalizeForMatch(line).match(WORDS) ?? [];
  const lines = present.split(/\n|<[^<>]*>|(?<=[.;,])\s/).map(wordsIn);
  const added = wordsIn(written);
  return added.length > 0 && /\d/.test(written) && lines.some((line) => added.every((word) => line.includes(word)));
};
