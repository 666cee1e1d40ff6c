import { AMOUNT, readAmount } from '../../../core/text/amount.ts';
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { PERSONA_NAMES } from '../personaNames.ts';
import { isStockInfoRequest } from '../requests/stockMove.ts';

const ADDRESS_AT_END = russian`[\s,.–—-]{0,9}${PERSONA_NAMES} ?$`;
const BOOKING = russian`зафиксир|публик|провед`;
const COMMIT = russian`зафиксир|публик|провед[иь]|внеси|в выдач|то что выше`;
/** A number or a quoted name means other goods than the whole list: «внеси 500 на кассу», «проведи 2 выдачи». */
const NAMES_GOODS = russian`\d|«[^»]{2}`;

/** «всё», «проведи то что выше»: the issue list that the assistant wrote above is to be recorded. */
export function isCommitIssueListPhrase(text: unknown): boolean {
  const request = normalizeText(text).replace(ADDRESS_AT_END, '');
  const words = request
    .replace(/[!?.,…–—-]+/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  if (!words || (isStockInfoRequest(text) && !says(words, BOOKING))) return false;
  return words === 'все' || (!says(request, NAMES_GOODS) && says(words, COMMIT));
}

export interface IssueListEntry {
  target: string;
  assetHint: string;
  qty: number;
}

const LIST_MARK = String.raw`(?:\d{1,3}[.)]|[*•-](?!\*))?`;
const ISSUE = russian`^\s{0,20}${LIST_MARK}\s{0,9}(?:\*\*)?(?<target>[^*—–-]{2,40}?)(?:\*\*)? ?[—–-] ?(?<item>[^:]{2,160}?): ?(?:\*\*)?${AMOUNT} ?шт`;

/** The lines «Иванов — Дрон Mavic: 2 шт» of the assistant's message. */
export function parseIssueList(text: unknown): IssueListEntry[] {
  return String(text ?? '')
    .split('\n')
    .map((line) => line.match(ISSUE)?.groups)
    .map((found) => ({
      target: plain(found?.target),
      assetHint: plain(found?.item),
      qty: readAmount(found?.amount) ?? 0,
    }))
    .filter(({ target, assetHint, qty }) => target.length >= 2 && assetHint.length >= 2 && qty > 0);
}

const plain = (text = ''): string => text.replaceAll('*', '').trim();
