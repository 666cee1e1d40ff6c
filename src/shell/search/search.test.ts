import { expect, test } from 'vitest';
import { matchingCommands } from './paletteCommands.ts';
import { filterSearchResults } from './searchWorkspace.ts';

const russian = (text: string) => text;

test.each([
  ['', null, 10],
  ['склад', null, 2],
  ['ocr', null, 2],
  ['', ['documents'], 4],
  ['склад', ['tasks', 'documents'], 0],
])('"%s" with the sections %o finds %i commands', (query, visibleTabs, count) => {
  expect(matchingCommands(query, visibleTabs, russian)).toHaveLength(count);
});

test('a member finds only records of the sections that are open to him', () => {
  const rows = ['task', 'resource', 'document', 'problem', 'memory', 'toString'].map((kind) => ({ kind }));
  const kinds = (visibleTabs: string[] | null) => filterSearchResults(rows, visibleTabs).map(({ kind }) => kind);
  expect(kinds(null)).toEqual(['task', 'resource', 'document']);
  expect(kinds(['tasks', 'documents'])).toEqual(['task', 'document']);
});
