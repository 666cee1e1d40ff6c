/*
 * Holds the table of the assistant's tools and what each one demands: fields, a visible section,
 * the right to edit, a confirmation. The rows are written in short form and expanded by `tool`,
 * and the one table then feeds the union of names, the read-only list and the map by name. An
 * action type alone doesn't identify a row, since goods and money movements share
 * `CREATE_INVENTORY_EVENT_DRAFT`. That is why `toolSpecForAction` first gets a tool name from the
 * action and its payload, and only then looks in the map.
 */
import type { ActionType } from '../../../core/records/actionTypes.ts';

export type AreaSection = 'tasks' | 'resources' | 'analytics' | 'documents';

/** One thing the assistant can do, with what a member of a team needs for it. */
export interface ToolSpec {
  /**
   * Has to be unique: in `TOOLS_BY_NAME` a later row with the same name would replace the earlier
   * one without an error.
   */
  name: string;
  /** The proposed action that carries the tool; none for tools that only read. */
  actionType: ActionType | null;
  /**
   * Names of payload fields, written in the table as one string with spaces: 'asset_id
   * quantity_change' becomes two names.
   */
  required: readonly string[];
  /** The section of the work area that the member must see. */
  tab: AreaSection | null;
  /**
   * Set by the tool, not by its action: `document.create` has it and `report.generate` doesn't,
   * though both carry `GENERATE_DOCUMENT`.
   */
  canEdit: boolean;
  /**
   * Independent of `canEdit`: `memory.forget` asks for a confirmation without the right to edit.
   * `asset.update` and `asset.delete` share an action and differ only here and in their names.
   */
  needsConfirm: boolean;
}

/**
 * Marks come after the section, so a row that has marks but no section must pass null in its
 * place, as `memory.forget` does.
 */
type Mark = 'edit' | 'confirm';

/**
 * `Name` is inferred as the literal that was passed, which `ToolName` depends on. The empty
 * `required` is handled apart, because splitting an empty string would give a list with one empty
 * name.
 */
const tool = <Name extends string>(
  name: Name,
  actionType: ActionType | null = null,
  required = '',
  tab: AreaSection | null = null,
  ...marks: Mark[]
): ToolSpec & { name: Name } => ({
  name,
  actionType,
  required: required ? required.split(' ') : [],
  tab,
  canEdit: marks.includes('edit'),
  needsConfirm: marks.includes('confirm'),
});

/** An action says in `ACTIONS` which row is its own; several may share one. */
const CATALOG = [
  tool('workspace.query', 'QUERY_WORKSPACE', 'entity'),
  tool('task.resources', 'UPDATE_TASK_RESOURCES', 'id items', 'tasks', 'edit'),
  tool('inventory.update', 'UPDATE_INVENTORY_EVENT_DRAFT', 'id', 'resources', 'edit', 'confirm'),
  tool('memory.remember', 'REMEMBER_FACT', 'title'),
  tool('memory.forget', 'FORGET_FACT', 'id', null, 'confirm'),
  tool('task.create', 'CREATE_TASK_DRAFT', 'title', 'tasks', 'edit'),
  tool('task.read', null, '', 'tasks'),
  tool('task.update', 'UPDATE_TASK_DRAFT', 'id', 'tasks', 'edit'),
  tool('task.assign', 'UPDATE_TASK_ASSIGNEES', 'id', 'tasks', 'edit'),
  tool('task.status', 'PROPOSE_STATUS_CHANGE', 'id', 'tasks', 'edit'),
  tool('task.comment', 'ADD_TASK_COMMENT', 'id', 'tasks', 'edit'),
  tool('task.delete', 'ARCHIVE_TASKS_BATCH', '', 'tasks', 'edit', 'confirm'),
  tool('asset.create', 'CREATE_ASSET_DRAFT', 'name', 'resources', 'edit'),
  tool('asset.read', null, '', 'resources'),
  tool('asset.update', 'UPDATE_ASSET_DRAFT', 'id', 'resources', 'edit'),
  tool('asset.delete', 'UPDATE_ASSET_DRAFT', 'id', 'resources', 'edit', 'confirm'),
  tool('inventory.receive', 'CREATE_INVENTORY_EVENT_DRAFT', 'asset_id quantity_change', 'resources', 'edit'),
  tool('inventory.issue', 'CREATE_INVENTORY_EVENT_DRAFT', 'asset_id quantity_change', 'resources', 'edit'),
  tool('inventory.transfer', 'CREATE_INVENTORY_EVENT_DRAFT', 'asset_id quantity_change', 'resources', 'edit'),
  tool(
    'inventory.write_off',
    'CREATE_INVENTORY_EVENT_DRAFT',
    'asset_id quantity_change',
    'resources',
    'edit',
    'confirm',
  ),
  tool('account.create', 'CREATE_ASSET_DRAFT', 'name', 'resources', 'edit'),
  tool('account.read', null, '', 'resources'),
  tool('money.income', 'CREATE_INVENTORY_EVENT_DRAFT', 'quantity_change', 'resources', 'edit'),
  tool('money.expense', 'CREATE_INVENTORY_EVENT_DRAFT', 'quantity_change', 'resources', 'edit'),
  tool('money.pay_debt', 'PAY_DEBT', 'quantity_change', 'resources', 'edit', 'confirm'),
  tool('money.transfer', 'TRANSFER_MONEY', 'quantity_change', 'resources', 'edit', 'confirm'),
  tool('balance.read', null, '', 'resources'),
  tool('report.preview', 'GENERATE_DOCUMENT', '', 'analytics'),
  tool('report.generate', 'GENERATE_DOCUMENT', '', 'analytics'),
  tool('report.export', 'GENERATE_DOCUMENT', '', 'analytics'),
  tool('document.create', 'GENERATE_DOCUMENT', '', 'documents', 'edit'),
  tool('document.read', null, '', 'documents'),
  tool('document.download', null, 'id', 'documents'),
  tool('chat.create'),
  tool('chat.read'),
  tool('chat.send'),
  tool('team.invite', 'CREATE_TEAM_INVITE', 'invite_code', null, 'edit'),
  tool('profile.update', 'UPDATE_PROFILE_DRAFT'),
  tool('app.open', 'OPEN_APP_VIEW', 'view'),
  tool('team.member_read'),
  tool('team.access_read'),
  tool('team.access_update', 'UPDATE_TEAM_ACCESS', 'member_id', null, 'edit', 'confirm'),
  tool('call.start', null, 'conversationId'),
  tool('call.accept'),
  tool('call.reject'),
  tool('call.end'),
];

/**
 * Works only while `CATALOG` has no type annotation: declared as `ToolSpec[]`, it would turn this
 * union into plain `string`.
 */
export type ToolName = (typeof CATALOG)[number]['name'];

export const TOOL_CATALOG: readonly ToolSpec[] = CATALOG;

/**
 * Keyed by `string` rather than `ToolName`, so that a name known only at run time can be looked
 * up; an unknown one gives undefined.
 */
export const TOOLS_BY_NAME: ReadonlyMap<string, ToolSpec> = new Map(TOOL_CATALOG.map((spec) => [spec.name, spec]));
