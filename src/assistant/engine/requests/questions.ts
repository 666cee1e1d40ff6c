import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { DAY_PHRASE } from '../dates/russianDay.ts';

const QUESTION_WORD = /^(?:что|сколько|как|где|какой|какая|какие|кто|куда|откуда|зачем|почему)\s/;

/** Whether a text has the form of a question, whatever it is about. */
export function hasQuestionForm(text: unknown): boolean {
  const request = normalizeText(text);
  return request.includes('?') || QUESTION_WORD.test(request);
}

const LOOK_UP = russian`^(?:покажи|найди|посчитай|открой)(?:те)?\>`;

/** «Покажи остатки» answers no question, though two words might be a place. */
export const asksToSee = (text: string): boolean => says(text, LOOK_UP);

/** Whether the user asks something instead of ordering it. */
export const isQuestion = (text: unknown): boolean => hasQuestionForm(text) || isStockQuestion(text);

const REQUEST_FOR_ANSWER = russian`^(?:укажи|уточни|назови|напиши)(?:те)?\>`;

/** Whether what the assistant said waits for an answer. */
export const asksUser = (said: string | undefined): boolean =>
  /\?\s*$/.test(said ?? '') || says(said, REQUEST_FOR_ANSWER);

const ASKED =
  '(?:(?:об?|в|на|за|со?|ко?|у|по|из|от|для|до) )?(?:что|чего|чему|чем|кто|кого|кому|кем|ком|как(?:ой|ая|ое|ие|ого|ую|их|им|ом)?|скольк[оа]|скок[оа]?|где|куда|откуда|когда|почему|зачем|ч(?:ей|ья|ье|ьи)|почем|(?:есть|хват[а-яё]{2,3}|оста[а-яё]{3,5}) ли)';
const BEFORE = '(?:(?:а|и|ну|так|ой|слушай|пожалуйста),? ){0,3}';
const TELL =
  '(?:(?:рас|под)?скажи|объясни|покажи|напомни|проверь|глянь|погляди|посмотри|посчитай|уточни)(?:те)?(?:-ка)?';
const PLACE = `(?!${DAY_PHRASE})(?:во?|на|по|про) [а-яё]{3,20}(?: [а-яё]{3,20})?`;
/** «Глянь-ка в шкафу, сколько там бумаги», but «напомни завтра спросить, сколько» and «скажи Вере, когда прийти» are errands. */
const ASKS = russian`^${BEFORE}(?:(?:${TELL}|интересно|хочу (?:понять|знать)|не (?:помнишь|знаешь|(?:под)?скажешь))(?:,? (?:мне|нам|еще раз|пожалуйста|там|${PLACE})){0,3},? )?${ASKED}\>`;
const ASKS_ABOUT = russian`^${BEFORE}(?:расскажи|подскажи|объясни|покажи)(?:те)?\>`;
/** «Бензина сколько осталось», but neither «спиши сколько есть» nor «надо посмотреть сколько» */
const ASKS_BEHIND = russian`^(?![а-яё]{2,12}(?:ши|жи|ай|уй|авь|те)\>|.{0,80}(?:ть|ти) )(?:[^\s,.:]{1,20} ){1,7}(?:скольк[оа]|скок[оа]?)\>`;
const ASKS_OPINION = russian`\<как (?:ты |вы )?(?:думае|считае)(?:шь|те)\>`;
/** «Напомни, что завтра собрание», «как освобожусь, напомни» */
const TELLS_WHEN = russian`\<напомни(?:те)?(?: мне| нам)?,? (?:(?:когда|как) [а-яё]{2,20}(?:у|ю|усь|юсь)\>|что (?!.{0,60}л[аио]?\>).{0,60}(?:надо|нужно|${DAY_PHRASE}))`;
/** «Когда Олег придёт, отдай ему ключи» */
const WHEN_DONE = russian`^(?:как|когда|кто|что|где) [^?]{3,80}, (?!${TELL}(?: мне| нам)?[.!]?$)(?:то |пусть |[а-яё]{3,20}(?:[йиь]|[йиь]те)\>)`;
/** «Можешь списать кабель?», «закроешь задачу?» */
const ORDER_AS_QUESTION = russian`\<(?:с?мож(?:ешь|ете|но)|не могла бы|(?!помн|зна|(?:под)?скаж|напомн|дума|счита)[а-яё]{3,20}[еи]шь)\>`;
/** «В вопросы бригадиру добавь: где будет кран?» */
const WRITES_DOWN = russian`\<(?:(?:за|в|до|при)пиши|добавь|внеси)(?:те)?\>[^?]{0,80}:`;

/** Somebody asks, and orders nothing. */
export const wantsAnswer = (text: string): boolean =>
  (hasQuestionForm(text) || [ASKS, ASKS_ABOUT, ASKS_BEHIND, ASKS_OPINION].some((form) => says(text, form))) &&
  ![ORDER_AS_QUESTION, TELLS_WHEN, WHEN_DONE, WRITES_DOWN].some((order) => says(text, order));
