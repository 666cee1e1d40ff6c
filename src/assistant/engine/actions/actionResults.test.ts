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

test('a retry runs what failed and what waited for it, never what succeeded', () => {
  const task = ran('CREATE_TASK_DRAFT', { id: ID });
  const item = ran('CREATE_ASSET_DRAFT', null, { id: ID, name: 'Дрель' });
  const waiting = ran('CREATE_INVENTORY_EVENT_DRAFT', null, { asset_id: ID, _depends_on_asset_id: ID });
  const other = ran('CREATE_INVENTORY_EVENT_DRAFT', null, { asset_id: 'a1', asset_ref: 'x' });
  const outcomes = [
    { action: task, ok: true },
    { action: item, ok: false },
    { action: other, ok: false },
  ];
  const retried = buildRetryActions([task, item, waiting, other], outcomes);
  expect(retried.map(({ payload }) => payload)).toEqual([item.payload, waiting.payload, { asset_id: 'a1' }]);
  expect(retried.every(({ id, status }) => id?.startsWith('tmp-retry-') && status === 'confirmed')).toBe(true);
  expect(buildRetryActions([task], [outcomes[0]])).toEqual([]);
});
