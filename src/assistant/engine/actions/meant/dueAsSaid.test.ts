import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { asMeant } from './asMeant.ts';

const tasks = [{ id: 'books', title: 'Оформить медкнижки', status: 'todo', due_date: '2030-05-09T00:00:00+00:00' }];
const RECORDS = { assets: [], sections: [], tasks, people: [], earlier: '', timeZone: 'Europe/Moscow' };

beforeAll(() => void vi.useFakeTimers({ now: new Date('2030-05-01T09:00:00Z'), toFake: ['Date'] }));
afterAll(() => void vi.useRealTimers());

test.each([
  ['медкнижки начнём оформлять в 18:00, день тот же', '2030-05-01T15:00:00.000Z', '2030-05-09T15:00:00.000Z'],
  ['медкнижки на 11 мая, 10 мая врач не принимает', '2030-05-10', '2030-05-11'],
  ['медкнижки перенеси на час дня, у врача обед до двух', '2030-05-01T12:00:00.000Z', '2030-05-09T10:00:00.000Z'],
  ['медкнижки перенеси на 10 мая', '2030-05-10T06:00:00.000Z', '2030-05-10'],
])('«%s»: a deadline of %s is %s', (text, given, due_date) => {
  const action = { type: 'UPDATE_TASK_DRAFT', payload: { id: 'books', due_date: given } };
  expect(asMeant([action], { ...RECORDS, text, heard: text }).actions[0].payload.due_date).toBe(due_date);
});

test.each([
  ['на неделю', '2030-05-08T23:00:00+00:00', '2030-05-15T23:00:00.000Z'],
  ['на месяц', '2030-01-31T00:00:00+00:00', '2030-02-28'],
])('in Vladivostok, %s from %s is %s', (by, due_date, moved) => {
  const text = `медкнижки сдвинь ${by}`;
  const known = { ...RECORDS, tasks: [{ ...tasks[0], due_date }], text, heard: text, timeZone: 'Asia/Vladivostok' };
  const action = { type: 'UPDATE_TASK_DRAFT', payload: { id: 'books', due_date: '2030-05-16' } };
  expect(asMeant([action], known).actions[0].payload.due_date).toBe(moved);
});
