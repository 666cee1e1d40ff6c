/*
 * Feeds small sample sources to the checks for translations, layers and browsers and compares the
 * faults they return. A row holds a sample and a part of the fault it must cause, or `undefined`
 * for none; the browser rows say only whether there is one. Lists are compared whole, so a second,
 * unexpected fault fails a row too.
 */
import { expect, test } from 'vitest';
import { findUnreadablePatterns } from './browsers.ts';
import { findLayerFaults } from './layers.ts';
import { findTranslationFaults } from './translations.ts';

/**
 * The part after the bar is the context: `tx('Счёт', { context: 'money' })` looks up "Счёт|money",
 * while `tx('Счёт')` finds nothing.
 */
const DICTIONARY = "export const EN = { Склад: 'Stock', 'Счёт|money': 'Account' };";

test.each([
  ["<Field label={tx('Склад')} value='шт' />", undefined],
  ["<b>{tx('Счёт', { context: 'money' })}</b>", undefined],
  ["<b>{tx('Счёт')}</b>", 'no English for "Счёт"'],
  ['<Field label="Склад" />', '"Склад" is shown without tx'],
  ['<b>Склад</b>', '"Склад" is shown without tx'],
  ["<b>{isOpen ? 'Склад' : tx('Склад')}</b>", '"Склад" is shown without tx'],
  ['<Field label={STOCK} />', '"Склад" is shown without tx'],
  ['<Select options={PLACES} />', '"Склад" is shown without tx'],
  ["toast.error('Склад')", '"Склад" is shown without tx'],
  ['tx(CASH)', 'no English for "Касса"'],
  ['tx(WORDS[kind])', 'no English for "Долг"'],
])('%s', (code, fault) => {
  // The helper files must cause no fault themselves. The label in `PLACES` counts as translated
  // because "Склад" is in the dictionary, and `CASH` is noticed only once `tx(CASH)` leads to it
  // through the import. `WORDS[kind]` stands for both entries, of which only "Долг" lacks English.
  const sources = {
    'src/core/i18n/en/all.ts': DICTIONARY,
    'src/core/words.ts': "export const CASH = 'Касса'; export const PLACES = [{ value: 1, label: 'Склад' }];",
    'src/ui/Screen.tsx': `import { CASH, PLACES } from '../core/words.ts';
      const STOCK = 'Склад'; const WORDS = { stock: STOCK, debt: 'Долг' }; const screen = () => ${code};`,
  };
  const faults = findTranslationFaults(new Map(Object.entries(sources)));
  expect(faults).toEqual(fault ? [expect.stringContaining(fault)] : []);
});

test.each([
  ["if not found then raise exception 'Нет доступа.'; end if;", 'says "Нет доступа."'],
  ["raise exception 'Нет места на «%»', shelf;", undefined],
  [`perform public.notify_people(\n  readers, 'task', format('%s; осталось: %s', title, rest)\n);`, '"%; осталось: %"'],
  ["if unit = 'шт' then return 1; end if;", undefined],
])('The database runs %s', (sql, fault) => {
  // The key is compared as "Нет места на «%»", since its `{shelf}` becomes the % that `raise
  // exception` uses.
  const dictionary = "export const EN = { 'Нет места на «{shelf}»': 'No room on “{shelf}”' };";
  // A database text is read up to a semicolon at the end of a line, so the sample needs the added
  // line break. The semicolon within "%s; осталось" does not end it.
  const faults = findTranslationFaults(new Map([['src/core/i18n/en/all.ts', dictionary]]), `${sql}\n`);
  expect(faults).toEqual(fault ? [expect.stringContaining(fault)] : []);
});

test.each([
  ['Вошли в «{space}»', 'Joined “{space}”', undefined],
  ['Нет пространства', 'No space', 'English says "workspace"'],
  ['Спросите Dirud', 'Ask Dirud', 'English says "Doroz"'],
])('%s in English: %s', (russian, english, fault) => {
  // Both sides need the same placeholders, or a second fault would appear. `{space}` passes
  // because the rule for "space" skips a word right after a brace.
  const dictionary = `export const EN = ${JSON.stringify({ [russian]: english })};`;
  const faults = findTranslationFaults(new Map([['src/core/i18n/en/all.ts', dictionary]]));
  expect(faults).toEqual(fault ? [expect.stringContaining(fault)] : []);
});

test.each([
  ["import { trim } from '../../core/text.ts';", undefined],
  ["import type { Row } from '../../core/rows.ts';", undefined],
  ["import { readRows } from '../../core/rows.ts';", 'src/core/rows.ts → src/core/client.ts → @supabase/supabase-js'],
  ["import { Button } from '../../ui/Button.tsx';", 'browser code by src/ui/Button.tsx'],
  ["import type { View } from '../../shell/view.ts';", 'may not import from shell'],
])('In the engine: %s', (code, fault) => {
  // `rows.ts` reaches the package only through a dynamic import in `client.ts`, so the chain has
  // three links. A type import of the same file passes, yet one from `shell` fails, since the
  // order of folders counts types too.
  const sources = {
    'src/assistant/engine/rule.ts': code,
    'src/core/text.ts': '',
    'src/core/rows.ts': "const load = () => import('./client.ts');",
    'src/core/client.ts': "import { createClient } from '@supabase/supabase-js';",
  };
  expect(findLayerFaults(new Map(Object.entries(sources)))).toEqual(fault ? [expect.stringContaining(fault)] : []);
});

test.each([
  ['export const SIZE = /(?<=\\d) ?x/;', true],
  ['const find = () => /(?i:шт)/;', true],
  ['const UNIT = new RegExp("(?<![а-я])кг");', true],
  ['const LETTERS = /[\\p{L}--[а-я]]/v;', true],
  ['const LETTERS = RegExp("[\\\\p{L}--[а-я]]", "gv");', true],
  ['const find = (unit) => new RegExp(`(?<![а-я])$' + '{unit}`);', true],
  ['const DAY = /(?<day>\\d+)\\.|(?<day>\\d+) числа/;', true],
  ['export const NAMED = /(?<unit>кг)(?=\\d)/;', false],
])('On older browsers: %s', (code, isFault) => {
  // Exactly one fault is due even where a pattern is made by a call: `RegExp(…, "gv")` is refused
  // for its flag alone, as its text holds no newer syntax.
  expect(findUnreadablePatterns('built.js', code)).toHaveLength(isFault ? 1 : 0);
});
