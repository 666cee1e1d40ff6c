import type { ChecklistItem } from './taskTypes.ts';

/** The steps of a task in one line, those that are done with their tick. */
export const checklistText = (steps: readonly ChecklistItem[]): string =>
  steps.map(({ text, done }) => `${done ? '✓ ' : ''}${text}`).join('; ');
