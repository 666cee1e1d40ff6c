import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { startTestServer } from '../../../server/testing/testServer.ts';
import { sanitizeAssistantReply } from '../../../src/assistant/engine/actions/sanitizeReply.ts';
import { dataOf, makeTeam, type Person, signUp } from '../../tests/people.ts';
import { ask, chatRequest } from './testing/askAssistant.ts';

const server = await startTestServer();
afterAll(() => server.close());

let anna: Person;
let boris: Person;
let team: string;
let drill: string;

beforeAll(async () => {
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
  team = await makeTeam(anna, boris);
  const shelf = randomUUID();
  await dataOf(anna.client.from('asset_sections').insert({ id: shelf, workspace_id: team, name: 'Склад' }).select());
  drill = randomUUID();
  const items = [
    { id: drill, name: 'Дрель', section_id: shelf, quantity: 5 },
    { id: randomUUID(), name: 'Кабель ВВГ', section_id: shelf, quantity: 5 },
    { id: randomUUID(), name: 'Кабель UTP', section_id: shelf, quantity: 5 },
    { id: randomUUID(), name: 'Касса', category: 'Касса', unit: '₽', quantity: 1000 },
  ].map((item) => ({ section_id: null, category: '', unit: 'шт', ...item, workspace_id: team }));
  await dataOf(anna.client.from('assets').insert(items).select());
});

const said = async (person: Person, message: string, more = {}) => {
  const { status, answer } = await ask(server, person, chatRequest({ message, workspace_id: team, ...more }));
  expect(status).toBe(200);
  return answer;
};

describe('without a language model', () => {
  test.each([
    ['создай задачу: купить цемент', 'CREATE_TASK_DRAFT', { title: 'Купить цемент' }],
    [
      'выдай 2 дрели Борису',
      'CREATE_INVENTORY_EVENT_DRAFT',
      { quantity_change: 2, source_location: 'Склад', target_location: 'Борису' },
    ],
    ['внеси 500 руб на кассу', 'CREATE_INVENTORY_EVENT_DRAFT', { quantity_change: 500, event_type: 'received' }],
  ])('%s', async (text, type, payload) => {
    const { proposed_actions, mode } = await said(anna, text);
    expect(proposed_actions).toEqual([expect.objectContaining({ type, payload: expect.objectContaining(payload) })]);
    expect(proposed_actions[0]).not.toHaveProperty('id');
    expect(mode).toBe('team_assistant');
  });
});
