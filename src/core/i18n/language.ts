import { keepLoading } from '../errors/keepLoading.ts';
import { emit } from '../events/windowEvents.ts';
import { deviceValues } from '../storage/storedValues.ts';
import { hasEnglishTexts, loadEnglishTexts } from './englishTexts.ts';

export type LanguageCode = 'ru' | 'en';

/** Russian is the source language of every text. */
export const supportedLanguages: readonly { code: LanguageCode; name: string; nativeName: string; flag: string }[] = [
  { code: 'ru', name: 'Russian', nativeName: 'Русский', flag: '🇷🇺' },
  { code: 'en', name: 'English', nativeName: 'English', flag: '🇬🇧' },
];

export const LANGUAGE_CHANGED_EVENT = 'app-language-changed';

const STORAGE_KEY = 'app_language';
/** Where Russian is widely read, the interface starts in Russian. */
const RUSSIAN_READING = /^(ru|be|kk|uz|uk|ky|tg|hy|ka|az)/;

let current: LanguageCode = detectLanguage();

function isLanguageCode(value: unknown): value is LanguageCode {
  return value === 'ru' || value === 'en';
}

export function detectLanguage(): LanguageCode {
  if (typeof window === 'undefined') return 'ru';
  const stored = storedLanguage();
  if (stored) return stored;
  try {
    const tag = navigator.language || navigator.languages?.[0] || '';
    return RUSSIAN_READING.test(tag.toLowerCase()) ? 'ru' : 'en';
  } catch {
    return 'ru';
  }
}

let written: LanguageCode | null = null;

/** The stored choice is read afresh, so another tab's change is followed by the next text. */
export function getLanguage(): LanguageCode {
  return written ?? storedLanguage() ?? current;
}

/**
 * Writes a text that exists in Russian only, as the assistant's answers do: its dates, sums and units are Russian in the
 * English interface too. Only for work without a pause: a screen that draws meanwhile would get the same.
 */
export function inRussian<Text>(write: () => Text extends Promise<unknown> ? never : Text): Text {
  const before = written;
  written = 'ru';
  try {
    return write();
  } finally {
    written = before;
  }
}

export function setLanguage(code: LanguageCode): void {
  current = code;
  if (typeof window === 'undefined') return;
  if (deviceValues.write(STORAGE_KEY, code)) document.documentElement.lang = code;
  emit(LANGUAGE_CHANGED_EVENT, code);
  if (code === 'en' && !hasEnglishTexts())
    void prepareLanguage().then(() => emit(LANGUAGE_CHANGED_EVENT, getLanguage()));
}

/** Makes the current language ready; awaited before the first screen is drawn, which would else begin in Russian. */
export async function prepareLanguage(): Promise<void> {
  const code = getLanguage();
  document.documentElement.lang = code;
  // Without the texts the interface begins in Russian.
  if (code === 'en') await loadEnglishTexts().catch(followEnglishTexts);
}

function followEnglishTexts(): void {
  void keepLoading(loadEnglishTexts).then(() => emit(LANGUAGE_CHANGED_EVENT, getLanguage()));
}

export function dateLocaleFor(language: LanguageCode = getLanguage()): 'ru-RU' | 'en-US' {
  return language === 'en' ? 'en-US' : 'ru-RU';
}

function storedLanguage(): LanguageCode | null {
  if (typeof window === 'undefined') return null;
  const stored = deviceValues.read(STORAGE_KEY);
  return isLanguageCode(stored) ? stored : null;
}
