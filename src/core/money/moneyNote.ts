import { trimText } from '../text/normalizeText.ts';

/**
 * Article and counterparty of a money movement have no columns of their own. They stand in its note as
 * "[Статья: …]" and "[Контрагент: …]", before the comment.
 */
export interface MoneyNote {
  category: string;
  counterparty: string;
  comment: string;
}

export const TRANSFER_MARK = '[Перевод]';
export const DEBT_PAYMENT_MARK = '[Погашение долга]';

const ARTICLE_TAG = /\[статья:\s*([^\]]+)\]/i;
const COUNTERPARTY_TAG = /\[контрагент:\s*([^\]]+)\]/i;

/** The money screen reads the note of every movement on every recount. */
const parsed = new Map<string, MoneyNote>();
const PARSED_MAX = 500;

export function parseMoneyNote(note: unknown): MoneyNote {
  const text = trimText(note);
  const known = parsed.get(text);
  if (known) return known;

  const [category, withoutArticle] = takeTag(text, ARTICLE_TAG);
  const [counterparty, comment] = takeTag(withoutArticle, COUNTERPARTY_TAG);
  const result = { category, counterparty, comment };
  if (parsed.size > PARSED_MAX) parsed.clear();
  parsed.set(text, result);
  return result;
}

export function formatMoneyNote({ category, counterparty, comment }: Partial<MoneyNote>): string {
  return [tag('Статья', category), tag('Контрагент', counterparty), trimText(comment)].filter(Boolean).join(' ');
}

function takeTag(text: string, pattern: RegExp): [value: string, rest: string] {
  // Behind the last bracket no tag can end, and each opening would be followed in vain to the end of the text.
  const match = text.slice(0, text.lastIndexOf(']') + 1).match(pattern);
  return match ? [match[1].trim(), text.replace(pattern, '').trim()] : ['', text];
}

/** A closing bracket would end the tag early and spill the rest into the comment. */
function tag(name: string, value: string | undefined): string {
  const text = trimText(value).replaceAll(']', '').trim();
  return text && `[${name}: ${text}]`;
}
