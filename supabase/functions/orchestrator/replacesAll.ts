/*
 * Decides from the clauses of an order whether the whole old text has to give way to a new one.
 * The patterns are tried on one clause at a time, and the first clause that passes settles the
 * answer. Clauses that forbid a change are set aside beforehand. Words that are also heard in the
 * old text point to a part of it, which rules out two of the three ways to pass.
 */
import { DELETES } from '../../../src/assistant/engine/actions/meant/deletedTasks.ts';
import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import { withoutMarkup } from './textLines.ts';
import { ADDS, REWRITES, STAYS, SWITCH, type TextOrder } from './textOrder.ts';

const LINE = '(?:строк|строч|фраз|предложени|слов|пункт)';
const ONLY = russian`\<(?:только|лишь|(?:один|одн[ауо]) ${LINE})`;
const REST = russian`\<(?:остальн|прочее|прочие)`;
/**
 * «Удалять не надо» counts too: a word of 5 to 14 letters in «-ть» before «не надо» or «не нужно».
 */
const KEPT = russian`\<(?:не (?:удаля|убира|стира|трога|меня)|[а-яё]{3,12}ть не (?:надо|нужно)\>)`;

const TEXT = '(?:описание|текст|содержание)';
/** «Весь текст», «целиком», «одной строкой», but no «всю строку» */
const WHOLE = russian`\<(?:весь (?!пункт|абзац|раздел)|с чистого листа|всю (?!${LINE}|част)|целиком|полностью|заново|с нуля|(?:одн(?:ой|им)|на одн[уо]) ${LINE})`;
/** «Сотри всё», «всё описание», but no «все цены» */
const EVERYTHING = russian`\<все(?:го)?\>(?!-| (?:же|равно|таки|еще|что|про|об?)\>)[^а-яё]{0,9}(?:$|[а-яё]{1,3}\>|${TEXT}|устарел|неверн|[а-яё]{3,12}и(?:те)?\>)`;
const MAKES_ROOM = russian`\<(?:${SWITCH}|(?:по|с|из)мен[ия]л(?:ся|ась|ось)|обнови|зачерк|напиши|нов(?:ый|ая|ое)\>|друг(?:ой|ая|ое)\>|так(?:ой|ая|ое)\>|неверн|устарел|чист)`;

const REPLACES = '(?:замени|смени|перепиши|сотри|удали|убери|выкинь|очисти)(?:те)?';
/** «Описание замени на …», «новое описание», «вместо старого» */
const ITSELF = russian`\<(?:${REPLACES} (?:стар[а-яё]{2} )?${TEXT}|${TEXT} .{0,40}?(?:${REPLACES}|поменяй(?:те)? на)|${TEXT} теперь\>[^а-яё]{0,9}$|буд(?:ет|ут) (?:только|лишь|одн[аои])[^а-яё]{0,9}$|нов(?:ый|ое) ${TEXT}|вместо (?:(?:стар|прежн|текст|описани|содержани)|(?:него|нее|них|этого)[^а-яё]{0,9}(?:$|(?:на|в|за)пиши|поставь|пусть|одн)))`;
/** Beside the name of the record: «Правила сотри и напиши …», «правила теперь такие: …» */
const ALONE = russian`^[\s,.]{0,9}(?:и )?(?:${REPLACES}(?: на)?|(?:больше )?не нуж(?:е)?н[аоы]?|теперь так(?:ой|ая|ое|ие))[\s,.]{0,9}$`;

/**
 * Sought in everything that was said, since ALONE leaves no place in its clause for a new text: a
 * bare «сотри» needs «напиши», a colon with a space or an opening quote somewhere.
 */
const WRITES = russian`\<(?:на|за|в)пиши|: |«`;

/** Whether all that stands there makes room for the new text. */
export function replacesAll({ said, clauses }: TextOrder, old: string): boolean {
  const names = (words: string) => listenTo(words)(withoutMarkup(old)).length > 0;
  const order = clauses.filter((clause) => !says(clause, KEPT));
  return order.some((clause) => {
    const isLeft = (says(clause, STAYS) && says(clause, ONLY)) || (says(clause, REST) && says(clause, DELETES));
    const isAll = [WHOLE, EVERYTHING].some((all) => says(clause, all));
    const makesRoom = [MAKES_ROOM, DELETES, REWRITES].some((verb) => says(clause, verb));
    if (isLeft || (isAll && makesRoom && !says(clause, ADDS) && !names(clause))) return true;
    const isItself = says(clause, ITSELF) || (says(clause, ALONE) && says(said, WRITES));
    // All clauses are asked here, even those that KEPT set aside: a piece of the old text named
    // anywhere means that the order is about that piece.
    return isItself && !names(clauses.join(' '));
  });
}
