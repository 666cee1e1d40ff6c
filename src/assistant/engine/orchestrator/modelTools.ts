import type { ActionType } from '../../../core/records/actionTypes.ts';
import { TASK_PRIORITIES } from '../../../core/tasks/taskVocabulary.ts';
import { numeralsToDigits } from '../../../core/text/numerals.ts';
import { russian, says } from '../../../core/text/russianPattern.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import { CARD_ACTION_TYPES, CLIENT_CAPABILITIES } from '../actions/actionTypes.ts';
import { needsConfirmation } from '../actions/confirmation.ts';
import { type ActionGateContext, checkActionAllowed, isTabVisible } from '../actions/gate.ts';
import { isRecounted, saidDirections } from '../actions/meant/spokenMovement.ts';
import { withTitleSaid } from '../actions/meant/workInTitle.ts';
import { QUERY_SECTIONS } from '../actions/querySections.ts';
import { ACTION_TYPES, ACTIONS } from '../actions/table/actions.ts';
import { readWorkspaceQuery } from '../actions/workspaceQuery.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { unitOfAmount, unitOfWord } from '../parser/stock/units.ts';
import { codeOf, saysCode } from './codeWords.ts';
import { type FieldSchema, record } from './fieldSchema.ts';
import { ONLY_BY_HAND, questionFor } from './questionFor.ts';
import { readBound, readDue } from './readDue.ts';
import { CLEARED, NAMES_RECORD, onlyEmptied, readFields, TAKES_AWAY } from './readFields.ts';
import { firstOfRepeats, readRepeat } from './readRepeat.ts';
import type { ActionPayload, ProposedAction } from './requestTypes.ts';

/** A function in the form that services compatible with OpenAI's take. */
export interface ModelTool {
  type: 'function';
  function: { name: string; description: string; parameters: FieldSchema };
}

export interface OfferOptions {
  /** `client_capabilities` of the request: an older client can't carry out every type. */
  capabilities?: readonly string[];
  contextType?: 'main' | 'card';
  actionMode?: 'create' | 'discuss';
}

/** The tools that the language model is offered: what this user may do here and this client can carry out. */
export function modelTools(gate: ActionGateContext, options: OfferOptions = {}): ModelTool[] {
  return ACTION_TYPES.filter((type) => isOffered(type, gate, options)).map((type) => ({
    type: 'function',
    function: describeTool(type, gate),
  }));
}

function isOffered(type: string, gate: ActionGateContext, options: OfferOptions): boolean {
  const { capabilities = CLIENT_CAPABILITIES, contextType = 'main', actionMode = 'create' } = options;
  if (contextType === 'card' && !CARD_ACTION_TYPES.has(type)) return false;
  if (contextType === 'main' && actionMode === 'discuss' && type !== 'GENERATE_IMAGE') return false;
  if (CLIENT_CAPABILITIES.includes(type) && !capabilities.includes(type)) return false;
  if (type === 'UPDATE_TEAM_ACCESS' && !gate.isTeam) return false;
  if (type === 'QUERY_WORKSPACE') return visibleEntities(gate).length > 0;
  return !checkActionAllowed({ type, payload: {} }, gate);
}

const visibleEntities = (gate: ActionGateContext): string[] =>
  Object.keys(QUERY_SECTIONS).filter((entity) =>
    isTabVisible(gate.isTeam && !gate.isOwner ? gate.visibleTabs : null, QUERY_SECTIONS[entity]),
  );

function describeTool(type: ActionType, gate: ActionGateContext): ModelTool['function'] {
  const { purpose, fields, needs } = ACTIONS[type].schema;
  const required = needs.filter((group) => group.length === 1).flat();
  const choices = needs.filter((group) => group.length > 1).map((group) => ` Нужно ${group.join(' или ')}.`);
  const properties =
    type === 'QUERY_WORKSPACE' ? { ...fields, entity: { ...fields.entity, enum: visibleEntities(gate) } } : fields;
  return {
    name: type,
    description: purpose + choices.join(''),
    parameters: record(properties, required),
  };
}

/** What was known when the call was made. */
interface CallContext extends UserClock {
  /** The user's own words. */
  said?: string;
  /** The same action with the ids of the records that the model calls by numbers or names. */
  withIds?(action: ProposedAction): ProposedAction;
}

export interface ReadModelAction {
  /** Null for a type that was not offered. */
  action: ProposedAction | null;
  /** What the model has to mend, in its own terms; empty when the action is complete. */
  problems: string[];
  /** What only the user can say when the model can't mend it. */
  question: string | null;
}

/**
 * A call of the model as a proposed action. Fields that the tool lacks are dropped, except in a query: there each one
 * narrows the answer, and a dropped filter would make a wrong number. `withIds` knows what the model calls a record.
 */
