/*
 * Runs correction phrases against three recent movements, asking both which movement is meant and
 * which fields change, and then asks that a plain order give a single draft. The two halves of a
 * correction are separate calls that share nothing but the text.
 */
import { expect, test } from 'vitest';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { draftEventActionsFromText } from './eventDraft.ts';
import { eventEditFromText, pickEventToEdit } from './eventEdit.ts';

const event = (
  id: string,
  event_type: string,
  quantity_change: number,
  asset_name: string,
  source_location: string,
  target_location: string,
) => ({ id, event_type, quantity_change, asset_name, source_location, target_location, note: '' }) as InventoryEvent;

/**
 * Order matters: the newest comes first, so «последнюю операцию» lands on e1. The rows carry no
 * user_id and no speaker is passed, so they all count as the speaker's own.
 */
const RECENT = [
  event('e1', 'issued', 2, 'Дрон Mavic', 'Склад', 'Иванов'),
  event('e2', 'received', 10, 'АКБ', 'Поставщик', 'Склад'),
  event('e3', 'issued', 4, 'АКБ', 'Склад', 'Петров'),
];

test.each([
  ['исправь последнюю операцию', 'e1', {}],
  ['поправь выдачу акб: 5 шт', 'e3', { note: 'акб: 5 шт' }],
  ['в этой операции не то количество: 3', 'e1', { quantity_change: 3 }],
  ['поправь операцию: выдали не тому', undefined, { note: 'выдали не тому' }],
  ['исправь приход, количество 10 000', 'e2', { quantity_change: 10_000 }],
  ['исправь приход: гвозди 100 мм на 15 штук', 'e2', { quantity_change: 15 }],
  ['измени приход на 12 и цену на 90', 'e2', { note: 'на 12 и цену на 90' }],
  ['поменяй сумму с 100 рублей на 250 в приходе', 'e2', { quantity_change: 250 }],
])('«%s» corrects %s', (text, id, changes) => {
  // Null becomes undefined through `?.`, which is how a row says that no movement is clear enough:
  // «выдали не тому» fits none of the three better than another.
  expect(pickEventToEdit(RECENT, text)?.id).toBe(id);
  expect(eventEditFromText(text)).toEqual(changes);
});

test('the text alone makes one movement', () => {
  const note = 'выдай 2 акб со склада на Иванова.';
  const [action, ...more] = draftEventActionsFromText(note, RECENT);
  expect(more).toEqual([]);
  expect(action).toMatchObject({
    type: 'CREATE_INVENTORY_EVENT_DRAFT',
    payload: {
      event_type: 'issued',
      quantity_change: 2,
      asset_name: 'акб',
      source_location: 'склада',
      target_location: 'Иванова',
      note,
    },
    confidence: 'HIGH',
  });
});
