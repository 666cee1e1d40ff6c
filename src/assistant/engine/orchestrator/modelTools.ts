/*
 * Turns the table of actions into the function tools that a model is offered, and finds the tool
 * that its answer names. `modelTools` filters the action types by conversation, client and rights,
 * then describes those that remain. `findTool` searches only such an offered list, so an action
 * that was held back can't be reached by naming it.
 */
import type { ActionType } from '../../../core/records/actionTypes.ts';
import { CARD_ACTION_TYPES, CLIENT_CAPABILITIES } from '../actions/actionTypes.ts';
import { type ActionGateContext, checkActionAllowed, isTabVisible } from '../actions/gate.ts';
import { QUERY_SECTIONS } from '../actions/querySections.ts';
import { ACTION_TYPES, ACTIONS } from '../actions/table/actions.ts';
import { type FieldSchema, record } from './fieldSchema.ts';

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
  // A caller that says nothing gets the widest offer: a full client in the main chat, in the mode
  // that creates.
  const { capabilities = CLIENT_CAPABILITIES, contextType = 'main', actionMode = 'create' } = options;
  if (contextType === 'card' && !CARD_ACTION_TYPES.has(type)) return false;
  if (contextType === 'main' && actionMode === 'discuss' && type !== 'GENERATE_IMAGE') return false;
  // Only types listed in `CLIENT_CAPABILITIES` depend on what the client declares; the others pass
  // whatever it sends.
  if (CLIENT_CAPABILITIES.includes(type) && !capabilities.includes(type)) return false;
  if (type === 'UPDATE_TEAM_ACCESS' && !gate.isTeam) return false;
  // With no section to read, the tool would have an empty `enum`, so it is left out.
  if (type === 'QUERY_WORKSPACE') return visibleEntities(gate).length > 0;
  return !checkActionAllowed({ type, payload: {} }, gate);
}

/**
 * Tabs limit only team members who are not the owner; for anybody else null is passed in place of
 * `visibleTabs`.
 */
const visibleEntities = (gate: ActionGateContext): string[] =>
  Object.keys(QUERY_SECTIONS).filter((entity) =>
    isTabVisible(gate.isTeam && !gate.isOwner ? gate.visibleTabs : null, QUERY_SECTIONS[entity]),
  );

function describeTool(type: ActionType, gate: ActionGateContext): ModelTool['function'] {
  const { purpose, fields, needs } = ACTIONS[type].schema;
  // Each group in `needs` is a choice of fields. A group of one goes into `required`; a larger
  // one, such as `id` or `ids`, can't be expressed there and becomes a sentence of the
  // description: « Нужно id или ids.»
  const required = needs.filter((group) => group.length === 1).flat();
  const choices = needs.filter((group) => group.length > 1).map((group) => ` Нужно ${group.join(' или ')}.`);
  // Copies are made because `fields` belongs to the shared table, and the `enum` differs from user
  // to user.
  const properties =
    type === 'QUERY_WORKSPACE' ? { ...fields, entity: { ...fields.entity, enum: visibleEntities(gate) } } : fields;
  return {
    name: type,
    description: purpose + choices.join(''),
    parameters: record(properties, required),
  };
}

/** Also «create_task», «create_task_draft» and «functions.CREATE_TASK_DRAFT». */
export function findTool(name: string, offered: readonly ModelTool[]): ModelTool | undefined {
  const wanted = name.split('.').at(-1)?.trim().toUpperCase() ?? '';
  // «DELETE_TASK» becomes ARCHIVE and TASK, to be found anywhere in a tool's name and in any
  // order.
  const words = wanted.split(/[_ ]+/).map((word) => SAME_WORDS[word] ?? word);
  const isMeant = (tool: string) => words.every((word) => tool.includes(word));
  // An exact name wins over similar words. A single word is not searched for, since «TASK» alone
  // would fit several tools and the first offered would be taken.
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
