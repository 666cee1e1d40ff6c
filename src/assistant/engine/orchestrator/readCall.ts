import type { ActionType } from '../../../core/records/actionTypes.ts';
import { TASK_STATUSES } from '../../../core/tasks/taskVocabulary.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import { needsConfirmation } from '../actions/confirmation.ts';
import { bindNewRecords } from '../actions/prepareReply.ts';
import { ACTIONS } from '../actions/table/actions.ts';
import { readWorkspaceQuery } from '../actions/workspaceQuery.ts';
import type { UserClock } from '../dates/localTime.ts';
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
  /** The rest of the call can be carried out without it. */
  isBeside?: true;
}

export interface ReadCall {
  /** Null for a tool that was not offered, and for arguments that nobody can read. */
  action: ProposedAction | null;
  faults: Fault[];
}

interface SpokenCall {
  type: string;
  given: unknown;
}

/** A call whose tool and fields are known, and whose values are not checked yet. */
interface Stated {
  type: ActionType;
  payload: ActionPayload;
  known: Record<string, FieldSchema>;
  /** Fields that the tool lacks. */
  unknown: string[];
}

/** What a call leaves to its reader. */
interface CallReader extends UserClock {
  /** The records by the names that the model has for them. */
  withIds?: (action: ProposedAction) => ProposedAction;
  /** The deadline that a task has. */
  dueOf?: (taskId: unknown) => string | null | undefined;
}

/** The calls of one answer as proposed actions, which may be about each other's new records. */
export function readCalls(calls: readonly SpokenCall[], offered: readonly ModelTool[], reader: CallReader): ReadCall[] {
  const { withIds = (action) => action } = reader;
  const stated = calls.map((call) => stateCall(call, offered));
  const bound = bindNewRecords(stated.filter((call) => 'payload' in call));
  let next = 0;
  return stated.map((call) => {
    if (!('payload' in call)) return { action: null, faults: [call] };
    const { payload } = bound[next];
    next += 1;
    return checkCall({ ...call, payload: withTimes(call.type, withIds({ type: call.type, payload }).payload, reader) });
  });
}

function stateCall({ type: name, given }: SpokenCall, offered: readonly ModelTool[]): Stated | Fault {
  const tool = findTool(name, offered)?.function;
  if (!tool) return { check: 'tool', told: `${name}: такого инструмента нет`, question: CANNOT };
  const type = tool.name as ActionType;
  const known = tool.parameters.properties ?? {};
  const stated = withSharedFields(withoutWrapper(given, known), known);
  if (!stated) return { check: 'fields', told: `${type}: аргументы должны быть объектом` };

  const fields = readFields(stated, tool.parameters);
  const payload = Object.fromEntries(Object.entries(fields).filter(([key]) => isKnown(key, known)));
  const entries = 'items' in stated && Array.isArray(stated.items) ? stated.items.filter(isRecord) : [];
  const entry = known.items?.items;
  const unknown = [
    ...unknownIn(fields, known),
    ...entries.flatMap((one) => (entry?.properties ? unknownIn(readFields(one, entry), entry.properties) : [])),
  ];
  return { type, payload, known, unknown: [...new Set(unknown)] };
}

const isKnown = (key: string, known: Record<string, FieldSchema>): boolean =>
  Object.hasOwn(known, key) || MARKS.includes(key);

const unknownIn = (fields: ActionPayload, known: Record<string, FieldSchema>): string[] =>
  Object.keys(fields).filter((key) => !isKnown(key, known) && key !== 'workspace_id');

function checkCall({ type, payload, known, unknown }: Stated): ReadCall {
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
function withTimes(type: string, payload: ActionPayload, clock: CallReader): ActionPayload {
  const timed = { ...payload };
  if (timed.due_date)
    timed.due_date = readDue(String(timed.due_date), clock, clock.dueOf?.(timed.id)) ?? timed.due_date;
  const side = timed.date_field === 'due_date' ? 'next' : 'last';
  // Reports count in Moscow's days, wherever somebody reads them.
  const reader = type === 'GENERATE_DOCUMENT' ? { ...clock, timeZone: 'Europe/Moscow' } : clock;
  for (const bound of ['from', 'to']) {
    if (timed[bound]) timed[bound] = readBound(String(timed[bound]), reader, side);
  }
  // From one day to the same: the whole day.
  if (type === 'QUERY_WORKSPACE' && timed.from && timed.from === timed.to)
    timed.to = new Date(Date.parse(String(timed.to)) + DAY).toISOString();
  return timed;
}

/**
 * In a query each field narrows the answer; an edit that says nothing else is one that no tool makes. Beside other fields
 * only those count that mean something elsewhere: weak models invent many.
 */
function unknownFields(
  type: ActionType,
  payload: ActionPayload,
  unknown: readonly string[],
  known: Record<string, FieldSchema>,
): Told[] {
  if (type === 'QUERY_WORKSPACE') return unknown.map((key) => ({ told: `поля ${key} нет`, question: WHAT_TO_COUNT }));
  const changes = Object.keys(payload).filter((key) => !NAMES_RECORD.test(key) && !key.startsWith('_'));
  if (!('clear' in known) || changes.length > 0)
    return unknown
      .filter((key) => MEANINGFUL.has(key))
      .map((key) => ({
        told: `поля ${key} нет, и это пропало бы. Есть ли для этого другое поле или инструмент? Если нет, скажи об этом`,
        question: REST_BY_HAND,
        isBeside: true,
      }));
  return unknown.length > 0
    ? [{ told: `${unknown.join(', ')} меняет только сам человек, в карточке: скажи об этом`, question: ONLY_BY_HAND }]
    : [{ told: NO_CHANGE, question: 'Что изменить?' }];
}

const NO_CHANGE = 'в вызове нет ни одного изменения. Чтобы очистить поле, назови его в clear';

/** What no tool changes. */
const ONLY_BY_HAND = 'Этого я изменить не могу: поменяйте, пожалуйста, в карточке.';
const REST_BY_HAND = 'Остального я изменить не могу: поменяйте, пожалуйста, в карточке.';
/** What some tool stores. */
const MEANINGFUL = new Set(
  Object.values(ACTIONS)
    .flatMap(({ schema }) => Object.keys(schema.fields))
    .filter((key) => !NAMES_RECORD.test(key) && !/_(?:kind|ref|id)$/.test(key)),
);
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
  const isTaskStatus = TASK_STATUSES.some((status) => status === payload.proposed_status);
  if (type === 'PROPOSE_STATUS_CHANGE' && payload.entity_type === 'task' && !isTaskStatus) {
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
