import { normalizeText } from '../../core/text/normalizeText.ts';
import { russian, says } from '../../core/text/russianPattern.ts';
import { isReportStopWord, type JargonMap } from '../../core/text/searchTerms.ts';

const WORD = String.raw`[\w./-]{2,32}`;

const SHOW = [
  russian`^(?:покажи|скинь|какие|какой)? ?(?:наш|ваш|мой)? ?жаргон\>`,
  russian`^(?:что ты помнишь|какие словечки|словарь смены)\.?$`,
];

/** «покажи наш жаргон» */
export const isShowJargonRequest = (text: unknown): boolean =>
  SHOW.some((wording) => says(normalizeText(text), wording));

const SHOWN = 5;

export function describeJargon(map: JargonMap, limit = SHOWN): string {
  const words = Object.entries(map);
  const shown = words.slice(0, Math.max(limit, 0)).map(([slang, name]) => `«${slang}» = «${name}»`);
  if (shown.length === 0) return 'Жаргона нет. Если слово = полка, скажи «синие это АКБ».';
  const left = words.length - shown.length;
  return `Помню: ${shown.join('; ')}.${left > 0 ? ` Ещё ${left}.` : ''}`;
}

const FORGET_ALL = russian`^(?:забудь|сбрось|очисти|сотри) (?:весь )?жаргон\.?$`;
const FORGET_WORD = russian`^(?:забудь|удали|сотри) (?:жаргон )?[«"]?(?<slang>${WORD})[»"]?\.?$`;

/** «забудь жаргон», «забудь синие» */
export function parseForgetJargon(text: unknown): { all: true } | { slang: string } | null {
  const request = String(text ?? '').trim();
  const slang = request.match(FORGET_WORD)?.groups?.slang.replace(/\.$/, '');
  if (says(request, FORGET_ALL) || normalizeText(slang) === 'жаргон') return { all: true };
  return slang ? { slang } : null;
}

const TEACHING = russian`^(?<told>запомни ?[:,]? )?[«"]?(?<slang>${WORD})[»"]?(?: это | ?(?<equals>=) ?| ?— ?(?:это )?)[«"]?(?<canonical>[\w./\s-]{2,48}?)[»"]?\.?$`;

/** Sentences hold "это" too, and teach no word. */
const SENTENCE_OPENINGS = [
  // «Почему это сломалось»
  russian`^(?:откуда|куда|где|когда|почему|зачем|кто|как|чей|чья|чье|сколько|неужели|разве|вот|вообще|может|если|пока|завтра|послезавтра|сейчас|потом|уже|еще|да|нет|но|ну|так|ведь|наверное|кажется|похоже|думаю|значит|мы|он|она|они|ты|вы|я)\>`,
  // «Закажи это завтра»
  russian`^(?:дай|закаж|купи|сдела|провер|позвон|отправ|спиш|выда|созда|добав|удал|убер|покаж|скинь|пришл|найди|напиш|запиш|верни|оплат|забер|забудь|постав|измен|исправ|поправ|закро|откро|посмотр|отмен|повтор|перенес|перемест|принес|подготов|оформ|скаж|объясн|расскаж|посчита|узна|реши|возьм|полож|почин|замен|помо|нужно|надо)`,
  // Other verbs show by their form: «Передай», «Отправьте», «Отнеси», «Видел». Crews' words are nouns and adjectives.
  russian`(?:[аяу]й|[йьи]те|[аеиоуыя]ть|[вб]ь|[аеия]л)$|^(?:пере|пр[ио]|по|от|за|вы|на|об|ра[зс]|до|и[зс]|[сув])\w{1,12}[^кгх]и$`,
];
/** «цемент это дорого» and «доставка это срочно» teach no word. */
const NO_NAME = russian`^(?:не|уже|еще|очень|вчера|сегодня|завтра|потом|сейчас|[а-яё]{2,20}[жчш]но|дорого|дешево|плохо|хорошо|много|мало|долго|готово)\>`;
/** «сахар = 20», «цемент — 5 мешков» tell how much there is. */
const AMOUNT_ALONE = russian`^\d[\d .]{0,15}(?: [а-яё.]{1,7})?$`;

/** «синие это АКБ»: a crew's own word for what the records call otherwise. */
export function parseJargonTeaching(text: unknown): { slang: string; canonical: string } | null {
  const found = String(text ?? '')
    .trim()
    .match(TEACHING)?.groups;
  if (!found || isReportStopWord(found.slang) || says(found.canonical.trim(), AMOUNT_ALONE)) return null;
  const isSentence = SENTENCE_OPENINGS.some((opening) => says(found.slang, opening)) || says(found.canonical, NO_NAME);
  if (isSentence && !found.told && !found.equals) return null;
  return { slang: found.slang.trim(), canonical: found.canonical.trim() };
}
