/*
 * Tells whether a message calls off an order, as its whole text or just in its opening words; both
 * tests share one list of refusals.
 */
import { russian, says } from '../../../core/text/russianPattern.ts';

const DO_NOT = '(?:ничего )?не (?:записывай|списывай|выдавай|создавай|добавляй|сохраняй|проводи|делай)(?:те)?';
const REFUSAL = `(?:ой,? |да |ну |а,? |не, |ладно,? |лучше |всё,? )?(?:${DO_NOT}|нет|не надо|не нужно|не стоит|стоп|стой|отмен(?:а|и|ить|яй)|отбой|забудь|(?:я )?передумал[аи]?|хватит|никак|не буд(?:у|ем)|оставь(?: так| как есть)?|(?:верни|сделай)(?:те)? (?:вс[её] )?как было)`;
const WHOLE = russian`^${REFUSAL}(?:,? (?:${DO_NOT}|спасибо|не надо|не нужно|стоп|отмена|(?:я )?передумал[аи]?|забудь|уже|пока|это|всё|его|этого|ничего))?[.!…]{0,3}$`;
/**
 * The refusal must end at punctuation or the end of the text: «нет, 5 штук» begins with one, «нет
 * молока» does not.
 */
const BEGINNING = russian`^${REFUSAL}(?:[,.!]|$)`;

/** «Не надо», «отмени»: the order is taken back, and nothing else is said. */
export const takesBack = (text: string): boolean => says(text, WHOLE);

/** «Отмени, пусть будет» */
export const beginsTakingBack = (text: string): boolean => says(text, BEGINNING);
