import type { ProposedAction } from '../orchestrator/requestTypes.ts';

/** Everything that the assistant can carry out. A new type does not compile until it has a schema and an executor. */
export type ActionType =
  | 'QUERY_WORKSPACE'
  | 'CREATE_TASK_DRAFT'
  | 'UPDATE_TASK_DRAFT'
  | 'PROPOSE_STATUS_CHANGE'
  | 'UPDATE_TASK_ASSIGNEES'
  | 'UPDATE_TASK_RESOURCES'
  | 'ADD_TASK_COMMENT'
  | 'ARCHIVE_TASKS_BATCH'
  | 'CREATE_ASSET_DRAFT'
  | 'UPDATE_ASSET_DRAFT'
  | 'UPDATE_ASSETS_BATCH'
  | 'CREATE_ASSET_SECTION_DRAFT'
  | 'UPDATE_ASSET_SECTION_DRAFT'
  | 'CREATE_INVENTORY_EVENT_DRAFT'
  | 'UPDATE_INVENTORY_EVENT_DRAFT'
  | 'DELETE_INVENTORY_EVENT_DRAFT'
  | 'TRANSFER_MONEY'
  | 'PAY_DEBT'
  | 'REMEMBER_FACT'
  | 'FORGET_FACT'
  | 'GENERATE_DOCUMENT'
  | 'GENERATE_IMAGE'
  | 'UPDATE_DOCUMENT_DRAFT'
  | 'UPDATE_DOCUMENTS_BATCH'
  | 'OPEN_APP_VIEW'
  | 'UPDATE_PROFILE_DRAFT'
  | 'CREATE_TEAM_INVITE'
  | 'UPDATE_TEAM_ACCESS';

/** Actions that change records: only beside one of them may a reply speak of something being written. */
export const RECORDING_ACTION_TYPES: ReadonlySet<string> = new Set<ActionType>([
  'PAY_DEBT',
  'ADD_TASK_COMMENT',
  'UPDATE_TASK_ASSIGNEES',
  'UPDATE_TASK_RESOURCES',
  'UPDATE_TEAM_ACCESS',
  'UPDATE_TASK_DRAFT',
  'UPDATE_ASSET_DRAFT',
  'UPDATE_INVENTORY_EVENT_DRAFT',
  'REMEMBER_FACT',
  'FORGET_FACT',
  'TRANSFER_MONEY',
  'CREATE_TASK_DRAFT',
  'CREATE_ASSET_DRAFT',
  'CREATE_ASSET_SECTION_DRAFT',
  'CREATE_INVENTORY_EVENT_DRAFT',
  'DELETE_INVENTORY_EVENT_DRAFT',
  'ARCHIVE_TASKS_BATCH',
  'UPDATE_PROFILE_DRAFT',
  'UPDATE_ASSET_SECTION_DRAFT',
  'UPDATE_ASSETS_BATCH',
  'UPDATE_DOCUMENT_DRAFT',
  'UPDATE_DOCUMENTS_BATCH',
  'CREATE_TEAM_INVITE',
  'PROPOSE_STATUS_CHANGE',
]);

export const AUTO_CREATE_ACTION_TYPES: ReadonlySet<string> = new Set([
  'REMEMBER_FACT',
  'TRANSFER_MONEY',
  'PAY_DEBT',
  'CREATE_TASK_DRAFT',
  'CREATE_ASSET_DRAFT',
  'CREATE_ASSET_SECTION_DRAFT',
  'CREATE_MEMORY_DRAFT',
  'CREATE_INVENTORY_EVENT_DRAFT',
  'GENERATE_DOCUMENT',
  'GENERATE_IMAGE',
  'CREATE_TEAM_INVITE',
  'OPEN_APP_VIEW',
]);

export const AUTO_UPDATE_ACTION_TYPES: ReadonlySet<string> = new Set([
  'ADD_TASK_COMMENT',
  'UPDATE_TASK_RESOURCES',
  'UPDATE_TASK_ASSIGNEES',
  'UPDATE_TEAM_ACCESS',
  'FORGET_FACT',
  'UPDATE_TASK_DRAFT',
  'UPDATE_ASSET_DRAFT',
  'UPDATE_ASSETS_BATCH',
  'UPDATE_ASSET_SECTION_DRAFT',
  'UPDATE_MEMORY_DRAFT',
  'UPDATE_INVENTORY_EVENT_DRAFT',
  'DELETE_INVENTORY_EVENT_DRAFT',
  'UPDATE_DOCUMENT_DRAFT',
  'UPDATE_DOCUMENTS_BATCH',
  'PROPOSE_STATUS_CHANGE',
  'ARCHIVE_TASKS_BATCH',
  'UPDATE_PROFILE_DRAFT',
]);

/** More actions than this in one reply are not taken. */
export const PROPOSED_ACTIONS_MAX = 4;

/** All that the assistant on a task's card may do. */
export const CARD_ACTION_TYPES: ReadonlySet<string> = new Set(['PROPOSE_STATUS_CHANGE', 'UPDATE_TASK_DRAFT']);

type Typed = Pick<ProposedAction, 'type'>;

export const isAutoRunnableType = (type: string): boolean =>
  AUTO_CREATE_ACTION_TYPES.has(type) || AUTO_UPDATE_ACTION_TYPES.has(type);

export const isMemoryAction = ({ type }: Typed): boolean => /(?:^|_)MEMORY(?:_|$)/.test(type);

export const isDataAction = ({ type }: Typed): boolean => !type.startsWith('GENERATE_');

export const isRecordingAction = ({ type }: Typed): boolean => RECORDING_ACTION_TYPES.has(type);
