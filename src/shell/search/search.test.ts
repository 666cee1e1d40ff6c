/*
 * Checks the palette's logic without a network: which commands fit a query, which records pass the
 * filter and where they lead, and how the line below a record is worded.
 */
import { expect, onTestFinished, test } from 'vitest';
import { loadEnglishTexts } from '../../core/i18n/englishTexts.ts';
import { setLanguage } from '../../core/i18n/language.ts';
import { matchingCommands } from './paletteCommands.ts';
import { describeResult, filterSearchResults, RESULT_KINDS, type SearchResult } from './searchWorkspace.ts';

/**
 * The commands are written in Russian, so handing the text back unchanged acts as the Russian
 * interface.
 */
const russian = (text: string) => text;

// The last case finds nothing because both commands with 'склад' belong to 'resources', which is
// not among the open sections.
test.each([
  ['', null, 10],
  ['склад', null, 2],
  ['ocr', null, 2],
  ['', ['documents'], 4],
  ['склад', ['tasks', 'documents'], 0],
])('"%s" with the sections %o finds %i commands', (query, visibleTabs, count) => {
  expect(matchingCommands(query, visibleTabs, russian)).toHaveLength(count);
});

test('a member finds only records of the sections that are open to them', () => {
  // 'toString' is inherited by plain objects, so it passes only if the filter looks beyond own
  // keys. The subtitle is absent rather than null, so 'resource' does not turn into an account.
  const rows = ['task', 'resource', 'document', 'problem', 'memory', 'toString'].map((kind) => ({ kind }));
  const kinds = (visibleTabs: string[] | null) => filterSearchResults(rows, visibleTabs).map(({ kind }) => kind);
  expect(kinds(null)).toEqual(['task', 'resource', 'document']);
  expect(kinds(['tasks', 'documents'])).toEqual(['task', 'document']);
});

test('an account leads to the money, not to the stock, which does not show it', () => {
  const rows = [
    { kind: 'resource', title: 'Касса объекта', subtitle: null },
    { kind: 'resource', title: 'Цемент', subtitle: '5 мешки' },
  ];
  // Both rows arrive as 'resource', and the null subtitle makes the first an account.
  const places = filterSearchResults(rows, ['resources']).map(({ kind }) => RESULT_KINDS[kind].place);
  expect(places).toEqual([{ view: 'tasks', tab: 'kassa' }, 'resources']);
});

test('what the database writes in Russian is shown in the language of the interface', async () => {
  await loadEnglishTexts();
  setLanguage('en');
  // The language is shared state, so it is put back even when an expectation fails.
  onTestFinished(() => setLanguage('ru'));
  const line = (kind: SearchResult['kind'], subtitle: string | null) =>
    describeResult({ kind, id: '1', title: 'Кабель', subtitle });
  expect(line('task', 'Не в работе')).toBe('Task · Not started');
  expect(line('resource', '1250,5 м')).toBe('Stock item · 1,250.5 m');
  expect(line('account', null)).toBe('Cash');
});
