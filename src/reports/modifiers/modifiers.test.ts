// @vitest-environment jsdom
import { describe, expect, test } from 'vitest';
import { addReportColumn, reportColumnKeys } from './columns.ts';
import { nameMatchesToken } from './filter.ts';
import { modifiersFromText } from './fromText.ts';
import { parseReportModifiers } from './merge.ts';
import { defaultReportModifiers, type ReportModifiers } from './modifierRecord.ts';

/** Only what differs from a report without wishes. */
const wishes = (modifiers: ReportModifiers) => {
  const plain = defaultReportModifiers();
  return Object.fromEntries(
    Object.entries(modifiers).filter(([key, value]) => {
      // This flag records why the budget is hidden; leaving it out spares the narrowed cases below
      // from repeating it.
      if (key === 'budgetLeftWithShelf') return false;
      // Compares arrays by content. An optional key that is undefined equals its absence from the
      // defaults, so it drops out as well.
      return JSON.stringify(value) !== JSON.stringify(plain[key as keyof ReportModifiers]);
    }),
  );
};

// Each message is read alone, with no known shelves, and {} means that it wishes for nothing.
// Shelf names keep their capitals, as in «Дроны», while included and excluded words come out
// normalised, as in «крепеж». «списания за месяц в pdf» gets its «out» from showAsked; «только
// списания за месяц» sets the types alone.
test.each<[string, Partial<ReportModifiers>]>([
  ['сводка за март', {}],
  ['пришли движение за неделю в pdf', {}],
  ['пришли аналитику склада за неделю файлом', {}],
  ['выгрузи приходы за неделю', { onlySection: 'in' }],
  ['что пришло и что ушло', {}],
  ['лишь ушло', { onlySection: 'out' }],
  ['убери раздел пришло', { hideIn: true }],
  ['без остатков', { hideLeft: true }],
  ['убери приход', { hideIn: true }],
  ['скрой раздел приход', { hideIn: true }],
  ['остатки гвоздей в excel', { shelfFilter: 'гвоздей', includeTokens: ['гвоздей'], hideBudget: true }],
  ['остатки материалов в excel', {}],
  ['убери саморезы', { excludeTokens: ['саморезы'] }],
  ['Убери раздел Крепёж', { excludeTokens: ['крепеж'] }],
  ['остатки без полки «Крепёж»', { excludeTokens: ['крепеж'] }],
  ['убери бюджет', { hideBudget: true }],
  ['верни все разделы', {}],
  ['полный лист', {}],
  ['добавь колонку локация', { extraColumns: ['место'] }],
  ['добавь колонку вес', { extraColumns: ['вес'] }],
  ['без бюджета', { hideBudget: true }],
  ['только Дроны', { shelfFilter: 'Дроны', includeTokens: ['дроны'], hideBudget: true }],
  ['только полку Касса', { shelfFilter: 'Касса', includeTokens: ['касса'] }],
  [
    'только полку «Инструменты» за вчера в пдф',
    { shelfFilter: 'Инструменты', includeTokens: ['инструменты'], hideBudget: true },
  ],
  ['сводка по складу', {}],
  ['только Расходники', { shelfFilter: 'Расходники', includeTokens: ['расходники'], hideBudget: true }],
  [
    'отчёт по дрелям кроме бит',
    { shelfFilter: 'дрелям', includeTokens: ['дрелям'], excludeTokens: ['бит'], hideBudget: true },
  ],
  ['только списания за месяц', { eventTypes: ['written_off'] }],
  ['списания за месяц в pdf', { eventTypes: ['written_off'], onlySection: 'out' }],
  ['ведомость списаний', { eventTypes: ['written_off'], onlySection: 'out' }],
  ['отчёт о выдачах за неделю в excel', { eventTypes: ['issued', 'consumed'], onlySection: 'out' }],
  ['что продали за неделю, файлом', { eventTypes: ['issued', 'consumed'], onlySection: 'out', hideBudget: true }],
  ['поступления за сегодня в pdf', { onlySection: 'in' }],
  [
    'отчёт за неделю без приходов в pdf',
    { hideIn: true, eventTypes: ['issued', 'consumed', 'written_off', 'transferred'] },
  ],
])('«%s»', (text, expected) => expect(wishes(modifiersFromText(text))).toEqual(expected));

// Here the shelves are known, so the «продажу» in a shelf's name isn't taken for a sale. The last
// case says «продажи» outside the name as well, and therefore does get the outgoing part and its
// types.
test.each<[string, Partial<ReportModifiers>]>([
  ['выписка за неделю, только полку Товары на продажу', { shelfFilter: 'Товары на продажу', hideBudget: true }],
  ['отчёт в pdf, только раздел Возвраты и брак', { shelfFilter: 'Возвраты и брак', hideBudget: true }],
  [
    'продажи за неделю в pdf с полки Товары на продажу',
    {
      ...{ shelfFilter: 'Товары на продажу', hideBudget: true },
      ...{ onlySection: 'out', eventTypes: ['issued', 'consumed'] },
    },
  ],
])('the name of a shelf asks for no movements: «%s»', (text, expected) => {
  const shelves = [{ name: 'Товары на продажу' }, { name: 'Возвраты и брак' }];
  // With null for the last sheet the merge starts from the defaults, so the whole path through the
  // merge is tested.
  expect(wishes(parseReportModifiers(text, {}, null, shelves))).toEqual(expected);
});

