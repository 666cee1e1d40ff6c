/*
 * Runs the comment form against a test server and breaks the network in two ways: first no request
 * gets out, then requests arrive but their answers are lost. It follows one comment through both
 * failures to a successful send, then checks that an unfinished comment survives leaving the card.
 * The steps build on each other, so their order matters.
 */
import { createElement, type ReactNode } from 'react';
import { expect, test, vi } from 'vitest';
import { signUp } from '../../../core/testing/accounts.ts';
import { createDevice } from '../../../core/testing/page.ts';
import { openServer } from '../../../core/testing/server.ts';
import type { ToastApi } from '../../../ui/toast/useToast.ts';

const server = await openServer();

test('a comment without an answer comes back with its files, and is written once when it is sent again', async () => {
  const { page } = await signUp(server, await createDevice(server));
  const { data: space } = await page.supabase.from('workspaces').select('id').single();
  const { data: task } = await page.supabase
    .from('tasks')
    .insert({ workspace_id: space!.id, title: 'Крыша' })
    .select('id')
    .single();
  const { renderHook, act } = await import('@testing-library/react');
  const { ToastContext } = await import('../../../ui/toast/useToast.ts');
  const { COMMENT_ATTACHMENT_MAX_BYTES, useCommentForm } = await import('./useCommentForm.ts');
  const told: string[] = [];
  // Collects only the titles of error messages; the details passed with them are ignored.
  const toasts = { error: (title: string) => told.push(title) } as unknown as ToastApi;
  const wrapper = ({ children }: { children: ReactNode }) =>
    page.wrapper({ children: createElement(ToastContext, { value: toasts }, children) });
  const card = { entityType: 'task', entityId: task!.id, entityTitle: 'Крыша', workspaceId: space!.id };
  const onSent = vi.fn();
  const open = () => renderHook(() => useCommentForm(card, onSent), { wrapper });
  const { result, unmount } = open();
  const form = () => result.current;

  const file = (name: string, size: number) => new File([new Uint8Array(size)], name);
  const largest = file('план.bin', COMMENT_ATTACHMENT_MAX_BYTES);
  // One byte over the limit is refused, while the file of exactly the limit is kept.
  await act(() => form().attach([file('больше.bin', COMMENT_ATTACHMENT_MAX_BYTES + 1), largest]));
  expect(form().attachments.map(({ name }) => name)).toEqual(['план.bin']);
  // There is a file but no kind yet, and both are needed.
  expect(form().canSend).toBe(false);

  act(() => form().setKind('solution'));
  act(() => form().setText('Залатали'));
  const realFetch = globalThis.fetch;
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')));
  // The form empties itself before it waits for the answer, so the second text is typed into a
  // blank field. When the send fails, the old text is put in front of the new, joined by a line
  // break.
  await act(async () => {
    const sending = form().send();
    form().setText('и покрасили');
    await sending;
  });
  expect(form().text).toBe('Залатали\nи покрасили');
  expect(told).toEqual(['Файл слишком большой', 'Не удалось отправить комментарий']);

  // The server does the work, yet the form sees a failure and cannot tell it from the first one.
  vi.stubGlobal('fetch', async (input: string, init?: RequestInit) => {
    await realFetch(input, init);
    throw new TypeError('Failed to fetch');
  });
  await act(() => form().send());
  expect(onSent).not.toHaveBeenCalled();
  vi.stubGlobal('fetch', realFetch);
  // Nothing was changed since the lost answer, so the comment goes out under the same id and the
  // table ends up with one row, not two.
  await act(() => form().send());
  const { data: written } = await page.supabase.from('comments').select('content');
  expect(written).toEqual([{ content: 'Залатали\nи покрасили' }]);
  expect(onSent).toHaveBeenCalledWith(
    expect.objectContaining({ content: 'Залатали\nи покрасили', attachments: [expect.anything()] }),
  );
  // Text and files are cleared by a successful send, but the kind stays chosen for the next
  // comment.
  expect(form()).toMatchObject({ text: '', attachments: [], kind: 'solution' });
  act(() => form().setText('Проверить после дождя'));
  // Mounting the form anew must bring back the unsent text from the draft.
  unmount();
  expect(open().result.current).toMatchObject({ text: 'Проверить после дождя', kind: 'solution' });
  // Polled, because the note may be written only after the send has finished. One row is expected
  // in spite of the repeated sends.
  await vi.waitFor(async () => {
    const { data: notes } = await page.supabase.from('memory_events').select('title').eq('event_type', 'card_note');
    expect(notes).toEqual([{ title: 'Решение: Крыша' }]);
  });
});
