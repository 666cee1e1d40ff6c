import { numeralsToDigits } from '../../core/text/numerals.ts';
import { russian, says } from '../../core/text/russianPattern.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { EITHER_WAY } from '../../core/warehouse/movementTable.ts';
import { movementWords } from '../../core/warehouse/movementWords.ts';
import { DATIVE, MOVEMENTS } from './requestWords.ts';

/** «Купили» and «отдали» may speak of money, too. */
const MOVES = `${movementWords()}|(?:привез|${EITHER_WAY})л[аи]?`;
const COUNTED_MOVEMENT = russian`\<(?:${MOVES}) (?:(?:сегодня|вчера|утром|днем|вечером) ){0,2}(?:${DATIVE} ){0,2}\d{1,9}(?!\d|[./]\d|-| ?(?:${ANY_MONTH}|числ|дн|недел|месяц|час))`;
/** «Два весла и канат отдали Глебу, по ведомости» */
const COUNTED_FIRST = russian`^\d{1,9} (?!${ANY_MONTH}|числ|дн|недел|месяц|час)(?:\S{1,30} ){1,5}${movementWords(['told', 'spoken'])}`;
const ASKS = russian`\?|^(?:что|кто|кому|сколько|когда|где|куда|как(?:ой|ая|ие)) `;

/** «пришло 20 мешков по накладной», «спиши 2 лампы, разбились при выдаче»: goods move, whatever paper is spoken of. */
export const tellsMovement = (text: unknown): boolean =>
  !says(text, ASKS) && (says(text, COUNTED_MOVEMENT) || says(numeralsToDigits(String(text ?? '')), COUNTED_FIRST));

const ASKED = russian`\<${MOVEMENTS}`;
const ORDER_OR_PAPER = russian`\<(?:${movementWords(['order', 'infinitive'])}|акт(?:а|ы|ов)?\>|заявк|письм|бланк|протокол)`;

/** «выдачи за неделю в excel», «что продали вчера, файлом»: what a report is to tell of. */
export const asksForMovements = (text: unknown): boolean =>
  says(text, ASKED) && !says(text, ORDER_OR_PAPER) && !tellsMovement(text);
