/**
 * A movement made for a task begins its note with a mark: "task:", the task's id and, for one material line, ":" and
 * the item's id. The mark keeps a task's materials from being written twice.
 */
const ID = '[0-9a-f-]{36}';
const TASK_MARK = new RegExp(`^task:(${ID})(?::${ID})?`, 'i');

/** Marks one written line of a task. */
export const taskAssetNoteVudo = (taskId: string, assetId: string): string => `task:${taskId}:${assetId}`;

/** What a person wrote into the note. */
export const stripTaskNoteVudo = (note: string | null | undefined): string =>
  (note ?? '').trim().replace(TASK_MARK, '').trim();

export const taskIdFromNoteVudo = (note: string | null | undefined): string | null =>
  (note ?? '').trim().match(TASK_MARK)?.[1] ?? null;

/** The new text behind the old note's mark: an edited movement stays with its task. */
export const keepTaskNoteVudo = (oldNote: string | null | undefined, text: string | null | undefined): string =>
  [(oldNote ?? '').trim().match(TASK_MARK)?.[0], (text ?? '').trim()].filter(Boolean).join('\n');
