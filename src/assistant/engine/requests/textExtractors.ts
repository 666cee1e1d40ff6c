import { normalizeText } from '../../../core/text/normalizeText.ts';
import { firstMatch, russian, says } from '../../../core/text/russianPattern.ts';

/** A note holds the beginning of the user's words, never the whole of a long message. */
export const NOTE_MAX_LENGTH = 240;

const RECORD_OPERATION = russian`(?:добав|запис|внеси|занес|зафиксир|оформ|провед|созда).{0,32}в операц`;

/** «добавь в операции»: something is to become a new operation, not to change one. */
export const asksToRecordOperation = (text: unknown): boolean => says(text, RECORD_OPERATION);

const INSTRUCTION = russian`^(?:(?:надо|нужно|необходимо|следует|сделай|замени|перепиши)\>|поправ|измен|исправ)`;

/** Whether a value opens with an instruction, which must not be stored as a place or a note. */
export const startsWithInstruction = (text: unknown): boolean => says(normalizeText(text), INSTRUCTION);

const NOTES = [
  russian`(?:описани[ея]|примечан\w{0,5}|в операци\w{0,4})[:\s]{1,9}[«"]?(?<note>[^»"]{3,240})`,
  russian`напиш[иь] [«"](?<note>[^»"]{3,240})[»"]`,
];

/** «примечание: «без упаковки»» → «без упаковки» */
export function extractQuotedNote(text: unknown): string | undefined {
  return firstMatch(String(text ?? ''), NOTES)?.groups?.note.trim() || undefined;
}

const ISSUE_SOURCES = [russian`выдач\w{0,3} с (?<place>[\w./:*-]{2,24})`, russian`\<с (?<place>[\w./:*-]{2,24}) ушл`];

/** «выдача с А-12», «с Основного ушло»: the place that a whole issue list leaves from. */
export function extractIssueSource(text: unknown): string {
  const place = firstMatch(String(text ?? ''), ISSUE_SOURCES)?.groups?.place;
  return (place ?? '').replace(/[:*]/g, '').trim();
}

/** «1) **Дрель** «Bosch»» → «Дрель Bosch» */
export function cleanListItem(text: unknown): string {
  return String(text ?? '')
    .trim()
    .replace(/^\d{1,9}[.)]\s*/, '')
    .replace(/\*\*|[«»"]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

export const isConcreteItemName = (name: string): boolean =>
  name !== '' && !['позиция', 'позици', 'позицию'].includes(name.toLowerCase());
