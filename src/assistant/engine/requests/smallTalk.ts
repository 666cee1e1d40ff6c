/*
 * Tells talk that orders nothing from messages that need work, and picks a short courtesy for it.
 * String pieces for wishes, farewells, thanks and the like are joined into whole-text patterns, so
 * one unknown word is enough to make a message more than talk. Replies go through replyToTalk,
 * which removes the address to the assistant, tests for talk or a goodbye, and only then chooses
 * the answer.
 */
import { normalizeNameKey } from '../../../core/text/normalizeText.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { hasQuestionForm } from './questions.ts';

const SMALL_TALK = russian`^(?:(?:ок{1,9}|окей|okay|ok|ага|угу|да{1,9}|н(?:е{1,9}т{1,9})|лол|кек|хаха{1,9}|ахах{1,9}|хех{1,9}|(?:спс|спасибо|благодар[а-яё]{0,9})(?: (?:большое|огромное|тебе))?|пожалуйста|плиз|привет{1,9}|приветик|хай|hello|hi|hey|thanks?(?: you)?(?: very much)?|ку|здраст[а-яё]{0,9}|здорово|ну{1,9}|эм{1,9}|хм{1,9}|мм{1,9}|ура{1,9}|йоу|хорошо|ладно|понял[ао]?|ясно)(?: |$)){1,5}$`;

/** «Ок!», «спасибо»: nothing to do. */
export function isSmallTalk(text: unknown): boolean {
  // Punctuation becomes spaces, because the pattern expects words separated by single spaces.
  const words = normalizeNameKey(String(text ?? '').replace(/[!?.,…]+/g, ' '));
  // Text with no words left counts as talk, and so do one or two characters, unless there is a
  // digit: «5» may be the answer to a question.
  return !words || (words.length <= 2 && !/\d/.test(words)) || SMALL_TALK.test(words);
}

/**
 * Limits what «хороший» or «лёгкий» may wish for to times and occasions, since these adjectives
 * also describe goods.
 */
const TIME = '(?:утр|дн|ден|вечер|ноч|сн|выходн|недел|смен|работ|дорог|отдых|праздник|год|сезон)[а-яё]{0,4}';
/** «Хорошего вечера», «удачной рыбалки», «добрый день», but not «хорошего чая» */
const WISH = `(?:(?:добр|приятн|спокойн|удачн|счастлив)[а-яё]{2,3}(?: (?:вам|тебе|всем))? [а-яё]{2,15}|(?:хорош|отличн|прекрасн|легк|тепл)[а-яё]{2,3}(?: (?:вам|тебе|всем))? ${TIME}|всего (?:доброго|хорошего|наилучшего)|спокойной|удачи|счастливо|здоровья)`;
const OCCASION =
  '(?:поздравляю )?со? (?:наступ[а-яё]{3,6}|прошедш[а-яё]{2}|праздник[а-яё]{2}|нов[а-яё]{2} годом|рождеством|пасхой|дн[её]м [а-яё]{3,20}|юбилеем|[а-яё]{4,20}(?:[еои]м|ей|ой) (?:вас|тебя|всех))';
const PARTING =
  '(?:(?:good)?bye|пока|прощай(?:те)?|до (?:свидания|встречи|связи|скорого)|увидимся(?: (?:в|на|после) [а-яё]{3,20}){0,2}|созвонимся|(?:я )?(?:(?:пош|уш)(?:ел|ла)|побежала?|убегаю|ухожу|пойду)(?: (?:домой|на обед|(?:[а-яё]{2,12} )?[а-яё]{2,12}ть))?|я (?:спать|домой|отдыхать|обедать|на обед)|на сегодня вс[её])';
const THANKS =
  '(?:(?:еще раз )?(?:спс|спасиб[оа]|благодар[а-яё]{0,9})(?: еще раз| за [а-яё]{3,20}| что [а-яё]{3,20}ла)?|не за что|умни(?:ц|чк)[аы]|молод(?:ец|цы)|красота|супер|класс|круто|отлично|прекрасно|замечательно|чудесно|выруч(?:ил[аи]?|аешь|аете)|помогл[аи]|(?:отлично|хорошо|здорово|классно) (?:поработа|постара|получи|посиде)л[а-яё]{1,4}|лучш(?:ая|ий|е всех))';
