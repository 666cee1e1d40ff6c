/**
 * Lists the topics a ticket can have, with their Russian labels, which are translated where they
 * are shown.
 */
export const SUPPORT_TOPICS = [
  { value: 'bug', label: 'Ошибка в работе' },
  { value: 'feature', label: 'Идея / Пожелание' },
  { value: 'migration', label: 'Перенос данных' },
  { value: 'legal', label: 'Оферта и документы' },
  { value: 'other', label: 'Другой вопрос' },
] as const;

/**
 * Derived from the list, so a new entry there widens the type by itself.
 */
export type SupportTopic = (typeof SUPPORT_TOPICS)[number]['value'];
