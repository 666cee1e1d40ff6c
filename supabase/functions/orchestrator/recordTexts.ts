/*
 * Loads what is written inside tasks and documents and shapes it in two ways: `held` keeps the
 * values that edits work on, and `lines` is labelled text to show under a record. readTexts does
 * the database reading for both textCalled, which wants one document by its title, and
 * readTextsSaid, which reads a wider set and then narrows it to what a message is about. The
 * converters for tasks, items and documents all end in textOf, so blank and overlong parts are
 * treated alike.
 */
import { readMarkers, stripTaskMarkers } from '../../../src/core/tasks/description/markers.ts';
import { formatResourceLines, readTaskResourceLines } from '../../../src/core/tasks/description/resourceLines.ts';
import { formatTaskContext, readTaskContext } from '../../../src/core/tasks/description/taskContext.ts';
import type { ResourceLine } from '../../../src/core/tasks/materials/resourceLine.ts';
import { normalizeForMatch, normalizeNameKey } from '../../../src/core/text/normalizeText.ts';
import { serialNumberList } from '../../../src/core/warehouse/stockItems.ts';
import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import type { NeededRecords } from './neededRecords.ts';
import type { WorkspaceRecords } from './records.ts';
import type { Conversation } from './reply.ts';

/** What people read and edit. */
interface HeldText {
  description: string;
  checklist: { text: string; done: boolean }[];
  content: string;
}

/** What is written inside a task or a document, for edits that quote it. */
export interface RecordText {
  name: string;
  /** As the request shows it, under the line of its record. */
  lines: string[];
  held: HeldText;
  /** What a task plans to use. */
  materials?: ResourceLine[];
}

type Texts = Map<string, RecordText>;
type WrittenText = Omit<RecordText, 'name'>;

interface TaskRow {
  id: string;
  title: string;
  description: string | null;
  checklist: unknown;
}

interface DocumentRow {
  id: string;
  title: string;
  content: string | null;
}

/**
 * The most characters of one part that are shown; the held text is not cut.
 */
const LONGEST = 12_000;

/** The texts of those tasks and documents, by id. */
export async function readTexts(
  { caller, access }: Conversation,
  ids: Record<'tasks' | 'documents', readonly string[]>,
): Promise<Texts> {
  // With no ids there is no query. A result without data counts as no rows, so callers must expect
  // an id to be missing from the map.
  const read = async <Row>(table: 'tasks' | 'documents', columns: string): Promise<Row[]> => {
    if (ids[table].length === 0) return [];
    const { data } = await caller.backend
      .from(table)
      .select<string, Row>(columns)
      .eq('workspace_id', access.workspace.id)
      .in('id', ids[table]);
    return data ?? [];
  };
  const [tasks, documents] = await Promise.all([
    read<TaskRow>('tasks', 'id, title, description, checklist'),
    read<DocumentRow>('documents', 'id, title, content'),
  ]);
  return new Map([
    ...tasks.map((task) => [task.id, { name: task.title, ...taskText(task) }] as const),
    ...documents.map((document) => [document.id, textOfDocument(document)] as const),
  ]);
}

/** The text of the only document that is called so, if there is one. */
export async function textCalled(
  conversation: Conversation,
  documents: WorkspaceRecords['documents'],
  title: unknown,
): Promise<string | undefined> {
  const key = normalizeNameKey(title);
  // Folders are left out first, so a folder with the same title doesn't make a document ambiguous.
  const [found, ...others] = documents.filter((one) => !one.is_folder && normalizeNameKey(one.title) === key);
  // A blank title must not match a document whose own key is blank, and two documents with one key
  // give undefined rather than a guess.
  if (!key || !found || others.length > 0) return undefined;
  const texts = await readTexts(conversation, { tasks: [], documents: [found.id] });
  // An empty document gives an empty string here, which differs from undefined for no match.
  return texts.get(found.id)?.held.content;
}

const MOST_SEARCHED = 20;
const MOST_FOUND = 3;
const SHORTEST_SAID = 3;
/** «Заказан» and «Заказать» */
const BEGINNING = 4;

