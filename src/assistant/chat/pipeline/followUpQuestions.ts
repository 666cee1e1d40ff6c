/*
 * Turns a short follow-up into the full question it stands for. It goes back to the last message
 * of the person that was no follow-up, then lays each later one over it in turn, replacing the
 * period, the file format or the kind of movement. The result is a plain text that can be read
 * like any first question.
 */
import { replaceAllMatches, russian } from '../../../core/text/russianPattern.ts';
import { isOnlyPeriod, withoutPeriod } from '../../../reports/period/spokenPeriods.ts';
import { askedOf } from '../../../reports/questionsIn.ts';
import { isBareDateFollowUp } from '../../../reports/requests/dayRequests.ts';
import { isWarehouseDocumentRequest, namesFinanceReport } from '../../../reports/requests/documentRequests.ts';
import { isPeriodReportRequest } from '../../../reports/requests/fileRequests.ts';
import { EXCEL, MOVEMENTS, PDF } from '../../../reports/requests/requestWords.ts';
import { isOtherFormatRequest } from '../../../reports/requests/sheetEditRequests.ts';
import { withoutShelves } from '../../../reports/shelfAsPlace.ts';
import { isStockInfoRequest } from '../../engine/requests/stockMove.ts';

/**
 * Takes off several such words in a row: «ну а теперь в ноябре» becomes «в ноябре». Each needs a
 * space after it, so longer words that begin alike stay whole.
 */
const LEADS_ON = /^(?:(?:ну|так|и|а|теперь)\s+)+/i;

/** «А за неделю?», «теперь в ноябре» */
export function isOtherPeriod(text: string): boolean {
  const said = text.replace(LEADS_ON, '');
  return isBareDateFollowUp(text) || (/^(?:за|во?|на|со?)\s/i.test(said) && isOnlyPeriod(said));
}

/** «А приходы?», «а что ушло вчера?» */
const OTHER_MOVEMENT = russian`^(?:что |сколько )?(?<moved>${MOVEMENTS})[?.!\s]{0,9}$`;
/**
 * Needs a leading «а», «и» or the like: a bare «приходы» is a question of its own.
 */
const otherMovement = (text: string): string | undefined =>
  LEADS_ON.test(text)
    ? withoutPeriod(text.replace(LEADS_ON, '')).trim().match(OTHER_MOVEMENT)?.groups?.moved
    : undefined;

const ASKS_MOVED = russian`\<(?:что|сколько)\>|\<${MOVEMENTS}`;

const FORMAT = russian`${PDF}|${EXCEL}[а-яё]{0,2}|\<xlsx?\>`;

const isFollowUp = (text: string): boolean =>
  isOtherPeriod(text) || isOtherFormatRequest(text) || otherMovement(text) !== undefined;

/** The question anew, with what the next message has put in place of its words. */
function askAnew(asked: string, text: string): string {
  const said = text.replace(LEADS_ON, '');
  if (isOtherPeriod(text)) return `${withoutPeriod(asked)} ${said}`;
  if (isOtherFormatRequest(text))
    return `${replaceAllMatches(asked, FORMAT, ' ').trim()} ${said.replace(/^во? /i, '')}`;
  const other = askedOf(asked, otherMovement(text) ?? '');
  // What is left beside the movement: «а что ушло вчера?» leaves «вчера?». The letter or digit
  // asked for below keeps a lone «?» from wiping out the earlier period.
  const when = replaceAllMatches(said, ASKS_MOVED, ' ').trim();
  return isOnlyPeriod(when) && /[а-яё\d]/i.test(when) ? `${withoutPeriod(other)} ${when}` : other.trim();
}

/** «А вчера?», «а приходы?» behind a question about the stock or a sheet ask for the same, but for that; null for others. */
export function continuedQuestion(
  text: string,
  earlier: readonly { role: string; content: string }[],
  shelves: readonly { name: string }[] = [],
): string | null {
  // A new format is no question to repeat when it comes last, but one among the earlier messages
  // is still worked in by askAnew.
  if (!isFollowUp(text) || isOtherFormatRequest(text)) return null;
  const said = earlier.filter(({ role }) => role === 'user').map(({ content }) => content);
  const first = said.findLastIndex((message) => !isFollowUp(message));
  // The checks and the rewriting run on the text without shelf names; withNames is applied once,
  // to the finished question.
  const { text: asked, withNames } = withoutShelves(said[first] ?? '', shelves);
  const isAnswerable = [isStockInfoRequest, isPeriodReportRequest, isWarehouseDocumentRequest, namesFinanceReport].some(
    (is) => is(asked),
  );
  // Goes from oldest to newest, so the latest period or movement wins. The current text is added
  // here and must not be in the earlier messages already.
  return isAnswerable ? withNames([...said.slice(first + 1), text].reduce(askAnew, asked)) : null;
}
