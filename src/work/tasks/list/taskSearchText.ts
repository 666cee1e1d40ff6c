import { nextTask, pacedMap } from '../../../core/live/pacedMap.ts';
import { stripTaskMarkers } from '../../../core/tasks/description/markers.ts';
import { formatResourceLines, readTaskResourceLines } from '../../../core/tasks/description/resourceLines.ts';
import { formatTaskContext, readTaskContext } from '../../../core/tasks/description/taskContext.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { searchableText } from '../../../core/text/matchesSearch.ts';

const known = new WeakMap<Task, string>();

/** What can be found in a task: its texts, place, client and materials, as its row shows them. */
export function taskSearchText(task: Task): string {
  const text = known.get(task) ?? readSearchText(task);
  known.set(task, text);
  return text;
}

/** Reads the texts of a long list before somebody types, in steps too short to be noticed, once the list is drawn. */
export async function prepareSearch(tasks: readonly Task[]): Promise<void> {
  await nextTask();
  await pacedMap(tasks, taskSearchText);
}

function readSearchText({ title, description }: Task): string {
  const materials = formatResourceLines(readTaskResourceLines(title, description));
  const context = formatTaskContext(readTaskContext(description));
  return searchableText([title, stripTaskMarkers(description), context, materials].join(' '));
}
