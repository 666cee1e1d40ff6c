/*
 * Checks that ids, random or made from a name, still come out when the page's `crypto` offers
 * nothing but `getRandomValues`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { newUuid, UUID_PATTERN } from './ids.ts';
import { uuidOfName } from './uuidOfName.ts';

afterEach(() => vi.unstubAllGlobals());

test('a page without a secure address makes ids too, and the same one of a name', async () => {
  const id = await uuidOfName('unresolved:задача');
  // Bound, because `getRandomValues` throws when called on another object.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  expect(await uuidOfName('unresolved:задача')).toBe(id);
  expect(newUuid()).toMatch(UUID_PATTERN);
  expect(newUuid()).not.toBe(newUuid());
});
