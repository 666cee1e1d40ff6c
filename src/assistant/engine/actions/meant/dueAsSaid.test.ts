/*
 * Checks through `asMeant` how a due date sent by the model is corrected by the user's words:
 * which day and hour hold, and when the date already recorded wins. The cases share one whole-day
 * task due on 9 May 2030 and a clock stopped at noon in Moscow on Wednesday, 1 May, so relative
 * words have fixed answers. Each test adds its own text, and some replace the task or the time
 * zone.
 */
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { asMeant } from './asMeant.ts';

const tasks = [{ id: 'books', title: 'Оформить медкнижки', status: 'todo', due_date: '2030-05-09T00:00:00+00:00' }];
const RECORDS = { assets: [], sections: [], tasks, people: [], earlier: '', timeZone: 'Europe/Moscow' };

// Only `Date` is faked, so real timers keep running.
beforeAll(() => void vi.useFakeTimers({ now: new Date('2030-05-01T09:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

// Each row holds the words, the date sent and the date expected. Moscow is three hours ahead of
// UTC: «час дня» is 13:00 there, so 10:00Z, on the 9th that the task already has. «На неделю
// назад» counts from the due date, 9 − 7 = 2 May, while «неделю назад решили» moves nothing and
// only the 2 days count.
test.each([
  ['медкнижки начнём оформлять в 18:00, день тот же', '2030-05-01T15:00:00.000Z', '2030-05-09T15:00:00.000Z'],
  ['медкнижки на 11 мая, 10 мая врач не принимает', '2030-05-10', '2030-05-11'],
  ['медкнижки перенеси на час дня, у врача обед до двух', '2030-05-01T12:00:00.000Z', '2030-05-09T10:00:00.000Z'],
  ['медкнижки перенеси на 10 мая', '2030-05-10T06:00:00.000Z', '2030-05-10'],
  ['медкнижки до конца недели', '2030-05-05', '2030-05-05'],
  ['медкнижки отложи до июня', '2030-06-01', '2030-06-01'],
  ['медкнижки на следующей неделе', '2030-05-07', '2030-05-07'],
  ['медкнижки на 12 число', '2030-05-12', '2030-05-12'],
  ['медкнижки сдвинь на неделю назад', '2030-05-02', '2030-05-02'],
  ['неделю назад решили, медкнижки сдвинь на 2 дня', '2030-05-11', '2030-05-11'],
])('«%s»: a deadline of %s is %s', (text, given, due_date) => {
  const action = { type: 'UPDATE_TASK_DRAFT', payload: { id: 'books', due_date: given } };
  // The whole action is compared, so a correction that added `_hint` or `_to_confirm` would fail
  // here.
  expect(asMeant([action], { ...RECORDS, text, heard: text }).actions).toEqual([
    { ...action, payload: { id: 'books', due_date } },
  ]);
});

// Vladivostok is ten hours ahead: 23:00Z on the 8th is 9:00 on the 9th there, so a week later is
// 9:00 on the 16th, written as 23:00Z on the 15th. A month from 31 January stops at 28 February
// and doesn't run over into March.
test.each([
  ['на неделю', '2030-05-08T23:00:00+00:00', '2030-05-16', '2030-05-15T23:00:00.000Z'],
  ['на 16.05', '2030-05-08T23:00:00+00:00', '2030-05-16', '2030-05-15T23:00:00.000Z'],
  ['на полчаса', '2030-05-08T23:00:00+00:00', '2030-05-08T23:30:00.000Z', '2030-05-08T23:30:00.000Z'],
  ['на месяц', '2030-01-31T00:00:00+00:00', '2030-03-03', '2030-02-28'],
])('in Vladivostok, «сдвинь %s» from %s, given as %s, is %s', (by, present, given, due_date) => {
  const text = `медкнижки сдвинь ${by}`;
  const known = { ...RECORDS, tasks: [{ ...tasks[0], due_date: present }], timeZone: 'Asia/Vladivostok' };
  const action = { type: 'UPDATE_TASK_DRAFT', payload: { id: 'books', due_date: given } };
  expect(asMeant([action], { ...known, text, heard: text }).actions[0].payload.due_date).toBe(due_date);
});

test('an hour belongs to the work that it is said of', () => {
  const text = 'завтра Пете отвезти стулья в кафе, а мне в 19 забрать Дашу с танцев';
  const due_date = '2030-05-02T16:00:00.000Z';
  const sent = ['Отвезти стулья в кафе', 'Забрать Дашу с танцев'].map((title) => ({ title, due_date }));
  const { actions } = asMeant(
    sent.map((payload) => ({ type: 'CREATE_TASK_DRAFT', payload })),
    { ...RECORDS, text, heard: text },
  );
  // 16:00Z is 19:00 in Moscow. The chairs lose that hour and keep the bare day.
  expect(actions.map(({ payload }) => payload.due_date)).toEqual(['2030-05-02', due_date]);
});

test('«послезавтра» is a day, also of a task that comes after something', () => {
  const text = 'уборку сдвинь на послезавтра';
  const task = { ...tasks[0], title: 'Уборка после ремонта' };
  const action = { type: 'UPDATE_TASK_DRAFT', payload: { id: 'books', due_date: '2030-05-03' } };
  expect(asMeant([action], { ...RECORDS, tasks: [task], text, heard: text }).actions).toEqual([action]);
});

test('a day that nobody has named stays as it was', () => {
  const text = 'медкнижкам подними приоритет до высокого';
  const payload = { id: 'books', priority: 'high', due_date: '2030-05-01' };
  const { actions } = asMeant([{ type: 'UPDATE_TASK_DRAFT', payload }], { ...RECORDS, text, heard: text });
  // The recorded day is put back in place of the one sent, and the priority passes untouched.
  expect(actions[0].payload).toEqual({ id: 'books', priority: 'high', due_date: '2030-05-09' });
});

// «1.6» could be read as 1 June, yet an edit sent without a due date must not gain one.
test('a number in what is written down is no day', () => {
  const payload = { id: 'books', description: 'Двигатель 1.6' };
  const known = { ...RECORDS, text: 'в задачу про медкнижки допиши: двигатель 1.6' };
  expect(asMeant([{ type: 'UPDATE_TASK_DRAFT', payload }], known).actions[0].payload).toEqual(payload);
});
