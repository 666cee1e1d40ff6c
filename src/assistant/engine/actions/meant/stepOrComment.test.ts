/*
 * Pins down how one proposed call is turned into what the user's words say: a new step, a tick, a
 * comment, a due date, or the call just as it came. A table of messages runs through `asMeant`
 * against the same three tasks, and a row passes only if exactly the expected call comes out, with
 * no hint beside it. The last test is looser and asks only that nothing comes out without a mark
 * for confirmation.
 */
import { expect, test } from 'vitest';
import { asMeant } from './asMeant.ts';

const EDIT = 'UPDATE_TASK_DRAFT';
const COMMENT = 'ADD_TASK_COMMENT';
const TASK = 'CREATE_TASK_DRAFT';

/**
 * No step has `done`, so they all count as open. The sizes matter: `path` can have one step ticked
 * while others stay open, `basket` has a single step, and `vine` has none, so nothing said of it
 * can tick anything.
 */
const tasks = [
  { id: 'path', title: 'Отремонтировать дорожку', steps: ['Купить клей', 'Снять кант', 'Приклеить'] },
  { id: 'basket', title: 'Собрать корзину для Ивлевых', steps: ['Выстелить сеном'] },
  { id: 'vine', title: 'Обрезать виноград', steps: [] },
].map(({ steps, ...task }) => ({ ...task, status: 'todo', steps: steps.map((text) => ({ text })) }));

/**
 * `RECORDS` is declared below this function, which works because it is read only when a test calls
 * it, after the module has been evaluated.
 */
const meantBy = (text: string, type: string, payload: Record<string, unknown>) =>
  asMeant([{ type, payload }], { ...RECORDS, text, heard: text });
const RECORDS = { earlier: '', assets: [], sections: [], tasks, people: [], documents: [], timeZone: 'Europe/Moscow' };

/**
 * New steps are expected without `done`. A result with `done: false` would fail, since `toEqual`
 * overlooks only keys that are undefined.
 */
const steps = (...texts: string[]) => texts.map((text) => ({ text }));
const ticked = (text: string) => [{ text, done: true }];

// Several rows differ in one point only: «Клей купили» ticks a step when the repair is merely
// moved to another day, but the task stays `done` when «дорожка отремонтирована» follows.
test.each<[text: string, type: string, payload: Record<string, unknown>, meant: [type: string, payload: object]]>([
  [
    'К винограду пункт: наточить секатор',
    EDIT,
    { id: 'vine', description: 'Добавить пункт: наточить секатор' },
    [EDIT, { id: 'vine', checklist: steps('Наточить секатор') }],
  ],
  [
    'Корзина Ивлевых: ещё один пункт, вложить открытку',
    TASK,
    { title: 'Вложить открытку в корзину Ивлевых' },
    [EDIT, { id: 'basket', checklist: steps('Вложить открытку') }],
  ],
  [
    'Клей купили, ремонт дорожки сдвинь на 11 января',
    EDIT,
    { id: 'path', status: 'done', due_date: '2027-01-11' },
    [EDIT, { id: 'path', due_date: '2027-01-11', checklist: ticked('Купить клей') }],
  ],
  [
    'Кант сняли, поставь галочку',
    COMMENT,
    { id: 'path', content: 'Кант снят' },
    [EDIT, { id: 'path', checklist: ticked('Снять кант') }],
  ],
  ['Дорожка готова, кант сняли', EDIT, { id: 'path', status: 'done' }, [EDIT, { id: 'path', status: 'done' }]],
  [
    'Прокомментируй виноград: почки набухли',
    EDIT,
    { id: 'vine', description: 'Почки набухли' },
    [COMMENT, { id: 'vine', content: 'Почки набухли' }],
  ],
  [
    'Не комментарием, а в описание винограда: почки набухли',
    EDIT,
    { id: 'vine', description: 'Почки набухли' },
    [EDIT, { id: 'vine', description: 'Почки набухли' }],
  ],
  [
    'Клей купили, и дорожка отремонтирована',
    EDIT,
    { id: 'path', status: 'done' },
    [EDIT, { id: 'path', status: 'done' }],
  ],
  [
    'Отметь в дорожке, что клей купили дороже',
    COMMENT,
    { id: 'path', content: 'Клей купили дороже' },
    [COMMENT, { id: 'path', content: 'Клей купили дороже' }],
  ],
  [
    'К винограду запиши: пункт проката секаторов закрыт',
    EDIT,
    { id: 'vine', description: 'Пункт проката закрыт' },
    [EDIT, { id: 'vine', description: 'Пункт проката закрыт' }],
  ],
  [
    'Виноград 11 января не обрежем',
    COMMENT,
    { id: 'vine', content: '11 января не обрежем' },
    [COMMENT, { id: 'vine', content: '11 января не обрежем' }],
  ],
  [
    'Виноград будем обрезать 11 января',
    COMMENT,
    { id: 'vine', content: 'Будем обрезать 11 января' },
    [EDIT, { id: 'vine', due_date: expect.stringContaining('-01-11') }],
  ],
  [
    'Виноград обрежем 11 января',
    EDIT,
    { id: 'vine', description: 'Обрежем 11 января' },
    [EDIT, { id: 'vine', due_date: expect.stringContaining('-01-11') }],
  ],
  [
    'Задача купить сено в корзину, пунктами луговое и мягкое',
    TASK,
    { title: 'Купить сено в корзину', checklist: steps('Луговое', 'Мягкое') },
    [TASK, { title: 'Купить сено в корзину', checklist: steps('Луговое', 'Мягкое') }],
  ],
  [
    'Виноград сосед заберёт 11 января',
    COMMENT,
    { id: 'vine', content: 'Сосед заберёт 11 января' },
    [COMMENT, { id: 'vine', content: 'Сосед заберёт 11 января' }],
  ],
  [
    'Съездить в пункт проката',
    TASK,
    { title: 'Съездить в пункт проката' },
    [TASK, { title: 'Съездить в пункт проката' }],
  ],
])('«%s», sent as %s, is what the words say', (text, type, payload, meant) => {
  const { actions, hints } = meantBy(text, type, payload);
  // Hints are spread into the same array as the calls, so a stray hint or a second call fails the
  // row just as a wrong payload does.
  expect([...actions.map((action) => [action.type, action.payload]), ...hints]).toEqual([meant]);
});

test('a task that is called as a new one lends its name to no step', () => {
  const { actions } = meantBy('В корзину для Ивлевых добавь пункт открытка', TASK, { title: 'Корзина для Ивлевых' });
  // An empty list passes too, and so do calls that wait for confirmation.
  expect(actions.filter(({ payload }) => !payload._to_confirm)).toEqual([]);
});
