/*
 * Checks that unsupported questions are refused with a fitting message, and that listed answers
 * show times in the zone of the user. The listing tests build their query with
 * `readWorkspaceQuery`, so its defaults and checks take part in them too.
 */
import { expect, test } from 'vitest';
import { listAnswer } from './queryAnswer.ts';
import { readWorkspaceQuery } from './workspaceQuery.ts';

/**
 * All of May at +03:00, with the end excluded. In the last row below this period is valid in
 * itself, so the refusal comes from summing assets over a period.
 */
const MAY = { from: '2025-05-01T00:00:00+03:00', to: '2025-06-01T00:00:00+03:00' };

test.each([
  [{ limit: 5 }, 'не буду его молча игнорировать'],
  [{ status: 'open' }, 'Уточните статус'],
  [{ entity: 'assets', status: 'done' }, 'только для задач'],
  [{ entity: 'tasks', event_type: 'issued' }, 'только к журналу'],
  [{ entity: 'tasks', domain: 'money' }, 'деньги, склад или долги'],
  [{ entity: 'documents', operation: 'sum' }, 'подсчёт и список'],
  [{ entity: 'assets', date_field: 'due_date' }, 'по какой дате'],
  [{ from: '2025-05-01T00:00:00' }, 'с часовым поясом'],
  [{ from: MAY.to, to: MAY.to }, 'позже начала'],
  [{ entity: 'assets', operation: 'sum', ...MAY }, 'текущее состояние'],
])('%j is refused, not answered with a wrong number', (payload, words) => {
  // `toThrow` with a string looks for a part of the message, so each row gives only the words that
  // tell its refusal from the others.
  expect(() => readWorkspaceQuery(payload)).toThrow(words);
});

test('operations are listed as the user knows them', () => {
  const id = '7a1c9f0e-95b5-4a43-9d4e-6d1e6f7e2f10';
  // Vladivostok is ten hours ahead of UTC, so 22:30 on the 28th has to be shown as 08:30 on the
  // 29th.
  const issue = { asset_name: 'Мёд', event_type: 'issued', quantity_change: 2, created_at: '2026-12-28T22:30:00Z' };
  const { summary } = listAnswer(
    readWorkspaceQuery({ entity: 'inventory_events', operation: 'list' }),
    [{ ...issue, note: `task:${id}:${id} на ярмарку` }],
    { currency: 'RUB', rate: 1 },
    'Asia/Vladivostok',
  );
  expect(summary).toMatch(/• Мёд · Выдача: 2 · на ярмарку · 29\.12\.2026, 08:30$/);
});

test('what the service answers tells deadlines and bounds on the clock of the user, wherever it runs', () => {
  // Midnight of 3 January in Vladivostok, hence a bound that is told as a date without a time.
  const midnight = '2027-01-02T14:00:00Z';
  const { summary } = listAnswer(
    readWorkspaceQuery({ entity: 'tasks', operation: 'list', date_field: 'due_date', to: midnight }),
    [
      { title: 'Акт', due_date: '2026-12-31T23:30:00Z' },
      { title: 'Отчёт', due_date: '2027-01-01T00:00:00Z' },
    ],
    { currency: 'RUB', rate: 1 },
    'Asia/Vladivostok',
  );
  expect(summary).toContain('срок: начало — 03.01.2027 (конец не включён)');
  // 23:30 UTC on 31 December is 09:30 on 1 January for this user, in another day and year.
  expect(summary).toContain('• Акт · срок 01.01.2027 09:30\n• Отчёт · срок 01.01.2027');
});
