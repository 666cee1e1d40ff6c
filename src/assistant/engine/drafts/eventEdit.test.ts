/*
 * Checks how a correction in free text finds its movement and what it changes there. The first
 * table runs both functions on anonymous rows, where kind, name and recency decide. The second
 * adds a speaker, colleagues and item cards, so that authorship and the split between money and
 * goods decide as well.
 */
import { expect, test } from 'vitest';
import type { Asset, InventoryEvent } from '../../../core/warehouse/warehouseTypes.ts';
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

// Several rows differ by one detail. «На Садовую» is a place because of its capital, while «на
// время ремонта» stays a note. In «на 12 и цену на 90» the first « на » with a number does not end
// the text, so no quantity is read and the words are kept as a note.
test.each([
  ['исправь последнюю операцию', 'e1', {}],
  ['поправь выдачу акб: 5 шт', 'e3', { quantity_change: 5 }],
  ['в этой операции не то количество: 3', 'e1', { quantity_change: 3 }],
  ['поправь операцию: выдали не тому', undefined, { note: 'выдали не тому' }],
  [
    'исправь последнюю выдачу: выдал 5 дронов со склада на объект',
    'e1',
    { quantity_change: 5, source_location: 'склада', target_location: 'объект' },
  ],
  ['исправь приход АКБ 60Ач: 15 шт', 'e2', { quantity_change: 15 }],
  ['исправь приход, количество 10 000', 'e2', { quantity_change: 10_000 }],
  ['исправь приход: гвозди 100 мм на 15 штук', 'e2', { quantity_change: 15 }],
  ['измени приход на 12 и цену на 90', 'e2', { note: 'на 12 и цену на 90' }],
  ['поменяй сумму с 100 рублей на 250 в приходе', 'e2', { quantity_change: 250 }],
  ['исправь последнюю выдачу: не Петру, а Глебу', 'e1', { target_location: 'Глебу' }],
  ['исправь последнюю выдачу: не со склада, а из цеха', 'e1', { source_location: 'цеха' }],
  ['исправь последнюю выдачу: на Садовую', 'e1', { target_location: 'Садовую' }],
  ['исправь выдачу дрона: Анне Беловой', 'e1', { target_location: 'Анне Беловой' }],
  ['исправь последнюю выдачу: на время ремонта', 'e1', { note: 'на время ремонта' }],
  ['исправь мою последнюю операцию: 5 500', 'e1', { quantity_change: 5500 }],
  ['исправь последнюю выдачу на 5 и примечание: без чехла', 'e1', { quantity_change: 5, note: 'без чехла' }],
])('«%s» corrects %s', (text, id, changes) => {
  expect(pickEventToEdit(RECENT, text)?.id).toBe(id);
  // The whole object is compared, so a quantity wrongly read from «60Ач» or «100 мм» fails the
  // row, and {} means that no field was recognised.
  expect(eventEditFromText(text)).toEqual(changes);
});

// Without a named item the search stays within the author's own rows: «списание» finds nothing
// although a colleague has one, while «троса» reaches the colleague's cable by its name.
test.each([
  ['исправь последнюю операцию на 5500', 'own money'],
  ['исправь последнюю выдачу, количество 5', 'own goods'],
  ['исправь последнюю операцию: количество 5 шт', 'own relocation'],
  ['исправь последний расход на 5 500', 'own money'],
  ['исправь последний платёж на 5 500 руб', 'own money'],
  ['исправь последнее перемещение на 3', 'own relocation'],
  ['исправь последнюю выдачу троса на 3', 'colleague’s cable'],
  ['исправь последнее списание на 3', undefined],
  ['исправь последнюю выдачу зарплаты на 1000', 'own money'],
  ['исправь последнюю операцию Олега на 3', 'colleague’s cable'],
  ['исправь сумму последней операции: 5 500', 'own money'],
  ['исправь последний приход пакетов 500 мл на 30', 'own small bags'],
  ['исправь последний приход пакетов на 500', 'own large bags'],
])('«%s» means %s', (text, id) => {
  // The bags have no card here on purpose of the lookup: an item that is not found passes as
  // either goods or money.
  const assets = [
    { id: 'till', kind: 'account' },
    { id: 'cable', kind: 'goods' },
    { id: 'drill', kind: 'goods' },
  ] as Asset[];
  // The full name is matched in preference to the label, which is how «Олега» switches the author
  // from anna to oleg.
  const assignees = [{ id: 'oleg', label: 'Громов О.', name: 'Олег Громов' }];
  const by = (user_id: string, row: InventoryEvent, asset_id: string, more = {}) => ({
    ...row,
    user_id,
    asset_id,
    ...more,
  });
  // Newest first, and ties go to the earlier row. «Пакетов 500 мл на 30» shares three words with
  // the small bags and two with the large ones. In «пакетов на 500» the 500 is the new amount and
  // is not counted, so both share one word and the large bags win.
  const movements = [
    by('oleg', event('colleague’s cable', 'issued', 9, 'Трос', 'Склад', 'Цех'), 'cable'),
    by('oleg', event('colleague’s loss', 'written_off', 1, 'Дрель', 'Склад', ''), 'drill'),
    by('anna', event('own money', 'issued', 900, 'Касса', 'Касса', 'Получатель'), 'till'),
    by('anna', event('own relocation', 'issued', 2, 'Дрель', 'Склад', 'Цех'), 'drill', { half_of: 'relocation' }),
    by('anna', event('own goods', 'issued', 3, 'Дрель', 'Склад', 'Цех'), 'drill'),
    by('anna', event('own large bags', 'received', 90, 'Пакет 750 мл', '', 'Склад'), 'bags'),
    by('anna', event('own small bags', 'received', 80, 'Пакет 500 мл', '', 'Склад'), 'bags'),
  ];
  expect(pickEventToEdit(movements, text, { speakerId: 'anna', assets, assignees })?.id).toBe(id);
});
