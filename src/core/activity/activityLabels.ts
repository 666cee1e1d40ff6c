/*
 * Holds the Russian and English words for the codes in the activity history, and the lookups that
 * choose between them. A lookup gives undefined for a code it does not know, and the caller
 * decides whether to hide the line, show a general word or keep the raw text. Names of actions
 * work differently: they are Russian texts that the caller still has to translate.
 */
import type { LanguageCode } from '../i18n/language.ts';

/** Russian and English. These words differ on purpose from those of the boards and lists for the same codes. */
type Label = readonly [russian: string, english: string];
/**
 * Indexing by a string claims to give a label for any key, so the compiler does not warn of an
 * unknown one. That is why `readerOf` checks first.
 */
type Labels = Readonly<Record<string, Label>>;

/** The details that people are shown; all others stay hidden. */
const SHOWN_FIELDS = {
  event_type: ['Операция', 'Operation'],
  quantity_change: ['Количество / сумма', 'Quantity / amount'],
  quantity: ['Остаток', 'Balance'],
  unit: ['Единица', 'Unit'],
  asset_name: ['Позиция / счёт', 'Item / account'],
  source_location: ['Откуда', 'From'],
  target_location: ['Куда', 'To'],
  status: ['Статус', 'Status'],
  old_status: ['Было', 'Before'],
  new_status: ['Стало', 'After'],
  priority: ['Приоритет', 'Priority'],
  assignee_name: ['Исполнитель', 'Assignee'],
  due_date: ['Срок', 'Due date'],
  name: ['Название', 'Name'],
  title: ['Название', 'Title'],
  note: ['Комментарий', 'Comment'],
  category: ['Категория', 'Category'],
  finance_kind: ['Тип операции', 'Entry type'],
  confirmed: ['Подтверждено', 'Confirmed'],
  error_code: ['Причина ошибки', 'Error reason'],
  is_archived: ['В архиве', 'Archived'],
  serial_number: ['Серийный номер', 'Serial number'],
  min_quantity: ['Минимальный запас', 'Minimum stock'],
  description: ['Описание', 'Description'],
  field: ['Поле', 'Field'],
  value: ['Новое значение', 'New value'],
  old_value: ['Было', 'Before'],
  new_value: ['Стало', 'After'],
} satisfies Labels;

/** Fields that are only ever named as the one that was changed. */
const CHANGEABLE_FIELDS = {
  ...SHOWN_FIELDS,
  object: ['Объект/адрес', 'Site/address'],
  client: ['Клиент/контакт', 'Client/contact'],
  materials: ['Материалы', 'Materials'],
  checklist: ['Шаги задачи', 'Steps'],
  repeat_rule: ['Повторение', 'Repeats'],
  estimated_hours: ['Длительность, часы', 'Duration, hours'],
  depends_on: ['После завершения задач', 'After these tasks'],
  section_id: ['Раздел', 'Section'],
  serial_numbers: ['Серийные номера', 'Serial numbers'],
} satisfies Labels;

/** What the history can name as changed: a form whose field is none of these does not compile. */
export type ChangeableField = keyof typeof CHANGEABLE_FIELDS;

/**
 * One table serves all fields that hold codes, so a code reads the same wherever it stands:
 * `accepted` is "Принято" under `status` and `new_status` alike. A new code must suit each field
 * that may carry it.
 */
