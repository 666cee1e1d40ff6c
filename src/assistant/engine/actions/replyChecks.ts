import { trimText } from '../../../core/text/normalizeText.ts';
import { allMatches, replaceAllMatches, russian, says } from '../../../core/text/russianPattern.ts';
import { movementWords } from '../../../core/warehouse/movementWords.ts';
import { wantsAnswer } from '../requests/questions.ts';

export const ACTION_NOT_PREPARED_MESSAGE = 'Не удалось подготовить действие. Данные не изменены.';
/** Above cards that wait for the user. */
export const PREPARED = 'Я подготовила изменение. Проверьте детали и подтвердите.';
export const MODEL_NO_REPLY_MESSAGE = 'Модель не ответила. Повтори ещё раз.';

/** Stems of verbs whose past («создала») and passive («создана») forms say that something was written. */
const DONE_STEMS =
  'созда|добави|зафиксирова|оформи|обнови|записа|списа|переименова|подписа|сформирова|отправи|нарисова|сгенерирова|прикрепи|выгрузи|удали|измени|сохрани';
const PAST = `(?:${DONE_STEMS})л[аои]?|(?:внес|занес|разнес|перенес|прове)л[аои]?`;
const PASSIVE =
  '(?:созда|добавле|зафиксирова|оформле|обновле|записа|списа|переименова|подписа|сформирова|отправле|нарисова|сгенерирова|прикрепле|выгруже|удале|измене|сохране|выставле|внесе|занесе|разнесе|перенесе|проведе)н[аоы]?';
const PRESENT =
  'создаю|создаем|добавляю|внесу|занесу|зафиксирую|оформляю|провожу|проведу|обновляю|переношу|перенесу|записываю|списываю|спишу|переименовываю|подписываю|сформирую|отправляю|нарисую|сгенерирую|прикрепляю|выгружаю|изменяю|удаляю';

/** A reply claims finished or begun work. Whole words only: «удалось», «готовое» and «создание» claim nothing. */
const DONE_CLAIM_PATTERN = russian`\<(?:${PAST}|${PASSIVE}|${PRESENT}|готово)\>|\<отчет готов\>`;

/** «Выдала 2 мешка» without a subject speaks of the assistant itself, «Пришла краска» does not. «Анна выдала дрель» answers a question. */
const OWN_WORK = russian`(?:^|[.!?:\n] ?|\<я )(?=[а-яё]{2,20}ла\>)(?!(?:приш|уш|поступи)ла)(?:${movementWords(['told'])}|(?:отгрузи|отпусти|погаси|переве|оплати|заплати|перечисли|постави|назначи|поручи|закры|заверши|отмени|верну|убра)ла)`;

/** The same of any verb: «Отметила: касса сверена», «Задача назначена Зое». «Поняла не всё» and «Оставила как есть» claim nothing. */
const OWN_DEED = russian`(?:^|[.,!?:\n] ?|\<я )(?!(?:поняла|оставила|сначала)\>)[а-яё]{3,20}ла\>|\<(?:назначе|поставле|поруче|отмече|заверше|запланирова)н[аоы]?\>`;

