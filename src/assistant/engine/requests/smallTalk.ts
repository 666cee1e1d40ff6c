import { normalizeNameKey } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { hasQuestionForm } from './questions.ts';

const SMALL_TALK = russian`^(?:(?:ок{1,9}|окей|okay|ok|ага|угу|да{1,9}|н(?:е{1,9}т{1,9})|лол|кек|хаха{1,9}|ахах{1,9}|хех{1,9}|(?:спс|спасибо|благодар[а-яё]{0,9})(?: (?:большое|огромное|тебе))?|пожалуйста|плиз|привет{1,9}|приветик|хай|ку|здраст[а-яё]{0,9}|здорово|ну{1,9}|эм{1,9}|хм{1,9}|мм{1,9}|ура{1,9}|йоу|хорошо|ладно|понял[ао]?|ясно)(?: |$)){1,5}$`;

/** «Ок!», «спасибо»: nothing to do. */
export function isSmallTalk(text: unknown): boolean {
  const words = normalizeNameKey(String(text ?? '').replace(/[!?.,…]+/g, ' '));
  return !words || (words.length <= 2 && !/\d/.test(words)) || SMALL_TALK.test(words);
}

const THANKS = russian`^(?:спасибо|спс|благодар|умни[цч]|молодец|супер|выручил|ты (?:супер|лучш))`;

/** «Спасибо, ты супер» asks for nothing. */
export const isThanks = (text: string): boolean => says(text, THANKS) && !hasQuestionForm(text);
