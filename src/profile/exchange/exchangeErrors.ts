import { translateSentence } from '../../core/i18n/sentences.ts';
import { tx } from '../../core/i18n/translate.ts';

/** Errors of an exchange come as Russian sentences, some with the file's line or the record's title before them. */
export function exchangeErrorText(text: string): string {
  const [, line, title, reason] = text.match(/^(?:Строка (\d+)|(«.*»)): (.*)$/s) ?? [];
  if (line) return tx('Строка {line}: {reason}', { line, reason: translateSentence(reason) });
  return title ? `${title}: ${translateSentence(reason)}` : translateSentence(text);
}
