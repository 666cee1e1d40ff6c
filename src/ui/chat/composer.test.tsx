/*
 * Drives the composer through a real text field and two tools, to show that a tool can be reached
 * and run without a pointer once the field has the focus.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useRef } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { ChatComposer } from './ChatComposer.tsx';

afterEach(cleanup);

function Composer({ onFile }: { onFile: () => void }) {
  const field = useRef<HTMLTextAreaElement>(null);
  const tools = [
    { label: 'Фото', icon: null, onClick: () => {} },
    { label: 'Файл', icon: null, onClick: onFile },
  ];
  return (
    <ChatComposer inputRef={field} value="" onChange={() => {}} tools={tools} action={null}>
      <textarea ref={field} aria-label="Сообщение" />
    </ChatComposer>
  );
}

test('a file is attached with the keyboard alone', async () => {
  const onFile = vi.fn();
  render(<Composer onFile={onFile} />);
  await userEvent.click(screen.getByLabelText('Сообщение'));
  await userEvent.tab();
  // Enter opens the tools, and the second arrow press is expected to land on the second tool.
  await userEvent.keyboard('{Enter}{ArrowDown}{ArrowDown}{Enter}');
  expect(onFile).toHaveBeenCalledOnce();
  // Closing the panel must hand the focus back to its opener.
  expect(document.activeElement).toBe(screen.getByRole('button', { name: 'Вложения и действия' }));
});
