/*
 * Judges whether the words about a task cover all of it, and returns either null or a Russian hint
 * saying what is still open. leftOfTask goes from the plainest evidence to the weakest: a denial,
 * an order to close, no word of an end, a postponement, and last the things named beside the
 * title. For that last step wordsBeside strips the clauses about the task of small words, verbs,
 * units, people and whatever is known already.
 */
import { normalizeText } from '../../../../core/text/normalizeText.ts';
import { numeralsToDigits, ordinalOf } from '../../../../core/text/numerals.ts';
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { unitOfWord } from '../../parser/stock/units.ts';
import { listenTo } from './heard.ts';
import { isFirstName, peopleNamed } from './peopleNamed.ts';
import { hasSameRoot, tellsItsEnd, wordsOf } from './sameWork.ts';
import { listenToTitles } from './titlesHeard.ts';
import { withoutWhen } from './workInTitle.ts';

/** Prepositions, pronouns and the like, and what people say to the assistant itself. */
export const SMALL_WORDS = new Set(
  [
    'без в во для до за из к ко на над о об от перед по под при про с со у через около возле вместе',
    'а бы вот не да даже же и или но ну раз то тоже что чтобы чтоб как когда если где там тут туда сюда потом так также',
    'я мы ты вы он она оно они мне меня мной нам нас его ее её ему ей им их них нее неё нем нём нему себе себя сам сама сами',
    'мой моя мое моё мои мою моей наш наша наши свой своя свое своё свои свою своей это эта этот эти эту этой того той тот та те',
    'весь вся всё все всех всю очень совсем уже наконец наконец-то только-только сегодня вчера утром днем днём вечером ночью',
    'ещё еще можно прям пока',
    'спасибо пожалуйста ура молодец молодцы отлично супер хорошо ок окей норм нормально слушай короче ой',
    'готов готова готово готовы задача задачу задачи дело дела дел закрой закрывай закрыто закрыта закрыт закрыть отметь отмечай запиши лет год года вычеркивай вычёркивай галочка галочку итог',
  ].flatMap((words) => words.split(' ')),
);

/** «Сделала», «позвонили», «прошёл», «сдан» */
const VERB = russian`^[а-яё]{2,20}(?:л|ла|ло|ли|лся|лась|лось|лись|[аеиоуыяё]ть|[зсдй]ти|чь|ться|[яю]т|[еёо][зскг]|[аеяё]н|ена|ено|ены|ана|ано|аны|ыт[аоы]?)$`;

/** Things that end as deeds do */
export const LIKE_VERB = russian`^(?:кран|план|диван|экран|стакан|карман|барабан|чемодан|фонтан|клапан|стол|пол|угол|котел|узел|кабел|мел|зал|вал|чехол|ремен|бензин|магазин|камин)$`;

/** What a text says beside these names: things, and which of them, but no people, days, amounts or deeds. */
function wordsBeside(text: string, names: string, people: readonly string[]): string[] {
  const heard = listenTo(names);
  const isTitled = listenToTitles(names);
  // An ordinal is also held against the names by this second listener, so one that the title has
  // in another form is not taken for a different thing.
  return withoutWhen(numeralsToDigits(text))
    .split(/[^а-яё-]+/i)
    .filter(
      (word) =>
        word.length > 1 &&
        !SMALL_WORDS.has(normalizeText(word)) &&
        (!says(word, VERB) || says(word, LIKE_VERB)) &&
        unitOfWord(word) === null &&
        heard(word).length === 0 &&
        (ordinalOf(word) === null || isTitled(word).length === 0) &&
        !isFirstName(word) &&
        peopleNamed(word, people, text).length === 0,
    );
}

/**
 * Covers «не сделала» as well as «не всё доделали», with at most one such insertion after «не».
 */
const NOT_YET = russian`\<не (?:вс[её] |до конца |совсем )?[а-яё]{2,20}(?:л[аио]?(?:с[ья])?|н[аоы])\>`;
export const CLOSES = russian`\<(?:за)?(?:кр(?:ой|ыв)|кончи)|\<вычеркива`;
/**
 * The lookahead keeps out «сделаю» and «сделает», which promise the work, while «сделала» passes.
 */
export const READY = russian`\<(?:готов|сдела(?![юе])|выполн|успе)`;
/**
 * «Завтрак» is no tomorrow, and «остались довольны» leaves nothing to do; the lookaheads bar both.
 */
const LATER = russian`\<(?:после)?завтра(?!к)|\<через (?:\d|час|день|недел|месяц)|\<(?:еще|пока) нет\>|\<остал(?:ся|ась|ось|ись)(?! (?:довол|рад))\>`;
/**
 * Punctuation needs a space after it and a dash needs one on each side, so «2,5» and hyphenated
 * words stay whole.
 */
const CLAUSE = /[,;.!?]\s|\s[–—-]\s/;
const SHORT = 3;

/** What the words say that is left to do of a task, in the model's terms; null where all of it is done. */
export function leftOfTask(
  text: string,
  title: string,
  {
    told,
    people,
    earlier,
    isOnlyCall,
  }: { told: string; people: readonly string[]; earlier: string; isOnlyCall: boolean },
): string | null {
  const heard = listenToTitles(title);
  const clauses = text.split(CLAUSE);
  const about = clauses.filter((clause) => heard(clause).length > 0).join(', ');
  // Has to come before CLOSES, which finds «закончи» in «не закончили» too and would pass the task
  // as done.
  if (says(about, NOT_YET)) return 'человек говорит, что это ещё не сделано';
  if (says(text, CLOSES)) return null;
  if (!about && !says(text, READY) && !tellsItsEnd(`${earlier} ${text}`, { title }))
    return 'человек не говорит, что это сделано';
  // With several calls a delay counts only in a clause that names this title, since it may belong
  // to another task; a single call takes it from any clause.
  const later = clauses.find((clause) => says(clause, LATER) && (isOnlyCall || heard(clause).length > 0));
  if (later) return `задача «${title}» ещё не закончена: «${later}»`;
  // The first word of the title is compared by its root, and the others by their first three
  // letters: «фотки» and «фото» meet in «фот».
  const [work, ...things] = wordsOf(title);
  // «Сбор» and «Собрать», «фотки» and «фото»
  const isOfTitle = (word: string) =>
    hasSameRoot(word, work) || things.some((thing) => thing.slice(0, SHORT) === word.slice(0, SHORT));
  // Only clauses about the title are searched, so without one nothing is left here and the result
  // is null. Words in told count as known, too.
  const part = wordsBeside(about, `${title} ${told}`, people).filter((word) => !isOfTitle(normalizeText(word)));
  return part.length > 0 ? `человек говорит о «${part.join(' ')}», а не обо всей задаче «${title}». ${IN_PART}` : null;
}

const IN_PART = 'Сделанная часть — это пункт checklist, комментарий или in_progress';
