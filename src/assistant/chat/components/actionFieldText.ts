/*
 * Turns the payload of a proposed action into the title and labelled lines that a user reads
 * before agreeing. `proposalFields` merges in what is known of the record, drops internal and
 * redundant keys, sorts the rest and asks `fieldText` for each value. That goes through
 * `actionFieldValueText`, which picks a wording by key first and by the kind of value after that.
 * Marks such as `_adds_text` are never listed, but they change the label of the field they belong
 * to.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { actionTypeLabel, formatDraftFieldValue } from '../../../core/records/actionLabels.ts';
import { isUuid } from '../../../core/records/ids.ts';
import { stripInternalPayloadKeys } from '../../../core/records/internalKeys.ts';
import { checklistText } from '../../../core/tasks/checklistText.ts';
import { repeatText } from '../../../core/tasks/repeatText.ts';
import type { RepeatRule } from '../../../core/tasks/taskTypes.ts';
import type { Passage } from '../../../core/text/editText.ts';
import { normalizeUnit } from '../../../core/warehouse/stockVocabulary.ts';
import { changedAmount } from '../../engine/actions/changedAmount.ts';
import { firstText } from '../../engine/actions/firstText.ts';
import { goesToTrash, type ReportName } from '../../engine/actions/table/documentActions.ts';
import type { ActionPayload, ProposedAction } from '../../engine/orchestrator/requestTypes.ts';

/**
 * A key that is missing here is still shown, under a general label that doesn't tell what it is. A
 * test requires an entry for the fields of every action that changes records, except `clear`.
 */
const PAYLOAD_FIELD_LABELS: Record<string, string> = {
  debt_name: 'Получатель долга',
  cash_name: 'Касса списания',
  debt_asset_id: 'Счёт долга',
  cash_asset_id: 'Денежный счёт',
  member_name: 'Участник',
  member_id: 'Участник (ID)',
  can_edit: 'Редактирование',
  visible_tabs: 'Разделы',
  mode: 'Действие',
  title: 'Название',
  description: 'Описание',
  format: 'Формат',
  report: 'Отчёт',
  from: 'Первый день',
  to: 'Последний день',
  only: 'Только о',
  priority: 'Приоритет',
  severity: 'Серьёзность',
  status: 'Статус',
  proposed_status: 'Новый статус',
  assignee_name: 'Ответственный',
  due_date: 'Срок',
  event_type: 'Тип события',
  quantity_change: 'Изменение количества',
  asset_name: 'Ресурс',
  asset_id: 'ID ресурса',
  target_location: 'Куда',
  source_location: 'Откуда',
  note: 'Примечание',
  name: 'Название',
  category: 'Категория',
  quantity: 'Количество',
  unit: 'Ед. измерения',
  serial_number: 'Серийный номер',
  id: 'ID',
  title_match: 'Найти по названию',
  name_match: 'Найти по имени',
  entity_type: 'Тип',
  entity_id: 'ID карточки',
  section_name: 'Раздел',
  parent_title: 'Папка',
  movement_title: 'Операция',
  items: 'Изменения',
  move_zero_stock: 'Перенести нулевые остатки',
  create_if_missing: 'Создать, чего нет',
  ids: 'Задачи',
  all: 'Задачи',
  assignee_ids: 'Исполнители',
  assignee_names: 'Исполнители',
  checklist: 'Шаги задачи',
  content: 'Текст',
  replace: 'Правки в тексте',
  follows: 'После задач',
  object_context: 'Объект/адрес',
  client_context: 'Клиент/контакт',
  estimated_hours: 'Длительность, часы',
  repeat_rule: 'Повторение',
  reason: 'Причина',
  section_id: 'Раздел',
  sort_order: 'Место в списке',
  serial_numbers: 'Серийные номера',
  min_quantity: 'Минимальный запас',
  from_asset_id: 'Счёт списания',
  to_asset_id: 'Счёт зачисления',
  subtitle: 'Подзаголовок',
  parent_id: 'Папка',
  full_name: 'Имя и фамилия',
  nickname: 'Никнейм',
  use_nickname: 'Показывать никнейм',
  created_at: 'Записана',
  language: 'Язык',
  invite_code: 'Код приглашения',
};

const LIST_MODE_LABELS: Record<string, string> = {
  add: 'Добавить',
  remove: 'Убрать',
  replace: 'Заменить весь список',
};

const SECTION_LABELS: Record<string, string> = {
  tasks: 'Задачи',
  resources: 'Склад и касса',
  documents: 'Документы',
  analytics: 'Отчёты',
};

/**
 * Typed by `ReportName`, so a new report doesn't compile until it has a label.
 */
const REPORT_LABELS: Record<ReportName, string> = {
  stock: 'Остатки склада',
  movements: 'Движение склада',
  money: 'Деньги',
  shift: 'Пересменка',
};