export function readModelAction(
  name: string,
  given: unknown,
  offered: readonly ModelTool[],
  { said = '', withIds = (action) => action, ...clock }: CallContext = {},
): ReadModelAction {
  const tool = findTool(name, offered)?.function;
  if (!tool) return { action: null, problems: [`${name}: такого инструмента нет`], question: null };
  const type = tool.name;
  const known = tool.parameters.properties ?? {};
  const stated = withSharedFields(withoutWrapper(given, known), known);
  if (!stated) return { action: null, problems: [`${type}: аргументы должны быть объектом`], question: null };

  const fields = readFields(stated, tool.parameters, said);
  const other = otherCall(type, fields, known, said);
  if (other) return readModelAction(other.type, other.payload, offered, { said, withIds, ...clock });
  const time = fields.time ?? fields.due_time;
  if (fields.due_date && time) fields.due_date = `${fields.due_date} ${time}`;
  const taken = Object.fromEntries(Object.entries(fields).filter(([key]) => Object.hasOwn(known, key)));
  const { payload: named } = withIds({ type, payload: { ...taken, ...toldOtherwise(taken, known, said) } });
  const payload = withoutUnreadable(type as ActionType, withTimes(type, named, said, clock), known);
  const unknown = Object.keys(fields).filter((key) => !Object.hasOwn(known, key) && key !== 'workspace_id');
  const faults = [
    ...(type === 'QUERY_WORKSPACE'
      ? unknown.map((key) => ({ problem: `поля ${key} нет`, question: WHAT_TO_COUNT }))
      : []),
    ...misfitsOf(type as ActionType, payload, known),
  ];
  const field = 'clear' in known ? onlyEmptied(stated, known, said) : undefined;
  const isEmptied = field !== undefined && !Object.hasOwn(payload, field);
  const takesAway = isEmptied && says(said, TAKES_AWAY);
  // «Убери срок» with everything else as usual
  for (const key of takesAway ? Object.keys(payload) : [])
    if (!NAMES_RECORD.test(key) && !saysCode(said, String(payload[key]))) delete payload[key];
  if ('clear' in known && (takesAway || Object.keys(payload).every((key) => NAMES_RECORD.test(key)))) {
    if (isEmptied)
      Object.assign(payload, { [field]: CLEARED[known[field].type], _to_confirm: true, _hint: howToClear(field) });
    else if (unknown.length > 0)
      faults.push({
        problem: `${unknown.join(', ')} меняет только сам человек, в карточке: скажи об этом`,
        question: ONLY_BY_HAND,
      });
    else faults.push({ problem: 'в вызове нет ни одного изменения', question: 'Что именно изменить?' });
  }
  const refusal = faults.length === 0 && refusalOf(type, payload);
  if (refusal) faults.push(refusal);
  const isNamedById = Object.entries(payload).some(([key, value]) => /(?:^|_)ids?$/.test(key) && isGiven(value));
  return {
    action: {
      type,
      payload,
      confidence: isNamedById ? 'HIGH' : 'MEDIUM',
      requires_human_confirmation: needsConfirmation({ type, payload }),
    },
    problems: faults.map(({ problem }) => `${type}: ${problem}`),
    question: faults.find(({ question }) => question)?.question ?? null,
  };
}

const DAY = 86_400_000;
const UNTIL_NOW = russian`\<(?:за (?:последн|недел|месяц|квартал|год|\d{1,3} (?:дн|недел|месяц))|эт(?:ой|от|ом|у) (?:недел|месяц|квартал|год)|с начала|по сегодня)`;

/** The same payload with its days and hours as the application keeps them. */
function withTimes(type: string, payload: ActionPayload, said: string, clock: UserClock): ActionPayload {
  const timed = type === 'CREATE_TASK_DRAFT' ? withTitleSaid(payload, said) : { ...payload };
  if (timed.repeat_rule) timed.repeat_rule = readRepeat(timed.repeat_rule, said);
  // A new task that repeats needs its first day; an edit keeps the one that the task has.
  const isNew = (timed.repeat_rule || timed.due_date) && type === 'CREATE_TASK_DRAFT';
  const first = isNew && firstOfRepeats(String(timed.due_date ?? ''), said, clock);
  if (first) timed.due_date = first;
  if (timed.due_date) timed.due_date = readDue(String(timed.due_date), said, clock) ?? timed.due_date;
  for (const bound of ['from', 'to']) {
    if (timed[bound]) timed[bound] = readBound(String(timed[bound]), clock);
  }
  // Named items win over «all that are empty».
  if (timed.move_zero_stock && [timed.items].flat().some(Boolean)) delete timed.move_zero_stock;
  // «За неделю» until today: this day counts, too. After «вчера» and «с 20 по 26» it does not.
  if (timed.to && timed.to === readBound('сегодня', clock) && says(said, UNTIL_NOW))
    timed.to = new Date(Date.parse(String(timed.to)) + DAY).toISOString();
  // From one day to the same: the whole day.
  if (timed.from && timed.from === timed.to) timed.to = new Date(Date.parse(String(timed.to)) + DAY).toISOString();
  return timed;
}

