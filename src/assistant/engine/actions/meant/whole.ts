import type { ProposedAction } from '../../orchestrator/requestTypes.ts';
import { isRecordingAction, PROPOSED_ACTIONS_MAX } from '../actionTypes.ts';
import type { KnownRecords } from './knownRecords.ts';
import { NOT_WRITTEN } from './leftOut.ts';

/** All that an answer would change, and what was said. */
export interface Whole extends KnownRecords {
  actions: readonly ProposedAction[];
  /** Every word and number that it writes, with the names of its records and of the people there. */
  written: string;
}

/** Null where there is nothing to hold against the words. */
export function wholeOf(proposed: readonly ProposedAction[], records: KnownRecords): Whole | null {
  const actions = proposed.filter(isRecordingAction);
  // Of a long list the rest comes with «дальше».
  if (actions.length === 0 || actions.length >= PROPOSED_ACTIONS_MAX) return null;
  const payloads = JSON.stringify(actions.map(({ payload }) => payload));
  const isThere = ({ id }: { id: string }) => payloads.includes(id);
  const { tasks, assets, documents = [], members = [] } = records;
  const written = [
    payloads.replace(NOT_WRITTEN, ' ').replace(/(\d)\.(\d)/g, '$1,$2'),
    ...tasks.filter(isThere).map(({ title, assignee_name }) => `${title} ${assignee_name ?? ''}`),
    ...assets.filter(isThere).map(({ name }) => name),
    ...documents.filter(isThere).map(({ title }) => title),
    ...members.filter(isThere).map(({ full_name }) => full_name),
  ].join(' ');
  return { ...records, actions, written };
}

/** What such an answer takes for something else, and how the model is told: with nothing to tell, only the user can say. */
export type Misreading = readonly [isIt: (whole: Whole) => boolean, hint: string];

export const isNewTask = ({ type }: ProposedAction): boolean => type === 'CREATE_TASK_DRAFT';
