/*
 * Checks the layout commands, the movement filter and the fitting of stored layouts as plain text
 * in, plain value out. Most tables run against one default layout of two sections, so a row shows
 * what its text alone does to that starting point. Recognising a command and carrying it out are
 * tested apart, because neither function calls the other.
 */
import { describe, expect, test } from 'vitest';
import { applyAnalyticsCommand, isAnalyticsLayoutCommand } from './commands.ts';
import { type AnalyticsLayout, defaultAnalyticsLayout, mergeAnalyticsLayout } from './layout.ts';
import { parseEventTypeFilter } from './operationFilter.ts';

/**
 * Listed against their `sort_order`, so that a result with `section:a` first also proves the
 * sorting.
 */
const SECTIONS = [
  { id: 'b', name: 'Инструменты', sort_order: 2 },
  { id: 'a', name: 'Крепёж', sort_order: 1 },
];
const layout = defaultAnalyticsLayout(SECTIONS);
/**
 * Ids of the visible cards in screen order. A command that changes nothing gives null, which
 * arrives here as undefined.
 */
const shown = (result: AnalyticsLayout | undefined) => result?.cards.filter((card) => !card.hidden).map(({ id }) => id);

test('a layout follows the sections of today', () => {
  const stored: AnalyticsLayout = {
    v: 1,
    cards: [
      { id: 'section:gone', kind: 'section', sectionId: 'gone' },
      { id: 'budget', kind: 'budget' },
      { id: 'ops', kind: 'ops', hidden: true },
      { id: 'section:b', kind: 'section', sectionId: 'b', title: 'Старое имя', hidden: true },
    ],
  };
  // The deleted section and the budget card drop out, leaving operations and `section:b`. The new
  // `section:a` goes in before the operations, and the missing tasks card comes first.
  const merged = mergeAnalyticsLayout(stored, SECTIONS);
  expect(merged.cards.map(({ id }) => id)).toEqual(['tasks', 'section:a', 'ops', 'section:b']);
  // The title comes from the section of today, while the user's choice to hide it survives.
  expect(merged.cards[3]).toMatchObject({ title: 'Инструменты', hidden: true });
});

test.each([
  ['скрой задачи', ['section:a', 'section:b', 'ops']],
  ['скрой задачи и покажи задачи', ['tasks', 'section:a', 'section:b', 'ops']],
  ['скрой раздел задачи', ['section:a', 'section:b', 'ops']],
  ['скрой последние операции и задачи', ['section:a', 'section:b']],
  ['скрой раздел крепеж, верни раздел крепеж', ['tasks', 'section:a', 'section:b', 'ops']],
  ['только раздел «Инструменты»', ['section:b']],
  ['покажи только инструменты в аналитике', ['section:b']],
  ['скрой раздел крепеж', ['tasks', 'section:b', 'ops']],
  ['раздел инструменты наверх', ['section:b', 'tasks', 'section:a', 'ops']],
  ['полку инструменты наверх', ['section:b', 'tasks', 'section:a', 'ops']],
  ['поставь вариацию без задач', ['section:a', 'section:b', 'ops']],
  ['покажи только крепежи', ['section:a']],
  ['покажи только ушло', undefined],
  ['только склад', ['section:a', 'section:b']],
  ['верни все полки', ['tasks', 'section:a', 'section:b', 'ops']],
  ['спасибо', undefined],
])('%s', (text, cards) => expect(shown(applyAnalyticsCommand(text, layout, SECTIONS)?.layout)).toEqual(cards));

// Null and undefined differ here: null lifts the filter, undefined leaves the stored one as it is.
// «Все операции» names no group of movements, so it ends as undefined.
test.each([
  ['в аналитике только расходы без списаний', ['issued', 'consumed']],
  ['отчёт только по приходам', ['received', 'incoming', 'check_in', 'returned', 'create_asset']],
  ['без перемещений и списаний', expect.not.arrayContaining(['transferred', 'written_off'])],
  ['в аналитике все приходы и расходы', null],
  ['все операции', undefined],
  ['покажи склад', undefined],
])('operations of «%s»', (text, types) => expect(parseEventTypeFilter(text)).toEqual(types));

describe('what counts as a command', () => {
  // Near pairs mark the border: «скрой раздел Бар» can only mean the screen, while «убери раздел
  // Бар» could mean the shelf itself.
  test.each([
    ['скрой задачи', true],
    ['только раздел Инструменты', true],
    ['скрой раздел Бар', true],
    ['верни раздел Бар', true],
    ['скрой последние операции', true],
    ['покажи последние операции', false],
    ['раздел Склад наверх', true],
    ['отвези полку Бар наверх на третий этаж', false],
    ['убери раздел Бар', false],
    ['отчёт только по приходам', false],
    ['в аналитике выгрузи в excel', false],
    ['создай задачу', false],
    ['убери задачу помыть пол', false],
    ['верни все стулья на склад', false],
    ['верни всё назад', false],
  ])('%s', (text, expected) => expect(isAnalyticsLayoutCommand(text)).toBe(expected));
});
