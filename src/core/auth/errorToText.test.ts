/*
 * Checks that a Russian refusal stays as it is until the English texts are loaded and English is
 * the stored language.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { loadEnglishTexts } from '../i18n/englishTexts.ts';
import { errorToText } from './errorToText.ts';

afterEach(() => vi.unstubAllGlobals());

test('A refusal that arrives as a Russian sentence is shown in English to an English reader', async () => {
  const refusal = 'Вход через Google на этом сервере не настроен.';
  expect(errorToText(refusal, '')).toBe(refusal);

  await loadEnglishTexts();
  vi.stubGlobal('window', new EventTarget());
  vi.stubGlobal('localStorage', { getItem: () => 'en' });
  const english = 'Sign-in with Google is not set up on this server.';
  expect(errorToText(refusal, '')).toBe(english);
  // The empty fallback would show here if an already translated sentence were not recognised as
  // worded.
  expect(errorToText(english, '')).toBe(english);
});
