import { expect, test, vi } from 'vitest';
import { buildGenerateDocumentAction } from './documentAction.ts';

vi.useFakeTimers({ now: new Date('2026-03-05T12:00:00Z'), toFake: ['Date'] });

test.each([
  ['сделай пересменку за вчера в excel', { title: 'Пересменка 4 марта 2026', format: 'xlsx', handover: true }],
  ['скинь остатки склада pdf', { title: 'Остатки склада', format: 'pdf', deliver_say: 'Вот остатки склада.' }],
  ['сводка за вчера в пдф', { title: 'Аналитика 4 марта 2026', deliver_say: 'Готово.' }],
  ['excel, но не pdf', { format: 'pdf' }],
  ['напиши письмо '.repeat(20), { title: 'напиши письмо '.repeat(20).slice(0, 80) }],
])('«%s»', (message, payload) => expect(buildGenerateDocumentAction(message).payload).toMatchObject(payload));