const SHOWN_VALUES: Labels = {
  available: ['Доступно', 'Available'],
  in_use: ['Используется', 'In use'],
  maintenance: ['Обслуживание', 'Maintenance'],
  broken: ['Неисправно', 'Broken'],
  failed: ['Не получилось', 'Not completed'],
  pending: ['Ожидает ответа', 'Awaiting reply'],
  accepted: ['Принято', 'Accepted'],
  declined: ['Отклонено', 'Declined'],
  material: ['Материал', 'Material'],
  equipment: ['Оборудование', 'Equipment'],
  tool: ['Инструмент', 'Tool'],
  furniture: ['Мебель', 'Furniture'],
  vehicle: ['Транспорт', 'Vehicle'],
  computer: ['Компьютер', 'Computer'],
  other: ['Другое', 'Other'],
  todo: ['Запланировано', 'Planned'],
  in_progress: ['В работе', 'In progress'],
  done: ['Завершено', 'Done'],
  review: ['На проверке', 'In review'],
  blocked: ['Заблокировано', 'Blocked'],
  cancelled: ['Отменено', 'Cancelled'],
  awaiting_confirm: ['Ожидает подтверждения', 'Awaiting confirmation'],
  received: ['Приход', 'Received'],
  issued: ['Выдача / расход', 'Issued / expense'],
  consumed: ['Расход', 'Expense'],
  written_off: ['Списание', 'Written off'],
  transferred: ['Перемещение', 'Moved'],
  income: ['Приход', 'Income'],
  expense: ['Расход', 'Expense'],
  transfer: ['Перевод', 'Transfer'],
  account: ['Счёт', 'Account'],
  // Stand in for whoever paid or was paid.
  Поступление: ['Поступление', 'Income'],
  Получатель: ['Получатель', 'Recipient'],
  low: ['Низкий', 'Low'],
  normal: ['Обычный', 'Normal'],
  high: ['Высокий', 'High'],
  critical: ['Срочный', 'Urgent'],
  permission_denied: ['Недостаточно прав', 'Permission denied'],
  not_found: ['Запись не найдена', 'Record not found'],
  network_error: ['Нет связи с сервером', 'Network error'],
  conflict: ['Запись уже изменилась', 'Record changed'],
  validation: ['Нужно уточнить данные', 'Check the details'],
};

/**
 * Every language but English gets the Russian word.
 */
export const inLanguage = ([russian, english]: Label, language: LanguageCode): string =>
  language === 'en' ? english : russian;

/**
 * Binds a table to a lookup. `Object.hasOwn` matters because the codes come from logged data: a
 * plain index with "constructor" would find what objects inherit, and `inLanguage` would then try
 * to unpack a function as a pair.
 */
const readerOf =
  (labels: Labels) =>
  (code: string, language: LanguageCode): string | undefined =>
    Object.hasOwn(labels, code) ? inLanguage(labels[code], language) : undefined;

/**
 * Undefined here means that the detail is hidden, so a new key in the log stays out of sight until
 * it gets a label.
 */
export const activityFieldLabel = readerOf(SHOWN_FIELDS);
/**
 * Words the value of `field`, not a key of the details. So `estimated_hours` can be named as what
 * was changed, though a detail under that key is not shown.
 */
export const changedFieldLabel = readerOf(CHANGEABLE_FIELDS);
/**
 * Undefined for text that people wrote as well as for unknown codes, so the caller must know which
 * of the two the field can hold.
 */
export const activityValueLabel = readerOf(SHOWN_VALUES);

/**
 * Apart from `SHOWN_VALUES` because the same code can mean something else as an action: `accepted`
 * is "Принято в работу" here and "Принято" there.
 */
const ACTION_LABELS: Readonly<Record<string, string>> = {
  created: 'Создано',
  updated: 'Изменено',
  deleted: 'Удалено',
  accepted: 'Принято в работу',
  reported: 'На проверке',
  completed: 'Завершено',
  unresolved: 'Не решено',
  archived: 'Архивировано',
  restored: 'Восстановлено',
  rotate_keys: 'Ключи чата',
};

/** What the timeline calls an action, as a text to translate; unknown codes are not shown to people. */
export function activityActionLabel(action: string): string {
  // Must come before the pattern below, which the known codes match too.
  if (Object.hasOwn(ACTION_LABELS, action)) return ACTION_LABELS[action];
  // Only small Latin letters and underscores count as a code: `some_code` becomes "Событие".
  // Anything with a space, a capital, a digit or a Cyrillic letter is taken for wording and
  // returned as it is.
  return /^[a-z_]+$/.test(action) ? 'Событие' : action;
}
