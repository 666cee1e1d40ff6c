/*
 * Decides whether a message wants a picture drawn or sent, and whether it wants the last one
 * again. Both answers weigh picture words against words of stock, documents and records, since
 * verbs like «скинь» serve both. The repeat check falls back on the picture check when a text also
 * speaks of data.
 */
import { normalizeText } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { movementWords } from '../../../core/warehouse/movementWords.ts';
import { MOVEMENTS, SEND_PICTURE_PATTERN } from '../../../reports/requests/requestWords.ts';
import { isStockQuestion } from '../../../reports/requests/stockRequests.ts';
import { PERSONA_NAMES } from '../personaNames.ts';

/**
 * The lookahead keeps longer words such as «фотоаппарат» from counting as a photo.
 */
const PHOTO = '(?:фотк[ауие]|фото(?![а-яё]))';

const DRAW_PICTURE_PATTERN = russian`нарисуй|сфоткай|сгенерируй.{0,24}(?:фот|картин|изображен)|сделай.{0,20}(?:${PHOTO}|картинк|изображен|иллюстрац)`;
const SELF_PICTURE_PATTERN = russian`(?:^|\s)(?:фото|фотк[ауие]) (?:тебя|себя|мне|неб|закат|как|${PERSONA_NAMES})|как ты (?:выгляд|раду)|generate image|draw (?:me|a)\>`;
const ATTACH_OR_REPORT_PATTERN = russian`в документ|прикреп|вложен|загруз\w{0,8} фото|отчет|\<акт\>|заявк|накладн|фото (?:акт|документ)`;

/** Whether the text asks to draw or send a picture; a photo for a document is none. */
export function isImageRequest(text: unknown): boolean {
  const draws = says(text, DRAW_PICTURE_PATTERN);
  // A drawing verb settles it before stock and document words are looked at, so those cannot veto
  // «нарисуй».
  if (draws) return true;
  if (isStockQuestion(text)) return false;
  const showsHerself = says(text, SELF_PICTURE_PATTERN);
  // «Скинь фото акта» stops here, although its verb and «фото» look like a picture request; a
  // picture of the assistant is exempt from this veto.
  if (says(text, ATTACH_OR_REPORT_PATTERN) && !showsHerself) return false;
  return showsHerself || says(text, SEND_PICTURE_PATTERN);
}

/** A message that repeats the last work action asks for no new picture. */
export const isNewImageRequest = (text: unknown, repeatsLastAction: boolean): boolean =>
  !repeatsLastAction && isImageRequest(text);

const PICTURE_WORD = russian`фотк|фото|картинк|изображен|рисунк|иллюстрац`;
const DATA_WORD = russian`ресурс|учет|склад|задач|проблем|операц|\<${MOVEMENTS}|документ|файл|раздел|остат`;
const WRITING_VERB = russian`добав|внес|занес|запис|сохран|зафиксир|провед|созда|обнов|переимен|перенес|\<${movementWords()}`;
const AGAIN = [
  russian`^(?:еще|снова|повтор|другую|другое|такую же|похож|вариац)`,
  russian`(?:скинь|пришли|покажи|дай|закинь|отправь|нарисуй|сфоткай).{0,16}(?:еще|снова|повтор|другую|другое)`,
  russian`(?:еще ?раз|снова|повтор).{0,20}(?:фотк|фото|картинк|пикч|рисунк)`,
];

/** «ещё раз», «скинь другую»: the same or another picture again. */
export function isRepeatPictureRequest(text: unknown): boolean {
  const request = normalizeText(text);
  if (!request) return false;
  // A data word counts by itself, a writing verb only when no picture word stands beside it. «Ещё
  // раз добавь дрон» is therefore work, though it opens like a request for another try.
  const speaksOfData = says(request, DATA_WORD) || (says(request, WRITING_VERB) && !says(request, PICTURE_WORD));
  if (speaksOfData && !isImageRequest(request)) return false;
  return AGAIN.some((wording) => says(request, wording));
}