/** A piece for `russian` patterns. */
export const HELLO =
  '(?:hello|hi|hey|хай|привет(?:[а-яё]|ик|ствую)?|здра(?:в?ств|с)[а-яё]{1,5}|добр[а-яё]{2,3} (?:день|дня|утр[оа]|вечера?)|(?:утро|день|вечер) добр[а-яё]{2})';
const AGREED =
  '(?:ок|окей|отбой|ага|угу|да|хорошо|ладн[а-яё]{1,5}|ясно|понял[аи]?|понятно|принято|принял[аи]?|договорились|здорово|ура)';
/**
 * Fillers allowed around the real pieces but not enough alone: «ну вот» does not pass as talk.
 */
const BESIDE =
  '(?:ну|вот|вс[её]|тогда|и|а|же|ой|как|так|очень|больш[а-яё]{2,6}|огромн[а-яё]{2,6}|ты|тебе|тебя|вам|вас|вс(?:ем|ех)|опять|прямо|просто|уже|сегодня|до завтра)';
/**
 * «Ну всё, я спать, доброй ночи» is read as two fillers, a farewell and a wish. Both anchors are
 * needed, or an order behind a greeting would be swallowed.
 */
const TALK = russian`^(?:${BESIDE} ){0,4}(?:(?:${WISH}|${OCCASION}|${PARTING}|${THANKS}|${HELLO}|${AGREED})(?: ${BESIDE}){0,4}(?: |$)){1,6}$`;

/**
 * Digits survive, so «спасибо, 5» does not match TALK and its number is not lost.
 */
const asWords = (text: string): string => normalizeNameKey(text.replace(/[^а-яёa-z\d]+/gi, ' '));

/** The same in whatever usual words: «ну всё, я спать, доброй ночи», «поняла, с наступающим». */
export const isOnlyTalk = (text: string): boolean =>
  isSmallTalk(text) || (!hasQuestionForm(text) && says(asWords(text), TALK));

const GOODBYE = russian`\<(?:${WISH}|${OCCASION}|${PARTING}|не за что)\>`;
/**
 * Goes by the ending of a single word, with «не» allowed before it; a verb with an object never
 * fits.
 */
const ONE_VERB = /^(?:не )?[а-яё]+(?:те|[аяуи]й|ись|йся|тесь)$/;

/** Beside a wish or a farewell one verb orders no new work: «хороших выходных, отдыхайте». */
export const isGoodbye = (text: string): boolean => {
  const clauses = text.split(/[^а-яёa-z\d -]+/i).filter((clause) => clause.trim());
  // Clauses that are talk drop out, and each one left must be a lone verb. «До свидания, спиши
  // кабель» fails on «спиши кабель» and goes on as an order.
  const others = clauses.filter((clause) => !says(asWords(clause), TALK));
  return (
    !hasQuestionForm(text) && says(asWords(text), GOODBYE) && others.every((clause) => ONE_VERB.test(asWords(clause)))
  );
};

const GREETING = russian`\<(?:${HELLO}|здорово)\>`;
export const THANKED = russian`\<(?:thank|спс|спасиб|благодар)`;

export const COURTESIES = {
  thanked: 'Пожалуйста!',
  greeted: 'Здравствуйте! Чем помочь?',
  parted: 'Всего доброго!',
  agreed: 'Я на связи.',
};

/** The short answer to a greeting, thanks or «ок»; null for whatever wants more. */
export function replyToTalk(said: string): string | null {
  // The address goes first, because the patterns must cover the whole text and a leading name
  // could break the match.
  const text = stripPersonaAddress(said);
  if (!isOnlyTalk(text) && !isGoodbye(text)) return null;
  if (says(text, THANKED)) return COURTESIES.thanked;
  // Must come before the farewell: «добрый день» also fits WISH, and would otherwise be answered
  // with a goodbye.
  if (says(text, GREETING)) return COURTESIES.greeted;
  // The last reply is the fallback for all other talk, including a message of punctuation alone.
  return says(asWords(text), GOODBYE) ? COURTESIES.parted : COURTESIES.agreed;
}
