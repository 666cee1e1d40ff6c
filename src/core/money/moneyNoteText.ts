import { getLanguage, type LanguageCode } from '../i18n/language.ts';
import { fillPlaceholders, tx } from '../i18n/translate.ts';
import { parseMoneyNote, TRANSFER_MARK } from './moneyNote.ts';

/** Each side of a transfer names the other. Stored in Russian, like all notes, and translated where it is shown. */
const OUTGOING = 'Перевод на счёт {name}.';
const INCOMING = 'Поступление со счёта {name}.';

export const transferNotes = (from: string, to: string, comment: string) => ({
  outgoing: `${fillPlaceholders(OUTGOING, { name: to })} ${comment}`,
  incoming: `${fillPlaceholders(INCOMING, { name: from })} ${comment}`,
});

export interface NotedMovement {
  note: string;
  source_location: string;
  target_location: string;
}

/** The comment of a money movement as people read it: without marks, in their language. */
export function moneyComment(
  { note, source_location: from, target_location: to }: NotedMovement,
  language: LanguageCode = getLanguage(),
): string {
  const comment = parseMoneyNote(note).comment.replace(TRANSFER_MARK, '').trim();
  for (const [text, name] of [
    [OUTGOING, to],
    [INCOMING, from],
  ]) {
    const stored = fillPlaceholders(text, { name });
    if (comment.startsWith(stored)) return tx(text, { name }, language) + comment.slice(stored.length);
  }
  return comment;
}

/** The whole note, for where article and counterparty have no places of their own. */
export function moneyNoteText(movement: NotedMovement, language: LanguageCode = getLanguage()): string {
  const { category, counterparty } = parseMoneyNote(movement.note);
  return [tx(category, {}, language), counterparty, moneyComment(movement, language)].filter(Boolean).join(' · ');
}
