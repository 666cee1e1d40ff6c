/*
 * Builds the question asked before a privacy flag changes. The caller gives the flag and its new
 * value and adds the work itself, which is why the result leaves that field out.
 */
import { tx } from '../../core/i18n/translate.ts';
import type { Question } from '../useQuestion.tsx';

export type PrivacyFlag = 'block_chat_invites' | 'block_team_invites' | 'block_chat_share';

/**
 * The Record types make the compiler demand both a 'block' and an 'allow' text for each flag. The
 * strings stay in the source language here.
 */
const PRIVACY_TEXTS: Record<PrivacyFlag, Record<'block' | 'allow', [title: string, description: string]>> = {
  block_chat_invites: {
    block: [
      'Запретить приглашения в чаты?',
      'Новые запросы в личный чат перестанут приходить. Уже открытые переписки останутся.',
    ],
    allow: ['Разрешить приглашения в чаты?', 'Любой с вашим кодом снова сможет прислать запрос в личный чат.'],
  },
  block_team_invites: {
    block: [
      'Запретить приглашения в общие пространства?',
      'Вас больше не смогут пригласить в новые пространства, пока вы не снимете запрет.',
    ],
    allow: ['Разрешить приглашения в общие пространства?', 'Снова можно принимать приглашения в общие пространства.'],
  },
  block_chat_share: {
    block: [
      'Запретить передачу чатов?',
      'Пересланные сообщения будут без ссылки на ваш профиль. На поддерживаемых устройствах приложение также блокирует скриншоты.',
    ],
    allow: ['Разрешить передачу чатов?', 'Скриншоты снова разрешены. Пересылка будет с именем профиля.'],
  },
};

export function privacyQuestion(flag: PrivacyFlag, isBlocked: boolean): Omit<Question, 'work'> {
  // isBlocked is the value about to be stored: true for block_chat_share picks the 'block' pair.
  // Translation happens on each call, so the question uses the language in force at that time.
  // Only blocking is marked as danger.
  const [title, description] = PRIVACY_TEXTS[flag][isBlocked ? 'block' : 'allow'];
  return {
    title: tx(title),
    description: tx(description),
    confirmLabel: isBlocked ? tx('Запретить', { context: 'privacy' }) : tx('Разрешить'),
    danger: isBlocked,
    failureTitle: tx('Не удалось сохранить настройку'),
  };
}
