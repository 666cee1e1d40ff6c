/*
 * Checks how a proposed action is put into words before somebody agrees to it. The first test
 * walks the real action table, so a new field without a label fails here; the others feed
 * hand-made payloads to `proposalFields` and compare the resulting lines.
 */
import { expect, test } from 'vitest';
import { ACTIONS } from '../../engine/actions/table/actions.ts';
import type { ActionPayload } from '../../engine/orchestrator/requestTypes.ts';
import { proposalFields } from './actionFieldText.ts';

test('every field that somebody may have to agree to has a name', () => {
  const fields = Object.values(ACTIONS)
    .filter(({ changesRecords }) => changesRecords)
    // `clear` only says which of the others are emptied.
    .flatMap(({ schema }) => Object.keys(schema.fields).filter((field) => field !== 'clear'));
  // Each field is tried alone with a harmless word. The fallback label comes back only for a key
  // that the label table lacks; a field that is not shown at all yields no entry and so passes.
  const unnamed = [...new Set(fields)].filter((field) =>
    proposalFields({ [field]: 'да' }).some(({ label }) => label === 'Дополнительная информация'),
  );
  // Comparing with an empty list, not a count, makes a failure print the names of the unlabelled
  // fields.
  expect(unnamed).toEqual([]);
});

const steps = [{ text: 'Снять мерки', done: true }, { text: 'Раскроить' }];

test.each<[string, ActionPayload, string[]]>([
  [
    'what its lists hold',
    { title: 'Штаны', checklist: steps, serial_numbers: ['A1', 'B2'] },
    ['Название: Штаны', 'Шаги задачи: ✓ Снять мерки; Раскроить', 'Серийные номера: A1, B2'],
  ],
  [
    'the words of a comment',
    { title_match: 'Штаны', content: 'Ткань у Оли' },
    ['Найти по названию: Штаны', 'Текст: Ткань у Оли'],
  ],
  [
    'what an edit only adds, and what it puts in the place of what',
    {
      ...{ description: 'Звонить Оле', _adds_text: true, checklist: steps, _adds_steps: true },
      replace: [{ old: '600', new: '650' }, { old: 'белый' }],
    },
    [
      'Дописать в описание: Звонить Оле',
      'Новые шаги и отметки: ✓ Снять мерки; Раскроить',
      'Правки в тексте: «600» → «650»\n«белый» → убрать',
    ],
  ],
  [
    'whom it names, and no number of them',
    { assignee_ids: [crypto.randomUUID()], assignee_names: 'Олег Громов' },
    ['Исполнители: Олег Громов'],
  ],
  ['how often a task returns', { repeat_rule: { frequency: 'weekly', interval: 2 } }, ['Повторение: Раз в 2 недели']],
  ['a page as people read it', { content: '<h1>Прайс</h1><p>Лак&nbsp;600</p>' }, ['Текст: Прайс\nЛак 600']],
])('a proposal shows %s', (_what, payload, shown) =>
  expect(proposalFields(payload).map(({ label, value }) => `${label}: ${value}`)).toEqual(shown),
);

test('a correction shows what was and what will be', () => {
  // Only the type, item and creation date are taken over as context. The two places stay out of
  // the expected lines because the correction doesn't propose them.
  const before = {
    ...{ event_type: 'issued', asset_name: 'Касса', quantity_change: 900, unit: '₽', note: '' },
    ...{ source_location: 'Касса', target_location: 'Получатель', created_at: '2026-12-30' },
  };
  // The id is left out because the item's name already tells which record is meant. The unit comes
  // from `before`, since the correction has none.
  const shown = proposalFields({ id: crypto.randomUUID(), quantity_change: 5500, note: 'лента' }, before);
  expect(shown.map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'Тип события: Выдача',
    'Ресурс: Касса',
    'Изменение количества: 900 → 5\u00a0500 ₽',
    'Записана: 30.12.2026',
    'Примечание: — → лента',
  ]);
});

test('a proposal shows all that it would store, however much that is', () => {
  const { length } = proposalFields({
    name: 'Лак',
    category: 'а',
    quantity: 1,
    unit: 'л',
    status: 'в',
    note: 'г',
    description: 'д',
  });
  // The unit keeps an entry of its own here: it is merged only into a `quantity_change`.
  expect(length).toBe(7);
  // Eight items make nine lines, as the count of records comes first.
  const items = Array.from({ length: 8 }, (_, at) => ({ name_match: `Лак ${at}`, quantity: at }));
  expect(proposalFields({ items })[0].value.split('\n')).toHaveLength(9);
});
