/*
 * Turns the loose payload of a question into a `WorkspaceQuery`, or throws an error whose Russian
 * text asks for a better question. Empty values are dropped, unknown keys refused and defaults
 * filled in; then four checks look at the task filters, the journal filters, the subject and the
 * period. The checks return nothing, and the first that fails decides the message. The type is
 * asserted before they run, so the query can be relied on only after all four have passed.
 */
import { UUID_PATTERN } from '../../../core/records/ids.ts';
import { TASK_STATUS_LABELS } from '../../../core/tasks/taskVocabulary.ts';
import type { ActionPayload } from '../orchestrator/requestTypes.ts';
import { QUERY_SECTIONS } from './querySections.ts';
import { ACTIONS } from './table/actions.ts';

export type QueryEntity = 'tasks' | 'assets' | 'inventory_events' | 'documents' | 'comments';
export type QueryDomain = 'money' | 'stock' | 'debt';

/** A question about the records, with every filter understood. */
export interface WorkspaceQuery {
  entity: QueryEntity;
  operation: 'count' | 'list' | 'sum';
  date_field: 'created_at' | 'due_date' | 'updated_at';
  /** The start is included, the end is not. */
  from?: string;
  to?: string;
  status?: string;
  exclude_statuses?: string[];
  event_type?: string;
  event_types?: string[];
  asset_id?: string;
  asset_name?: string;
  /** For comments: their task. */
  id?: string;
  search?: string;
  domain?: QueryDomain;
  assignee_id?: string;
  assignee_name?: string;
}

/**
 * A field added to the schema is accepted here at once, but its value goes unchecked until one of
 * the checks below looks at it. `workspace_id` is no field of the schema, so it is added by hand.
 */
const KNOWN_KEYS = [...Object.keys(ACTIONS.QUERY_WORKSPACE.schema.fields), 'workspace_id'];
/**
 * Typed as unknown so that `includes` takes a value of any type, which is what a payload can hold.
 */
const STATUSES: readonly unknown[] = Object.keys(TASK_STATUS_LABELS);
const EVENT_TYPES: readonly unknown[] = ['received', 'issued', 'consumed', 'written_off', 'transferred'];
/**
 * Demands a time and a zone: '2025-05-01' and '2025-05-01T00:00:00' both fail, since neither names
 * one exact moment.
 */
const MOMENT = /^\d{4}-\d{2}-\d{2}T.*(?:Z|[+-]\d{2}:\d{2})$/;

/**
 * An empty list passes; a caller that needs entries has to check the length itself.
 */
const isListOf = (value: unknown, allowed: readonly unknown[]): value is unknown[] =>
  Array.isArray(value) && value.every((entry) => allowed.includes(entry));
/**
 * The pattern sees only the shape, and `Date.parse` catches the impossible: '2025-13-01T00:00:00Z'
 * matches but gives NaN.
 */
const isMoment = (value: unknown): boolean => MOMENT.test(String(value)) && !Number.isNaN(Date.parse(String(value)));

/** Refuses every filter that it does not know or can't apply: one that is ignored would make a wrong number. */
export function readWorkspaceQuery(payload: ActionPayload): WorkspaceQuery {
  // A null left in would overwrite its default in the spread below; dropped, `{ entity: null }`
  // asks about tasks. Zero and false stay and count as given.
  const given = Object.entries(payload).filter(([, value]) => value !== null && value !== undefined && value !== '');
  if (given.some(([key]) => !KNOWN_KEYS.includes(key))) {
    throw new Error(
      'Уточните условия запроса: один из фильтров не поддерживается, поэтому я не буду его молча игнорировать.',
    );
  }
  const defaults = { entity: 'tasks', operation: 'count', date_field: 'created_at' };
  // What was given comes second and so wins over the defaults. The cast proves nothing about the
  // values.
  const query = { ...defaults, ...Object.fromEntries(given) } as WorkspaceQuery;
  checkTaskFilters(query);
  checkJournalFilters(query);
  checkSubject(query);
  checkPeriod(query);
  return query;
}

