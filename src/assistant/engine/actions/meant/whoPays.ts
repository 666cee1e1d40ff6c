import { russian, says } from '../../../../core/text/russianPattern.ts';
import { peopleNamed } from './peopleNamed.ts';
import { EARNED } from './spokenMoney.ts';

export const PAID = russian`\<(?:за|о|вы|у)плати|\<(?:по|за)гаси|\<отда(?:л|й|ю|ё)|\<верн(?:и|у|ё)|\<рас(?:с)?чита|\<перечисл|\<внес`;
export const BORROWED = russian`\<за(?:нял|ем|йм|долж)|\<одолж|\<в долг|\<долг (?:[а-яё]{2,20} )?(?:вырос|увелич)|\<взял[аи]? кредит`;
const SOLD = russian`${EARNED}`;
const ARRIVED = russian`\<(?:упало|капнуло|прилетело|зачислили)\>|\<(?:взял|собрал|получил)[аи]? (?:со?|от)\>|\<(?:за|о|вы)?плати(?:л|т)[аи]? нам\>|\<нам (?:за|о|вы)?плати(?:л|т)`;
const GONE = russian`^(?:я )?(?:отдал|(?:за|о)платил)а?\>|\<(?:по|ис)трати|\<(?:ушл|списал)[оаи]?\>`;

const PRICED = russian`\<(?:выход(?:ит|ят)|сто(?:ит|ят)|обойд(?:е|у)тся|прос(?:ит|ят)|долж(?:ен|на|ны)|подорожал[аи]?)\>`;
const BOUGHT = russian`\<(?:[а-яё]{1,4}плати|отда|верну|рассчита|купи|взя|переве)л`;

/** «Решётки посчитала, 42 тысячи выходит»: nobody has paid anything yet. */
export const isOnlyPriced = (text: string): boolean =>
  says(text, PRICED) && ![BOUGHT, SOLD, ARRIVED, GONE].some((verb) => says(text, verb));

export const hasBorrowed = (text: string): boolean => says(text, BORROWED) && !says(text, PAID);
export const hasEarned = (text: string): boolean => says(text, SOLD);

/** Whether money has gone; undefined where the words don't say it: «заплатили» may be our guests, or we. */
export function wasSpent(text: string, people: readonly string[] = []): boolean | undefined {
  if (hasEarned(text) || says(text, ARRIVED) || othersPay(text, people)) return false;
  return says(text, GONE) ? true : undefined;
}

const GIVE = russian`^(?:(?:(?:от|пере|с)?да|(?:за|о|до|рас)?плати|(?:с|за|до)?кину|верну|переве|рассчита|остави|перечисли)л|(?:в|при|за)?нес(?:л|$))(?<ending>[аои])?(?:с[яь])?$`;
/** How those are called who do so: «клиент отдал», «соседка отдала», «кафе отдало», «жильцы отдали». */
const GIVERS: Record<string, RegExp> = {
  '': russian`(?:[^аеиоуыэюямй]|[^оеы]м)$`,
  а: russian`[аяь]$`,
  о: russian`[оеи]$`,
  и: russian`(?:ител|[^лия])[ыи]$|ева$|[ьл]я$`,
};
const PREPOSITION = russian`^(?:за|на|со?|из|во?|от|по|для|у|ко?)$`;
const NO_GIVER = russian`^(?:аванс|долга?|залог|кредит|остаток|весь|часть|вчера|сегодня|тысяч[аи]?|тыщ[аи]?|деньги|муж|жена|сын|дочь)$`;

/** «Клиент отдал 4500», and not «отдала клиенту 4500»: somebody who is none of us has paid. */
function othersPay(text: string, people: readonly string[]): boolean {
  const words = text.match(/[а-яё]+/gi) ?? [];
  const verb = words.findIndex((word) => says(word, GIVE));
  const ending = words[verb]?.match(GIVE)?.groups?.ending ?? '';
  const isGoverned = (at: number) =>
    says(words[at - 1], PREPOSITION) || (ending !== '' && says(words[at - 2], PREPOSITION));
  return words
    .slice(0, Math.max(0, verb))
    .some(
      (word, at) =>
        word.length > 2 &&
        says(word, GIVERS[ending]) &&
        !says(word, NO_GIVER) &&
        !isGoverned(at) &&
        peopleNamed(word, people).length === 0,
    );
}
