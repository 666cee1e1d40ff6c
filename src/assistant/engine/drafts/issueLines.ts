import { CARD_HEADER_PATTERN } from '../../../core/records/cardText.ts';
import { AMOUNT, readAmount } from '../../../core/text/amount.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { cleanListItem, isConcreteItemName } from '../requests/textExtractors.ts';

const BULLET = /^[•*-]\s*/;
const ITEM_FIRST = russian`^(?<name>.{1,160}?) [—–-] ?${AMOUNT} ?(?:шт\.?)? ?→ ?(?<target>.{1,160})$`;
const ISSUE_FIRST = russian`выдач[аеиуы]? ${AMOUNT} ?шт\.? ?[«"](?<name>[^»"]{1,160})[»"] ?→ ?[«"](?<target>[^»"]{1,160})[»"]`;

/** One line in which the assistant says what goes to whom: «Дрон Mavic — 2 шт → Иванов». */
export function parseIssueLine(line: string): { name: string; qty: number; target: string } | null {
  const text = line.trim().replace(BULLET, '');
  if (!text || CARD_HEADER_PATTERN.test(line.trim())) return null;
  for (const wording of [ITEM_FIRST, ISSUE_FIRST]) {
    const found = text.match(wording)?.groups;
    const [name, target] = [cleanListItem(found?.name), cleanListItem(found?.target)];
    const qty = readAmount(found?.amount) ?? 0;
    if (isConcreteItemName(name) && qty > 0 && target) return { name, qty, target };
  }
  return null;
}

const NAME_BEFORE = '[а-яa-z0-9-]{2,24}:';
const NAMED_ITEM = russian`^${NAME_BEFORE} ?.{1,160}? [—–-] ?\d[\d.,\s]{0,12}шт`;
const NAME_ALONE = russian`^${NAME_BEFORE}\s{0,9}$`;
const COUNTED_ITEM = russian`[—–-] ?\d[\d.,\s]{0,12}шт`;
const STOCK_LINE = russian`остаток|позиц`;

/**
 * A reply without the lists of what is being handed out: its cards show the same. Only for messages that carry
 * operation cards; in any other answer such a list is the answer.
 */
export function stripIssueListLines(text: string): string {
  let insideList = false;
  const kept = text.split('\n').filter((line) => {
    const content = line.trim().replace(BULLET, '');
    if (parseIssueLine(line) || says(content, NAMED_ITEM)) return false;
    if (says(content, NAME_ALONE)) {
      insideList = true;
      return false;
    }
    if (insideList && says(content, COUNTED_ITEM) && !says(content, STOCK_LINE)) return false;
    if (content) insideList = false;
    return true;
  });
  return kept
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}
