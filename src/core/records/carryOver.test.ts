/*
 * Plays two people editing the same card from a common baseline and checks the merged form. The
 * first case follows lists of steps and people, the table goes through single lines of materials
 * and also checks whether the form reports replacing somebody's change.
 */
import { expect, test } from 'vitest';
import { carryOver } from './carryOver.ts';

const step = (id: string, text: string, done = false) => ({ id, text, done });
const [TRACE, LABELS, SHIELD] = [step('1', 'Замерить трассу'), step('2', 'Подписать группы'), step('3', 'Купить щит')];

test('steps that two people have ticked, added and taken out keep the changes of both', () => {
  const baseline = { steps: [TRACE, LABELS, SHIELD], people: ['petr'] };
  // Here the first step was ticked, the second reworded, the third taken out and a fourth added.
  const typed = [{ ...TRACE, done: true }, { ...LABELS, text: 'Подписать линии' }, step('4', 'Убрать мусор')];
  const card = { steps: [TRACE, { ...LABELS, done: true }, SHIELD, step('5', 'Позвонить')], people: ['petr', 'olga'] };
  const edit = carryOver({ baseline, form: { steps: typed, people: ['ivan', 'petr'] } }, card, (stored) => stored);
  // The second step carries both changes, the new wording and the other person's tick. Entries
  // added here come after theirs.
  expect(edit).toEqual({
    baseline: card,
    form: {
      steps: [{ ...TRACE, done: true }, step('2', 'Подписать линии', true), step('5', 'Позвонить'), typed[2]],
      people: ['petr', 'olga', 'ivan'],
    },
  });
});

const line = (key: string, qty: number, target = 'Лесная') => ({ key, qty, target });

// The columns are what was typed, the other person's lines, the expected lines and whether
// something is replaced; the baseline is a quantity of 3.
test.each([
  ['changed apart in one line', [line('a', 6)], [line('a', 3, 'Садовая')], [line('a', 6, 'Садовая')], false],
  ['changed the same amount', [line('a', 6)], [line('a', 4)], [line('a', 6)], true],
  ['changed what was taken out', [line('a', 6)], [], [line('a', 6)], true],
  ['took out what was changed', [], [line('a', 4)], [], true],
  [
    'both added',
    [line('a', 3), line('b', 1)],
    [line('a', 3), line('c', 2)],
    [line('a', 3), line('c', 2), line('b', 1)],
    false,
  ],
])(
  'of materials that two people have %s, the form keeps what was typed and says what it replaces',
  (_, typed, theirs, lines, replaces) => {
    const edit = carryOver({ baseline: [line('a', 3)], form: { lines: typed } }, theirs, (stored) => ({
      lines: stored,
    }));
    expect(edit.form.lines).toEqual(lines);
    // The flag is absent when nothing is replaced, hence the comparison with true.
    expect(edit.replacesOthers === true).toBe(replaces);
  },
);
