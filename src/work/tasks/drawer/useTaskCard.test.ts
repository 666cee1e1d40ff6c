/*
 * Runs the hook behind a task card against a test server, with two signed-up people who share a
 * team. Before each test a fresh device, team and task are put into the shared variables, which
 * the helpers read when they are called. A test then opens the card with `openCard`, acts through
 * it or through the second person's client, and checks three things: what the card shows, what its
 * user was told and what the database holds.
 */
import { createElement, type ReactNode } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { signUpUser } from '../../../../server/testing/testServer.ts';
import { dataOf, makeTeam } from '../../../../supabase/tests/people.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { type Page, signUp } from '../../../core/testing/accounts.ts';
import { createDevice } from '../../../core/testing/page.ts';
import { openServer } from '../../../core/testing/server.ts';
import type { ToastApi } from '../../../ui/toast/useToast.ts';
import type { TaskDrawerProps } from './taskDrawerProps.ts';

/**
 * One server serves all tests of the file; they stay apart because each signs up its own people
 * and makes its own task.
 */
const server = await openServer();
let page: Page;
let anna: string;
let petr: Awaited<ReturnType<typeof signUpUser>>;
let task: Task;

beforeEach(async () => {
  const person = await signUp(server, await createDevice(server));
  page = person.page;
  anna = person.id;
  // Пётр has no screen, only a client: he plays the colleague who changes the task from elsewhere.
  petr = await signUpUser(server, { name: 'Пётр Соколов' });
  const team = await makeTeam({ id: anna, client: page.supabase as never }, { id: petr.user.id, client: petr.client });
  // Without a condition this reaches every membership, so both people may edit.
  await server.database.query('update public.team_members set can_edit = true, visible_tabs = null');
  task = await readTask(
    page.supabase.from('tasks').insert({ workspace_id: team, title: 'Собрать щиток' }).select('*').single(),
  );
});

const readTask = async (request: PromiseLike<unknown>) => (await dataOf(request as never)) as unknown as Task;
/**
 * Reads past the card, so an expectation on it proves what was stored and not what is displayed.
 */
const taskNow = () => readTask(page.supabase.from('tasks').select('*').eq('id', task.id).single());

/** The card on Анна's screen, and what she is told. */
async function openCard(options: Partial<TaskDrawerProps> = {}) {
  const { renderHook, act } = await import('@testing-library/react');
  const { useTaskCard } = await import('./useTaskCard.ts');
  const { ToastContext } = await import('../../../ui/toast/useToast.ts');
  // Collects the titles of all four kinds of toast in the order they appear, so success and
  // failure differ only by their words.
  const told: string[] = [];
  const tell = (title: string) => void told.push(title);
  const toasts = { success: tell, error: tell, warning: tell, info: tell } as unknown as ToastApi;
  const wrapper = ({ children }: { children: ReactNode }) =>
    page.wrapper({ children: createElement(ToastContext, { value: toasts }, children) });

  // By default an editor opens a task that has no assignees. `options` come last and replace any
  // of these props.
  const props: TaskDrawerProps = {
    task,
    tasks: [task],
    peopleOptions: [anna, petr.user.id].map((id) => ({ id, label: id })),
    memberNames: new Map(),
    memberAvatars: new Map(),
    initialAssigneeIds: [],
    handshakeRows: [],
    currentUserId: anna,
    canEdit: true,
    canAssign: true,
    handshakeOnly: false,
    stepsCalls: 0,
    isTrashed: false,
    // `view` is declared further down, which works because the callback runs only after the first
    // render.
    onHandshakeDone: () => view.rerender({ ...props, handshakeOnly: false }),
    onClose: vi.fn(() => view.unmount()),
    onChanged: vi.fn(),
    onUpdate: vi.fn(),
    onDeleteRequest: vi.fn(),
    onConfirmHold: vi.fn(),
    onComplete: vi.fn(async () => true),
    onFail: vi.fn(),
    ...options,
  };
  const view = renderHook(useTaskCard, { initialProps: props, wrapper });
  return {
    props,
    told,
    // A function, because each render makes a new card: a stored one would keep showing old state
    // and call old closures.
    card: () => view.result.current,
    type: (title: string) => act(() => view.result.current.edit.change({ title })),
    save: () => act(() => view.result.current.saveAndClose()),
    view,
  };
}

test('an invitation has to be answered first, also by somebody who may edit the task', async () => {
  await dataOf(page.supabase.rpc('set_entity_assignees', assignment([anna])) as never);
  const { card } = await openCard({ handshakeOnly: true });
  // Editing is allowed here, yet the invitation wins, since the mode is chosen by testing for it
  // first.
  expect(card().mode).toBe('invite');
  await card().accept();
  await vi.waitFor(() => expect(card().mode).toBe('editor'));
  expect(card().canDiscuss).toBe(true);
});

/**
 * Reads `task` when called, so it can only be used inside a test, after the setup has run.
 */
const assignment = (people: string[]) => ({ p_entity_type: 'task', p_entity_id: task.id, p_user_ids: people });

test('a text that comes second is not saved over the first, and waits in the card', async () => {
  const first = await openCard();
  await first.type('Собрать щиток и подписать');
  // Changes the row after the card has taken its baseline, so the save below rests on an outdated
  // title.
  await dataOf(petr.client.from('tasks').update({ title: 'Собрать два щитка' }).eq('id', task.id).select());
  await first.save();
  expect(first.told).toEqual(['Не удалось сохранить задачу']);
  expect(first.props.onClose).not.toHaveBeenCalled();
  expect((await taskNow()).title).toBe('Собрать два щитка');

  first.view.unmount();
  // Opened on the new row, the card still brings back the typed title, so the draft outlives the
  // unmounted card.
  const second = await openCard({ task: await taskNow() });
  expect(second.card().edit).toMatchObject({ wasRestored: true, form: { title: 'Собрать щиток и подписать' } });
});

