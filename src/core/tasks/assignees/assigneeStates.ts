/*
 * Turns who is on a card and what they answered into states, checks on those states and short
 * Russian text for display. A lookup tries the stored assignments first, then bare ids, then the
 * single id kept on the task; people found by id alone get an accepted state without an outcome.
 * For display, a known outcome hides the status. The maps and lists passed in are not changed.
 */
import { tx } from '../../i18n/translate.ts';
import { formatDisplayName } from '../../people/names.ts';

export type AssignmentStatus = 'pending' | 'accepted' | 'declined';
export type AssignmentOutcome = 'done' | 'failed';

/** One person on one task. */
export interface AssigneeState {
  userId: string;
  status: AssignmentStatus;
  outcome: AssignmentOutcome | null;
  outcomeNote: string;
  outcomeAt: string | null;
}

export type AssignmentMap = ReadonlyMap<string, readonly AssigneeState[]>;
export type AssigneeIdMap = ReadonlyMap<string, readonly string[]>;

/** A task from before there were several assignees names one person, who counts as having accepted. */
export function legacyAssigneeIds(
  entityId: string,
  ids: AssigneeIdMap,
  legacyAssigneeId: string | null | undefined,
): readonly string[] {
  // An empty list counts as no entry, so such a card still falls back to its single assignee.
  const known = ids.get(entityId);
  if (known?.length) return known;
  return legacyAssigneeId ? [legacyAssigneeId] : [];
}

export function resolveEntityAssignees(
  entityId: string,
  assignments: AssignmentMap,
  ids: AssigneeIdMap,
  legacyAssigneeId: string | null | undefined,
): readonly AssigneeState[] {
  const known = assignments.get(entityId);
  return known?.length ? known : legacyAssigneeIds(entityId, ids, legacyAssigneeId).map(acceptedAssignee);
}

export const acceptedAssignee = (userId: string): AssigneeState => ({
  userId,
  status: 'accepted',
  outcome: null,
  outcomeNote: '',
  outcomeAt: null,
});

/** The people of tasks that wait on the device have not even been asked yet. */
export function withQueuedInvitations(
  assignments: AssignmentMap,
  ownTasks: readonly { id: string; invited_ids?: readonly string[] }[],
): AssignmentMap {
  // A task that already has an entry in the map keeps it, even an empty one; the others get their
  // invited people as pending.
  const queued = ownTasks.flatMap(({ id, invited_ids }) =>
    invited_ids && !assignments.has(id) ? [[id, invited_ids.map(invitedAssignee)] as const] : [],
  );
  // With nothing queued the same map is returned, so a comparison by reference sees no change.
  return queued.length > 0 ? new Map([...assignments, ...queued]) : assignments;
}

const invitedAssignee = (userId: string): AssigneeState => ({ ...acceptedAssignee(userId), status: 'pending' });

export const hasActiveAssignee = (states: readonly AssigneeState[]): boolean =>
  states.some(({ status }) => status === 'pending' || status === 'accepted');

/** Those whose answer a task waits for. */
export const liveAssignees = (states: readonly AssigneeState[]): AssigneeState[] =>
  states.filter(({ status }) => status !== 'declined');

/** Everybody has reported and somebody has done it: what is left is to close the task. */
export function isAggregateReady(status: string, states: readonly AssigneeState[]): boolean {
  const live = liveAssignees(states);
  // `some` also rules out a task without live assignees, for which `every` is true. In review, one
  // done and one failed make the task ready, two failed do not. People who declined do not hold it
  // up.
  return status === 'review' && live.every(({ outcome }) => outcome) && live.some(({ outcome }) => outcome === 'done');
}

/**
 * An unknown key gives undefined in spite of the type, and `signOf` relies on that to go on to its
 * next fallback.
 */
const OUTCOME_SIGNS: Record<string, [word: string, glyph: string]> = {
  done: ['выполнил', '✓'],
  failed: ['не получилось', '!'],
};
const STATUS_SIGNS: Record<string, [word: string, glyph: string]> = {
  pending: ['ждёт', '?'],
  declined: ['не может', '✕'],
  accepted: ['в работе', '•'],
};

/** What somebody reported says more than what they answered. */
const signOf = (status?: string | null, outcome?: string | null): [word: string, glyph: string] =>
  OUTCOME_SIGNS[outcome ?? ''] ?? STATUS_SIGNS[status ?? ''] ?? ['', '?'];

export const assignmentStatusWord = (status?: string | null, outcome?: string | null): string =>
  signOf(status, outcome)[0];

export const assignmentStatusGlyph = (status?: string | null, outcome?: string | null): string =>
  signOf(status, outcome)[1];

type Names = ReadonlyMap<string, string>;

const nameOf = (userId: string, names: Names): string => formatDisplayName(names.get(userId)) || tx('Участник');

const SHOWN_MAX = 2;

/** «Анна, Пётр +3» */
const joinPeople = (people: string[]): string =>
  people.slice(0, SHOWN_MAX).join(', ') + (people.length > SHOWN_MAX ? ` +${people.length - SHOWN_MAX}` : '');

export const formatAssigneeNames = (ids: readonly string[], names: Names): string =>
  joinPeople(ids.map((id) => nameOf(id, names)));

export const formatAssigneeStatuses = (states: readonly AssigneeState[], names: Names): string =>
  joinPeople(
    states.map(({ userId, status, outcome }) => {
      // A status and outcome that are both unknown give an empty word, and the brackets are then
      // left out.
      const word = assignmentStatusWord(status, outcome);
      return nameOf(userId, names) + (word && ` (${tx(word)})`);
    }),
  );

/**
 * Order does not matter but repeats do: `a,a,b` and `a,b,b` differ. Copies are sorted because
 * `sort` reorders the array it is called on.
 */
export const sameIdSet = (a: readonly string[], b: readonly string[]): boolean =>
  a.length === b.length && [...a].sort().join() === [...b].sort().join();