/** A field that nobody can read holds up no call that says enough without it: the user sees what is left of an edit. */
function withoutUnreadable(
  type: ActionType,
  payload: ActionPayload,
  known: Record<string, FieldSchema>,
): ActionPayload {
  const unreadable = unreadableIn(payload, known);
  const rest = Object.fromEntries(Object.entries(payload).filter(([key]) => !unreadable.includes(key)));
  const isEdit = 'clear' in known;
  const isOptional = (key: string) => known[key].enum && !ACTIONS[type].schema.needs.flat().includes(key);
  if (!isEdit && type !== 'QUERY_WORKSPACE' && unreadable.every(isOptional)) return rest;
  const saysEnough = isEdit && Object.keys(rest).some((key) => !NAMES_RECORD.test(key));
  if (unreadable.length === 0 || !saysEnough) return payload;
  const hint = unreadable.map((key) => `${key} должно быть ${describeField(known[key])}`).join('; ');
  return { ...rest, _to_confirm: true, _hint: [payload._hint, hint].filter(Boolean).join('; ') };
}

const unreadableIn = (payload: ActionPayload, known: Record<string, FieldSchema>): string[] =>
  Object.keys(payload).filter(
    (key) =>
      Object.hasOwn(known, key) &&
      payload[key] !== null &&
      (!fits(payload[key], known[key]) ||
        (key === 'due_date' && payload[key] && !normalizeDueDate(String(payload[key])))),
  );

const howToClear = (field: string): string => `чтобы очистить ${field}, пиши "clear": ["${field}"]`;

const NEW_SHELF = russian`^(?:сделай|создай|добавь|заведи)(?:те)? (?:нов[а-яё]{2} )?(?:полк|раздел|стеллаж)`;

/** «Удали задачу» as the status "deleted", and a new shelf as an item of the category «полка» */
function otherCall(
  type: string,
  fields: ActionPayload,
  known: Record<string, FieldSchema>,
  said: string,
): { type: string; payload: ActionPayload } | null {
  const { id, entity_id = id, entity_type, status, proposed_status = status, category, name } = fields;
  const means = (word: unknown, code: string) => Boolean(word) && codeOf(String(word), [code]) !== undefined;
  const isTask = type === 'UPDATE_TASK_DRAFT' || (type === 'PROPOSE_STATUS_CHANGE' && entity_type === 'task');
  // «Сеанс отменили, удали задачу»
  const isCancelled = /^cancel/i.test(String(proposed_status)) && says(said, TAKES_AWAY);
  if (isTask && entity_id && (isCancelled || means(proposed_status, 'deleted'))) {
    return { type: 'ARCHIVE_TASKS_BATCH', payload: { ids: [entity_id] } };
  }
  // «Сделай важной» as the status "high"
  const priority = isTask && codeOf(String(proposed_status ?? ''), TASK_PRIORITIES);
  if (priority) {
    const { entity_id: _id, entity_type: _type, proposed_status: _proposed, status: _status, ...others } = fields;
    return { type: 'UPDATE_TASK_DRAFT', payload: { ...others, ...(entity_id ? { id: entity_id } : {}), priority } };
  }
  const { event_type, asset_id, asset_name, quantity_change } = fields;
  // A movement called "audited"
  const isCount = type === 'CREATE_INVENTORY_EVENT_DRAFT' && isRecounted(said) && !fits(event_type, known.event_type);
  if (isCount) {
    const item = asset_id ? { id: asset_id } : { name_match: asset_name };
    return { type: 'UPDATE_ASSET_DRAFT', payload: { ...item, quantity: quantity_change } };
  }
  const isShelf = means(category, 'section') || (!fields.quantity && says(said, NEW_SHELF));
  const shelf = String(name ?? '')
    .replace(/^(?:полка|раздел|стеллаж) /i, '')
    .replace(/^«(.+)»$/, '$1');
  return type === 'CREATE_ASSET_DRAFT' && isShelf
    ? { type: 'CREATE_ASSET_SECTION_DRAFT', payload: { name: shelf } }
    : null;
}

