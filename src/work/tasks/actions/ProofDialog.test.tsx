/*
 * Checks that a file whose upload failed stays in the dialog and can be sent again from there.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ProofDialog } from './ProofDialog.tsx';

// The test finds its controls by their Russian labels, so the language is set before rendering.
beforeEach(() => localStorage.setItem('app_language', 'ru'));
afterEach(cleanup);

test('a photo that could not be sent is sent again without being taken anew', async () => {
  // The mock counts its own calls, the current one included: the first gives 1 > 1, a failure, and
  // the second 2 > 1, a success.
  const onFile = vi.fn(async () => onFile.mock.calls.length > 1);
  render(<ProofDialog open title="Доказательство" description="" onClose={() => {}} onFile={onFile} />);
  const photo = new File(['x'], 'щиток.jpg', { type: 'image/jpeg' });
  await userEvent.upload(screen.getByLabelText('Снять фото'), photo);
  await userEvent.click(await screen.findByRole('button', { name: 'Отправить ещё раз: щиток.jpg' }));
  expect(onFile.mock.calls).toEqual([[photo], [photo]]);
  expect(await screen.findByLabelText('Снять фото')).toBeTruthy();
  expect(screen.queryByRole('button', { name: /ещё раз/ })).toBeNull();
});
