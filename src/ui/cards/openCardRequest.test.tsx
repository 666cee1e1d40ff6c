import { act, cleanup, render, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { peekPendingTaskOpen, requestOpenTask, takePendingTaskOpen } from '../../core/navigation/openRequests.ts';
import type { Task } from '../../core/tasks/taskTypes.ts';
import { WorkspaceContext } from '../../core/workspace/workspaceContext.ts';
import { ToastProvider } from '../toast/ToastProvider.tsx';
import { readCard } from './readCard.ts';
import { useOpenCardRequest } from './useOpenCardRequest.ts';

vi.mock('./readCard.ts', () => ({ readCard: vi.fn() }));
const onOpen = vi.fn();
const read = vi.mocked(readCard);
const taskIn = (id: string, workspace_id: string) => ({ id, workspace_id }) as Task;

// The pending request and the mock's behaviour outlive a test, so both are reset here. The
// language is fixed because the messages are compared in Russian.
beforeEach(() => {
  localStorage.setItem('app_language', 'ru');
  takePendingTaskOpen();
  vi.clearAllMocks();
  // The answer echoes the space it was asked for, so `opened` reveals where the hook looked.
  read.mockImplementation(async (_, id, workspaceId) => taskIn(id, workspaceId));
});
afterEach(cleanup);

function Spaces({ children }: { children: ReactNode }) {
  const [id, setId] = useState('home');
  const workspaces = [{ id: 'home' }, { id: 'shop' }] as never[];
  const value = {
    workspaces,
    currentWorkspace: { id },
    loading: false,
    setWorkspace: setId,
  } as never;
  return (
    <ToastProvider>
      <WorkspaceContext value={value}>{children}</WorkspaceContext>
    </ToastProvider>
  );
}

function Tab({ active = true }: { active?: boolean }) {
  useOpenCardRequest('task', active, [], onOpen);
  return null;
}

/**
 * Mounts the tab and returns a function that shows or hides it. The asynchronous `act` lets reads
 * that are already answered settle before the test goes on.
 */
const showTab = (active = true) => {
  const { rerender } = render(<Tab active={active} />, { wrapper: Spaces });
  return (isActive: boolean) => act(async () => rerender(<Tab active={isActive} />));
};
const ask = (id: string, workspaceId?: string) => act(async () => requestOpenTask({ id, workspaceId }));
const opened = () => onOpen.mock.calls.map(([row]) => `${row.workspace_id}/${row.id}`);

// The request outlasts the hidden tab and is used up once the card opens.
test('a request waits until its tab is shown', async () => {
  const show = showTab(false);
  await ask('t1');
  expect(opened()).toEqual([]);
  await show(true);
  expect(opened()).toEqual(['home/t1']);
  expect(peekPendingTaskOpen()).toBeNull();
});

// The user begins in 'home', so the hook has to reach into the other space.
test('a card of another space is opened there', async () => {
  showTab();
  await ask('t1', 'shop');
  expect(opened()).toEqual(['shop/t1']);
});

// The answers are kept in order of reading: 0 belongs to 'old', 1 to the first read of 'new', and
// 2 to the read repeated when the tab is shown again. Answer 0 is dropped because a newer request
// came, answer 1 because the tab was hidden by then, and only answer 2 opens a card.
test('only the newest of two requests opens, and one cut short is finished later', async () => {
  const answers: Array<() => void> = [];
  read.mockImplementation(
    (_, id, workspaceId) => new Promise((done) => answers.push(() => done(taskIn(id, workspaceId)))),
  );
  const show = showTab();
  await ask('old');
  await ask('new');
  await act(async () => answers[0]!());
  expect(opened()).toEqual([]);

  await show(false);
  await act(async () => answers[1]!());
  expect(opened()).toEqual([]);
  await show(true);
  await act(async () => answers[2]!());
  expect(opened()).toEqual(['home/new']);
});

// A missing card and a failed read differ in their message, but both end the request: nothing
// opens and nothing stays pending, so the alert doesn't come back by itself.
test.each([
  ['a deleted card', 'home', async () => null, 'Карточка не найдена'],
  ['a space that the user has left', 'gone', async () => null, 'Карточка не найдена'],
  ['no connection', 'home', () => Promise.reject(new Error('Проверьте соединение')), 'Не удалось открыть карточку'],
])('%s is said', async (_, workspaceId, answer, text) => {
  read.mockImplementation(answer);
  showTab();
  await ask('t1', workspaceId);
  expect(screen.getByRole('alert').textContent).toContain(text);
  expect([opened(), peekPendingTaskOpen()]).toEqual([[], null]);
});
