import type { ProposedAction } from '../orchestrator/requestTypes.ts';
import { JOINED_STEPS } from './steps.ts';
import type { ActionSpec } from './table/actionSpec.ts';
import { ACTION_TYPES, ACTIONS, specOf } from './table/actions.ts';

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

/** Without it a client takes only whole texts and whole lists of steps. */
export const TEXT_EDITS = 'TEXT_EDITS';

/** Without it a client looks inside the payload for what is shown before it runs. */
export const SHOWN_FIRST = 'SHOWN_FIRST';

/** What this client can carry out beyond the basic actions. */
export const CLIENT_CAPABILITIES: readonly string[] = [
  ...typesWhere(({ isAnnounced }) => isAnnounced ?? false),
  'QUERY_EVENT_FILTERS_V2',
  TEXT_EDITS,
  SHOWN_FIRST,
  JOINED_STEPS,
];

/** More actions than this in one reply are not taken. */
export const PROPOSED_ACTIONS_MAX = 4;

type Typed = Pick<ProposedAction, 'type'>;

export const isAutoRunnableType = (type: string): boolean =>
  AUTO_CREATE_ACTION_TYPES.has(type) || AUTO_UPDATE_ACTION_TYPES.has(type);

export const isMemoryAction = ({ type }: Typed): boolean => /(?:^|_)MEMORY(?:_|$)/.test(type);

export const isDataAction = ({ type }: Typed): boolean => !specOf(type)?.makesFile;

export const isRecordingAction = ({ type }: Typed): boolean => RECORDING_ACTION_TYPES.has(type);
