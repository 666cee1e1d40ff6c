import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import type { ActionSpec } from './table/actionSpec.ts';
import { ACTION_TYPES, ACTIONS } from './table/actions.ts';

/** Everything that the assistant can carry out. A new type does not compile until it stands in `ACTIONS`, `EXECUTORS` and
 * `ACTION_TYPE_LABELS`. */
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

const typesWhere = (fits: (spec: ActionSpec) => boolean): string[] =>
  ACTION_TYPES.filter((type) => fits(ACTIONS[type]));

/** Actions that change records: only beside one of them may a reply speak of something being written. */
const RECORDING_ACTION_TYPES: ReadonlySet<string> = new Set(typesWhere(({ changesRecords }) => changesRecords));

/** Stored threads still hold drafts of the memory, which was a section once. */
const AUTO_CREATE_ACTION_TYPES: ReadonlySet<string> = new Set([
  ...typesWhere(({ runs }) => runs === 'create'),
  'CREATE_MEMORY_DRAFT',
]);

const AUTO_UPDATE_ACTION_TYPES: ReadonlySet<string> = new Set([
  ...typesWhere(({ runs }) => runs === 'update'),
  'UPDATE_MEMORY_DRAFT',
]);

/** All that the assistant on a task's card may do. */
export const CARD_ACTION_TYPES: ReadonlySet<string> = new Set(typesWhere(({ isOnCard }) => isOnCard ?? false));

/** What this client can carry out beyond the basic actions. */
export const CLIENT_CAPABILITIES: readonly string[] = [
  ...typesWhere(({ isAnnounced }) => isAnnounced ?? false),
  'QUERY_EVENT_FILTERS_V2',
];

/** More actions than this in one reply are not taken. */
export const PROPOSED_ACTIONS_MAX = 4;

type Typed = Pick<ProposedAction, 'type'>;

export const isAutoRunnableType = (type: string): boolean =>
  AUTO_CREATE_ACTION_TYPES.has(type) || AUTO_UPDATE_ACTION_TYPES.has(type);

export const isMemoryAction = ({ type }: Typed): boolean => /(?:^|_)MEMORY(?:_|$)/.test(type);

export const isDataAction = ({ type }: Typed): boolean => !type.startsWith('GENERATE_');

export const isRecordingAction = ({ type }: Typed): boolean => RECORDING_ACTION_TYPES.has(type);
