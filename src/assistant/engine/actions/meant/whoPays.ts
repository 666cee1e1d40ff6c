import { numeralsToDigits } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { peopleNamed } from './peopleNamed.ts';
import { EARNED } from './spokenSums.ts';

export const PAID = russian`\<(?:за|о|вы|у)плати|\<(?:по|за)гаси|\<отда(?:л|й|ю|ё)|\<верн(?:и|у|ё)|\<рас(?:с)?чита|\<перечисл|\<внес|\<ушл[оаи]\>`;
export const BORROWED = russian`\<за(?:нял|ем|йм|долж)|\<одолж|\<в долг|\<к (?:[а-яё]{2,20} )?долгу|\<долг (?:[а-яё]{2,20} ){0,3}?(?:(?:вы|под)рос|увелич|больше\>)|\<взял[аи]? кредит`;
const SOLD = russian`${EARNED}`;
const GIVEN =
  '(?:(?:от|пере|с)?да|подари|(?:за|о|вы|до|рас)?плати|(?:с|за|до|пере)?кину|верну|переве|рассчита|остави|перечисли)л';
const ARRIVED = russian`\<(?:упало|капнуло|прилетело|зачислили|подарили|собрали|скинулись|приняли|пришл[аои],? (?:\d ?){3,9}|положи(?:ла?|ли)?)\>|\<за (?:[а-яё]{3,20} ){1,2}взял[аи]?\>|\<(?:взял|собрал|получил)[аи]? (?:со?|от)\>|\<получил[аи]? (?:\d ?){3,9}|\<деньги в [а-яё]{3,20}|\<${GIVEN}[аи]? нам\>|\<нам (?:[а-яё]{1,20} )?${GIVEN}`;
const GONE = russian`^(?:я )?(?:(?:отдал|(?:за|о)платил)а?|(?:за|до|при)?купил[аи]?)\>|\<за [а-яё]{3,20} отдали\>|\<заправил|\<(?:по|ис)трати|\<(?:ушл|списал)[ои]\>`;

const PRICED = russian`\<(?:вы(?:ход(?:ит|ят)|йд[еу]т)|сто(?:ит|ят)|обойд(?:е|у)тся|прос(?:ит|ят)|долж(?:ен|на|ны)|подорожал[аи]?)\>|\<смет[ау]\>|\<(?:(?:по|под)?счита|прикину)л[аи]?\>.{0,60}\<(?:вышл|получил)[аои]`;
const BOUGHT = russian`\<(?:${GIVEN}|(?:купи|взя)л)`;

/** «Решётки посчитала, 42 тысячи выходит»: nobody has paid anything yet. */
export const isOnlyPriced = (text: string): boolean =>
  says(text, PRICED) && !says(text, BOUGHT) && wasSpent(text) === undefined;

/** «Карьеру должны 12 тысяч», and neither «нам должны» nor «должны привезти» */
const OWES = russian`\<долж(?:ен|на|ны)\>(?! нам\>| (?:[а-яё]{1,20} ){0,3}[а-яё]{1,20}т[ьи]\>)`;
const OWES_US = russian`\<нам (?:[а-яё]{1,20} )?долж`;
export const MORE = russian`\<(?:еще|больше)\>`;

export const owes = (text: string): boolean => says(numeralsToDigits(text), OWES) && !says(text, OWES_US);
/** A debt has come or grown. */
export const hasBorrowed = (text: string): boolean =>
  (says(text, BORROWED) || (owes(text) && says(text, MORE))) && !says(text, PAID);
const ADDED = russian`\<(?:при|до)бав|\<(?:на)?плюс|\<на(?:кин|беж|кап|крут|числ|счита)`;
/** The same of a debt that is known to be meant: «за свет набежало 3000, прибавь». */
export const raisesDebt = (text: string): boolean => hasBorrowed(text) || (says(text, ADDED) && !says(text, PAID));
export const hasEarned = (text: string): boolean => says(text, SOLD);

/** Whether money has gone; undefined where the words don't say it: «заплатили» may be our guests, or we. */
export function wasSpent(text: string, people: readonly string[] = []): boolean | undefined {
  if (hasEarned(text) || says(text, ARRIVED) || payersIn(text, people).includes('others')) return false;
  return says(text, GONE) ? true : undefined;
}

/** The same of a whole message: «отдала водителю 900», where nobody else is named who may have paid. */
export const wasPaid = (text: string, people: readonly string[] = []): boolean | undefined =>
  wasSpent(text, people) ?? (payersIn(text, people).includes('speaker') || undefined);

