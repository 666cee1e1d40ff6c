/*
 * Renders the editor, types into it as a user would, and checks the list that the parent ends up
 * holding rather than anything inside the editor. A small stateful parent passes each change back
 * as props and leaves a copy in a module variable for the assertions.
 */
import { cleanup, render, screen } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, expect, test } from 'vitest';
import type { ChecklistItem } from '../../../core/tasks/taskTypes.ts';
import { ChecklistEditor } from './ChecklistEditor.tsx';

afterEach(cleanup);

/**
 * The list as of the last render of Form. Rendering Form again overwrites it, so a test doesn't
 * start from what the previous one left.
 */
let items: ChecklistItem[] = [];

function Form({ start = [] }: { start?: ChecklistItem[] }) {
  const [checklist, setChecklist] = useState(start);
  items = checklist;
  return <ChecklistEditor items={checklist} onChange={setChecklist} />;
}

const texts = () => items.map(({ text }) => text);

test('a step is part of the task from its first letter, and stands in the list once it is added', async () => {
  render(<Form />);
  const field = screen.getByRole<HTMLInputElement>('textbox');
  await userEvent.type(field, ' Замерить ');
  // The step is trimmed on its way out, though the field keeps its spaces. It has no checkbox yet,
  // because the editor leaves the step being typed out of its rows.
  expect(texts()).toEqual(['Замерить']);
  expect(screen.queryByRole('checkbox')).toBeNull();

  await userEvent.type(field, '{Enter}');
  expect([field.value, screen.getAllByRole('checkbox').length]).toEqual(['', 1]);
  await userEvent.type(field, 'Подписать');
  await userEvent.click(screen.getByRole('checkbox'));
  expect(items.map(({ text, done }) => [text, done])).toEqual([
    ['Замерить', true],
    ['Подписать', false],
  ]);
  // Clearing the field takes the second step back out of the list, and Enter on blanks adds
  // nothing.
  await userEvent.clear(field);
  await userEvent.type(field, '  {Enter}');
  expect(texts()).toEqual(['Замерить']);
});

test('a full list takes no further step', async () => {
  render(<Form start={Array.from({ length: 100 }, (_, index) => ({ id: `${index}`, text: 'Шаг', done: false }))} />);
  // 100 steps is exactly the limit, so neither the typing nor the Enter reaches the parent.
  await userEvent.type(screen.getByRole('textbox'), 'Ещё{Enter}');
  expect(items).toHaveLength(100);
});
