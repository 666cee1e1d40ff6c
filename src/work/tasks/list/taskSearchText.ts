import { nextTask, pacedMap } from '../../../core/live/pacedMap.ts';
import { onceForEach } from '../../../core/records/onceForEach.ts';
import { stripTaskMarkers } from '../../../core/tasks/description/markers.ts';
import { formatResourceLines, readTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { formatTaskContext, readTaskContext } from '../../../core/tasks/description/taskContext.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { searchableText } from '../../../core/text/matchesSearch.ts';

/** What can be found in a task: its texts, place, client and materials, as its row shows them. */
export const taskSearchText = onceForEach(({ title, description }: Task): string => {
  const materials = formatResourceLines(readTaskResourceLines(title, description));
  const context = formatTaskContext(readTaskContext(description));
  return searchableText([title, stripTaskMarkers(description), context, materials].join(' '));
});

/** Reads the texts of a long list before somebody types, in steps too short to be noticed, once the list is drawn. */
export async function prepareSearch(tasks: readonly Task[]): Promise<void> {
  await nextTask();
  await pacedMap(tasks, taskSearchText);
}
