import { describe, expect, test } from 'vitest';
import type { InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
import { draftEventActionsFromText, reconcileEventDraft } from './eventDraft.ts';
import { eventEditFromText, pickEventToEdit } from './eventEdit.ts';

const event = (
  id: string,
  event_type: string,
  quantity_change: number,
  asset_name: string,
  source_location: string,
  target_location: string,
) => ({ id, event_type, quantity_change, asset_name, source_location, target_location, note: '' }) as InventoryEvent;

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
  expect(pickEventToEdit(RECENT, text)?.id).toBe(id);
  expect(eventEditFromText(text)).toEqual(changes);
});

describe('what a proposal becomes', () => {
  const issue = { event_type: 'issued', quantity_change: 2, asset_name: 'АКБ' };
  const placed = { ...issue, source_location: 'Склад', target_location: 'Сидоров' };
  const told = {
    event_type: 'issued',
    quantity_change: 2,
    asset_name: 'акб',
    source_location: 'склада',
    target_location: 'Иванова',
    note: 'выдай 2 акб со склада на Иванова.',
  };
  test.each([
    ['a complete one stays', placed, 'выдай акб Сидорову', placed],
    [
      'the reason of a write-off may sound like an order',
      { ...placed, event_type: 'written_off', target_location: '', note: 'нужно заменить' },
      'спиши 2 акб со склада, нужно заменить',
      expect.objectContaining({ note: 'нужно заменить' }),
    ],
    ['a new movement corrects none', placed, 'уточни у Петра и запиши выдачу 2 акб Сидорову', placed],
    ['without places nothing is left', issue, 'выдай акб Сидорову', null],
    ['the text replaces a generic item', { ...placed, asset_name: 'позиция' }, told.note, told],
    ['a question records nothing', placed, 'сколько акб на складе', null],
    [
      'a correction names its movement',
      placed,
      'поправь выдачу акб: 5 шт',
      {
        id: 'e3',
        note: 'акб: 5 шт',
        source_location: 'Склад',
        target_location: 'Сидоров',
        quantity_change: 2,
      },
    ],
  ])('%s', (_, proposal, text, payload) => {
    expect(reconcileEventDraft(proposal, text, RECENT)?.payload ?? null).toEqual(payload);
  });

  test('an order beside a correction stays an order', () => {
    const linked = RECENT.map((movement) => ({ ...movement, asset_id: movement.asset_name }));
    const receipt = { event_type: 'received', quantity_change: 5, asset_id: 'Фанера', target_location: 'Склад' };
    const text = 'исправь последнюю выдачу на 12 и прими 5 листов фанеры на склад';
    expect(reconcileEventDraft(receipt, text, linked)?.type).toBe('CREATE_INVENTORY_EVENT_DRAFT');
    expect(reconcileEventDraft({ ...receipt, event_type: 'issued' }, text, linked)?.type).toBe(
      'UPDATE_INVENTORY_EVENT_DRAFT',
    );
  });

  test('the text alone makes one movement', () => {
    const [action, ...more] = draftEventActionsFromText(told.note, RECENT);
    expect(more).toEqual([]);
    expect(action).toMatchObject({ type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: told, confidence: 'HIGH' });
  });
});
