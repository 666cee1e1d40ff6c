import { type FieldSchema, list, oneOf, record, text } from '../../orchestrator/fieldSchema.ts';
import type { ActionPayload } from '../../orchestrator/requestTypes.ts';
import type { ToolName } from '../toolCatalog.ts';

interface ToolSchema {
  /** For the language model: what the action is for. */
  purpose: string;
  fields: Record<string, FieldSchema>;
  /** Of each group at least one field must be there: a record is named by its id or by a name that fits one record. */
  needs: readonly (readonly string[])[];
}

/** The lists of which actions name records. */
export type RecordKind =
  'tasks' | 'assets' | 'asset_sections' | 'inventory_events' | 'documents' | 'memory_events' | 'people';

/** Everything that the application has to know of one kind of action, except how it is carried out. */
export interface ActionSpec {
  schema: ToolSchema;
  /** Its row of `TOOL_CATALOG`, which says who may do it and what the user is asked first. */
  tool: ToolName | null | ((payload: ActionPayload) => ToolName);
  /** What the field `id` names, also in the entries of `items`. Null without such a field, or for a record yet to be made. */
  idOf: RecordKind | null;
  /** What is asked first although the catalogue's row doesn't say so. */
  asks?(payload: ActionPayload): boolean;
  runs: 'create' | 'update' | 'query';
  /** Only beside such an action may a reply speak of something being written. */
  changesRecords: boolean;
  /** Whether it can be carried out without a network, at once or through the offline queue. */
  offline: boolean | ((payload: ActionPayload) => boolean);
  /** The same in a team, whose tasks and documents are only written online. */
  offlineInTeam: boolean;
  /** The assistant on a task's card may do it. */
  isOnCard?: true;
  /** Clients announce that they can carry it out: older ones can't. */
  isAnnounced?: true;
  /** One action as a short phrase: «задача «Купить краску»». */
  describe(payload: ActionPayload): string;
  /** Which participle follows that phrase once it is done. */
  done: 'created' | 'updated' | 'carriedOut' | 'kept' | 'done';
  /** It makes a record: a run that leaves no id has failed. */
  leavesRecord?: true;
  /** It makes a document or a picture, and touches no record. */
  makesFile?: true;
  /** The executor says itself what it did. */
  tellsItself?: true;
  /** What the chat shows while it runs. */
  progress?(payload: ActionPayload): string;
}

export const ANY_ACTION = (): string => 'действие';

export const countOf = (items: unknown): number => (Array.isArray(items) ? items.length : 0);

export const ID = text('номер записи из списка');
export const TITLE_MATCH = text('название записи, если её нет в списке');
export const NAME_MATCH = text('название записи, если её нет в списке');
/** The only way to empty fields: many models write "" or 0 where they mean nothing. */
export const clearable = (...fields: string[]) => list(oneOf(fields), 'поля, которые надо очистить');
/** Texts are edited as files are: what isn't quoted stays. */
export const PASSAGES = list(
  record({ old: text('дословно, как там написано'), new: text('что вместо этого; без new место уберётся') }, ['old']),
  'заменить или убрать место в тексте',
);
export const MODE = oneOf(['add', 'remove', 'replace']);
export const BY_TITLE = ['id', 'title_match'];
export const BY_NAME = ['id', 'name_match'];