test('a save whose answer was lost can be repeated', async () => {
  const { type, save, told, props } = await openCard();
  await type('Собрать щиток и подписать');
  const realFetch = globalThis.fetch;
  vi.stubGlobal('fetch', async (input: string, init?: RequestInit) => {
    // The request goes through first: the server stores the change, and only its answer is lost.
    const answer = await realFetch(input, init);
    // The device may publish its person's chat key at the same moment.
    if (init?.method !== 'PATCH' || !input.includes('/tasks?')) return answer;
    // Put back before the throw, so that just one answer is lost and the second save gets through.
    vi.stubGlobal('fetch', realFetch);
    throw new TypeError('Failed to fetch');
  });
  await save();
  await save();
  // The row already holds the typed title by the second save, which must not be taken for a change
  // by somebody else.
  expect(told).toEqual(['Не удалось сохранить задачу', 'Задача обновлена']);
  expect(props.onClose).toHaveBeenCalledTimes(1);
  // Nothing is left of the draft after a successful save, so the next opening has nothing to
  // restore.
  expect(Object.keys(sessionStorage)).toEqual([]);
});

test('steps that are ticked quickly are all stored', async () => {
  const checklist = ['Замерить', 'Подписать', 'Закрыть'].map((text) => ({ id: text, text, done: false }));
  await dataOf(petr.client.from('tasks').update({ checklist }).eq('id', task.id).select());
  const { card } = await openCard({ task: await taskNow() });
  const { act } = await import('@testing-library/react');
  // All three ticks start from the same rendered card, before any answer. Each sends its own step
  // alone; sending the whole list would let the last one undo the others.
  await act(async () => void (await Promise.all(checklist.map((item) => card().tick(item, true)))));
  expect((await taskNow()).checklist?.every(({ done }) => done)).toBe(true);
});

test('a card on which «Выполнено» was chosen stays until the task is finished', async () => {
  // Refuses the first time and agrees from then on.
  const onComplete = vi.fn(async () => true).mockResolvedValueOnce(false);
  const { card, save, props } = await openCard({ onComplete });
  const { act } = await import('@testing-library/react');
  act(() => card().edit.change({ status: 'done' }));
  // First round: `onComplete` is called once and the card stays. Second round: it is called again
  // and the card closes, without «Выполнено» being chosen anew, because the card sets that status
  // again after a refusal.
  for (const closings of [0, 1]) {
    await save();
    expect(onComplete).toHaveBeenCalledTimes(closings + 1);
    expect(props.onClose).toHaveBeenCalledTimes(closings);
  }
});

test('an untouched card follows its task; other people alone are no change of the task', async () => {
  const { card, view, props, save } = await openCard();
  // This title exists only in the props. The stored one stays as it was, so the last expectation
  // shows that saving people wrote no title.
  const renamed = { ...task, title: 'Собрать два щитка' };
  view.rerender({ ...props, task: renamed });
  expect(card().edit.form.title).toBe('Собрать два щитка');

  const { act } = await import('@testing-library/react');
  act(() => card().edit.change({ assigneeIds: [petr.user.id] }));
  await save();
  const people = await dataOf(page.supabase.from('entity_assignees').select('user_id').eq('entity_id', task.id));
  expect(people).toEqual([{ user_id: petr.user.id }]);
  const history = await dataOf(page.supabase.from('activity_log').select('action').eq('entity_id', task.id));
  // Assigning somebody leaves no entry in the log of the task.
  expect(history).toEqual([]);
  expect((await taskNow()).title).toBe('Собрать щиток');
});

// The server refuses a tick on a task that is already done, which gives the second row its
// failure.
test.each([
  { step: 'is stored', status: 'todo', stays: true, told: [] },
  { step: 'is refused', status: 'done', stays: false, told: ['Не удалось сохранить пункт'] },
])('a tick outlasts the rows that the list reads meanwhile, until it $step', async ({ status, stays, told }) => {
  const step = { id: 'first', text: 'Замерить трассу', done: false };
  await dataOf(
    petr.client
      .from('tasks')
      .update({ checklist: [step], status })
      .eq('id', task.id)
      .select(),
  );
  const unticked = await taskNow();
  // Stands in for the list that hands rows to the card. It uses `opened` from the next statement,
  // so it must not run before the card is open.
  const show = (row: Task) => opened.view.rerender({ ...opened.props, task: row });
  const opened = await openCard({ task: unticked, onUpdate: show });

  const { act } = await import('@testing-library/react');
  let sent: Promise<void>;
  // A synchronous `act` applies the tick without waiting for the server; the promise is kept
  // outside to be awaited later.
  act(() => {
    sent = opened.card().tick(step, true);
  });
  // A row read before the tick was stored arrives with the step still open, and must not wipe the
  // tick from the screen.
  show({ ...unticked, title: 'Собрать два щитка' });
  expect(opened.card().checklist).toEqual([{ ...step, done: true }]);

  await act(() => sent);
  // Once the request has ended the card shows the row alone: ticked if the server's answer brought
  // it, open again if it was refused.
  expect(opened.card().checklist).toEqual([{ ...step, done: stays }]);
  expect(opened.told).toEqual(told);
});