/** What an edit only adds to. */
const ADDED_LABELS: Record<string, [mark: string, label: string]> = {
  description: ['_adds_text', 'Дописать в описание'],
  content: ['_adds_text', 'Дописать'],
  checklist: ['_adds_steps', 'Новые шаги и отметки'],
  serial_number: ['_adds_to_list', 'Ещё серийный номер'],
  serial_numbers: ['_adds_to_list', 'Ещё серийные номера'],
};

/**
 * Payload keys that `proposalFields` leaves out whatever they hold.
 */
const UNSHOWN = new Set(['query', 'subject', 'mood', 'image_url', 'silent']);

/**
 * Tested against the last part of a key, so `asset_name`, `title` and `object_context` match while
 * `nickname` doesn't. Values under such keys are the user's own words and must not be translated.
 */
const USERS_WORDS = /(?:^|_)(?:name|match|title|location|note|description|follows|context)$/;

/**
 * `Object.hasOwn` keeps a code like "constructor" from finding something inherited. An unknown
 * code is shown as it is, unless the caller gives other words for it.
 */
const labelIn = (labels: Record<string, string>, code: unknown, otherwise = String(code)): string =>
  tx(Object.hasOwn(labels, String(code)) ? labels[String(code)] : otherwise);

/**
 * The first match wins, so the order matters: keys with a wording of their own come before the
 * general array handling, which would otherwise reduce steps or passages to a count. Empty strings
 * pass the text checks and end in `formatDraftFieldValue`.
 */
function actionFieldValueText(key: string, value: unknown): string {
  if (key === 'can_edit') return tx(value === true ? 'Разрешить' : 'Запретить');
  if (key === 'mode') return labelIn(LIST_MODE_LABELS, value);
  if (key === 'report') return labelIn(REPORT_LABELS, value);
  if (key === 'all' && value === true) return tx('Все');
  if (key === 'unit' && typeof value === 'string' && value) return normalizeUnit(value);
  // An account that is called «Касса» is called so in English too.
  if (typeof value === 'string' && value && USERS_WORDS.test(key)) return value;
  if (key === 'content' && value) return textOfPage(String(value));
  if (key === 'repeat_rule' && value) return repeatText(value as RepeatRule);
  if (!Array.isArray(value)) return formatDraftFieldValue(key, value);
  if (key === 'items') return batchText(value);
  if (key === 'replace') return value.map(passageText).join('\n');
  if (key === 'checklist') return checklistText(value) || '—';
  // A list is spelled out only if each entry is readable text. One id among them, or an empty
  // list, gives just the count: a single id in `assignee_ids` reads «Записей: 1».
  const isWritten = value.length > 0 && value.every((entry) => typeof entry === 'string' && !isUuid(entry));
  if (key !== 'visible_tabs') return isWritten ? value.join(', ') : tx('Записей: {count}', { count: value.length });
  return value.map((section) => labelIn(SECTION_LABELS, section)).join(', ') || tx('Нет открытых разделов');
}

/** «Лак 600» → «Лак 650» */
const passageText = ({ old, new: next }: Passage): string => `«${old}» → ${next ? `«${next}»` : tx('убрать')}`;

/** The words of a document, without what lays them out. */
const textOfPage = (text: string): string =>
  /<\/?[a-z][^<>]*>/i.test(text)
    ? text
        .replace(/<\/(?:p|li|tr|h\d|div)>|<br[^<>]*>/gi, '\n')
        .replace(/<[^<>]*>/g, '')
        .replaceAll('&nbsp;', ' ')
        .trim()
    : text;

/**
 * Keys that tell which record a batch item is about. They head its line, so they are left out of
 * the values after the colon.
 */
const RECORD_NAMES = ['name_match', 'title_match', 'asset_name'];

/** What a batch does to its records, one a line: «Цемент М500: 40». */
function batchText(items: readonly ActionPayload[]): string {
  const changes = items.map((item) => {
    // Leaves what the item changes: its naming keys, underscored marks, flags that are off and
    // bare ids say nothing to a reader.
    const fields = Object.entries(item).filter(
      ([key, value]) =>
        ![...RECORD_NAMES, 'create_if_missing'].includes(key) &&
        !key.startsWith('_') &&
        value !== false &&
        !isUuid(value),
    );
    // `archive` is told as an outcome, without a value; when false it was already filtered out
    // above.
    const told = fields.map(([key, value]) => (key === 'archive' ? tx('В корзину') : actionFieldValueText(key, value)));
    return [firstText(item, ...RECORD_NAMES), told.join(', ')].filter(Boolean).join(': ');
  });
  // An item with nothing to tell leaves no line, so the count may be higher than the number of
  // lines below it.
  return [tx('Записей: {count}', { count: items.length }), ...changes].filter(Boolean).join('\n');
}

