/*
 * Pins down two decisions about a proposed action: whether the gate lets this user take it here,
 * and which tool it counts as. Gate rows run one action against one of four contexts and compare
 * the text of the refusal, with null for a pass. Tool rows follow type and payload to a tool name
 * and then to whether the action waits for the user, since one type may end in different tools by
 * its fields.
 */
import { expect, test } from 'vitest';
import { needsConfirmation, runsWithoutConfirmation } from './confirmation.ts';
import { type ActionGateContext, checkActionAllowed } from './gate.ts';
import { toolNameForAction } from './toolName.ts';

const OWNER: ActionGateContext = {
  userId: 'u1',
  workspaceId: 'w1',
  isTeam: true,
  isOwner: true,
  canEdit: true,
  visibleTabs: null,
};
/**
 * Each context takes something away from the one before: an editor sees only tasks, a reader also
 * cannot edit, a stranger sees no section. An empty list is not null, which would open all of
 * them.
 */
const EDITOR = { ...OWNER, isOwner: false, visibleTabs: ['tasks'] };
const READER = { ...EDITOR, canEdit: false };
const STRANGER = { ...READER, visibleTabs: [] };

const TEAM =
  'У вас нет права на это действие в текущей команде. Владелец может открыть нужный раздел или включить редактирование.';
const NO_ACCESS = 'У вас нет доступа к этому действию.';

test.each([
  ['an editor makes tasks', EDITOR, 'CREATE_TASK_DRAFT', {}, null],
  ['a reader does not', READER, 'CREATE_TASK_DRAFT', {}, TEAM],
  ['an editor without the stock makes no items', EDITOR, 'CREATE_ASSET_DRAFT', {}, TEAM],
  ['nor plans materials', EDITOR, 'UPDATE_TASK_RESOURCES', {}, TEAM],
  ['nor changes an item by its status', EDITOR, 'PROPOSE_STATUS_CHANGE', { entity_type: 'asset' }, TEAM],
  ['but a status of a task', EDITOR, 'PROPOSE_STATUS_CHANGE', { entity_type: 'task' }, null],
  ['a reader keeps notes', READER, 'REMEMBER_FACT', {}, null],
  ['a reader draws no pictures', READER, 'GENERATE_IMAGE', {}, TEAM],
  ['the owner does', OWNER, 'GENERATE_IMAGE', {}, null],
  ['somebody without a row sees no section', STRANGER, 'QUERY_WORKSPACE', { entity: 'tasks' }, TEAM],
  ['and still opens his own screens', STRANGER, 'OPEN_APP_VIEW', { view: 'profile' }, null],
  ['but none of a section', STRANGER, 'OPEN_APP_VIEW', { view: 'tasks' }, TEAM],
  ['only the owner gives rights', EDITOR, 'UPDATE_TEAM_ACCESS', {}, 'Права участников меняет только владелец команды.'],
  ['a query names its section', OWNER, 'QUERY_WORKSPACE', { entity: 'memory' }, 'Уточните раздел для поиска.'],
  ['no other workspace', OWNER, 'CREATE_TASK_DRAFT', { workspace_id: 'w2' }, NO_ACCESS],
  ['no unknown actions', OWNER, 'CREATE_MEMORY_DRAFT', {}, NO_ACCESS],
  ['nobody without an account', { ...OWNER, userId: null }, 'OPEN_APP_VIEW', {}, NO_ACCESS],
])('%s', (_, context, type, payload, message) => {
  // A pass is null, which the optional chain turns into undefined; the fallback brings back the
  // null that the table expects.
  expect(checkActionAllowed({ type, payload }, context)?.user_message ?? null).toBe(message);
});

const movement = 'CREATE_INVENTORY_EVENT_DRAFT';
// The same event type can go both ways: a write-off in pieces waits for the user, while one with
// an expense tag in its note becomes money.expense and runs at once.
test.each([
  [movement, { event_type: 'issued', unit: '₽' }, 'money.expense', false],
  [movement, { event_type: 'issued', unit: 'шт' }, 'inventory.issue', false],
  [movement, { event_type: 'written_off', unit: 'шт' }, 'inventory.write_off', true],
  [movement, { event_type: 'written_off', note: '[Статья: Аренда]' }, 'money.expense', false],
  [movement, { event_type: 'received', note: ' [Перевод] Сбер' }, 'money.transfer', true],
  [movement, {}, 'inventory.receive', false],
  ['CREATE_ASSET_DRAFT', { category: 'Касса' }, 'account.create', false],
  ['CREATE_ASSET_DRAFT', { category: 'Кабель' }, 'asset.create', false],
  ['UPDATE_ASSET_DRAFT', {}, 'asset.update', false],
  ['ARCHIVE_TASKS_BATCH', {}, 'task.delete', true],
  ['PAY_DEBT', {}, 'money.pay_debt', true],
  ['UPDATE_DOCUMENT_DRAFT', { title: 'Акт' }, 'document.create', false],
  ['UPDATE_DOCUMENT_DRAFT', { archive: true }, 'document.create', true],
])('%s %j is %s, and waits for the user: %s', (type, payload, tool, waits) => {
  expect(toolNameForAction(type, payload)).toBe(tool);
  expect(needsConfirmation({ type, payload })).toBe(waits);
  expect(runsWithoutConfirmation({ type, payload })).toBe(!waits);
});
