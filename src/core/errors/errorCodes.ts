import { isEnglishSentence } from '../i18n/sentences.ts';
import { tx } from '../i18n/translate.ts';

export type ErrorCode =
  'device_not_found' | 'network_error' | 'conflict' | 'permission_denied' | 'not_found' | 'validation';

export const ERROR_CODE_MESSAGES: Readonly<Record<Exclude<ErrorCode, 'validation'>, string>> = {
  permission_denied: 'У вас нет доступа к этому действию.',
  not_found: 'Не нашла такую запись в этом пространстве.',
  device_not_found: 'Не найден микрофон или камера.',
  network_error: 'Соединение прервалось. Проверьте результат в приложении перед повтором операции.',
  conflict: 'Запись изменилась в другой сессии. Обновить данные?',
};

export const TEAM_ACCESS_DENIED_TEXT =
  'У вас нет права на это действие в текущей команде. Владелец может открыть нужный раздел или включить редактирование.';

/** Stems that may stand anywhere in the text. The first code with a hit wins, so the order is the behaviour. */
const STEMS: readonly [ErrorCode, readonly string[]][] = [
  [
    'device_not_found',
    [
      'requested device not found',
      'notfounderror',
      'notallowederror',
      'notreadableerror',
      'нет микрофон',
      'нет камер',
      'устройство не найдено',
    ],
  ],
  ['network_error', ['network', 'fetch', 'timeout', 'offline', 'нет связи', 'офлайн', 'соединение прерв']],
  ['conflict', ['duplicate', 'unique', 'already exists', 'изменилась в другой', 'conflict', '23505']],
  [
    'permission_denied',
    [
      'row-level',
      'rls',
      'policy',
      'permission',
      'not allowed',
      'denied',
      'unauthorized',
      'недостаточно прав',
      'нет права',
      'нет прав',
      'только просмотр',
    ],
  ],
  ['not_found', ['not found', 'не нашла', 'нет такой', 'не вижу', 'не сохранилась', 'pgrst116']],
  ['validation', ['уточн', 'неясн', 'какая', 'какой', 'нужно', 'валид']],
];

export function classifyErrorCode(errorText: string): ErrorCode | null {
  const text = errorText.toLowerCase();
  return STEMS.find(([, stems]) => stems.some((stem) => text.includes(stem)))?.[0] ?? null;
}

/** The fixed message of the error's kind; a Russian text of the application itself is shown as it is. */
export function userMessageForError(errorText: string): string {
  const text = errorText.trim();
  if (isEnglishSentence(text)) return text;
  // «Не нашла «Олегу» среди участников. Кого назначить?» asks for more than the general text of its kind.
  if (hasCyrillic(text) && text.endsWith('?')) return tx(text);
  const code = classifyErrorCode(text);
  if (code === 'permission_denied' && /разделен|редактир|команд/.test(text)) return tx(TEAM_ACCESS_DENIED_TEXT);
  if (code && code !== 'validation') return tx(ERROR_CODE_MESSAGES[code]);
  if (code === 'validation' || hasCyrillic(text)) return tx(text);
  return tx(ERROR_CODE_MESSAGES.network_error);
}

export function hasCyrillic(text: string): boolean {
  return /[а-яё]/i.test(text);
}
