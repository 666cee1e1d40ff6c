import { translateSentence } from '../../core/i18n/sentences.ts';
import { notificationSpec } from '../../core/navigation/notificationKinds.ts';
import { isChatNotice, type Notice } from './inboxRows.ts';

const MISSED_CALL = /^Пропущенный (видео)?звонок$/;

/** Notices are stored in Russian, for whoever reads them. What people wrote, and their names, stay as they are. */
export function noticeTexts(notice: Notice): Pick<Notice, 'title' | 'body'> {
  const { type, title, body } = notice;
  const { ownTexts = 'title' } = notificationSpec(type) ?? {};
  const isBodyOurs = ownTexts === 'both' || ownTexts === 'body' || (isChatNotice(notice) && MISSED_CALL.test(body));
  return {
    title: ownTexts === 'both' || ownTexts === 'title' ? translateSentence(title) : title,
    body: isBodyOurs ? translateSentence(body) : body,
  };
}
