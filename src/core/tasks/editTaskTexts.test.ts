/*
 * Runs editTaskTexts on one fixed task, each case giving a story, an edit and the texts expected
 * after it.
 */
import { expect, test } from 'vitest';
import { editTaskTexts, type TaskTextEdit } from './editTaskTexts.ts';

/**
 * Step b is also the beginning of step c, so replacing «Раскроить» has to tell a whole step from a
 * passage; counted as passages, the two hits would make it missing.
 */
const task = {
  description: 'Код домофона 12',
  checklist: [
    { id: 'a', text: 'Снять мерки', done: true },
    { id: 'b', text: 'Раскроить', done: false },
    { id: 'c', text: 'Раскроить подклад', done: false },
  ],
};
/**
 * Flattens a result to the description, the steps in one string with "✓" before the done ones,
 * then each missing passage.
 */
const written = (edit: TaskTextEdit) => {
  const { description, checklist, missing } = editTaskTexts(task, edit);
  return [description, checklist.map(({ text, done }) => `${done ? '✓' : ''}${text}`).join(', '), ...missing];
};

test.each<[string, TaskTextEdit, string[]]>([
  [
    'something new stands behind what is there',
    { description: 'Звонить Оле', checklist: [{ text: 'Сшить' }] },
    ['Код домофона 12\nЗвонить Оле', '✓Снять мерки, Раскроить, Раскроить подклад, Сшить'],
  ],
  [
    'a step that is there changes its mark',
    { checklist: [{ text: 'раскроить', done: true }, { text: 'Снять мерки' }] },
    ['Код домофона 12', '✓Снять мерки, ✓Раскроить, Раскроить подклад'],
  ],
  [
    'a whole step is meant, though another one begins so',
    { replace: [{ old: 'Раскроить', new: 'Выкроить' }, { old: 'снять мерки' }] },
    ['Код домофона 12', 'Выкроить, Раскроить подклад'],
  ],
  [
    'a passage of the description',
    { replace: [{ old: '12', new: '34' }] },
    ['Код домофона 34', '✓Снять мерки, Раскроить, Раскроить подклад'],
  ],
  [
    'what stands nowhere',
    { replace: [{ old: 'Погладить' }] },
    ['Код домофона 12', '✓Снять мерки, Раскроить, Раскроить подклад', 'Погладить'],
  ],
])('%s', (_story, edit, texts) => expect(written(edit)).toEqual(texts));
