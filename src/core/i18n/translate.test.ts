// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { loadEnglishTexts } from './englishTexts.ts';
import { detectLanguage, getLanguage, setLanguage } from './language.ts';
import { fillPlaceholders, t, tx } from './translate.ts';

// A stored language outranks the browser's, so one left by an earlier test would decide the next.
beforeEach(() => localStorage.clear());

test.each([
  [['uk-UA'], 'ru'],
  [['be'], 'ru'],
  [['KK'], 'ru'],
  [['en-GB'], 'en'],
  [['de-DE'], 'en'],
  [[''], 'en'],
])('A browser in %j starts in %s', (languages, expected) => {
  // Both getters are replaced because detection turns to `languages` when `language` is empty, as
  // in the last row.
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(languages[0]);
  vi.spyOn(navigator, 'languages', 'get').mockReturnValue(languages);
  expect(detectLanguage()).toBe(expected);
});

test('Texts are translated whole and filled afterwards, with values as they are', async () => {
  // Until the dictionary has arrived, `tx` answers in Russian even when English is asked for.
  await loadEnglishTexts();
  const missing = 'Такого текста нет: {n}';
  // "$&" would be a replacement pattern if the value were passed as a plain string; `{b}` has no
  // value and stays visible.
  expect(tx('Нет такой записи в словаре {a} и {b}', { a: '$& \\1' }, 'en')).toBe(
    'Нет такой записи в словаре $& \\1 и {b}',
  );
  expect(tx(missing, { n: null }, 'en')).toBe('Такого текста нет: ');
  expect(tx('Не найден микрофон или камера.', undefined, 'en')).toBe('No microphone or camera was found.');
  // Without its full stop the sentence is a different key, so the Russian comes back.
  expect(tx('Не найден микрофон или камера', undefined, 'en')).toBe('Не найден микрофон или камера');
  expect([tx(null), t(undefined), tx(5), fillPlaceholders(undefined)]).toEqual(['', '', '5', '']);
});

test('Keyed texts fall back to the key', () => {
  expect(t('auth.resendIn', { sec: 42 }, 'ru')).toBe('Отправить код повторно через 42 с');
  expect(t('auth.resendIn', { sec: 42 }, 'en')).toBe('Resend code in 42s');
  expect(t('auth.toString', undefined, 'en')).toBe('auth.toString');
});

test('A change is announced and holds even where nothing can be stored', () => {
  const heard = vi.fn();
  window.addEventListener('app-language-changed', (event) => heard((event as CustomEvent).detail));
  setLanguage('ru');
  expect(document.documentElement.lang).toBe('ru');
  // Removes the stored "ru", leaving only the choice held in memory for `getLanguage` to return.
  localStorage.clear();
  vi.stubGlobal('localStorage', undefined);
  setLanguage('en');
  expect(getLanguage()).toBe('en');
  // The page's `lang` changes only when the choice could be stored, yet the event below is still
  // sent.
  expect(document.documentElement.lang).toBe('ru');
  vi.unstubAllGlobals();
  expect(heard.mock.calls).toEqual([['ru'], ['en']]);
});
