import type { ActionType } from '../../../core/records/actionTypes.ts';
import { TASK_STATUSES } from '../../../core/tasks/taskVocabulary.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import { needsConfirmation } from '../actions/confirmation.ts';
import { ACTIONS } from '../actions/table/actions.ts';
import { readWorkspaceQuery } from '../actions/workspaceQuery.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import type { FieldSchema } from './fieldSchema.ts';
import { findTool, type ModelTool } from './modelTools.ts';
import { questionFor } from './questionFor.ts';
import { readBound, readDue } from './readDue.ts';
import { MARKS, NAMES_RECORD, readFields } from './readFields.ts';
import type { ActionPayload, ProposedAction } from './requestTypes.ts';

/** Why a call can't be carried out as it is. */
export interface Fault {
  /** The check that found it, for the log. */
  check: string;
  /** For the model, in its own terms. */
  told: string;
  /** What only the user can say when the model can't mend it. */
  question?: string | null;
}

export interface ReadCall {
  /** Null for a tool that was not offered, and for arguments that nobody can read. */
  action: ProposedAction | null;
  faults: Fault[];
}

/**
 * A call of the model as a proposed action. Fields that the tool lacks are dropped, except in a query: there each one
 * narrows the answer, and a dropped filter would make a wrong number. `withIds` knows what the model calls a record.
 */
export function readCall(
  { type: name, given }: { type: string; given: unknown },
  offered: readonly ModelTool[],
  clock: UserClock,
  withIds: (action: ProposedAction) => ProposedAction = (action) => action,
): ReadCall {
  const tool = findTool(name, offered)?.function;
  if (!tool)
    return { action: null, faults: [{ check: 'tool', told: `${name}: такого инструмента нет`, question: CANNOT }] };
  const type = tool.name as ActionType;
  const known = tool.parameters.properties ?? {};
  const stated = withSharedFields(withoutWrapper(given, known), known);
  if (!stated) return { action: null, faults: [{ check: 'fields', told: `${type}: аргументы должны быть объектом` }] };

  const fields = readFields(stated, tool.parameters);
  const isKnown = (key: string) => Object.hasOwn(known, key) || MARKS.includes(key);
  const taken = Object.fromEntries(Object.entries(fields).filter(([key]) => isKnown(key)));
  const payload = withTimes(type, withIds({ type, payload: taken }).payload, clock);
  const unknown = Object.keys(fields).filter((key) => !isKnown(key) && key !== 'workspace_id');
  const faults = [...unknownFields(type, payload, unknown, known), ...misfitsOf(type, payload, known)];
  const refusal = faults.length === 0 && refusalOf(type, payload);
  const isNamedById = Object.entries(payload).some(([key, value]) => /(?:^|_)ids?$/.test(key) && isGiven(value));
  return {
    action: {
      type,
      payload,
      confidence: isNamedById ? 'HIGH' : 'MEDIUM',
      requires_human_confirmation: needsConfirmation({ type, payload }),
    },
    faults: [...faults, ...(refusal ? [refusal] : [])].map((fault) => ({
      ...fault,
      check: 'fields',
      told: `${type}: ${fault.told}`,
    })),
  };
}

const CANNOT = 'Этого я сделать не могу. Могу подготовить текст или поставить задачу.';

type Told = Omit<Fault, 'check'>;

const DAY = 86_400_000;

/** The same payload with its days and hours as the application keeps them. */
function withTimes(type: string, payload: ActionPayload, clock: UserClock): ActionPayload {
  const timed = { ...payload };
  if (timed.due_date) timed.due_date = readDue(String(timed.due_date), clock) ?? timed.due_date;
  for (const bound of ['from', 'to']) {
    if (timed[bound]) timed[bound] = readBound(String(timed[bound]), clock);
  }
  // From one day to the same: the whole day.
  if (type === 'QUERY_WORKSPACE' && timed.from && timed.from === timed.to)
    timed.to = new Date(Date.parse(String(timed.to)) + DAY).toISOString();
  return timed;
}

/** In a query each field narrows the answer; an edit that says nothing else is one that no tool makes. */
function unknownFields(
  type: ActionType,
  payload: ActionPayload,
  unknown: readonly string[],
  known: Record<string, FieldSchema>,
): Told[] {
  if (type === 'QUERY_WORKSPACE') return unknown.map((key) => ({ told: `поля ${key} нет`, question: WHAT_TO_COUNT }));
  const changes = Object.keys(payload).filter((key) => !NAMES_RECORD.test(key) && !key.startsWith('_'));
  if (!('clear' in known) || changes.length > 0) return [];
  return unknown.length > 0
    ? [{ told: `${unknown.join(', ')} меняет только сам человек, в карточке: скажи об этом`, question: ONLY_BY_HAND }]
    : [
        {
          told: 'в вызове нет ни одного изменения. Чтобы очистить поле, назови его в clear',
          question: 'Что изменить?',
        },
      ];
}

