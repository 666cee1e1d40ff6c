/*
 * Drives the materials editor as a user would, by clicks and keys, and checks the lines it
 * reports. Form plays the parent: it keeps the lines in state, feeds them back, and copies them to
 * a module variable at each render. The tests read that variable through amounts() as pairs of
 * item and quantity, so they see what a parent would receive and not the editor's inner rows.
 */
import { cleanup, render, screen, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { useState } from 'react';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { ResourceLine } from '../../../core/tasks/materials/resourceLine.ts';
import { WorkspaceContext, type WorkspaceContextValue } from '../../../core/workspace/workspaceContext.ts';
import { MaterialLinesEditor } from './MaterialLinesEditor.tsx';

// The queries below look for Russian labels, so the language has to be set before anything is
// rendered.
beforeEach(() => localStorage.setItem('app_language', 'ru'));
// Markup left by one test would make getByRole in the next find several elements and throw.
afterEach(cleanup);

const item = (id: string, name: string, quantity: number) => ({
  id,
  name,
  quantity,
  min_quantity: null,
  unit: 'шт',
  sectionId: null,
});
/**
 * «Лампа» is also part of «Настольная лампа», so typing it tells an exact match from a partial
 * one; its quantity of 0 shows that an item out of stock can still be chosen.
 */
const STOCK = [item('cable', 'Кабель', 10), item('desk', 'Настольная лампа', 3), item('lamp', 'Лампа', 0)];
const LINE: ResourceLine = {
  qty: 2,
  assetName: 'Кабель',
  assetId: 'cable',
  op: 'issued',
  source: '',
  target: '',
  reason: '',
};

/**
 * Overwritten whenever Form renders, so each test sees its own lines once it has rendered.
 */
let reported: ResourceLine[] = [];

/**
 * The start lines count at the first render only; after that the state follows onChange. The fixed
 * resetKey keeps the editor's rows alive as the lines come back.
 */
function Form({ start, taken }: { start: ResourceLine[]; taken?: ReadonlyMap<string, number> }) {
  const [lines, setLines] = useState(start);
  reported = lines;
  return (
    <WorkspaceContext value={{ currentWorkspace: null } as WorkspaceContextValue}>
      <MaterialLinesEditor
        assets={STOCK}
        sections={[]}
        lines={lines}
        taken={taken}
        onChange={setLines}
        resetKey="task"
      />
    </WorkspaceContext>
  );
}

const amounts = () => reported.map(({ assetId, qty }) => [assetId, qty]);

// Both lines share an assetId, so a change has to find its row by the row's own key.
test('two lines of one item are changed and removed one at a time', async () => {
  render(<Form start={[LINE, { ...LINE, qty: 3 }]} />);
  // Index 1 is the second row, whose quantity goes from 3 to 4 while the first stays at 2.
  await userEvent.click(screen.getAllByRole('button', { name: 'Больше' })[1]);
  expect(amounts()).toEqual([
    ['cable', 2],
    ['cable', 4],
  ]);
  await userEvent.click(screen.getAllByRole('button', { name: 'Убрать' })[0]);
  expect(amounts()).toEqual([['cable', 4]]);
  await userEvent.click(screen.getByRole('button', { name: 'Убрать' }));
  expect(amounts()).toEqual([]);
  // With the last line gone the editor is not left bare: an empty row with a search field takes
  // its place.
  expect(screen.getByRole('combobox')).toHaveProperty('value', '');
});

test('an item is found by typing and taken by the keyboard, and a shortage shows at once', async () => {
  render(<Form start={[]} />);
  await userEvent.click(screen.getByRole('combobox'));
  // The pattern is case-sensitive, so the small letter in «Настольная лампа» keeps this to one
  // option.
  expect(screen.getByRole('option', { name: /Лампа/ }).textContent).toContain('0 (нет)');
  await userEvent.keyboard('каб');
  expect(screen.getAllByRole('option')).toHaveLength(1);
  await userEvent.keyboard('{Enter}');
  expect(amounts()).toEqual([['cable', 1]]);

  await userEvent.clear(screen.getByLabelText('Количество, шт'));
  await userEvent.type(screen.getByLabelText('Количество, шт'), '12');
  // Nothing was taken before, so all 12 are needed against 10 in stock.
  expect(screen.getByText('Дефицит: склад 10 (нужно 12)')).toBeTruthy();

  await userEvent.click(screen.getByRole('button', { name: 'Добавить' }));
  await userEvent.type(screen.getByRole('combobox'), 'лампа{Enter}');
  expect(amounts().at(-1)).toEqual(['lamp', 1]);
});

test('a name that is typed out counts without a tap on the list, and nothing goes without a word', async () => {
  render(<Form start={[]} />);
  await userEvent.type(screen.getByRole('combobox'), 'лампа');
  // No Enter was pressed: the click outside ends the naming, and the typed name is matched to its
  // item.
  await userEvent.click(document.body);
  expect(amounts()).toEqual([['lamp', 1]]);
  await userEvent.clear(screen.getByLabelText('Количество, шт'));
  // An emptied quantity is reported as 0; the line does not drop out.
  expect(amounts()).toEqual([['lamp', 0]]);

  await userEvent.click(screen.getByRole('button', { name: 'Лампа' }));
  await userEvent.clear(screen.getByRole('combobox'));
  await userEvent.click(document.body);
  // Leaving an emptied name brings back the former item together with its quantity of 0.
  expect(amounts()).toEqual([['lamp', 0]]);
  await userEvent.click(screen.getByRole('button', { name: 'Лампа' }));
  await userEvent.clear(screen.getByRole('combobox'));
  // Tab moves the focus into the quantity of the row just resolved. That quantity was still empty,
  // so typing 5 gives exactly 5.
  await userEvent.type(screen.getByRole('combobox'), 'Кабель{Tab}5');
  expect(amounts()).toEqual([['cable', 5]]);

  await userEvent.click(screen.getByRole('button', { name: 'Добавить' }));
  await userEvent.type(screen.getByRole('combobox'), 'Труба');
  await userEvent.click(document.body);
  // A name that matches nothing in stock is still reported, with null for its item.
  expect(amounts()).toEqual([
    ['cable', 5],
    [null, 1],
  ]);
});

test('what the task took before it was given again is not missing', async () => {
  render(<Form start={[{ ...LINE, qty: 12 }]} taken={new Map([['cable', 12]])} />);
  // 12 wanted less 12 taken leaves 0 to find, so a stock of 10 is enough.
  expect(screen.getByText('Склад: 10 шт')).toBeTruthy();
  await userEvent.clear(screen.getByLabelText('Количество, шт'));
  await userEvent.type(screen.getByLabelText('Количество, шт'), '25');
  // Now 25 less 12 leaves 13, and it is this rest that is shown as needed, not 25.
  expect(screen.getByText('Дефицит: склад 10 (нужно 13)')).toBeTruthy();
});

test('a tap on the name lets another item be chosen and loses nothing until then', async () => {
  render(<Form start={[LINE]} />);
  await userEvent.click(screen.getByRole('button', { name: 'Кабель' }));
  const field = screen.getByRole('combobox');
  expect(field).toHaveProperty('value', 'Кабель');
  // Opening the name for editing has reported nothing yet.
  expect(amounts()).toEqual([['cable', 2]]);
  await userEvent.clear(field);
  await userEvent.click(document.body);
  expect(amounts()).toEqual([['cable', 2]]);
  await userEvent.click(screen.getByRole('button', { name: 'Кабель' }));
  await userEvent.click(screen.getByRole('button', { name: 'Отмена' }));
  expect(amounts()).toEqual([['cable', 2]]);
  await userEvent.click(screen.getByRole('button', { name: 'Кабель' }));
  await userEvent.clear(screen.getByRole('combobox'));
  // The field was cleared so that the whole list is offered, not just the matches for «Кабель».
  await userEvent.click(within(screen.getByRole('listbox')).getByText('Лампа'));
  // Only the item changes; the quantity of 2 stays with the row.
  expect(amounts()).toEqual([['lamp', 2]]);
});
