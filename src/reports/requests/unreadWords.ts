import { normalizeText, singleSpaced } from '../../core/text/normalizeText.ts';
import { russian, says } from '../../core/text/russianPattern.ts';
import { ANY_UNIT } from '../../core/text/unitWords.ts';
import { currentTime } from '../../core/time/currentTime.ts';
import { ANY_MONTH } from '../../core/time/monthNames.ts';
import { ANY_GOODS, PERIOD_WORDS } from './requestWords.ts';

const forms = (text: string): string[][] => text.split('|').map((words) => words.trim().split(/\s+/));

/** Without such a word a request would mean today or none at all, so another of its kind takes the place. */
const KINDS =
  forms(`сегодня вчера позавчера | смену вчера | сутки неделю месяц год | недели месяца года | два три четыре | две три четыре
  | ноябрь декабрь январь февраль март апрель май июнь июль август сентябрь октябрь
  | ноября декабря января февраля марта апреля мая июня июля августа сентября октября
  | ноябре декабре январе феврале марте апреле мае июне июле августе сентябре октябре
  | прошлой этой | прошлого этого | понедельник вторник среду четверг пятницу субботу воскресенье
  | понедельника вторника среды четверга пятницы субботы воскресенья | пн вт ср чт пт сб вс`);

/** «С 1 декабря» is more than that day. */
const BEFORE_DATE = russian`^(?:со?|до|после|от) (?:\d|${ANY_MONTH}|(?:понедельн|вторн|сред|четверг|пятниц|суббот|воскрес)[а-яё]{1,4}\>)`;

/** There it could as well be left out: «с 1 по 15 декабря» */
const RANGE = russian`^со? [^,]{1,30}?(?: (?:по|до) | ?[–—-] ?\d)`;

/** The first number of a date or a span of time: «5.03», «20–28 декабря», «3 дня». Other numbers belong to names. */
const OF_TIME = russian`^\d{1,4}(?: ?[./–-] ?\d| ?(?:${ANY_MONTH}|числ|год|лет|дн|сут|час|${PERIOD_WORDS}))`;

/** «5 января 26» */
const BEFORE_YEAR = russian`${ANY_MONTH} $`;

/** «Сколько выручили за торты»: without it nothing would be asked, and any other verb comes to the same. */
const VERB = russian`^[а-яё]{3,20}ли$`;

/** What the request says in place of the word. */
function otherThan(word: string, from: string, before: string): string {
  if (says(from, OF_TIME) || (says(before, BEFORE_YEAR) && /^\d/.test(word)))
    return word.replace(/^\d+/, (number) => String(number === '1' ? 2 : Number(number) - 1));
  if (says(word, VERB)) return 'решали';
  const kind = KINDS.find((words) => words.includes(word));
  // What comes before is as little in the future.
  return kind?.at(kind.indexOf(word) - 1) ?? '';
}

/** What is polite, only leads to the next word, or says what an answer tells anyhow. */
const ADDS_NOTHING = russian`^(?:${`а бы в во вс(?:е|его|ю|я|ей|ех|ем) весь только одним вот где да для ещ[её] ж[ея]? за и из к ко как как(?:ой|ая|ие|ов) ли самое давай оставь duroz привет здравствуйте срочно меня мне можешь можно мы на нам нас
  наш[аеиу]? не ну но об? от по под пожалуйста плиз при про со? сколько скольк так там то тут у уже что это я хочу нуж(?:ен|н[аоы]?) надо сейчас теперь примерно вообще спис(?:ок|ка|ком)
  (?:дай|покажи|подскажи|скажи|пришли|скинь|собери|сделай|создай|составь|подготовь|сформируй|сгенерируй|выгрузи|скачай|отправь|посмотри|посчитай|проверь|глянь|обнови|пересобери|измени|скрой|добавь)(?:те)? выгрузить скачать
  есть было был[аи]? лежит оста[лнт][а-яё]{1,6} долж[а-яё]{2,3} ${ANY_GOODS}[а-яё]{0,4} склад[а-яё]{0,3} полк[а-яё]{1,3} раздел[а-яё]{0,3}
  операци[ийя] движени[а-яё]{1,2} полн[а-яё]{2} текстом чат[а-яё]? день дн(?:я|ей) числ[оа] время баланс[а-яё]{0,2} эти кон(?:ец|ц[аеу]) ден[а-яё]{2,5} сч[её]т[а-яё]{0,3} отч[её]т[а-яё]{0,3} сводк[а-яё]{1,2} аналитик[а-яё]{1,2} выписк[а-яё]{1,2} ведомост[а-яё]{1,2} инвентаризаци[а-яё]{1,6} финансов[а-яё]{2,3}
  документ[а-яё]{0,3} файл[а-яё]{0,3} лист[ауе]? вид[а-яё]? формат[а-яё]{0,2} таблиц[а-яё]{1,2} последн[а-яё]{2} pdf пдф`.split(
  /\s+/,
)})$`;
export const addsNothing = (word: string): boolean => says(word, ADDS_NOTHING);

