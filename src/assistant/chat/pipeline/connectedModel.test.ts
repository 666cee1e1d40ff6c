/*
 * Checks which source decides whether a language model is connected: the service's stored word
 * wins over the page's setting.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { hasConnectedModel, noteConnectedModel } from './connectedModel.ts';

afterEach(() => vi.unstubAllGlobals());

test('a new device knows of the language model from its page, until the service says otherwise', () => {
  const kept = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, value: string) => kept.set(key, value),
  });
  expect(hasConnectedModel()).toBe(false);
  vi.stubGlobal('window', { __DUROZ__: { hasLanguageModel: true } });
  expect(hasConnectedModel()).toBe(true);
  // The page still says true here; 'none' is a non-empty word, so it is stored and outweighs the
  // page.
  noteConnectedModel(new Response('', { headers: { 'x-language-model': 'none' } }));
  expect(hasConnectedModel()).toBe(false);
});
