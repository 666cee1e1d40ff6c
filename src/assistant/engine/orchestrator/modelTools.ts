import type { ActionType } from '../../../core/records/actionTypes.ts';
import { normalizeDueDate } from '../../../core/time/dueDates.ts';
import { CARD_ACTION_TYPES, CLIENT_CAPABILITIES } from '../actions/actionTypes.ts';
import { needsConfirmation } from '../actions/confirmation.ts';
import { type ActionGateContext, checkActionAllowed, isTabVisible } from '../actions/gate.ts';
import { QUERY_SECTIONS } from '../actions/querySections.ts';
import { ACTION_TYPES, ACTIONS } from '../actions/table/actions.ts';
import { readWorkspaceQuery } from '../actions/workspaceQuery.ts';
import type { UserClock } from '../parser/intentTypes.ts';
import { momentOf } from '../parser/localTime.ts';
import { parseRussianDateTime } from '../parser/russianDate.ts';
import type { FieldSchema } from './fieldSchema.ts';
import { readFields } from './readFields.ts';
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
  const choices = needs.filter((group) => group.length > 1).map((group) => ` Нужно ${group.join(' или ')}.`);
  const properties =
    type === 'QUERY_WORKSPACE' ? { ...fields, entity: { ...fields.entity, enum: visibleEntities(gate) } } : fields;
  return {
    name: type,
    description: purpose + choices.join(''),
    parameters: {
      type: 'object',
      properties,
      required: needs.filter((group) => group.length === 1).flat(),
      additionalProperties: false,
    },
  };
}

export interface ReadModelAction {
  /** Null for a type that was not offered. */
  action: ProposedAction | null;
  /** What the model has to mend, in its own terms; empty when the action is complete. */
  problems: string[];
}

/**
 * A call of the model as a proposed action. Fields that the tool lacks are dropped, except in a query: there each one
 * narrows the answer, and a dropped filter would make a wrong number. `withIds` knows what the model calls a record.
 */
export function readModelAction(
  name: string,
  given: unknown,
  offered: readonly ModelTool[],
  clock: UserClock = {},
  withIds = (action: ProposedAction) => action,
): ReadModelAction {
  const tool = findTool(name, offered)?.function;
  if (!tool) return { action: null, problems: [`${name}: такого инструмента нет`] };
  const type = tool.name;
  const known = tool.parameters.properties ?? {};
  const stated = withoutWrapper(given, known);
  if (!stated) return { action: null, problems: [`${type}: аргументы должны быть объектом`] };

  const fields = readFields(stated, tool.parameters);
  const taken = Object.fromEntries(Object.entries(fields).filter(([key]) => Object.hasOwn(known, key)));
  const { payload } = withIds({ type, payload: taken });
  if (payload.due_date) payload.due_date = spokenDue(String(payload.due_date), clock);
  const unknown = Object.keys(fields).filter((key) => !Object.hasOwn(known, key) && key !== 'workspace_id');
  const missing = ACTIONS[type as ActionType].schema.needs.filter(
    (group) => !group.some((key) => isGiven(payload[key]) || isWithdrawn(payload, key)),
  );
  const misfits = Object.keys(payload).filter((key) => payload[key] !== null && !fits(payload[key], known[key]));
  const problems = [
    ...(type === 'QUERY_WORKSPACE' ? unknown.map((key) => `${type}: поля ${key} нет`) : []),
    ...missing.map((group) => `${type}: не хватает ${group.join(' или ')}`),
    ...misfits.map((key) => `${type}: ${key} должно быть ${describeField(known[key])}`),
  ];
  if (problems.length === 0) problems.push(...unreadable(type, payload));
  const isNamedById = Object.entries(payload).some(([key, value]) => /(?:^|_)ids?$/.test(key) && isGiven(value));
  return {
    action: {
      type,
      payload,
      confidence: isNamedById ? 'HIGH' : 'MEDIUM',
      requires_human_confirmation: needsConfirmation({ type, payload }),
    },
    problems,
  };
}

/** Also «create_task_draft» and «functions.CREATE_TASK_DRAFT». */
export function findTool(name: string, offered: readonly ModelTool[]): ModelTool | undefined {
  const wanted = name.split('.').at(-1)?.trim().toUpperCase();
  return offered.find((tool) => tool.function.name === wanted);
}

/** The arguments themselves: some models put them one level deeper, as `{"payload": {…}}`. */
function withoutWrapper(given: unknown, known: Record<string, FieldSchema>): object | null {
  if (given === null || typeof given !== 'object' || Array.isArray(given)) return null;
  const [[key, inner], ...others] = [...Object.entries(given), ['', null] as const];
  const isWrapped = others.length === 1 && !Object.hasOwn(known, key) && typeof inner === 'object' && inner !== null;
  return isWrapped ? withoutWrapper(inner, known) : given;
}

const LOCAL_MOMENT = /^(\d{4})-(\d{2})-(\d{2})[T ](\d{1,2}):(\d{2})(?::\d{2}(?:\.\d+)?)?$/;

/** A time without a zone is the user's own. */
function spokenDue(due: string, clock: UserClock): string {
  const [year, month, day, hour, minute] = due.trim().match(LOCAL_MOMENT)?.slice(1).map(Number) ?? [];
  if (year) return momentOf({ year, month: month - 1, day, hour, minute }, clock.timeZone).toISOString();
  return normalizeDueDate(due) || !/[а-яё]/i.test(due) ? due : (parseRussianDateTime(due, clock) ?? due);
}

/** What has the right form and would still be refused, or lost, when the application carries it out. */
function unreadable(type: string, payload: ActionPayload): string[] {
  if (payload.due_date && !normalizeDueDate(String(payload.due_date))) {
    return [`${type}: due_date пиши как ГГГГ-ММ-ДД или ГГГГ-ММ-ДДTчч:мм`];
  }
  if (type !== 'QUERY_WORKSPACE') return [];
  try {
    readWorkspaceQuery(payload);
    return [];
  } catch (refusal) {
    return [`${type}: ${(refusal as Error).message}`];
  }
}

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
      return typeof value === 'object' && value !== null && !Array.isArray(value);
    case 'boolean':
      return typeof value === 'boolean';
    case 'string':
      return typeof value === 'string' && (!schema.enum || value === '' || schema.enum.includes(value));
    default:
      return typeof value === 'number' && Number.isFinite(value) && value >= (schema.minimum ?? -Infinity);
  }
}
