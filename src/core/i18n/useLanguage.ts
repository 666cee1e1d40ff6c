/*
 * Gives a component the current language as one state object, so its texts and date locale come
 * from the same code. A window event replaces that object and so renders the component again; an
 * event that changes nothing returns the old object.
 */
import { useEffect, useState } from 'react';
import { onWindowEvent } from '../events/windowEvents.ts';
import { hasEnglishTexts } from './englishTexts.ts';
import {
  dateLocaleFor,
  getLanguage,
  LANGUAGE_CHANGED_EVENT,
  type LanguageCode,
  setLanguage,
  supportedLanguages,
} from './language.ts';
import { type TextParams, t, tx } from './translate.ts';

/** The language a component renders in, with both translation calls bound to it. */
export function useLanguage() {
  const [speech, setSpeech] = useState(() => speak(getLanguage()));

  useEffect(() => {
    // Comparing `complete` too means that the same code announced again still gives new texts once
    // the English ones have arrived.
    const follow = (code: LanguageCode) =>
      setSpeech((now) => (now.lang === code && now.complete === isComplete(code) ? now : speak(code)));
    // The language may have changed after the first render, before this effect began to listen.
    follow(getLanguage());
    return onWindowEvent(LANGUAGE_CHANGED_EVENT, follow);
  }, []);

  return speech;
}

function speak(lang: LanguageCode) {
  return {
    lang,
    complete: isComplete(lang),
    setLanguage,
    t: (key: string | null | undefined, params?: TextParams, language: LanguageCode = lang) => t(key, params, language),
    tx: (text: unknown, params?: TextParams, language: LanguageCode = lang) => tx(text, params, language),
    dateLocale: dateLocaleFor(lang),
    supportedLanguages,
  };
}

function isComplete(lang: LanguageCode): boolean {
  return lang === 'ru' || hasEnglishTexts();
}