/** What no tool changes. */
const ONLY_BY_HAND = 'Этого я изменить не могу: поменяйте, пожалуйста, в карточке.';
const WHAT_TO_COUNT = 'Что посмотреть: задачи, склад, деньги или документы?';

/** Fields that are missing, or of another kind than the tool takes. */
function misfitsOf(type: ActionType, payload: ActionPayload, known: Record<string, FieldSchema>): Told[] {
  const missing = ACTIONS[type].schema.needs.filter(
    (group) => !group.some((key) => isGiven(payload[key]) || isWithdrawn(payload, key)),
  );
  const misfits = Object.keys(payload).filter(
    (key) => Object.hasOwn(known, key) && payload[key] !== null && !fits(payload[key], known[key]),
  );
  return [
    ...missing.map((group) => ({ told: `не хватает ${group.join(' или ')}`, question: questionFor(group) })),
    ...misfits.map((key) => ({
      told: `${key} должно быть ${describeField(known[key])}`,
      question: type === 'QUERY_WORKSPACE' ? WHAT_TO_COUNT : questionFor([key]),
    })),
  ];
}

/** The arguments themselves: some models put them one level deeper, as `{"payload": {…}}` or `{"id": …, "updates": {…}}`. */
function withoutWrapper(given: unknown, known: Record<string, FieldSchema>): object | null {
  if (given === null || typeof given !== 'object' || Array.isArray(given)) return null;
  const isAlone = Object.keys(given).length === 1;
  const fields = Object.entries(given).flatMap(([key, value]): [string, unknown][] => {
    const inner = Object.entries((!Object.hasOwn(known, key) && withoutWrapper(value, known)) || {});
    const isWrapper = inner.length > 0 && (isAlone || inner.every(([field]) => Object.hasOwn(known, field)));
    return isWrapper ? inner : [[key, value]];
  });
  return Object.fromEntries(fields);
}

/** «archive: true» beside the list of what is to go */
function withSharedFields(stated: object | null, known: Record<string, FieldSchema>): object | null {
  const entry = known.items?.items?.properties ?? {};
  const { items, ...beside } = (stated ?? {}) as { items?: unknown };
  const shared = Object.entries(beside).filter(([key]) => !Object.hasOwn(known, key) && Object.hasOwn(entry, key));
  if (!Array.isArray(items) || shared.length === 0) return stated;
  return { ...stated, items: items.map((one) => (isRecord(one) ? { ...Object.fromEntries(shared), ...one } : one)) };
}

/** Why the application would refuse, or lose, what has the right form. */
function refusalOf(type: string, payload: ActionPayload): Told | null {
  if (payload.due_date && !normalizeDueDate(String(payload.due_date))) {
    return { told: 'due_date пиши как ГГГГ-ММ-ДД или ГГГГ-ММ-ДДTчч:мм', question: questionFor(['due_date']) };
  }
  if (type === 'CREATE_TASK_DRAFT' && payload.repeat_rule && !payload.due_date) {
    return { told: 'повторению нужен и первый срок, due_date', question: 'С какого дня это повторять?' };
  }
  const status = String(payload.proposed_status);
  if (
    type === 'PROPOSE_STATUS_CHANGE' &&
    payload.entity_type === 'task' &&
    !(TASK_STATUSES as readonly string[]).includes(status)
  ) {
    return { told: `proposed_status задачи: одно из ${TASK_STATUSES.join(', ')}`, question: questionFor(['status']) };
  }
  if (type !== 'QUERY_WORKSPACE') return null;
  try {
    readWorkspaceQuery(payload);
    return null;
  } catch (refusal) {
    const { message } = refusal as Error;
    return { told: message, question: message };
  }
}

const isRecord = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** «all: false» names nothing; a right that is taken away is an order. */
const isWithdrawn = (payload: ActionPayload, key: string): boolean => key === 'can_edit' && payload[key] === false;

const isGiven = (value: unknown): boolean =>
  value !== undefined && value !== '' && value !== false && !(Array.isArray(value) && value.length === 0);

const describeField = ({ type, enum: codes, minimum }: FieldSchema): string =>
  codes ? `одним из ${codes.join(', ')}` : minimum === undefined ? type : `${type} от ${minimum}`;

function fits(value: unknown, schema: FieldSchema): boolean {
  switch (schema.type) {
    case 'array':
      return Array.isArray(value) && value.every((item) => !schema.items || fits(item, schema.items));
    case 'object':
      return isRecord(value);
    case 'boolean':
      return typeof value === 'boolean';
    case 'string':
      return typeof value === 'string' && (!schema.enum || value === '' || schema.enum.includes(value));
    default:
      return typeof value === 'number' && Number.isFinite(value) && value >= (schema.minimum ?? -Infinity);
  }
}
