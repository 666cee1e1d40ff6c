import { translateSentence } from '../../core/i18n/sentences.ts';
import { notificationSpec } from '../../core/navigation/notificationKinds.ts';
import { type PersonName, personDisplayName } from '../../core/people/names.ts';
import { isChatNotice, type Notice } from './inboxRows.ts';

const MISSED_CALL = /^Пропущенный (видео)?звонок$/;

/**
 * Notices are stored in Russian, for whoever reads them, and with the full name of whoever they tell of. What people
 * wrote stays as it is.
 */
export function noticeTexts(notice: Notice, actor?: PersonName): Pick<Notice, 'title' | 'body'> {
  const { type, title, body } = notice;
  const { ownTexts = 'title' } = notificationSpec(type) ?? {};
  const isBodyOurs = ownTexts === 'both' || ownTexts === 'body' || (isChatNotice(notice) && MISSED_CALL.test(body));
  const isTitleOurs = ownTexts === 'both' || ownTexts === 'title';
  const shownBody = isBodyOurs ? translateSentence(body) : body;
  return {
    title: withShownName(isTitleOurs ? translateSentence(title) : title, actor),
    body: isChatNotice(notice) ? shownBody : withShownName(shownBody, actor),
  };
}

/** «Анна Крылова: «Собрать щиток»», «Цемент, 3 кг · Анна Крылова» */
function withShownName(text: string, actor: PersonName | undefined): string {
  const fullName = actor?.full_name?.trim();
  if (!fullName) return text;
  const shown = personDisplayName(actor);
  if (text.startsWith(fullName) && /^$|^[: ]/.test(text.slice(fullName.length)))
    return shown + text.slice(fullName.length);
  return text.endsWith(` · ${fullName}`) ? text.slice(0, -fullName.length) + shown : text;
}
