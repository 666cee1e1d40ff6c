import { capitalize, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { NAMES_RECORD } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { guessed, type Outcome } from './doubt.ts';
import { saysExactly } from './heard.ts';
import { INFINITIVE } from './orderAboutTask.ts';
import { listenToTitles } from './titlesHeard.ts';
import { saysWhen } from './withoutUnsaid.ts';

interface Titled {
  id: string;
  title: string;
}
interface Named {
  id: string;
  name: string;
}

export interface KnownKinds {
  text: string;
  tasks: readonly Titled[];
  documents?: readonly Titled[];
  assets: readonly Named[];
  sections: readonly Named[];
  /** The types of all calls of the answer. */
  callTypes?: readonly string[];
}

export const SHELF = '(?:полк[аиеу]|раздел[ае]?|стеллаж[ае]?)';

/** The records that people call by their kind, with what changes one and where its name and its text stand. */
const KINDS = [
  { noun: '(?:документ|файл)[ае]?', type: 'UPDATE_DOCUMENT_DRAFT', name: 'title', text: 'content', rows: 'documents' },
  { noun: 'задач[аеиу]', type: 'UPDATE_TASK_DRAFT', name: 'title', text: 'description', rows: 'tasks' },
  { noun: SHELF, type: 'UPDATE_ASSET_SECTION_DRAFT', name: 'name', text: 'name', rows: 'sections' },
  { noun: '(?:позици[юия]|товар[ае]?)', type: 'UPDATE_ASSET_DRAFT', name: 'name', text: 'description', rows: 'assets' },
] as const;

/** «Документ с меню переименуй», «переименуй документ с меню» */
const OBJECTS = KINDS.map((kind) => ({
  ...kind,
  said: russian`^(?:[а-яё]{3,20}(?:[йиь]|ьте|йте|ите) )?(?:[вкуо] |из )?${kind.noun}\>`,
}));

const WORDS = ['title', 'name', 'description', 'content'];
const wordsIn = ({ content, description, title, name }: ActionPayload): string =>
  trimText(content ?? description ?? title ?? name);

const REMEMBER = russian`^запомни(?:те)?\>`;
/** What is asked for by a verb of its own, and what that call is made of. */
const ORDERS: readonly { said: RegExp; type: string; from(action: ProposedAction): ActionPayload | null }[] = [
  { said: REMEMBER, type: 'REMEMBER_FACT', from: ({ payload }) => ({ title: wordsIn(payload) }) },
  {
    said: russian`^(?:(?:добавь|напиши|оставь|запиши) )?коммент`,
    type: 'ADD_TASK_COMMENT',
    from: ({ type, payload }) =>
      type === 'UPDATE_TASK_DRAFT' && payload.id ? { id: payload.id, content: wordsIn(payload) } : null,
  },
];
const REMIND = russian`\<напомн`;
const WRITES_INTO = russian`^(?:допиш|впиш|внес|добав|запиш|припиш|напиш)[а-яё]{0,5} (?:во?|ко?|под) `;
const COLON = /:\s/;

/** An order for one kind of record that was sent as one for another; null when the kind is right, or none was named. */
export function saidKind(action: ProposedAction, known: KnownKinds): Outcome | null {
  const { text, callTypes = [] } = known;
  const { type, payload } = action;
  if (!isRecordingAction(action)) return null;
  const isWork =
    says(text, REMIND) || (saysWhen(text) && says(numeralsToDigits(text), INFINITIVE) && !says(text, REMEMBER));
  if (type === 'REMEMBER_FACT' && isWork)
    return { ask: 'Поставить задачу или просто запомнить?', hint: 'это задача со сроком: CREATE_TASK_DRAFT' };
  const written = type === 'CREATE_TASK_DRAFT' ? writtenInto(action, known) : null;
  if (written) return written;
  const order = ORDERS.find(({ said }) => says(text, said));
  if (order && !callTypes.includes(order.type)) {
    const meant = wordsIn(payload) ? order.from(action) : null;
    const hint = `человек просит именно об этом, вызови ${order.type}`;
    return [guessed(meant ? { ...action, type: order.type, payload: meant } : action, hint)];
  }
  return order ? null : editOfKind(action, known);
}

/** «Допиши в график смен» and «Запиши к вольеру 5: нужна сетка» as new tasks, while there are such records. */
function writtenInto(action: ProposedAction, { text, documents = [], tasks }: KnownKinds): Outcome | null {
  const isEdited = says(text, OBJECTS[0].said) && !says(text, INFINITIVE);
  const isInto = says(text, WRITES_INTO);
  const exact = isInto && documents.find(({ title }) => saysExactly(text, title));
  const document = exact ? { name: exact.title } : isEdited && bestOf(documents, listenToTitles(text));
  if (document) {
    return {
      ask: `Изменить документ «${document.name}» или поставить задачу?`,
      hint: `это документ «${document.name}»: UPDATE_DOCUMENT_DRAFT`,
    };
  }
  if (!isInto) return null;
  const [object, ...words] = text.split(COLON);
  const task = words.length > 0 && bestOf(tasks, listenToTitles(object));
  if (!task || task.tied) return null;
  const payload = { id: task.id, content: capitalize(words.join(': ')) };
  return [guessed({ ...action, type: 'ADD_TASK_COMMENT', payload }, `это к задаче ${task.id} «${task.name}»`)];
}

type Best = Named & { tied?: Named };

/** The record that the words name best, and the one that they name as well. */
function bestOf(rows: readonly (Named | Titled)[], heard: (name: string) => string[]): Best | null {
  const [best, next] = rows
    .map((row) => ({ id: row.id, name: 'title' in row ? row.title : row.name }))
    .map((row) => ({ row, words: heard(row.name).length }))
    .filter(({ words }) => words > 0)
    .sort((one, other) => other.words - one.words);
  if (!best) return null;
  return best.words === next?.words ? { ...best.row, tied: next.row } : best.row;
}

/** «Документ с меню назови иначе» as a new name of the task «Составить меню». */
function editOfKind({ type, payload, ...action }: ProposedAction, known: KnownKinds): Outcome | null {
  const kind = OBJECTS.find(({ said }) => says(known.text, said));
  const changed = Object.keys(payload).filter((key) => !NAMES_RECORD.test(key) && !key.startsWith('_'));
  const changesWords = changed.length > 0 && changed.every((key) => WORDS.includes(key));
  if (!kind || kind.type === type || !OBJECTS.some((other) => other.type === type) || !changesWords) return null;

  const name = trimText(payload.title ?? payload.name);
  const text = trimText(payload.content ?? payload.description);
  const best = bestOf(known[kind.rows] ?? [], listenToTitles(known.text.replace(name, '')));
  // «Раздел меню» is no shelf where no shelf is called so.
  if (!best) return null;
  const hint = `человек назвал другую запись, вызови ${kind.type}`;
  if (best.tied) return { ask: `«${best.name}» или «${best.tied.name}»?`, hint };
  const edit = { id: best.id, ...(text && { [kind.text]: text }), ...(name && { [kind.name]: name }) };
  return [guessed({ ...action, type: kind.type, payload: edit }, `${hint}, ${best.id} «${best.name}»`)];
}