/** The texts of the records that a message names, and those that hold its words: «баннер заказан» is a step of some task. */
export async function readTextsSaid(
  conversation: Conversation,
  { named, tasks, documents }: Pick<NeededRecords, 'named' | 'tasks' | 'documents'>,
  message: string,
): Promise<Texts> {
  // The named ids come first, so the cap cuts the others: 3 named tasks and 30 other open ones
  // give the 3 and 17 more. A task named in the message is read even when it is done, because the
  // status filter applies to the listed ones alone.
  const searched = (own: string[], listed: readonly { id: string }[]) =>
    [...new Set([...own, ...listed.map(({ id }) => id)])].slice(0, MOST_SEARCHED);
  const texts = await readTexts(conversation, {
    tasks: searched(
      named.tasks,
      tasks.filter(({ status }) => status !== 'done'),
    ),
    documents: searched(
      named.documents,
      documents.filter(({ is_folder }) => !is_folder),
    ),
  });
  const own = new Set([...named.tasks, ...named.documents]);
  // The leading space ties a match to the start of a word. «баннер заказан» gives « банн» and «
  // зака», which both occur in « заказать баннер»; a word of two letters is skipped as too common.
  const beginnings = normalizeForMatch(message)
    .split(' ')
    .flatMap((word) => (word.length >= SHORTEST_SAID ? ` ${word.slice(0, BEGINNING)}` : []));
  const wordsIn = ({ lines }: RecordText) => {
    // The added space lets the very first word match too.
    const text = ` ${normalizeForMatch(lines.join(' '))}`;
    return beginnings.filter((beginning) => text.includes(beginning)).length;
  };
  // The sort is stable, so records with equal counts keep the order of the map, where tasks stand
  // before documents.
  const found = [...texts]
    .filter(([id]) => !own.has(id))
    .map(([id, text]) => ({ id, words: wordsIn(text) }))
    .filter(({ words }) => words > 0)
    .sort((one, other) => other.words - one.words);
  // Named records stay whatever their count, and do not use up the places of the found ones.
  const kept = new Set([...own, ...found.slice(0, MOST_FOUND).map(({ id }) => id)]);
  return new Map([...texts].filter(([id]) => kept.has(id)));
}

function taskText({ description: written, checklist }: TaskRow): WrittenText {
  const description = stripTaskMarkers(written);
  // The column can hold any JSON, so whatever is not an array counts as no steps.
  const steps = (Array.isArray(checklist) ? checklist : []).map((step) => ({
    text: String(step?.text),
    done: Boolean(step?.done),
  }));
  // Only what somebody has planned: a task's words may sound like materials too.
  const planned = readMarkers(written, 'resources').length > 0 ? readTaskResourceLines('', written) : [];
  // Steps are numbered from 1 and put on one line, as in «1. [x] Купить краску; 2. [ ] Покрасить
  // забор». Materials and context are joined the same way. The keys become the labels, in this
  // order.
  const parts = {
    описание: description,
    пункты: steps.map(({ text, done }, at) => `${at + 1}. [${done ? 'x' : ' '}] ${text}`).join('; '),
    материалы: formatResourceLines(planned).replaceAll('\n', '; '),
    'где и для кого': formatTaskContext(readTaskContext(written)).replaceAll('\n', '; '),
  };
  return {
    ...textOf({ description, checklist: steps, content: '' }, parts),
    materials: planned,
  };
}

/** Its serial numbers are a list, as the steps of a task are. */
export function textOfItem({ name, description, serial_numbers, serial_number }: Asset): RecordText {
  const numbers = serialNumberList(serial_numbers, serial_number);
  const checklist = numbers.map((text) => ({ text, done: false }));
  const parts = { описание: description ?? '', 'серийные номера': numbers.join(', ') };
  return { name, ...textOf({ description: description ?? '', checklist, content: '' }, parts) };
}

export function textOfDocument({ title, content }: Omit<DocumentRow, 'id'>): RecordText {
  // What a browser has written holds its spaces as names: «50&nbsp;₽».
  const text = (content ?? '').replaceAll('&nbsp;', '\u00a0');
  // Without «его нет» a blank document would lose its line in textOf and look as if it had not
  // been read. The held content stays as it was, even if it is only spaces.
  return {
    name: title,
    ...textOf({ description: '', checklist: [], content: text }, { текст: text.trim() ? text : 'его нет' }),
  };
}

function textOf(held: HeldText, parts: Record<string, string>): WrittenText {
  const filled = Object.entries(parts).filter(([, value]) => value.trim());
  return {
    held,
    lines: filled.map(([label, value]) => {
      // Cutting happens on the copy for show, and the note tells the reader that the text goes on.
      const shown = value.length > LONGEST ? `${value.slice(0, LONGEST)}… (дальше не показано)` : value;
      // Blank lines collapse and the following ones are indented, so that text inside a record
      // can't pass for a record line. One entry may thus span several rows of text.
      return `  ${label}: ${shown.replace(/\s*\n\s*/g, '\n  ')}`;
    }),
  };
}
