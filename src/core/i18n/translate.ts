import { englishText } from './englishTexts.ts';
import { KEYED_TRANSLATIONS } from './keyedTranslations.ts';
import { getLanguage, type LanguageCode } from './language.ts';

/** Values of the placeholders. `context` tells apart two meanings of one Russian text: its key is `text|context`. */
export type TextParams = Record<string, unknown> & { context?: string };

/** Translates a Russian text. Pass it with its `{placeholders}` unfilled and the values apart: `tx('Ещё {n}', { n })`. */
export function tx(text: unknown, params?: TextParams, language: LanguageCode = getLanguage()): string {
  if (text === null || text === undefined) return '';
  const russian = String(text);
  const key = params?.context ? `${russian}|${params.context}` : russian;
  return fillPlaceholders((language === 'en' && englishText(key)) || russian, params);
}

/** Translates a dotted key such as `auth.signIn`. */
export function t(key: string | null | undefined, params?: TextParams, language: LanguageCode = getLanguage()): string {
  if (key === null || key === undefined) return '';
  const russian = keyedText('ru', key);
  return fillPlaceholders(keyedText(language, key) || russian || key, params);
}

/** Values go in literally: a "$" stays a "$". Placeholders without a value stay as written. */
export function fillPlaceholders(text: unknown, params?: TextParams): string {
  let filled = text === null || text === undefined ? '' : String(text);
  for (const [name, value] of Object.entries(params ?? {})) {
    filled = filled.replaceAll(`{${name}}`, () => (value === null || value === undefined ? '' : String(value)));
  }
  return filled;
}

function keyedText(language: LanguageCode, key: string): string | undefined {
  const table: Readonly<Record<string, string>> = KEYED_TRANSLATIONS[language] ?? KEYED_TRANSLATIONS.ru;
  return Object.hasOwn(table, key) ? table[key] : undefined;
}

/** The options of a table at module level, for a select or a row of chips. */
export function translateLabels<Option extends { label: string }>(options: readonly Option[]): Option[] {
  return options.map((option) => ({ ...option, label: tx(option.label) }));
}
