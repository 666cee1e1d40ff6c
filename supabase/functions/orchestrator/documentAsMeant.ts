/*
 * Settles what a proposed file or document edit stands for, by comparing it with the person's
 * words, the library and the files made in the chat. A new file can become an edit of a document
 * or the end of a task, and an edit can become a file again. The two conversions between file and
 * edit work as a pair: the first loads texts into the shared map and parks the file's own fields
 * under _file, and the second reads both. The remaining functions find files that came without
 * their text and fill one from the prose of the answer.
 */
import { toConfirm } from '../../../src/assistant/engine/actions/meant/doubt.ts';
import { IS_RENAMED } from '../../../src/assistant/engine/actions/meant/fieldsLeftOut.ts';
import { listenExactly, saysHalf } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { ORDER } from '../../../src/assistant/engine/actions/meant/orders.ts';
import { tellsItsEnd } from '../../../src/assistant/engine/actions/meant/sameWork.ts';
import type { ActionPayload, ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { asksForReport, isTextName } from '../../../src/assistant/engine/requests/reportRequest.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { CheckedActions } from './checkActions.ts';
import { doneActions } from './history.ts';
import type { Told } from './readAnswer.ts';
import type { DocumentRow, TaskRow } from './records.ts';
import { readTexts } from './recordTexts.ts';
import type { Conversation } from './reply.ts';
import { readOrder } from './textOrder.ts';

const FILE = 'GENERATE_DOCUMENT';
const EDIT = 'UPDATE_DOCUMENT_DRAFT';

export interface OwnDocument extends DocumentRow {
  content: string;
}

/**
 * The delivered file is appended after the titles from the history, so callers that take the last
 * title prefer it.
 */
const titlesMade = ({ asked }: Conversation): string[] =>
  doneActions(asked.history)
    .flatMap(({ type, payload }) => (type === FILE ? trimText(payload.title) : []))
    .concat(asked.deliveredFile || []);

/** What the chat has made last lies in the person's own library, and a team's list of documents lacks it. */
export async function readOwnDocument(conversation: Conversation): Promise<OwnDocument | null> {
  const { caller, access } = conversation;
  const title = titlesMade(conversation).at(-1);
  if (!title || !access.gate.isTeam) return null;
  const { backend, user } = caller;
  const own = await backend
    .from('workspaces')
    .select('id')
    .match({ owner_id: user.id, type: 'personal' })
    .maybeSingle();
  // Titles may repeat in a library, so the newest by creation counts.
  const { data } = await backend
    .from('documents')
    .select('id, title, format, parent_id, is_folder, content')
    .match({ workspace_id: own.data?.id, title, is_archived: false })
    .order('created_at', { ascending: false })
    .limit(1)
    .maybeSingle<OwnDocument>();
  return data;
}

const MAKES_NEW = russian`\<(?:созда|состав|напиши|сочини|нов[ыоу]|еще од)`;
const AS_FILE = russian`\<(?:скин|пришл|сохран|выгруз|скача|распечат|файл|пдф|pdf|ворд|word|docx?\>|эксел|excel|xlsx?\>)`;

/** «Допиши в прайс» as a new file called «Прайс» is an edit of it; one that the chat has made comes as a file again. */
export async function filesAsEdits(
  actions: readonly ProposedAction[],
  conversation: Conversation,
  { records, texts }: Told,
): Promise<ProposedAction[]> {
  const { text } = conversation.asked;
  const made = titlesMade(conversation);
  // The map is keyed by the action objects themselves, so the lookups below must use the same
  // array elements and not copies.
  const named = new Map(actions.map((action) => [action, documentOf(action, text, records.documents, made)]));
  const unread = [...named.values()].flatMap((document) => (document && !texts.has(document.id) ? document.id : []));
  // This fills the caller's own map, and editsAsFiles later takes the held text from there. Texts
  // that are already present are not read again.
  for (const [id, read] of await readTexts(conversation, { tasks: [], documents: unread })) texts.set(id, read);
  return actions.map((action) => {
    // In a renaming the file's title is the new name, which matches no document yet, so the old
    // one is looked up by the person's words. Content that the model sent along is dropped.
    const renamed = action.type === FILE && says(text, IS_RENAMED) ? documentSaid(text, records.documents) : undefined;
    if (renamed) return { ...action, type: EDIT, payload: { id: renamed.id, title: action.payload.title } };
    const document = named.get(action);
    const held = document && texts.get(document.id)?.held.content;
    // Without a held text there is nothing to edit or hand over, and a request to write something
    // new outweighs a matching title.
    if (!held || says(text, MAKES_NEW)) return action;
    const { content, ...file } = action.payload;
    // A file without content gets the stored text if a file was asked for. It stays a new file,
    // since nothing in the document changes.
    if (!content) return says(text, AS_FILE) ? { ...action, payload: { ...file, content: held } } : action;
    const { adds, changes, takes } = readOrder(text, document.title);
    if (!(adds || changes || takes)) return action;
    const isFile = made.includes(document.title) || says(text, AS_FILE);
    // A payload of title, format and content becomes id and content, with title and format kept in
    // _file, so that the file can be rebuilt after the edit.
    const payload = { id: document.id, content, ...(isFile && { _file: file }) };
    return { ...action, type: EDIT, payload };
  });
}

/** The document in the library that a new file is called after, or that somebody wants as a file: «прайс в пдф». */
function documentOf(
  { type, payload }: ProposedAction,
  said: string,
  documents: readonly DocumentRow[],
  made: readonly string[],
): DocumentRow | undefined {
  if (type !== FILE || payload.handover) return undefined;
  // A file without a title is taken for the last one that the chat made.
  const title = nameStems(trimText(payload.title) || (made.at(-1) ?? ''));
  return (
    documents.find((document) => !document.is_folder && nameStems(document.title) === title) ??
    (payload.content ? undefined : documentSaid(said, documents))
  );
}

function documentSaid(said: string, documents: readonly DocumentRow[]): DocumentRow | undefined {
  // Each word of the title that can be heard at all must occur in what was said: the title heard
  // against itself gives the number to reach. The check above zero is needed because a title
  // without such words would give 0 = 0 and match every message.
  const heard = listenExactly(said);
  // «КП» has no word that could be heard.
  const isSaid = (name: string) => heard(name).length > 0 && heard(name).length === listenExactly(name)(name).length;
  return documents.find(({ is_folder, title }) => !is_folder && isSaid(title));
}

const WANTS_TEXT = russian`\<(?:созда|состав|напиши|сочини|сделай|подготовь|нуж)`;
/** «Письмо в мэрию написали» as one more letter: that work has been done. */
export function filesAsEnds(
  actions: readonly ProposedAction[],
  said: string,
  tasks: readonly TaskRow[],
): CheckedActions {
  const task = tasks.find((one) => one.status !== 'done' && saysHalf(said, one.title) && tellsItsEnd(said, one));
  const isMade = ({ type, payload }: ProposedAction) => type === FILE && !payload.handover;
  // An order to write or do something outweighs the report, and without a file among the actions
  // there is nothing to put right. The actions then pass unchanged.
  if (!task || says(said, WANTS_TEXT) || says(said, ORDER) || !actions.some(isMade))
    return { actions: [...actions], question: null, problems: [] };
  const end = toConfirm({ type: 'UPDATE_TASK_DRAFT', payload: { id: task.id, status: 'done' } });
  // The files give way to the closing of the task, while handovers and other actions keep their
  // order before it.
  return { actions: [...actions.filter((action) => !isMade(action)), end], question: null, problems: [DONE] };
}

const DONE = 'человек говорит, что это уже сделано: закрой задачу, UPDATE_TASK_DRAFT, status done';

/** An edit of what only the chat has, and one that changes nothing but the format, gives the file anew. */
export function editsAsFiles(
  actions: readonly ProposedAction[],
  { records, texts, own }: Told,
): Pick<CheckedActions, 'actions' | 'question'> {
  // Wrapping and flattening lets a missing or single items value go through the same check as a
  // list.
  const isElsewhere = ({ payload: { items } }: ProposedAction) =>
    own !== null && [items].flat().some((item) => (item as ActionPayload | undefined)?.id === own.id);
  const files = actions.flatMap((action) => {
    const { id, title_match, _file, ...edit } = action.payload;
    const document = records.documents.find((one) => one.id === id);
    // An edit with no fields left counts as well, because every holds for an empty list.
    const isOnlyFormat = Object.keys(edit).every((field) => field === 'format' || field.startsWith('_'));
    if (isElsewhere(action)) return [];
    // The document must be among the records even if it is the chat's own, since its title and
    // format are taken from there.
    if (action.type !== EDIT || !document || !(_file || id === own?.id || isOnlyFormat)) return [action];
    const { title, format } = document;
    const content = texts.get(document.id)?.held.content;
    // Later spreads win: the stored title, format and text are defaults, the edit overrides them,
    // and the fields parked in _file come last. An edit with only format "pdf" thus gives the old
    // title and text in the new format.
    return [{ ...action, type: FILE, payload: { title, format, content, ...edit, ...(_file as object) } }];
  });
  return { actions: files, question: actions.some(isElsewhere) ? `«${own?.title}» ${ELSEWHERE}` : null };
}

const ELSEWHERE = 'лежит в вашем личном пространстве: удалить или переложить его можно там, в документах.';

/** «Текст письма» in place of the letter, also between its greeting and its end: «[Текст письма]» */
const IN_BRACKETS = /\[([^[\]]{1,60})\]/g;
/**
 * The pattern is anchored at both ends, so a part must be nothing but the placeholder. «Текст
 * письма» matches, while «Ваше имя» under a finished letter does not.
 */
const UNWRITTEN = russian`^(?:здесь )?(?:будет )?(?:текст|содержани[ея]|содержимое)(?: [а-яё]{4,12})?$`;

/** What announces a text word for word: «табличка: осторожно, пчёлы», «с надписью Закрыто». A «табличка» may also be a table. */
const ANNOUNCED = russian`(?:[:«"“]|\<(?:текст|надпис|слов|вывеск)[а-яё]{1,4} (?!(?:про|об?)\>))(?<text>.{1,2000})`;

/**
 * The spaces around both sides keep a match on whole stems. For «с надписью закрыто на обед» the
 * announced text is «закрыто на обед», so the content «Закрыто на обед» counts as given.
 */
const isGiven = (content: string, asked: string): boolean =>
  ` ${nameStems(asked.match(ANNOUNCED)?.groups?.text ?? '')} `.includes(` ${nameStems(content)} `);

/** Reports the application builds itself; any other file needs its text. */
export function lacksText({ type, payload }: ProposedAction, asked: string): boolean {
  const title = trimText(payload.title);
  const isReport = payload.handover || (!isTextName(title) && asksForReport(`${asked} ${title}`));
  // Brackets go along with the tags, so «<p>[Текст письма]</p>» is compared as «Текст письма», and
  // content of bare markup or dots counts as empty.
  const content = trimText(payload.content)
    .replace(/<[^<>]*>|[.…[\](){}]/g, '')
    .trim();
  // Content that only repeats the title is no text, unless the person dictated just those words,
  // as for a sign.
  const isTitle = nameStems(content) === nameStems(title) && !isGiven(content, asked);
  // The bracketed parts are tested one by one, because a greeting and a signature around the
  // placeholder keep the whole from matching.
  const parts = [content, ...[...trimText(payload.content).matchAll(IN_BRACKETS)].map(([, words]) => words)];
  return type === FILE && (!content || isTitle || parts.some((part) => says(part, UNWRITTEN))) && !isReport;
}

const GREETING = russian`^(?:уважаем|здравствуй|добр(?:ый|ое|ого) |дорог(?:ой|ая|ие) |привет)`;

/** A letter that was written beside an empty call for its file: «Вот письмо: …» */
export function withTextBeside(
  actions: readonly ProposedAction[],
  text: string,
  asked: string,
): { actions: readonly ProposedAction[]; text: string } {
  const empty = actions.filter((action) => lacksText(action, asked));
  // Removes a short first line that ends in a colon, such as «Вот письмо:», so that it does not
  // end up in the document.
  const written = text.replace(/^[^\n]{0,120}:\s*\n/, '').trim();
  // With two empty files nobody could tell which one the text belongs to. A single line without a
  // greeting is taken for a remark and stays in the chat.
  if (empty.length !== 1 || !(written.includes('\n') || says(written, GREETING))) return { actions, text };
  const filled = { ...empty[0], payload: { ...empty[0].payload, content: written } };
  // The text moves into the file, so the answer's own text is emptied and the letter does not
  // appear twice.
  return { actions: actions.map((action) => (action === empty[0] ? filled : action)), text: '' };
}
