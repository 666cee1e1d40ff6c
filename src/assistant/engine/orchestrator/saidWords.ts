import { russian } from '../../../core/text/russianPattern.ts';
import { FOREIGN_CURRENCY } from '../parser/money/accounts.ts';

/** The few words by which `DOUBTS` tell what happened. Only those that leave no doubt themselves: «забрали» may be either way. */

export const CAME = russian`\<(?:при|за|под)вез(?:л[аио]|ен)|\<поступил|\<оприход|\<закупил`;
export const WENT = russian`\<(?:спи(?:са|сыва|ши)|ушл[ои]\>|выда(?:л|й|н|ть)|отгру[зж]|прода(?:л|н)|(?:из)?расходова|потрати|истрати|раз(?:би|да)л|вы(?:броси|кину)|испорти|протух|скис)`;
export const COUNTED = russian`\<(?:оста(?:л[аои]с|лся|ется|ток)|стало|в наличии|(?:пере|под|на|по)?счита|инвентар|по факту|на самом деле)`;
export const CORRECTED = russian`\<(?:теперь|всего|(?:взве|переве|изме|прове)[а-яё]{2,6}|исправ|поправ|ошиб|не \d|н[оу]л[ьяю]|обнул|(?:за)?кончи|нет\>)`;

export const TO_BUY = russian`\<(?:(?:до|за)?купить|(?:до)?заказать)\>`;
export const TO_DO = russian`[а-яё](?:ть|ти|чь)(?:ся)?\>|задач|напомни|пусть|надо|нужн`;
/** «Забрать коронки» */
export const INFINITIVE = /^([а-яё]{3,20}?)(?:ть|ти)(?:ся)?(?![а-яё])/;

export const TAKES_AWAY = russian`\<(?:убер|убра|удал|сним|сня|сотр|очист|отмен|вычерк|выки|снес|стер|без\>|больше не|не (?:нуж|надо)|замен|перепи|передел|исправ|сократ|вместо|нов(?:ый|ое) текст|обнови)`;
export const RENAMES = russian`переим|наз[оыв]|имен[уоа]|зов|исправ|поправ|замен|поменя|смени|опечат|теперь|вместо|, а |не `;

export const INSTEAD = russian`\<(?:вместо|а не|забери у|не .{1,30}, а)\>`;

export const FOREIGN = russian`${FOREIGN_CURRENCY}`;
export const OWED = russian`\<дол[гж]`;
/** «Наличкой», «на карту»: an account, though not by its name. */
export const ACCOUNT = russian`сч[её]т|\<(?:нал|безнал|карт|касс|банк|перев[её])`;
