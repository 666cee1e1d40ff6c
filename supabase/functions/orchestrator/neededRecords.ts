import { listenTo } from '../../../src/assistant/engine/orchestrator/heard.ts';
import { asksUser } from '../../../src/assistant/engine/requests/questions.ts';
import { isOnlyTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { stripTaskNoteVudo } from '../../../src/core/tasks/materials/taskNote.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import { isLowStock } from '../../../src/core/warehouse/stockItems.ts';
import type { Asset, InventoryEvent } from '../../../src/core/warehouse/warehouseTypes.ts';
import type { TaskRow, WorkspaceRecords } from './records.ts';

type Searched = 'assets' | 'tasks' | 'documents';

export interface NeededRecords extends WorkspaceRecords {
  /** Those that the message names: an edit may need what is written inside them. */
  named: { tasks: string[]; documents: string[] };
  /** Whether the space has more of them. */
  isPart: Record<Searched, boolean>;
}

/** So few are listed whole: a model knows that «картошка» is «Картофель». */
const FEW = { assets: 40, tasks: 20, documents: 20 };
const NEWEST = { assets: 6, tasks: 10, documents: 6, events: 6 };
const MOST_NAMED = 40;
const MOST_ALIKE = 3;
const MOST_LOW = 20;
const NEAREST_DEADLINES = 10;
const MOST_READ = 8;

/** The records that a message may mean: those it names, everything that is always few, and the newest of the others. */
export function neededRecords(
  records: WorkspaceRecords,
  message: string,
  earlier: string,
  speakerId?: string,
): NeededRecords {
  const spoken = `${message} ${earlier}`;
  const isSaid = listenTo(spoken);
  const slang = records.slang.filter(({ said }) => isSaid(said).length > 0);
  const listen = listener([spoken, ...slang.map(({ means }) => means)].join(' '));
  const named = {
    assets: rowsOf(recordsNamed(records.assets, nameOfItem, listen)),
    tasks: recordsNamed(records.tasks, titleOf, listen),
    documents: recordsNamed(records.documents, titleOf, listen),
  };
  // «Да» to a question is an order.
  const isTalk = isOnlyTalk(message) && !asksUser(earlier);
  if (isTalk && Object.values(named).every((rows) => rows.length === 0)) return NO_RECORDS;

  const assets = union(named.assets, records.assets.filter(isMoneyAccount), otherItems(records.assets));
  const tasks = union(rowsOf(named.tasks), otherTasks(records.tasks));
  const folders = records.documents.filter(({ is_folder }) => is_folder);
  const documents = union(rowsOf(named.documents), folders, newestOf(records.documents, 'documents'));
  const saidNow = listener(message);
  return {
    ...records,
    slang,
    assets,
    tasks,
    documents,
    events: union(
      operationsNamed(records, named.assets, listen),
      records.events.slice(0, NEWEST.events),
      // «Последняя операция» is one's own.
      records.events.filter(({ user_id }) => user_id === speakerId).slice(0, NEWEST.events),
    ),
    named: {
      tasks: idsToRead(union(singledOut(recordsNamed(records.tasks, titleOf, saidNow)), singledOut(named.tasks))),
      documents: idsToRead(
        union(singledOut(recordsNamed(records.documents, titleOf, saidNow)), singledOut(named.documents)).filter(
          ({ is_folder }) => !is_folder,
        ),
      ),
    },
    isPart: {
      assets: assets.length < records.assets.length,
      tasks: tasks.length < records.tasks.length,
      documents: documents.length < records.documents.length,
    },
  };
}

export const NO_RECORDS: NeededRecords = {
  assets: [],
  sections: [],
  events: [],
  tasks: [],
  documents: [],
  notes: [],
  people: [],
  slang: [],
  named: { tasks: [], documents: [] },
  isPart: { assets: false, tasks: false, documents: false },
};

const union = <Row>(...lists: readonly (readonly Row[])[]): Row[] => [...new Set(lists.flat())];
const idsOf = (rows: readonly { id: string }[]): string[] => rows.map(({ id }) => id);
const idsToRead = (rows: readonly { id: string }[]): string[] => idsOf(rows.slice(0, MOST_READ));
const titleOf = ({ title }: { title: string }): string => title;
const nameOfItem = ({ name, serial_number }: Asset): string => `${name} ${serial_number ?? ''}`;

/** Which words of a name were said, and how many of them in just that form: «чай» means «Чай» more than «Чайник». */
interface Heard {
  words: readonly string[];
  exact: number;
}

type Hit<Row> = Heard & { row: Row };

function listener(text: string): (name: string) => Heard {
  const hears = listenTo(text);
  const said = new Set(nameStems(text).split(' '));
  return (name) => {
    const words = hears(name);
    return { words, exact: words.filter((word) => said.has(word)).length };
  };
}

const rowsOf = <Row>(hits: readonly Hit<Row>[]): Row[] => hits.map(({ row }) => row);

/** The best first. */
const recordsNamed = <Row>(
  rows: readonly Row[],
  nameOf: (row: Row) => string,
  listen: (name: string) => Heard,
): Hit<Row>[] =>
  rows
    .map((row) => ({ row, ...listen(nameOf(row)) }))
    .filter(({ words }) => words.length > 0)
    .sort((one, other) => other.words.length - one.words.length || other.exact - one.exact)
    .slice(0, MOST_NAMED);

/** «Договор с Лесторгом» means no other «Договор», and «договор» alone means none of twenty. */
const singledOut = <Row>(hits: readonly Hit<Row>[]): Row[] =>
  rowsOf(
    hits.filter(({ words }) => {
      const rivals = hits.filter((other) => words.every((word) => other.words.includes(word)));
      return rivals.length <= MOST_ALIKE && rivals.every((other) => other.words.length === words.length);
    }),
  );

/** The newest come first where the records are read. */
const newestOf = <Row>(rows: readonly Row[], list: Searched): readonly Row[] =>
  rows.length <= FEW[list] ? rows : rows.slice(0, NEWEST[list]);

const otherItems = (items: readonly Asset[]): Asset[] =>
  union(
    items.filter(isLowStock).slice(0, MOST_LOW),
    newestOf(
      items.toSorted((a, b) => b.updated_at.localeCompare(a.updated_at)),
      'assets',
    ),
  );

function otherTasks(tasks: readonly TaskRow[]): TaskRow[] {
  const open = tasks.filter(({ status }) => status !== 'done');
  if (tasks.length <= FEW.tasks) return union(open, tasks);
  const due = open.filter(({ due_date }) => due_date);
  const next = due.sort((a, b) => String(a.due_date).localeCompare(String(b.due_date))).slice(0, NEAREST_DEADLINES);
  return union(next, open.slice(0, NEWEST.tasks));
}

/** Operations with the items that are named, and those whose note or place is. */
function operationsNamed(
  { events, sections }: WorkspaceRecords,
  items: readonly Asset[],
  listen: (name: string) => Heard,
) {
  const ids = new Set(idsOf(items));
  const shelves = new Set(sections.map(({ name }) => name));
  // Most operations go through some shelf: that one says nothing.
  const story = ({ note, source_location, target_location }: InventoryEvent) =>
    [stripTaskNoteVudo(note), ...[source_location, target_location].filter((place) => !shelves.has(place))].join(' ');
  return events.filter((event) => ids.has(String(event.asset_id)) || listen(story(event)).words.length > 0);
}