/** Fields that make no sense by themselves, from what stands beside them or from the user's own words. */
function toldOtherwise(fields: ActionPayload, known: Record<string, FieldSchema>, said: string): ActionPayload {
  const isStrange = (key: string) => known[key]?.enum && fields[key] && !fits(fields[key], known[key]);
  const told: ActionPayload = {};
  for (const key of Object.keys(known).filter((field) => field !== 'event_type' && isStrange(field))) {
    const codes = known[key].enum?.filter((code) => saysCode(said, code)) ?? [];
    if (codes.length === 1) told[key] = codes[0];
    // «Оплачено» of a task to pay
    else if (known[key].enum?.includes('done') && says(String(fields[key]), IS_DONE))
      Object.assign(told, { [key]: 'done', _to_confirm: true });
  }
  // «Купили» says what kind of movement "restock" is.
  const [direction, ...others] = isStrange('event_type') ? saidDirections(said) : [];
  if (direction && others.length === 0) told.event_type = direction;
  // The entity "debts" are items of that domain.
  const domain = isStrange('entity') && known.domain?.enum && codeOf(String(fields.entity), known.domain.enum);
  if (domain) Object.assign(told, { entity: 'assets', domain: fields.domain ?? domain });
  // «10 кило» of something new are no 10 pieces.
  const isNewItem = known.client_ref && fields.quantity && (!fields.unit || fields.unit === 'шт');
  const unit = isNewItem && unitOfAmount(numeralsToDigits(said), Number(fields.quantity));
  if (unit) told.unit = unit;
  else if (known.client_ref && fields.unit) told.unit = unitOfWord(String(fields.unit)) ?? fields.unit;
  return told;
}

const IS_DONE = russian`^(?!не|отмен|отказ|назнач)[а-яё]{3,20}(?:[аеёя]н|[иыуея]т)[аоы]$`;

interface Fault {
  problem: string;
  question: string | null;
}

/** Fields that are missing, or of another kind than the tool takes. */
function misfitsOf(type: ActionType, payload: ActionPayload, known: Record<string, FieldSchema>): Fault[] {
  const missing = ACTIONS[type].schema.needs.filter(
    (group) => !group.some((key) => isGiven(payload[key]) || isWithdrawn(payload, key)),
  );
  const misfits = Object.keys(payload).filter(
    (key) => Object.hasOwn(known, key) && payload[key] !== null && !fits(payload[key], known[key]),
  );
  return [
    ...missing.map((group) => ({ problem: `не хватает ${group.join(' или ')}`, question: questionFor(group) })),
    ...misfits.map((key) => ({
      problem: `${key} должно быть ${describeField(known[key])}`,
      question: type === 'QUERY_WORKSPACE' ? WHAT_TO_COUNT : questionFor([key]),
    })),
  ];
}

const WHAT_TO_COUNT = 'Что посмотреть: задачи, склад, деньги или документы?';

/** Also «create_task», «create_task_draft» and «functions.CREATE_TASK_DRAFT». */
export function findTool(name: string, offered: readonly ModelTool[]): ModelTool | undefined {
  const wanted = name.split('.').at(-1)?.trim().toUpperCase() ?? '';
  const words = wanted.split(/[_ ]+/).map((word) => SAME_WORDS[word] ?? word);
  const isMeant = (tool: string) => words.every((word) => tool.includes(word));
  return (
    offered.find(({ function: tool }) => tool.name === wanted || tool.name === `${wanted}_DRAFT`) ??
    (words.length > 1 ? offered.find(({ function: tool }) => isMeant(tool.name)) : undefined)
  );
}

/** «DELETE_TASK» and «ADD_ITEM» */
const SAME_WORDS: Record<string, string> = {
  DELETE: 'ARCHIVE',
  REMOVE: 'ARCHIVE',
  ADD: 'CREATE',
  NEW: 'CREATE',
  EDIT: 'UPDATE',
  CHANGE: 'UPDATE',
  ITEM: 'ASSET',
  PRODUCT: 'ASSET',
  SHELF: 'SECTION',
  MOVEMENT: 'INVENTORY_EVENT',
};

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
function refusalOf(type: string, payload: ActionPayload): Fault | null {
  if (payload.due_date && !normalizeDueDate(String(payload.due_date))) {
    return { problem: 'due_date пиши как ГГГГ-ММ-ДД или ГГГГ-ММ-ДДTчч:мм', question: questionFor(['due_date']) };
  }
  if (type === 'CREATE_TASK_DRAFT' && payload.repeat_rule && !payload.due_date) {
    return { problem: 'повторению нужен и первый срок, due_date', question: 'С какого дня это повторять?' };
  }
  if (type !== 'QUERY_WORKSPACE') return null;
  try {
    readWorkspaceQuery(payload);
    return null;
  } catch (refusal) {
    const { message } = refusal as Error;
    return { problem: message, question: message };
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
