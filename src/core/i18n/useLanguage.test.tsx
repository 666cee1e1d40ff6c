/*
 * Checks that a component using the hook redraws when the language changes and again when the
 * dictionary arrives, and that the hook returns the same functions while the language stays the
 * same.
 */
import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { setLanguage } from './language.ts';
import { useLanguage } from './useLanguage.ts';

// The language lives outside the components and would carry over from one test to the next.
beforeEach(() => setLanguage('ru'));

test('A component follows a change at once, and again when the English texts arrive', async () => {
  const { result } = renderHook(() => useLanguage());
  const { tx } = result.current;
  expect([result.current.lang, tx('Неверный пароль.')]).toEqual(['ru', 'Неверный пароль.']);
  act(() => setLanguage('en'));
  expect([result.current.lang, result.current.dateLocale, result.current.t('auth.signIn')]).toEqual([
    'en',
    'en-US',
    'Sign In',
  ]);
  // The dictionary loads asynchronously, so this text turns English later than the language code
  // does.
  await waitFor(() => expect(result.current.tx('Неверный пароль.')).toBe('Wrong password.'));
  expect(tx('Неверный пароль.', {}, 'en')).toBe('Wrong password.');
});

test('The calls stay the same functions while the language does', () => {
  const { result, rerender } = renderHook(() => useLanguage());
  const { t, tx } = result.current;
  rerender();
  // Choosing the current language again still sends the event, which must not produce new
  // functions.
  act(() => setLanguage('ru'));
  expect([result.current.t, result.current.tx]).toEqual([t, tx]);
});
