/*
 * Checks that a task sent twice, because the first answer never came, is stored once. It runs the
 * real hook against a test server: the first form sends and is unmounted while still waiting, then
 * a second form restores the draft and sends it again. The database rows and the collected toasts
 * show the result.
 */
import { createElement, type ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { signUp } from '../../../core/testing/accounts.ts';
import { createDevice } from '../../../core/testing/page.ts';
import { openServer } from '../../../core/testing/server.ts';
import type { ToastApi } from '../../../ui/toast/useToast.ts';
import type { NewTaskDialogProps } from './newTaskDialogProps.ts';

const server = await openServer();

test('a task whose page was closed before the answer waits in the form, and is made once', async () => {
  const { page } = await signUp(server, await createDevice(server));
  const { data: space } = await page.supabase.from('workspaces').select('id').single();
  const { renderHook, act } = await import('@testing-library/react');
  const { useNewTask } = await import('./useNewTask.ts');
  const { ToastContext } = await import('../../../ui/toast/useToast.ts');
  const told: string[] = [];
  // Success, error and warning all write to the same list, so an unexpected error would show up in
  // the final comparison too.
  const tell = (title: string) => void told.push(title);
  const toasts = { success: tell, error: tell, warning: tell } as unknown as ToastApi;
  const wrapper = ({ children }: { children: ReactNode }) =>
    page.wrapper({ children: createElement(ToastContext, { value: toasts }, children) });
  const props: NewTaskDialogProps = {
    open: true,
    onClose: vi.fn(),
    onCreated: vi.fn(),
    workspaceId: space!.id,
    peopleOptions: [],
    canAssign: true,
    tasks: [],
  };
  // The props object is shared by both forms, so they have the same workspace and therefore the
  // same draft.
  const openForm = () => renderHook(() => useNewTask(props, []), { wrapper });
  const titles = async () => (await server.database.query('select title from public.tasks')).rows;

  const first = openForm();
  act(() => first.result.current.change({ title: 'Заказать бетон' }));
  const send = globalThis.fetch;
  // The request really reaches the server, but its answer is replaced by a promise that never
  // settles, as if the page had closed in between.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    await send(...request);
    return new Promise(() => {});
  });
  // Must not be awaited: this create never finishes.
  act(() => void first.result.current.create());
  // The row has to exist before the page goes away, otherwise the second send would be the first
  // one to arrive and the test would prove nothing.
  await vi.waitFor(async () => expect(await titles()).toEqual([{ title: 'Заказать бетон' }]));
  vi.stubGlobal('fetch', send);
  first.unmount();

  const second = openForm();
  expect(second.result.current.restored).toMatchObject({ title: 'Заказать бетон' });
  await act(() => second.result.current.create());
  // One message only: the first form never got as far as telling anything.
  expect(told).toEqual(['Задача создана']);
  expect(await titles()).toEqual([{ title: 'Заказать бетон' }]);
});
