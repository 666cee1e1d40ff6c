import { russian, says } from '../../../core/text/russianPattern.ts';

const KEEP_QUIET = russian`не (?:(?:надо|нужно|нужны|следует) )?(?:уведом|оповещ|оповест|сообщ|отправ|пиш|писать|публиков)|без (?:уведом|оповещ)|никому не`;
const TELL_THEM = russian`(?:уведомь|уведомьте|уведоми|уведомить|уведомите|уведомляй|уведомляйте|оповести|оповестить|оповестите|сообщи|сообщите|отправь|отправьте|напиши|напишите|опубликуй|опубликуйте)\s[^.!?\r\n]{0,60}?(?:команде|команду|семье|семью|участникам|участников|всех|всем|(?:общий|общем|командный|командном|семейный|семейном) чат)`;

/** Whether a message asks to tell the members of the workspace about an operation. */
export const isNotifyTeamRequest = (text: unknown): boolean => !says(text, KEEP_QUIET) && says(text, TELL_THEM);