function checkTaskFilters({ entity, status, exclude_statuses, assignee_id, assignee_name }: WorkspaceQuery): void {
  // The value is checked before the section, so an unknown status gets this message for any
  // entity.
  if (status && !STATUSES.includes(status)) {
    throw new Error(
      'Уточните статус задачи: к выполнению, в работе, на проверке, выполнено, отложено, ожидает подтверждения.',
    );
  }
  if (exclude_statuses && !isListOf(exclude_statuses, STATUSES)) throw new Error('Уточните исключаемые статусы.');
  if (entity !== 'tasks') {
    if (assignee_id || assignee_name) throw new Error('Фильтр исполнителя доступен только для задач.');
    // An empty list excludes nothing, so it is let through for other sections as well.
    if (exclude_statuses?.length) throw new Error('Исключение статусов доступно только для задач.');
    if (status) throw new Error('Статус поддержан только для задач.');
  }
  // Only tasks get this far with an assignee. The id must look like a UUID, while a name passes as
  // it is.
  if (assignee_id && !UUID_PATTERN.test(assignee_id)) throw new Error('Уточните исполнителя.');
}

function checkJournalFilters({ entity, event_type, event_types, asset_id, asset_name }: WorkspaceQuery): void {
  const isJournal = entity === 'inventory_events';
  if (event_type && !EVENT_TYPES.includes(event_type)) throw new Error('Уточните тип операции.');
  // Unlike the excluded statuses, an empty list is refused here: it is truthy, and it names no
  // type to look for.
  if (event_types && !(isJournal && isListOf(event_types, EVENT_TYPES) && event_types.length > 0)) {
    throw new Error('Уточните типы операций.');
  }
  if (event_type && event_types) throw new Error('Укажите один фильтр типов операций.');
  if (asset_id && !(isJournal && UUID_PATTERN.test(asset_id)))
    throw new Error('Укажите позицию или кассу для поиска операций.');
  if (asset_name && !isJournal) throw new Error('Укажите позицию или кассу для поиска операций.');
  if (event_type && !isJournal) throw new Error('Тип операции применим только к журналу.');
}

function checkSubject({ entity, operation, domain }: WorkspaceQuery): void {
  // `hasOwn` ignores inherited names, so 'toString' is no section. The two checks before this one
  // may still meet an unknown entity.
  if (!Object.hasOwn(QUERY_SECTIONS, entity)) throw new Error('Уточните раздел для поиска.');
  const hasQuantities = entity === 'assets' || entity === 'inventory_events';
  // Sums need quantities, which only assets and the journal have here. An operation outside the
  // three is refused for every section.
  if (operation !== 'count' && operation !== 'list' && !(operation === 'sum' && hasQuantities)) {
    throw new Error('Для этого раздела доступны подсчёт и список; суммы считаются по операциям или остаткам позиций.');
  }
  if (domain && !(hasQuantities && ['money', 'stock', 'debt'].includes(domain))) {
    throw new Error('Уточните тип: деньги, склад или долги.');
  }
}

function checkPeriod({ entity, operation, date_field, from, to }: WorkspaceQuery): void {
  // The default `created_at` is allowed everywhere, so a question that names no date passes in
  // each section.
  const dates = entity === 'tasks' ? ['created_at', 'due_date', 'updated_at'] : ['created_at'];
  if (!dates.includes(date_field)) throw new Error('Уточните, по какой дате считать.');
  if ([from, to].some((bound) => bound && !isMoment(bound)))
    throw new Error('Укажите точные границы периода с часовым поясом.');
  // Compares moments, not strings: 2025-05-01T00:00:00+03:00 comes before 2025-04-30T22:00:00Z.
  // Equal bounds are refused, because with the end excluded they would hold nothing.
  if (from && to && Date.parse(from) >= Date.parse(to)) throw new Error('Конец периода должен быть позже начала.');
  // Only the sum is refused: assets can still be counted or listed by the period in which they
  // were created.
  if (entity === 'assets' && operation === 'sum' && (from || to)) {
    throw new Error(
      'Остатки отражают текущее состояние. Для остатков на дату запросите складской отчёт, для движений за период — журнал операций.',
    );
  }
}