const GIVE = russian`^(?:${GIVEN}|(?:в|при|за)?нес(?:л|$))(?<ending>[аои])?(?:с[яь])?$`;
/** How those are called who do so: «клиент отдал», «соседка отдала», «кафе отдало», «жильцы отдали». */
const GIVERS: Record<string, RegExp> = {
  '': russian`(?:[^аеиоуыэюямй]|[^оеы]м)$|^(?:пап[аы]|дядя|дедушка|мужчина|староста|коллега)$`,
  а: russian`[аяь]$`,
  о: russian`[оеи]$`,
  и: russian`(?:ител|[^лия])[ыи]$|ева$|[ьл]я$`,
};
const PREPOSITION = russian`^(?:за|на|со?|из|во?|от|по|для|у|ко?|до|после|перед)$`;
/** «Тогда отдала», «500 руб отдал»: how often, when and how much is nobody. */
const NO_GIVER = russian`^(?:[а-яё]{0,3}(?:гда|[кт]уда|сюда)|(?:поза)?вчера|сегодня|сейчас|теперь|опять|сперва|сначала|снова|вот|как|так|там|тут|уж|наконец|сама?|она?|аванс|взнос|долга?|залог|кредит|остаток|весь|часть|тысяч[аи]?|тыщ[аи]?|руб(?:л[ьи])?|деньги|муж|жена|сын|дочь)$`;
/** What is paid may stand there in the same form: «билеты оплатили», but «гости заплатили». */
const PAYS = russian`плати`;
const PAYER = russian`^(?:клиент|заказчик|покупател|гост|жил|родител|хозя|сосед|[а-яё]{2,20}[оеё]вы?$)`;

type Payer = 'others' | 'speaker' | undefined;

/** «Клиент отдал 4500», and not «отдала клиенту 4500»: somebody who is none of us has paid, or who is speaking. */
const payersIn = (text: string, people: readonly string[]): Payer[] =>
  numeralsToDigits(text)
    .split(/[.!?;:]\s|\sчто\s/)
    .map((sentence) => sentence.split(/,\s/).filter((clause) => says(clause, DEED)))
    .flatMap((clauses) => [
      payerIn(clauses.join(', '), people),
      // «Всё повесили, они рассчитались»: the verb's own clause names who paid.
      ...clauses.map((clause) => payerIn(clause, people)).filter((payer) => payer === 'others'),
    ]);

/** «Оля забрала торт, отдала 900», but «Мойка 700, отдала наличкой»: who does nothing gives nothing. */
const DEED = russian`(?:л[аои]?|нес)(?:с[ья])?\>`;

/** «Пришла клиентка, отдала 900» */
const COMES = russian`^(?:(?:при|за|подо|до)(?:ш(?:е|ё)?л|ехал|бежал)|был|позвонил)`;

const COSTS = russian`^(?:обош|выш|стоил|потянул)`;
const TO_THEM = russian`^(?:ей|ему|им)$`;

/** «Отдала водителю 900», «за сверло отдал 650» */
const BEGINS_WITH_PAYMENT = russian`(?:^|, )(?:за [а-яё]{2,20} )?${GIVEN}а?(?:с[ья])?\>`;

function payerIn(sentence: string, people: readonly string[]): Payer {
  const words: string[] = sentence.match(/[а-яё]+/gi) ?? [];
  const verb = words.findIndex((word) => says(word, GIVE));
  const ending = words[verb]?.match(GIVE)?.groups?.ending ?? '';
  const isGoverned = (at: number) =>
    says(words[at - 1], PREPOSITION) ||
    // «За осмотр хозяйка дала 800»
    (ending !== '' && says(words[at - 2], PREPOSITION) && !says(words[at], PAYER));
  const mayBePaid = /^и?$/.test(ending) && says(words[verb], PAYS);
  const isProven = (word: string, at: number) => !mayBePaid || says(word, PAYER) || (at > 0 && /^[А-ЯЁ]/.test(word));
  const before = words.slice(0, Math.max(0, verb));
  const deed = before.findIndex((word, at) => says(word, DEED) && !says(word, PAYER) && !isGoverned(at));
  // «Санкнижка обошлась в 2300, платила картой»
  if (says(words[deed], COSTS)) return undefined;
  // «Соседка привезла яблоки, отдала ей 600»
  if (deed >= 0 && says(words[verb + 1], TO_THEM)) return 'speaker';
  const givers = before.filter(
    (word, at) =>
      word.length > 2 &&
      // «Залила бензина, платила наличными»
      (deed < 0 || at < deed || (at > deed && says(words[deed], COMES))) &&
      says(word, GIVERS[ending]) &&
      !says(word, NO_GIVER) &&
      !isGoverned(at) &&
      // «10 кг риса»
      unitOfWord(words[at - 1]) === null,
  );
  if (givers.some((word) => isProven(word, words.indexOf(word)) && peopleNamed(word, people).length === 0))
    return 'others';
  const isSpeaker =
    givers.length === 0 && says(sentence, BEGINS_WITH_PAYMENT) && !words.some((word) => says(word, PAYER));
  return isSpeaker ? 'speaker' : undefined;
}
