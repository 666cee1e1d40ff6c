import { expect, test } from 'vitest';
import { readWorkspaceQuery } from './workspaceQuery.ts';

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
  expect(() => readWorkspaceQuery(payload)).toThrow(words);
});
