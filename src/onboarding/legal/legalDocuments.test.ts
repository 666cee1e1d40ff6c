/*
 * Compares the Russian and English legal texts by their numbering, so that a clause added to or
 * dropped from one language alone is noticed.
 */
import { expect, test } from 'vitest';
import { chooseLegalDocument } from './chooseLegalDocument.ts';

/** «1.», «1.1.», «•» … in their order. */
function outline(...document: Parameters<typeof chooseLegalDocument>): string[] {
  const { sections } = chooseLegalDocument(...document);
  // Keeps what stands before the first space: '4.1. We do not…' becomes '4.1.'.
  return sections.flatMap(({ title, paragraphs }) => [title, ...paragraphs]).map((text) => text.split(' ')[0]);
}

test.each([
  ['privacy', 8],
  ['terms', 9],
] as const)('%s says the same in both languages, clause by clause', (id, sections) => {
  expect(outline(id, 'en')).toEqual(outline(id, 'ru'));
  // Allows one or two numbers, each with its dot, or a bullet. A missing space after the number
  // would fail here.
  expect(outline(id, 'ru').every((number) => /^(\d+\.){1,2}$|^•$/.test(number))).toBe(true);
  expect(chooseLegalDocument(id, 'ru').sections).toHaveLength(sections);
});
