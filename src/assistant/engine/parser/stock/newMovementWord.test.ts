import { expect, test, vi } from 'vitest';
import { modifiersFromText } from '../../../../reports/modifiers/fromText.ts';
import { isPeriodReportRequest } from '../../../../reports/requests/fileRequests.ts';
import { isStockQuestion } from '../../../../reports/requests/stockRequests.ts';
import { replyClaimsWrite } from '../../actions/replyChecks.ts';
import { ownOrders } from '../../advice/ownOrders.ts';
import { goodsTold } from '../../orchestrator/saidWays.ts';
import { SHOP } from '../../testing/shop.ts';
import { parseLocalIntent } from '../parseLocalIntent.ts';

vi.mock('../../../../core/warehouse/movementTable.ts', async (original) => {
  const table = await original<typeof import('../../../../core/warehouse/movementTable.ts')>();
  const word = { type: 'written_off', order: 'отсыпь', infinitive: 'отсыпать', told: 'отсыпал[аи]?', noun: 'отсыпка' };
  return { ...table, MOVEMENT_WORDS: [...table.MOVEMENT_WORDS, word] };
});

/** «Отсыпь» stands in no other list. */
test('Whoever adds a verb to the table need look nowhere else', () => {
  const [issue] = SHOP.events;
  const events = [issue, { ...issue, id: 'e2', event_type: 'written_off' }];
  const booked = (text: string) => parseLocalIntent(text, { ...SHOP, events })?.actions.map(({ payload }) => payload);
  const movement = { event_type: 'written_off', quantity_change: 2, asset_id: 'a4' };
  expect(booked('отсыпь 2 дрели со склада, брак')).toMatchObject([movement]);
  expect(booked('отсыпали 2 дрели со склада, брак')).toMatchObject([movement]);
  expect(isStockQuestion('что отсыпали вчера')).toBe(true);
  expect(isPeriodReportRequest('отсыпки за неделю в excel')).toBe(true);
  expect(modifiersFromText('отсыпки за неделю в excel')).toMatchObject({ eventTypes: ['written_off'] });
  expect(ownOrders('Отсыпала дрель', SHOP).goods[0]).toMatch(/^спиши 1 шт Дрель/);
  expect(goodsTold('Отсыпали 2 дрели')).toContain('written_off');
  expect(replyClaimsWrite('Отсыпала 2 дрели.')).toBe(true);
  expect(booked('исправь последнюю отсыпку: 5')).toMatchObject([{ id: 'e2', quantity_change: 5 }]);
});
