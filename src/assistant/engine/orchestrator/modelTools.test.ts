/*
 * Checks which tools `modelTools` offers and what their schemas hold. Each case starts from an
 * owner with full rights and takes away one right, client ability or kind of conversation, then
 * compares the names that are left.
 */
import { expect, test } from 'vitest';
import { ACTION_TYPES } from '../actions/table/actions.ts';
import { TOOL_CATALOG } from '../actions/toolCatalog.ts';
import { toolSpecForAction } from '../actions/toolName.ts';
import { modelTools } from './modelTools.ts';

const OWNER = { userId: 'u', workspaceId: 'w', isTeam: true, isOwner: true, canEdit: true, visibleTabs: null };
const names = (tools: ReturnType<typeof modelTools>) => tools.map((tool) => tool.function.name);

test('every action of the catalogue can be proposed', () => {
  const types = TOOL_CATALOG.map(({ actionType }) => actionType).filter((type) => type !== null);
  // `toEqual` compares the order too: the tools come in the order of `ACTION_TYPES`.
  expect(names(modelTools(OWNER))).toEqual(ACTION_TYPES);
  expect(types.filter((type) => !ACTION_TYPES.includes(type))).toEqual([]);
  // Each names a row that says who may do it.
  const rowless = ACTION_TYPES.filter((type) => !toolSpecForAction(type, {}));
  expect(rowless).toEqual(['GENERATE_IMAGE']);
});

test('the model is offered only what the user may do and the client can carry out', () => {
  const reader = { ...OWNER, isOwner: false, canEdit: false, visibleTabs: ['tasks'] };
  const tools = modelTools(reader);
  expect(names(tools)).toEqual([
    'QUERY_WORKSPACE',
    'REMEMBER_FACT',
    'FORGET_FACT',
    'OPEN_APP_VIEW',
    'UPDATE_PROFILE_DRAFT',
  ]);
  // `QUERY_WORKSPACE` comes first, and its `entity` codes shrink to the sections behind the one
  // visible tab.
  expect(tools[0].function.parameters.properties?.entity.enum).toEqual(['tasks', 'comments']);
  expect(names(modelTools(OWNER, { contextType: 'card' }))).toEqual(['UPDATE_TASK_DRAFT', 'PROPOSE_STATUS_CHANGE']);
  expect(names(modelTools(OWNER, { actionMode: 'discuss' }))).toEqual(['GENERATE_IMAGE']);
  // An empty list is not the same as none: without `capabilities` the client counts as able to do
  // everything.
  expect(names(modelTools(OWNER, { capabilities: [] }))).not.toContain('PAY_DEBT');
  expect(names(modelTools({ ...OWNER, isTeam: false }))).not.toContain('UPDATE_TEAM_ACCESS');
});

test('no tool has limits for which a server on one’s own machine refuses them all', () => {
  // An empty `required` is caught as well, which is why `record` leaves the key out when nothing
  // is required.
  expect(JSON.stringify(modelTools(OWNER))).not.toMatch(/"(?:min|max)(?:Length|Items)"|"required":\[\]/);
});
