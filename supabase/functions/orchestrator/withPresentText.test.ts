import { expect, test } from 'vitest';
import { mergedText } from './mergedText.ts';
import { withPresentText } from './withPresentText.ts';

const steps = [{ text: 'Проверить жилеты', done: true }, { text: 'Собрать аптечку' }];
const texts = new Map([
  ['trip', { held: { description: 'Краска серая, два слоя', checklist: steps }, lines: [], isTooLong: false }],
  ['prices', { held: { content: '<p>Заплыв 300 ₽. Весло — 50 ₽.</p>' }, lines: [], isTooLong: false }],
  ['feed', { held: { content: 'Буяну 4 кг овса в день, Зорьке 3 кг.' }, lines: [], isTooLong: false }],
  [
    'hire',
    { held: { content: 'Залог 2000 ₽ или паспорт. Прокат 500 ₽ в час, если x<a' }, lines: [], isTooLong: false },
  ],
  ['rules', { held: { content: '<p>Жилет обязателен.</p>' }, lines: [], isTooLong: false }],
]);

test.each<[said: string, edit: object, written: object]>([
  ['Впиши ещё рацию', { id: 'trip', checklist: [{ text: 'Рация' }] }, { checklist: [...steps, { text: 'Рация' }] }],
  ['Замени пункты на один: рация', { id: 'trip', checklist: [{ text: 'Рация' }] }, { checklist: [{ text: 'Рация' }] }],
  [
    'Аптечку собрали',
    { id: 'trip', checklist: [{ text: 'собрать аптечку', done: true }] },
    { checklist: [steps[0], { text: 'собрать аптечку', done: true }] },
  ],
  ['Краска в эллинге', { id: 'trip', description: 'В эллинге' }, { description: 'Краска серая, два слоя\nВ эллинге' }],
  ['Слоёв три', { id: 'trip', description: 'Краска серая, три слоя' }, { description: 'Краска серая, три слоя' }],
  [
    'Добавь: без алкоголя',
    { id: 'rules', content: 'Алкоголь < 0' },
    { content: '<p>Жилет обязателен.</p><p>Алкоголь &lt; 0</p>' },
  ],
  [
    'Весло теперь 70',
    { id: 'prices', content: '<p>Весло 70 ₽</p>' },
    { content: '<p>Заплыв 300 ₽. Весло — 70 ₽.</p>' },
  ],
  [
    'Буяну теперь 5 кг',
    { id: 'feed', content: 'Буяну 5 кг овса в день.' },
    { content: 'Буяну 5 кг овса в день, Зорьке 3 кг.' },
  ],
  [
    'Залог теперь 3000, прокат 600',
    { id: 'hire', content: 'Залог 3000. Прокат 600' },
    { content: 'Залог 3000 ₽ или паспорт. Прокат 600 ₽ в час, если x<a' },
  ],
])('«%s» keeps what is written there', (said, edit, written) => {
  const action = { type: 'UPDATE_TASK_DRAFT', payload: { ...edit } };
  expect(withPresentText(action, texts, said).payload).toEqual({ ...edit, ...written });
});

test('a long text is merged at once', () => {
  const long = 'ок '.repeat(7000);
  expect(mergedText(long, `${long}да`, false)).toContain('да');
});