/** Who is spoken to in English answers in it. */
const OWN_WORK_ENGLISH =
  /(?:^|[.!?:\n]\s?|\bI(?:['’]ve| have)? (?:just )?)(?:done|issued|recorded|booked|received|transferred|moved|paid|wrote off|written off|created|added|updated|changed|renamed|deleted|removed|cancell?ed|saved|sent|closed|assigned)\b/i;

/** «Хорошо, я напомню»: nobody will, unless a tool was called. */
const PROMISE = russian`\<(?:напомню|поставлю|запишу|передам|спрошу|напишу|позвоню|сообщу|предупрежу|отмечу|закажу|назначу|создам|добавлю|обновлю|удалю|закрою|отправлю|спишу|проверю|посмотрю|посчитаю)\>`;
/** «Назовите количество, и я запишу» waits for an answer. */
const WAITS = russian`\?|\<(?:скажи|напиши|назов|уточни|пришл|подтверд|если|когда|могу)`;

/** «Я заказала ещё 500» beside any answer. What was only looked at changes nothing. */
const OWN_WORDS = russian`\<я (?:уже )?(?!(?:поняла|посмотрела|проверила|нашла|посчитала|увидела|подумала|забыла)\>)[а-яё]{3,20}ла\>`;

const NOT_DONE = russian`(?:ничего )?\<не (?:(?:смогл[аи]?|смог|получилось|удалось|была?|были|было) )?(?:${PAST}|${PASSIVE}|${PRESENT})\>`;

/** The parser's offer to make a missing item: it waits for the user's word. */
const OFFER = russian`», и я сразу заведу ее и проведу операцию`;
/** What somebody else has said, or may say: «создай задачу: Мишу записали». */
const QUOTED = russian`«[^»]{0,300}»`;

/** Texts that sound like finished work and only report it. */
export const DONE_CLAIM_EXCEPTIONS = russian`не зафиксирован|^\s{0,9}📊|оперативный отчет|выдано и перемещено|поступления ?/ ?списания`;

/** «Списала 5 штук», «готово»: the same of every verb, for replies to a question. */
const OWN_CLAIM = russian`(?:^|[.!?:\n] ?|\<я )(?:(?:${DONE_STEMS}|внес|занес|разнес|перенес|прове)ла|готово)\>|\<(?:${PRESENT})\>`;

/**
 * Whether a reply says that the assistant writes or wrote something; «ничего не записала» does not. To somebody who has
 * `asked` and ordered nothing «Кабель списан вчера» tells what the records say.
 */
export function replyClaimsWrite(text: unknown, asked = ''): boolean {
  const told = [NOT_DONE, OFFER, QUOTED].reduce(
    (rest, harmless) => replaceAllMatches(rest, harmless, ' '),
    String(text ?? ''),
  );
  if (says(told, PROMISE) && !says(told, WAITS)) return true;
  return [wantsAnswer(asked) ? OWN_CLAIM : DONE_CLAIM_PATTERN, OWN_WORK, OWN_WORDS, OWN_WORK_ENGLISH].some((claim) =>
    says(told, claim),
  );
}

/**
 * Whether a language model tells of its own work to somebody who has given an order. Only its words are judged so: the
 * application's own begin with «Сначала», too.
 */
export const tellsOwnDeed = (text: string, asked: string): boolean =>
  asked !== '' &&
  !wantsAnswer(asked) &&
  (says(replaceAllMatches(text, NOT_DONE, ' '), OWN_DEED) || echoesOrder(text, asked));

const ORDERED = russian`(?:^|[,.!;] )(?:и |а |пожалуйста |ну )?(?<verb>[а-яё]{3,20}(?:[йи]|ь|йте|ите|ьте))\>`;
/** «Сочиню», «закрыта», «перенесла» */
const DEED = russian`(?:[юу]|ла|[нт][аоы]?)$`;
/** What was denied or done before, the name of a record, and what says nothing. */
const BESIDE_DEED = russian`\<(?:не|уже) [а-яё]{3,20}|«[^»]{0,200}»|\<(?:хорошо|сейчас|конечно|обязательно|задач[аиу])\>`;

/** «Закрывай», «Задача закрыта»: a reply that only repeats the order. */
function echoesOrder(text: string, asked: string): boolean {
  const wordsIn = (words: string) => words.toLowerCase().match(/[а-яё]{3,}/g) ?? [];
  const beginning = (word = '') => word.toLowerCase().slice(0, 4);
  const [told, heard] = [replaceAllMatches(text, BESIDE_DEED, ' '), asked].map(wordsIn);
  const verbs = allMatches(asked, ORDERED).map(({ groups }) => beginning(groups?.verb));
  return (
    !says(text, WAITS) &&
    told.some((word) => says(word, DEED) && verbs.includes(beginning(word))) &&
    told.every((word) => heard.some((other) => beginning(other) === beginning(word)))
  );
}

const ACTION_JSON_PATTERN =
  /proposed_actions|CREATE_TASK_DRAFT|CREATE_ASSET_DRAFT|CREATE_INVENTORY_EVENT_DRAFT|"payload"\s{0,20}:/;

/** A reply that shows the user raw action data. */
export function looksLikeActionJson(text: unknown): boolean {
  const reply = trimText(text);
  if (ACTION_JSON_PATTERN.test(reply) && /[{[]/.test(reply)) return true;
  return reply.startsWith('{') && /"(?:type|payload|proposed_actions)"/.test(reply);
}

/** What is shown: the processed text, nothing when all of it was taken out, or the word that the model was silent. */
export function finalReplyText(raw: unknown, processed: unknown): string {
  return trimText(processed) || (trimText(raw) ? '' : MODEL_NO_REPLY_MESSAGE);
}
