import { expect, test } from 'vitest';
import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { buildActionResult, buildRetryActions, classifyActionError, evaluateActionResult } from './actionResults.ts';

const ID = '6f9619ff-8b86-4011-b42d-00c04fc964ff';
const ran = (type: string, result: ProposedAction['result'], payload = {}): ProposedAction => ({
  type,
  payload,
  result,
});

test.each([
  [
    'a batch with failures',
    'UPDATE_ASSETS_BATCH',
    { succeeded: 2, failed: 1, errors: ['A'] },
    { ok: false, partial: true, error: 'A' },
  ],
  ['failures without words', 'UPDATE_ASSETS_BATCH', { failed: 2 }, { ok: false, error: 'не выполнено: 2' }],
  ['a task without a row', 'CREATE_TASK_DRAFT', { id: 'x' }, { ok: false, error: 'Запись не сохранилась.' }],
  ['a task in the queue', 'CREATE_TASK_DRAFT', { id: ID, offline: true }, { ok: true, queued: true }],
  ['an invitation, known by its code', 'CREATE_TEAM_INVITE', { id: 'AB12CD' }, { ok: true }],
  ['an edit that left nothing', 'UPDATE_TASK_DRAFT', null, { ok: true, queued: false }],
])('%s', (_, type, result, outcome) => expect(evaluateActionResult(ran(type, result))).toMatchObject(outcome));

test.each([
  ['Уточните раздел для поиска.', 'validation'],
  ['Failed to fetch', 'network'],
  ['violates row-level security', 'rls'],
  ['Раздел памяти убран.', 'unknown'],
  ['', null],
])('«%s» is %s', (text, code) => expect(classifyActionError(text)).toBe(code));

test('a stored result keeps what the run was marked with', () => {
  const marker = {
    target_workspace_id: 'w1',
    correlation_id: 'c1',
    started_at: '2026-03-09T07:00:00.000Z',
    source: 'confirm',
  };
  expect(buildActionResult({ previous: marker, ok: true, error: 'x', correlationId: null })).toMatchObject({
    ...marker,
    ok: true,
    error_code: null,
    finished_at: expect.any(String),
  });
});

test('a retry runs what failed, with the ids of the rows that it may have written', () => {
  const task = ran('CREATE_TASK_DRAFT', { id: ID });
  const receipt = ran('CREATE_INVENTORY_EVENT_DRAFT', null, {
    event_id: ID,
    _before: [ran('CREATE_ASSET_DRAFT', null)],
  });
  const outcomes = [
    { action: task, ok: true },
    { action: receipt, ok: false },
  ];
  const [retried, ...others] = buildRetryActions(outcomes);
  expect(retried).toMatchObject({ payload: receipt.payload, status: 'confirmed' });
  expect([retried.id?.startsWith('tmp-retry-'), others]).toEqual([true, []]);
});
