import { translateSentence } from '../../core/i18n/sentences.ts';
import { isChatNotice, type Notice } from './inboxRows.ts';

const WORDED_TYPES = ['chat_invite', 'team_invite', 'team_application', 'task'];
const MISSED_CALL = /^Пропущенный (видео)?звонок$/;

/** Notices are stored in Russian, for whoever reads them. What people wrote, and their names, stay as they are. */
export function noticeTexts(notice: Notice): Pick<Notice, 'title' | 'body'> {
  const { type, title, body } = notice;
  const isTitledByName = isChatNotice(notice) || type === 'chat_invite';
  const isBodyOurs = WORDED_TYPES.includes(type) || (isChatNotice(notice) && MISSED_CALL.test(body));
  return {
    title: isTitledByName ? title : translateSentence(title),
    body: isBodyOurs ? translateSentence(body) : body,
  };
}