/** The name of the type, unless the documents of a batch are only thrown away. */
export function proposalTitle({ type, payload }: Pick<ProposedAction, 'type' | 'payload'>): string {
  // A single item that isn't thrown away brings back the ordinary name of the type.
  const isRemoval =
    type === 'UPDATE_DOCUMENTS_BATCH' && Array.isArray(payload.items) && payload.items.every(goesToTrash);
  return isRemoval ? tx('Удалить документы') : actionTypeLabel(type);
}

/** What the user consents to in a movement. The database reorders a payload's keys, so their order says nothing. */
const DECISIVE = ['event_type', 'asset_name', 'quantity_change', 'source_location', 'target_location'];

/**
 * Keys by which a person can recognise the record; once one is present, ids are dropped from the
 * list. A plain `name` doesn't count, so a payload of `id` and `name` keeps its id.
 */
const NAMES_RECORD = /_(?:name|match|title)$|^(?:title|source_location)$/;

/**
 * Gives the "adds to" label only when the matching mark is exactly true. Otherwise it returns
 * undefined and the caller takes the ordinary label, which reads as replacing the value.
 */
function addedLabel(key: string, payload: ActionPayload): string | undefined {
  const [mark, label] = Object.hasOwn(ADDED_LABELS, key) ? ADDED_LABELS[key] : ['', ''];
  return payload[mark] === true ? tx(label) : undefined;
}

/** What a field says, and what it said before: «Склад → Цех». */
function fieldText(key: string, payload: ActionPayload, before: ActionPayload): string {
  const value = actionFieldValueText(key, payload[key]);
  // Both amounts go to `changedAmount` together, so the unit is written once: «900 → 5 500 ₽». A
  // correction may carry no unit, hence the one from `before`.
  if (key === 'quantity_change' && key in before) {
    return changedAmount(before, { ...payload, unit: payload.unit || before.unit });
  }
  // The unit is passed together with the number because its form may depend on it.
  if (key === 'quantity_change' && payload.unit) {
    return `${value} ${normalizeUnit(String(payload.unit), Number(payload[key]))}`;
  }
  // A field that `before` lacks counts as unchanged and is shown alone. The comparison is between
  // displayed texts, so two raw values that read the same get no arrow.
  const old = key in before ? actionFieldValueText(key, before[key]) : value;
  return old === value ? value : `${old} → ${value}`;
}

/**
 * All that a proposal would store: the record and what decides come first, ids last. Of a record that is known, its fields
 * `before` are shown beside.
 */
export function proposalFields(
  proposed: ActionPayload,
  before: ActionPayload = {},
): { key: string; label: string; value: string }[] {
  const { event_type, asset_name, created_at } = before;
  // The known type, item and date go in first so that the proposed values override them. They are
  // added only if `before` has an `event_type`, that is, for a movement; its other fields appear
  // just as old values beside proposed ones.
  const payload: ActionPayload = {
    ...(event_type !== undefined && { event_type, asset_name, created_at }),
    ...proposed,
  };
  // Lower comes first: -1 for `name_match` and `title_match`, 0 to 4 for the decisive fields in
  // their listed order, 5 for the rest and 6 for ids. Equal ranks keep the payload's order,
  // because the sort is stable.
  const rank = ([key, value]: [string, unknown]) =>
    /^(?:name|title)_match$/.test(key)
      ? -1
      : DECISIVE.includes(key)
        ? DECISIVE.indexOf(key)
        : DECISIVE.length + Number(isUuid(value));
  // «500 ₽» on one line leaves room for who gets it.
  const { unit } = payload.quantity_change ? payload : {};
  // An empty decisive field is dropped, but an empty note stays, since emptying it may be the very
  // change. The unit goes only when a non-zero `quantity_change` shows it, and assignee ids give
  // way to the names.
  const entries = Object.entries(stripInternalPayloadKeys(payload)).filter(
    ([key, value]) =>
      !UNSHOWN.has(key) &&
      !key.startsWith('_') &&
      !(DECISIVE.includes(key) && value === '') &&
      !(key === 'unit' && unit !== undefined) &&
      !(key === 'assignee_ids' && payload.assignee_names),
  );
  // Has to be known before the next filter, which drops ids only if something else names the
  // record.
  const isNamed = entries.some(([key]) => NAMES_RECORD.test(key));
  return entries
    .filter(([, value]) => !(isNamed && isUuid(value)))
    .sort((one, other) => rank(one) - rank(other))
    .map(([key]) => ({
      key,
      label: addedLabel(key, payload) ?? labelIn(PAYLOAD_FIELD_LABELS, key, 'Дополнительная информация'),
      value: fieldText(key, payload, before),
    }));
}
