/**
 * Ties each kind of sound to a file, a label and one of three groups, and derives the type of
 * kinds and the address from that one table. The player reads the group to decide whether a sound
 * may play, and the engine asks for the address when it loads the file. The group names are also
 * the keys of the stored switches, so a new group needs a default in loadSoundPreferences.
 */
export type SoundGroup = 'messages' | 'operations' | 'calls';

/** Every sound: its file in /sounds, the name that the settings show, and the switch that silences it. */
export const SOUND_CATALOGUE = {
  sent: { file: 'message-sent', label: 'Сообщение отправлено', group: 'messages' },
  message: { file: 'message', label: 'Новое сообщение', group: 'messages' },
  notify: { file: 'doroz', label: 'Уведомление', group: 'messages' },
  reply: { file: 'doroz-reply', label: 'Ответ Dudov', group: 'messages' },
  create: { file: 'create', label: 'Создание', group: 'operations' },
  save: { file: 'save', label: 'Сохранение', group: 'operations' },
  complete: { file: 'complete', label: 'Завершение задачи', group: 'operations' },
  delete: { file: 'delete', label: 'Удаление', group: 'operations' },
  error: { file: 'error', label: 'Ошибка', group: 'operations' },
  warning: { file: 'warning', label: 'Требуется внимание', group: 'operations' },
  tap: { file: 'tap', label: 'Переключение вкладки', group: 'operations' },
  upload: { file: 'upload', label: 'Файл загружен', group: 'operations' },
  recordStart: { file: 'record-start', label: 'Начало записи', group: 'messages' },
  recordStop: { file: 'record-stop', label: 'Запись завершена', group: 'messages' },
  connected: { file: 'call-connected', label: 'Соединение установлено', group: 'calls' },
  ended: { file: 'call-ended', label: 'Звонок завершён', group: 'calls' },
  typing: { file: 'doroz-type', label: 'Duroz обрабатывает запрос', group: 'messages' },
  incoming: { file: 'incoming-call', label: 'Входящий звонок', group: 'calls' },
  outgoing: { file: 'outgoing-ring', label: 'Ожидание ответа', group: 'calls' },
} as const satisfies Record<string, { file: string; label: string; group: SoundGroup }>;

/**
 * `as const satisfies` checks each entry and still keeps the literal keys, so a new entry widens
 * this union by itself.
 */
export type SoundKind = keyof typeof SOUND_CATALOGUE;

/**
 * Kind and file name may differ: `connected` gives `/sounds/call-connected.wav`.
 */
export const soundAddress = (kind: SoundKind): string => `/sounds/${SOUND_CATALOGUE[kind].file}.wav`;