/** «Сколько их пришло»: of whom was said before, and a request is read alone. */
const SAID_BEFORE = russian`^(?:их|его|ее|ими|н(?:их|его|ее))$`;
/** «Литров молока», but «пакетов осталось» are goods. */
const UNIT_OF_GOODS = russian`^${ANY_UNIT} (?!(?:на|во?|у|есть|сейчас|всего|ещ[её]|оста[а-яё]{2,6})\>)[а-яё]{3}`;

/** Accounts and goods belong to the space. «Мои выдачи» are those of one person. */
const OF_SPACE = russian`^мо[а-яё]{1,2} (?:все )?(?:сч[её]т|касс|ден[еь]?г|бюджет|баланс|остат|долг|склад|вещ|запас|товар|материал)`;

/** «15.12.2026 г.», «декабрь 2026 года»: the number has said it. */
const BEHIND_YEAR = russian`\d\d ?$`;
const isWordOfYear = (word: string, before: string): boolean => /^г(?:ода)?$/.test(word) && says(before, BEHIND_YEAR);

/** In words. What goes on for longer is a letter. */
const LONGEST_REQUEST = 40;
const WORD = /[а-яa-z]+|\d+(?:[.,/]\d+)*/g;

/** Gives whatever a request comes to when it is made at that time. */
type RequestReader = (request: string, now: Date) => unknown;

/** On 1 January this year, this month and today are one and the same: what one day can't tell apart, another one can. */
const DAY_MS = 86_400_000;
const TO_ANOTHER_DAY_MS = 47 * DAY_MS;

/** «За прошлую среду» differs from «за среду» on a Wednesday, «за декабрь прошлого года» from «за декабрь» in December. */
const OF_LAST = russian`^(?:(?:поза)?прошл|минувш|прошедш|года\>)`;
const lastWeekOfYear = (now: Date): Date[] =>
  [31, 30, 29, 28, 27, 26, 25].map((day) => new Date(Date.UTC(now.getUTCFullYear(), 11, day, 12)));

/** The words that nobody has read: without them, or with others of their kind, the request comes to the same. */
export function unreadWords(request: string, read: RequestReader): string[] {
  const text = normalizeText(request);
  const now = currentTime();
  const whole = JSON.stringify(read(text, now));
  const anotherDay = new Date(now.getTime() + TO_ANOTHER_DAY_MS);
  const outcomes = new Map<string, string>();
  // In a large stock each reading takes its time, and a word that stands twice leaves the same text.
  const outcomeOn = (day: Date, said: string): string => {
    const key = `${day.getTime()} ${said}`;
    const outcome = outcomes.get(key) ?? outcomeOf(read, said, day);
    outcomes.set(key, outcome);
    return outcome;
  };
  const isWhole = (other: string, word: string) =>
    outcomeOn(now, other) === whole &&
    [anotherDay, ...(says(word, OF_LAST) ? lastWeekOfYear(now) : [])].every(
      (day) => outcomeOn(day, other) === outcomeOn(day, text),
    );
  const words = Array.from(text.matchAll(WORD)).slice(0, LONGEST_REQUEST);
  return words.flatMap(({ 0: word, index }) => {
    const from = text.slice(index);
    const isPolite = addsNothing(word) && (!says(from, BEFORE_DATE) || says(from, RANGE));
    const before = text.slice(0, index);
    if (isPolite || isWordOfYear(word, before) || says(from, UNIT_OF_GOODS) || says(from, OF_SPACE)) return [];
    // «Красных роз и белых роз»: each of them would say it for the other.
    const rest = from.slice(word.length).replaceAll(` ${word} `, ' ');
    const other = before.replaceAll(` ${word} `, ' ') + otherThan(word, from, before) + rest;
    const isUnread = says(word, SAID_BEFORE) || isWhole(singleSpaced(other), word);
    return isUnread ? [request.trim().slice(index, index + word.length)] : [];
  });
}

/** A date that does not exist was read, too. */
function outcomeOf(read: RequestReader, text: string, now: Date): string {
  try {
    return JSON.stringify(read(text, now));
  } catch (error) {
    return String(error);
  }
}

/** An answer, beside what it does not take into account. */
export const besideUnread = (words: readonly string[], text: string): string =>
  words.length > 0 ? `Не учла ${inQuotes(words)}. ${text}` : text;

const WORDS_SHOWN = 5;

/** «привезли», «утром» и другое */
export function inQuotes(words: readonly string[]): string {
  const shown = words.slice(0, WORDS_SHOWN).map((word) => `«${word}»`);
  return shown.join(', ') + (words.length > WORDS_SHOWN ? ' и другое' : '');
}
