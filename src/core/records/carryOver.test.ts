import { expect, test } from 'vitest';
import { carryOver } from './carryOver.ts';

const step = (id: string, text: string, done = false) => ({ id, text, done });
const [TRACE, LABELS, SHIELD] = [step('1', 'Замерить трассу'), step('2', 'Подписать группы'), step('3', 'Купить щит')];

test('steps that two people have ticked, added and taken out keep the changes of both', () => {
  const baseline = { steps: [TRACE, LABELS, SHIELD], people: ['petr'] };
  const typed = [{ ...TRACE, done: true }, { ...LABELS, text: 'Подписать линии' }, step('4', 'Убрать мусор')];
  const card = { steps: [TRACE, { ...LABELS, done: true }, SHIELD, step('5', 'Позвонить')], people: ['petr', 'olga'] };
  const edit = carryOver({ baseline, form: { steps: typed, people: ['ivan', 'petr'] } }, card, (stored) => stored);
  expect(edit).toEqual({
    baseline: card,
    form: {
      steps: [{ ...TRACE, done: true }, step('2', 'Подписать линии', true), step('5', 'Позвонить'), typed[2]],
      people: ['petr', 'olga', 'ivan'],
    },
  });
});
