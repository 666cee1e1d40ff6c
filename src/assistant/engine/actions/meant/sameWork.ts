import { nameStems } from '../../../../core/text/matchNames.ts';
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { allMatches, russian, says } from '../../../../core/text/russianPattern.ts';
import { listenTo } from './heard.ts';
import { listenToTitles } from './titlesHeard.ts';

export const wordsOf = (text: string): string[] =>
  nameStems(text)
    .split(' ')
    .filter((word) => word.length >= 3);

/** «заказ муки» and «Заказать муку»: what is done, and to what. */
export const isSameWork = ([work, ...things]: string[], title: string[]): boolean =>
  hasSameRoot(work, title[0]) && things.every((thing) => title.includes(thing));

/** «мастер» and «Вызвать мастера»: the work may be another. */
export const isSameThing = (object: string[], title: string[]): boolean =>
  object.slice(object.length > 1 ? 1 : 0).every((thing) => title.includes(thing));

const PREFIX = /^(?:пере|при|под|про|раз|рас|за|по|вы|на|от|до|об|из|ис)(?=.{3})/;
const VOWELS = /[аеиоуыэюяьъй]/g;

/** A noun and its verb begin alike, or share two consonants behind their prefixes: «покупка» and «купить». */
export function hasSameRoot(noun: string, verb = ''): boolean {
  const root = (word: string) => word.replace(PREFIX, '').replace(VOWELS, '').slice(0, 2);
  return noun.slice(0, 3) === verb.slice(0, 3) || (root(noun).length === 2 && root(noun) === root(verb));
}

const PAST = russian`\<[а-яё]{2,20}(?:л[аио]?(?:с[ья])?|н[аоы]|[аеё]н|ыт[аоы]?|[внп]е[зск]|мог)\>`;
export const NOT = russian`\<не\>`;

/** «Показания сдала» says the task's own verb in the past. */
export const tellsItsEnd = (text: string, { title }: { title: string }): boolean =>
  text
    .split(/[,;.]\s/)
    .filter((clause) => !says(clause, NOT))
    .some((clause) => allMatches(clause, PAST).some(([word]) => hasSameRoot(normalizeText(word), wordsOf(title)[0])));

/** «Помыть», «отвезти», «помочь», and neither «пусть» nor «десять», «хоть» nor «гости». */
export const INFINITIVE = russian`\<(?!(?:хо|жу|су|му|пу|чу)ть\>|[а-яё]{2,9}дцать\>)[а-яё]{0,20}(?:[аеиоуы]ть|[нз]ять|[здй]ти|(?:[влмн]е|[рп]а)сти|мочь|[а-яё](?:[жр]ечь|ричь|прячь))(?:ся)?\>`;
/** What is done with a task, and no work of its own. */
const HANDLED = russian`^(?:перен|сдв|постав|сделать|отд|перед|поруч|добав|пом[ое]|усп|знать|быть)`;

/** «Мурату забрать ключи у заказчика» is no «Сдать дорожку заказчику»: other work is ordered, and of the title little is said. */
export function ordersOther(text: string, title: string): boolean {
  const [work] = wordsOf(title);
  const verbs = allMatches(text, INFINITIVE).map(([word]) => normalizeText(word));
  const isLittle = listenToTitles(text)(title).length * 2 <= wordsOf(title).length;
  return isLittle && verbs.some((verb) => !says(verb, HANDLED) && !hasSameRoot(verb, work));
}

/** «Вырезать лису» is no «Вырезать волка»: each has a word of its own, and only the first was said. */
export function namesOther(one: string, other: string, text: string): boolean {
  const [heard, said] = [listenTo(other), listenTo(text)];
  const [[, ...things], [, ...own]] = [wordsOf(one), wordsOf(other)];
  return (
    things.some((word) => heard(word).length === 0 && said(word).length > 0) &&
    own.some((word) => listenTo(one)(word).length === 0 && said(word).length === 0)
  );
}

const OUT_OF = russian`\<(?:из|со?|от)\>`;

/** «Позвонить в столовую по макету» is no «Макет меню столовой». */
const SPEAKS_OF = russian`^(?:позвон|созвон|написать|спросить|узнать|уточн|напомн|сказать|обсуд)`;

/** «Поставить бойлер Ерохиным» and «Установить бойлер Ерохиным», «Сделать смету Жукову» and «Смета для Жукова», but not «стеллаж А» and «стеллаж Б». */
export function isSameObject(one: string, other: string): boolean {
  const [[, ...things], [, ...own]] = [wordsOf(one), wordsOf(other)];
  const isWhole = things.length === own.length || !says(other, INFINITIVE);
  // «Забрать платья из химчистки» brings back what «Отдать платья в химчистку» has taken there.
  const isBack = says(one, OUT_OF) !== says(other, OUT_OF);
  const isAbout = says(one, SPEAKS_OF) && !says(other, SPEAKS_OF);
  return things.length > 1 && isWhole && !isAbout && !isBack && things.every((thing) => wordsOf(other).includes(thing));
}

const LETTER = /(?<![а-яёa-z\d])(?:[а-яёa-z]|\d{1,3})(?![а-яёa-z\d])/gi;
const PREPOSITIONS = /^[аиквосу]$/;
export const lettersOf = (title: string): string =>
  (title.match(LETTER) ?? []).filter((letter) => !PREPOSITIONS.test(letter)).join(' ');
