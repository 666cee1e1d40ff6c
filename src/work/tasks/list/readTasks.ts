import { supabase } from '../../../core/backend/client.ts';
import { fetchAllPages } from '../../../core/records/pagedReads.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';

/** Shorter lists are read whole in one request. */
const LONG_LIST = 500;
/** An address that names more ids becomes too long for some proxies. */
const IDS_AT_ONCE = 100;
const MOST_CHANGED = 500;

/** Moves with every change of a task; an answer of its people moves only the last two. */
const VERSION = ['id', 'updated_at', 'status', 'assignee_id'] as const;
type TaskVersion = Pick<Task, (typeof VERSION)[number]>;

/**
 * The tasks of a space, by their ids. Those that are known and have not changed stay the same objects, and so does the
 * list when nothing has changed. Of a long list only the changes are sent: somebody with ten thousand tasks and a phone
 * would otherwise pay for all of them with every change of a colleague.
 */
export async function readTasks(
  workspaceId: string,
  isArchived: boolean,
  known: readonly Task[],
): Promise<readonly Task[]> {
  const readPages = <Row>(columns: string) =>
    fetchAllPages<Row>((first, last) =>
      supabase
        .from('tasks')
        .select(columns)
        .eq('workspace_id', workspaceId)
        .eq('is_archived', isArchived)
        .order('id')
        .range(first, last)
        .overrideTypes<Row[], { merge: false }>(),
    );
  const rows = new Map(known.map((task) => [task.id, task]));
  const isCurrent = (version: TaskVersion) => isSameVersion(version, rows.get(version.id));
  const readAll = async () => (await readPages<Task>('*')).map((task) => (isCurrent(task) ? rows.get(task.id)! : task));
  if (known.length < LONG_LIST) return keepList(known, await readAll());

  const versions = await readPages<TaskVersion>(VERSION.join(','));
  const changed = versions.filter((version) => !isCurrent(version));
  if (changed.length > MOST_CHANGED) return readAll();
  for (let first = 0; first < changed.length; first += IDS_AT_ONCE) {
    for (const task of await readByIds(changed.slice(first, first + IDS_AT_ONCE))) rows.set(task.id, task);
  }
  return keepList(
    known,
    versions.flatMap(({ id }) => rows.get(id) ?? []),
  );
}

const isSameVersion = (version: TaskVersion, task: Task | undefined): boolean =>
  task !== undefined && VERSION.every((column) => version[column] === task[column]);

const keepList = (known: readonly Task[], rows: Task[]): readonly Task[] =>
  rows.length === known.length && rows.every((row, index) => row === known[index]) ? known : rows;

async function readByIds(versions: TaskVersion[]): Promise<Task[]> {
  const { data, error } = await supabase
    .from('tasks')
    .select('*')
    .in(
      'id',
      versions.map(({ id }) => id),
    )
    .overrideTypes<Task[], { merge: false }>();
  if (error) throw new Error(error.message);
  return data;
}
