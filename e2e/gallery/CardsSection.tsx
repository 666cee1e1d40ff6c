/*
 * Shows a drawer, open from the first render, filled with card and control components on fixed
 * data. The constants give the people, their answers and the history, while name, due date and
 * quantity live in React state, so edits last only until the page reloads. Closing the drawer
 * changes nothing but `open`, and because the other states belong to the section, edited values
 * are still there when the button opens it again.
 */
import { useState } from 'react';
import { DorozAvatar } from '../../src/ui/avatar/DorozAvatar.tsx';
import { ActivityTimeline } from '../../src/ui/cards/ActivityTimeline.tsx';
import { AssigneeStatusRow } from '../../src/ui/cards/AssigneeStatusRow.tsx';
import { DetailDrawer } from '../../src/ui/cards/DetailDrawer.tsx';
import { Button } from '../../src/ui/controls/Button.tsx';
import { CompactDueDatePicker, DueDatePicker } from '../../src/ui/controls/DueDatePicker.tsx';
import { InlineAction } from '../../src/ui/controls/InlineAction.tsx';
import { InlineEdit } from '../../src/ui/controls/InlineEdit.tsx';
import { QuantityStepper } from '../../src/ui/controls/QuantityStepper.tsx';

/**
 * Keyed by user id: each `userId` in ANSWERS has its entry here, which is how a row gets its name.
 */
const FACES = new Map([
  ['a', { name: 'Анна Крылова', url: null }],
  ['p', { name: 'Пётр Соколов', url: null }],
  ['m', { name: 'Марина Орлова', url: null }],
  ['s', { name: 'Сергей Лебедев', url: null }],
]);
/**
 * One row for each case: accepted and done with a note, accepted without an outcome, pending, and
 * declined.
 */
const ANSWERS = [
  { userId: 'a', status: 'accepted', outcome: 'done', outcomeNote: 'Всё на месте', outcomeAt: null },
  { userId: 'p', status: 'accepted', outcome: null, outcomeNote: '', outcomeAt: null },
  { userId: 'm', status: 'pending', outcome: null, outcomeNote: '', outcomeAt: null },
  { userId: 's', status: 'declined', outcome: null, outcomeNote: '', outcomeAt: null },
] as const;

/**
 * Newest first: `6 - index` gives the 26th, 25th and 24th of December. The template has room for
 * one digit, so an eighth entry would yield `2-1` and no valid date.
 */
const HISTORY = [
  { action: 'updated', details: { field: 'status', old_value: 'in_progress', new_value: 'review' } },
  { action: 'updated', details: { due_date: '2026-12-29T13:00:00.000Z', assignee_name: 'Пётр Соколов' } },
  { action: 'created', details: null },
].map((entry, index) => ({
  ...entry,
  id: String(index),
  entity_type: 'task',
  entity_id: 't',
  title: 'Отгрузить столешницы',
  author_name: 'Анна Крылова',
  created_at: `2026-12-2${6 - index}T11:02:00Z`,
}));

export function DrawerSection() {
  const [open, setOpen] = useState(true);
  const [name, setName] = useState('Отгрузить столешницы на объект «Лесная, 8»');
  // Both date pickers write here, but only the first reads it. A date chosen in the compact one
  // therefore shows up in the first, and the compact one keeps its fixed value.
  const [due, setDue] = useState('2026-12-29T13:00:00.000Z');
  const [quantity, setQuantity] = useState('3');
  return (
    <div className="p-4">
      <Button onClick={() => setOpen(true)}>Открыть</Button>
      <DetailDrawer
        open={open}
        onClose={() => setOpen(false)}
        title="Задача"
        footer={<Button className="w-full">Сохранить</Button>}
      >
        <div className="flex flex-col gap-4">
          <InlineEdit prominent label="Название" value={name} onSave={setName} />
          <AssigneeStatusRow rows={ANSWERS} faces={FACES} />
          <DueDatePicker value={due} onChange={setDue} />
          <CompactDueDatePicker value="" onChange={setDue} />
          <QuantityStepper unit="мешок" value={quantity} onChange={setQuantity} />
          <InlineEdit label="Адрес" value="Лесная, 8" onSave={() => {}} />
          <div className="flex flex-wrap items-center gap-3">
            <InlineAction actionText="Подтвердить" onAction={() => new Promise((done) => setTimeout(done, 1500))} />
            <InlineAction actionText="Принять" status="loading" onAction={() => {}} />
            <InlineAction actionText="Удалить" tone="danger" onAction={() => {}} />
            <DorozAvatar online />
          </div>
          <ActivityTimeline entries={HISTORY} />
        </div>
      </DetailDrawer>
    </div>
  );
}