// A number has to be a whole word, so «1» finds «Бокс 1» and not «Бокс 12». «соку» has a stem
// shorter than four letters, which counts as a whole word too: it finds «Сок яблочный», but not
// the end of «Песок». The stem of «картона» is long enough to be found inside «Гипсокартон».
test.each([
  ['Расходники', 'одним', false],
  ['Бокс 12', '1', false],
  ['Бокс 1', '1', true],
  ['Песок', 'соку', false],
  ['Сок яблочный', 'соку', true],
  ['Гипсокартон', 'картона', true],
])('whether «%s» is found by «%s»: %s', (name, word, isFound) => expect(nameMatchesToken(name, word)).toBe(isFound));

test('an item that was left out is brought back beside the others', () => {
  // The two messages use different endings, «саморезов» and «саморезы», so the exclusion is found
  // by its stem. «клея» has to stay.
  const without = parseReportModifiers('без саморезов и без клея');
  expect(wishes(parseReportModifiers('Верни саморезы', {}, without))).toEqual({ excludeTokens: ['клея'] });
});

// Each row is a conversation, and the expectation is what remains after its last message. The rows
// pin down what a later message undoes: «все полки» brings back a budget that left with the shelf,
// but not one refused outright. A mere question about the budget changes nothing.
test.each([
  [['только полку Инструменты', 'все полки'], {}],
  [['только полку Инструменты', 'теперь все разделы'], {}],
  [['без бюджета', 'только полку Инструменты', 'все полки'], { hideBudget: true }],
  [['только полку Инструменты', 'без саморезов', 'только ушло', 'Верни всё!'], {}],
  [['без прихода', 'верни приход'], {}],
  [['приходы за неделю в pdf', 'только списания'], { eventTypes: ['written_off'] }],
  [['списания за неделю в pdf', 'только ушло'], { onlySection: 'out' }],
  [['только пришло', 'только то, что выдали'], { eventTypes: ['issued', 'consumed'] }],
  [['без саморезов', 'верни всё, но без бюджета'], { hideBudget: true }],
  [['без саморезов', 'какой у нас бюджет'], { excludeTokens: ['саморезов'] }],
  [['без масла сливочного, муки и кассы', 'верни масло'], { excludeTokens: ['муки'], hideBudget: true }],
])('%j', (messages, expected) => {
  // Each result is the previous sheet of the next message, so the order within a row matters.
  const last = messages.reduce((so, message) => parseReportModifiers(message, {}, so), defaultReportModifiers());
  expect(wishes(last)).toEqual(expected);
});

describe('an edit of the last sheet', () => {
  // The cases share this object, so they rely on parseReportModifiers working on a copy: a column
  // added by the first one would otherwise show up in the rest. Without budgetLeftWithShelf its
  // budget counts as refused outright, which is why «верни все разделы» needs «покажи бюджет»
  // beside it.
  const last = { ...defaultReportModifiers(), shelfFilter: 'Инструменты', hideIn: true, hideBudget: true };

  // An empty message leaves the payload to act alone. Spreading wishes(last) states that all other
  // wishes are kept.
  test.each<[string, Record<string, unknown>, Partial<ReportModifiers>]>([
    ['добавь колонку поставщик', {}, { ...wishes(last), extraColumns: ['поставщик'] }],
    ['верни все разделы и покажи бюджет', {}, {}],
    ['', { shelf_filter: null, hide_budget: false }, { hideIn: true }],
    [
      '',
      { shelfFilter: 'Метизы', only_section: 'out' },
      { ...wishes(last), shelfFilter: 'Метизы', onlySection: 'out' },
    ],
    [
      '',
      { extra_columns: 'вес; место', eventTypes: ['issued'] },
      { ...wishes(last), extraColumns: ['вес', 'место'], eventTypes: ['issued'] },
    ],
  ])('«%s» with %j', (message, payload, expected) => {
    expect(wishes(parseReportModifiers(message, payload, last))).toEqual(expected);
  });
});

test('a column is added once to each table, below the heading of its section', () => {
  // Two heading rows, the upper one a single cell across both columns, and a table for signatures
  // that must get no column.
  const sheet =
    '<table><thead><tr><th colspan="2">Склад</th></tr><tr><th>№</th><th style="color:red">Имя</th></tr></thead>' +
    '<tbody><tr><td>1</td><td>Дрель</td></tr></tbody></table>' +
    '<table class="signatures-table"><tbody><tr><td>Сдал</td></tr></tbody></table>';
  const once = addReportColumn(sheet, 'Поставщик');
  // The new heading goes into the lower row and takes over the style of the cell beside it.
  expect(once).toContain('<th data-col="поставщик" style="color:red">Поставщик</th></tr></thead>');
  // The section's cell has to grow from 2 to 3 columns to span the table again.
  expect(once).toContain('<th colspan="3">Склад</th>');
  expect(once).toContain('<tr><td>Сдал</td></tr>');
  expect(once).toContain('<td>Дрель</td><td data-col="поставщик"></td></tr>');
  // «Поставщик» and «поставщик» give one key, so a second call must return the same markup.
  expect(addReportColumn(once, 'поставщик')).toBe(once);
  expect(reportColumnKeys(once)).toEqual(['поставщик']);
});
