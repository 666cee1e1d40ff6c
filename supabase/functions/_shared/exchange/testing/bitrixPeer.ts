/*
 * Plays a task portal in memory, reached over TLS, for tests of the exchange. A request must carry
 * the webhook's path, then fit the request quota, and only then reads or changes the shared
 * `tasks`. The functions handed to the test work on the same list directly, past quota and
 * trouble, so a test can edit behind the client's back. Our names and codes are translated on the
 * way in by `typedIn` and on the way out by `records`.
 */
import { startSecurePeer } from '../../testing/securePeer.ts';
import type { Fields } from '../otherSystem.ts';
import { meddle, type Peer, type PeerAnswer, type Trouble, writeInTrouble } from './peerTrouble.ts';

const WEBHOOK = '/rest/1/secret-webhook-key/';
const PAGE = 50;
const TITLE_LENGTH = 460;
const STATUSES = ['', '', 'todo', 'in_progress', 'review', 'done', 'blocked'];
const PRIORITIES = ['low', 'normal', 'high'];

type Task = Record<string, string | null>;

/** A portal as its public documentation describes it: names in, camel case out, numbers as strings, pages of 50. */
export async function startBitrix(): Promise<Peer & { limitRequests(count: number): void }> {
  let tasks: Task[] = [{ ID: '1', GROUP_ID: '99', TITLE: 'Задача чужого проекта', STATUS: '2', PRIORITY: '1' }];
  let lastId = 1;
  let requestsLeft = Infinity;
  const trouble: Trouble = { lostAnswers: 0 };
  // Compares with the title as stored, so one longer than 460 characters must be given in its cut
  // form.
  const titled = (title: string) => tasks.find(({ TITLE }) => TITLE === title)!;

  function change(task: Task, fields: Fields): Task {
    // Undefined leaves a field as it was, while null empties it: a cleared deadline becomes ''
    // here, skips the date conversion below and comes out of `records` as null.
    for (const [name, value] of Object.entries(fields)) if (value !== undefined) task[name] = String(value ?? '');
    task.TITLE = task.TITLE!.slice(0, TITLE_LENGTH);
    // The portal answers in its own time zone, and its clock counts seconds.
    task.DEADLINE &&= new Date(task.DEADLINE).toISOString().replace('.000Z', '+00:00');
    // Every change leaves the same stamp, so two edits can't be told apart by it.
    return Object.assign(task, { CHANGED_DATE: '2026-01-01T12:00:00+00:00' });
  }

  function add(fields: Fields): Task {
    tasks.push(change({ ID: String(++lastId), DESCRIPTION: '', STATUS: '2', PRIORITY: '1', DEADLINE: null }, fields));
    return tasks.at(-1)!;
  }

  function answer(method: string, { taskId, fields, filter, select, order }: Record<string, never>): PeerAnswer {
    const shown = (task: Task) => selected(task, select ?? ['ID', 'TITLE']);
    const ok = (result: unknown, more = {}) => ({ status: 200, json: { result, ...more } });
    if (method === 'tasks.task.list') {
      const { GROUP_ID, '>ID': after = 0 } = filter as Fields;
      // Ids are compared as numbers, since as strings '10' would come before '9'. Paging goes by
      // the last id seen: 120 tasks in ascending order come as 50, 50 and 20, with totals of 120,
      // 70 and 20.
      const found = tasks.filter((task) => task.GROUP_ID === String(GROUP_ID) && Number(task.ID) > Number(after));
      const page = ((order as Fields)?.ID === 'asc' ? found : found.toReversed()).slice(0, PAGE);
      return ok({ tasks: page.map(shown) }, { total: found.length, ...(found.length > PAGE && { next: PAGE }) });
    }
    // Stands before the lookup, so the task found below already shows what the hook did to it. A
    // list has returned by now and leaves the hook waiting.
    meddle(trouble);
    const task = tasks.find(({ ID }) => ID === String(taskId));
    // An unknown id is no error here: the status is 200 and the result an empty array.
    if (method === 'tasks.task.get') return ok(task ? { task: shown(task) } : []);
    // An update without a title takes the stored one, so that `failing` can still match it.
    const { TITLE = task?.TITLE, RESPONSIBLE_ID } = fields as Fields;
    return writeInTrouble(trouble, TITLE, () => {
      if (method === 'tasks.task.update' && task) return ok({ task: shown(change(task, fields)) });
      if (method === 'tasks.task.add' && TITLE && RESPONSIBLE_ID) return ok({ task: shown(add(fields)) });
      return { status: 400, json: { error: '100', error_description: 'Invalid value' } };
    });
  }

  const peer = await startSecurePeer(({ path, body }) => {
    if (!path.startsWith(WEBHOOK)) return { status: 401, text: '{"error":"NO_AUTH_FOUND"}' };
    // After `limitRequests(2)` two requests are answered and the third is refused. Without a limit
    // the count stays at Infinity.
    if (requestsLeft-- <= 0) return { status: 503, text: '{"error":"QUERY_LIMIT_EXCEEDED"}' };
    const { status, json } = answer(path.slice(WEBHOOK.length), JSON.parse(body.toString()));
    return { status, text: JSON.stringify(json) };
  });

  return {
    form: { provider: 'bitrix24', endpoint: peer.address + WEBHOOK, groupId: '7', responsibleId: ' 3 ' },
    certificate: peer.certificate,
    records: () =>
      tasks
        .filter((task) => task.GROUP_ID === '7')
        .map((task) => ({
          title: task.TITLE,
          description: task.DESCRIPTION,
          status: STATUSES[Number(task.STATUS)],
          priority: PRIORITIES[Number(task.PRIORITY)],
          due_date: task.DEADLINE || null,
        })),
    add: (data) => add({ ...typedIn(data), GROUP_ID: 7 }),
    edit: (title, data) => change(titled(title), typedIn(data)),
    remove(title) {
      // `tasks` is replaced only after the filter is through, so `titled` finds the same task each
      // time. Of two with one title, the first goes.
      tasks = tasks.filter((task) => task !== titled(title));
    },
    limitRequests(count) {
      requestsLeft = count;
    },
    trouble,
    close: peer.close,
  };
}

function typedIn({ title, description, status, priority, due_date }: Fields): Fields {
  // A missing status stays undefined, which `change` skips; `done` becomes 5.
  const STATUS = status && STATUSES.indexOf(String(status));
  const PRIORITY = priority && PRIORITIES.indexOf(String(priority));
  return { TITLE: title, DESCRIPTION: description, STATUS, PRIORITY, DEADLINE: due_date };
}

function selected(task: Task, names: string[]): Task {
  const camelCase = (name: string) => name.toLowerCase().replace(/_(.)/g, (_, letter) => letter.toUpperCase());
  return Object.fromEntries(names.map((name) => [camelCase(name), task[name] ?? null]));
}
