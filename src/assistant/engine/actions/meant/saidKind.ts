import { capitalize, trimText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { replaceAllMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { changedFields } from '../../orchestrator/readFields.ts';
import type { ActionPayload, ProposedAction } from '../../orchestrator/requestTypes.ts';
import { wordsInstead } from '../../parser/wordsInstead.ts';
import { isRecordingAction } from '../actionTypes.ts';
import { guessed, type Outcome } from './doubt.ts';
import { listenExactly, listenTo, saysExactly, saysHalf } from './heard.ts';
import { INFINITIVE } from './sameWork.ts';
import { tellsOfDeed } from './spokenMovement.ts';
import { listenToTitles } from './titlesHeard.ts';
import { RENAMES, saysWhen } from './withoutUnsaid.ts';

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
/** «Имей в виду на будущее, у Вари аллергия»: nothing is to be done. */
const TAKES_NOTE = russian`\<(?:имей(?:те)? в виду|учти(?:те)?|на (?:будущее|заметку))\>`;
const NEW_TASK = russian`^(?:(?:по)?ставь|создай|заведи|добавь)(?:те)? (?:[а-яё]{2,20} ){0,2}задач[уи]\>`;
/** «Добавь полку «Холодильник»», but «добавь полку дубовую, 3 штуки» */
const NEW_SHELF = russian`^(?:создай|заведи|добавь)(?:те)? (?:нов[а-яё]{2} )?${SHELF}\>[^\d]{1,80}$`;
/** What is asked for by a verb of its own, and what that call is made of. */
const ORDERS: readonly { said: RegExp; type: string; from(action: ProposedAction): ActionPayload | null }[] = [
  { said: REMEMBER, type: 'REMEMBER_FACT', from: ({ payload }) => ({ title: wordsIn(payload) }) },
  {
    said: russian`\<в описание задачи\>`,
    type: 'UPDATE_TASK_DRAFT',
    from: ({ payload: { id, content } }) => (id && content ? { id, description: content } : null),
  },
  { said: NEW_SHELF, type: 'CREATE_ASSET_SECTION_DRAFT', from: ({ payload }) => ({ name: wordsIn(payload) }) },
  { said: NEW_TASK, type: 'CREATE_TASK_DRAFT', from: ({ payload }) => ({ title: wordsIn(payload) }) },
  {
    said: russian`^(?!.{0,400}\<описани)(?:.{0,400}\<)?(?:[а-яё]{2,4}комментируй|коммент(?:ари(?:й|ем)|ом)?\>|коммент[а-яё]{0,7}: )`,
    type: 'ADD_TASK_COMMENT',
    from: ({ type, payload }) =>
      type === 'UPDATE_TASK_DRAFT' && payload.id ? { id: payload.id, content: wordsIn(payload) } : null,
  },
];
/** «Новая задача для Олега» */
const NO_WORK = russian`^(?:нов[а-яё]{2} )?(?:задач[аиу]|дело|поручение)(?: (?:для|на) [а-яё]{2,20}){0,2}$`;
const REMIND = russian`\<напомн`;
const WRITES_INTO = russian`^(?:допиш|впиш|внес|добав|запиш|припиш|напиш)[а-яё]{0,5} (?:во?|ко?|под) |^[^:]{0,60}\<(?:во?|под) [^:]{3,60}: `;
/** «Запиши к забору: досок не хватило» */
const UNDER = russian`^(?:за|на|при)пиши(?:те)? (?:ко?|под) [^:]{3,40}: `;
const CHANGES = russian`\<(?:допиши|впиши|исправь|поправь|обнови|измени|поменяй|замени|дополни)(?:те)?\>`;
const COLON = /:\s/;

/** An order for one kind of record that was sent as one for another; null when the kind is right, or none was named. */
export function saidKind(action: ProposedAction, known: KnownKinds): Outcome | null {
  const { text, callTypes = [] } = known;
  const { type, payload } = action;
  if (!isRecordingAction(action)) return null;
  const toDo = says(numeralsToDigits(replaceAllMatches(text, TAKES_NOTE)), INFINITIVE);
  const isWork = says(text, REMIND) || (saysWhen(text) && toDo && !says(text, REMEMBER));
  if (type === 'REMEMBER_FACT' && isWork)
    return { ask: 'Поставить задачу или просто запомнить?', hint: 'это задача со сроком: CREATE_TASK_DRAFT' };
  if (type === 'CREATE_TASK_DRAFT' && !payload.description && says(payload.title, NO_WORK))
    return { ask: 'Что нужно сделать?', hint: 'title — это дело, а его ещё не назвали: спроси, что нужно сделать' };
  const isUnder = type === 'UPDATE_TASK_DRAFT' && says(text, UNDER);
  const isFact = type === 'CREATE_TASK_DRAFT' && says(text, TAKES_NOTE) && !toDo;
  const told = isUnder ? 'ADD_TASK_COMMENT' : isFact ? 'REMEMBER_FACT' : null;
  const order = ORDERS.find((one) => says(text, one.said) || one.type === told);
  const isNote = ['CREATE_TASK_DRAFT', 'REMEMBER_FACT'].includes(type);
  const written = isNote && order?.type !== type ? writtenInto(action, known) : priceInDocument(action, known);
  if (written) return written;
  if (order && !callTypes.includes(order.type)) {
    const meant = wordsIn(payload) ? order.from(action) : null;
    const hint = `человек просит именно об этом, вызови ${order.type}`;
    return [guessed(meant ? { ...action, type: order.type, payload: meant } : action, hint)];
  }
  return order ? null : (editOfKind(action, known) ?? unaskedName(action, text));
}

/** «Допиши в график смен» and «Запиши к вольеру 5: нужна сетка» as new tasks, while there are such records. */
function writtenInto(action: ProposedAction, { text, documents = [], tasks }: KnownKinds): Outcome | null {
  const isInto = says(text, WRITES_INTO);
  const [object, ...words] = text.split(COLON);
  // «Прими в ремонт: принтер» names no «Прайс на ремонт».
  const isNamed = ({ title }: Titled) =>
    saysExactly(text, title) ||
    (words.length > 0 && saysHalf(object, title) && listenTo(object)(title.split(' ')[0]).length > 0);
  const named = isInto || says(text, CHANGES) ? documents.filter(isNamed) : [];
  const document = bestOf(named, listenToTitles(text));
  if (document) {
    return {
      ask: `Изменить документ «${document.name}» или поставить задачу?`,
      hint: editsDocument({ id: document.id, title: document.name }),
    };
  }
  if (!isInto) return null;
  const task = words.length > 0 && bestOf(tasks, listenToTitles(object));
  if (!task || task.tied) return null;
  const payload = { id: task.id, content: capitalize(words.join(': ')) };
  return [guessed({ ...action, type: 'ADD_TASK_COMMENT', payload }, `это к задаче ${task.id} «${task.name}»`)];
}

/** «В расценках брусчатка теперь 1700» says nothing of the stock. */
function priceInDocument({ type, payload }: ProposedAction, { text, documents = [] }: KnownKinds): Outcome | null {
  if (!['UPDATE_ASSET_DRAFT', 'UPDATE_TASK_DRAFT'].includes(type)) return null;
  const places = text.split(' ').filter((_, at, words) => /^во?$/i.test(words[at - 1] ?? ''));
  const isPlace = ({ title }: Titled) => places.some((place) => listenExactly(place)(title).length > 0);
  // «Отвёз договор в Ромашку»
  const isEnd = payload.status === 'done' && tellsOfDeed(text);
  const document = isEnd ? undefined : documents.find((one) => saysExactly(text, one.title) && isPlace(one));
  return document ? { ask: `Изменить документ «${document.title}»?`, hint: editsDocument(document) } : null;
}

const editsDocument = ({ id, title }: Titled): string => `это документ ${id} «${title}»: UPDATE_DOCUMENT_DRAFT`;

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

const RENAME = russian`\<(?:переименуй|назови)(?:те)?\>`;

/** «Документ с меню назови иначе» as a new name of the task «Составить меню», or as something new. */
function editOfKind({ type, payload, ...action }: ProposedAction, known: KnownKinds): Outcome | null {
  const edits = type.replace('CREATE', 'UPDATE');
  const isNew = edits !== type && says(known.text, RENAME) && !known.callTypes?.includes(edits);
  const kind = OBJECTS.find((one) => (isNew && one.type === edits) || says(known.text, one.said));
  const changed = changedFields(payload);
  const changesWords = changed.length > 0 && changed.every((key) => WORDS.includes(key));
  const isEdit = changesWords && OBJECTS.some((other) => other.type === type);
  if (!kind || kind.type === type || !(isNew || isEdit)) return null;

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

/** «Впиши очки при резке» as the new name of the document: a name changes only if somebody asks for another one. */
function unaskedName(action: ProposedAction, text: string): Outcome | null {
  const kind = KINDS.find(({ type }) => type === action.type);
  const { [kind?.name ?? '']: name, ...others } = action.payload;
  if (!kind || !name || says(text, RENAMES) || wordsInstead(text, '') !== null) return null;
  const isText = kind.rows === 'documents';
  const payload = isText ? { content: name, ...others } : action.payload;
  const hint = `${kind.name} меняют, только если просят переименовать. ${isText ? 'Что вписать, пиши в content' : 'Новое дело — CREATE_TASK_DRAFT'}`;
  return [guessed({ ...action, payload }, hint)];
}
