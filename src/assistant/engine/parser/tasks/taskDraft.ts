import { writeTaskResourceLines } from '../../../../core/tasks/description/resourceLines.ts';
import type { ResourceLine } from '../../../../core/tasks/materials/resourceLine.ts';
import { act, type IntentContext, type IntentResult } from '../intentTypes.ts';
import { parseRussianDateTime } from '../russianDate.ts';
import { objectAndClient } from './objectAndClient.ts';
import { priorityFromText } from './taskText.ts';

interface NewTask {
  title: string;
  assignee?: string | null;
  /** What was told before the order. */
  story?: string;
  lines?: readonly ResourceLine[];
}

/** A new task with all that its order says beside the title. */
export function taskDraft(
  text: string,
  { title, assignee, story = '', lines = [] }: NewTask,
  context: IntentContext,
  say = 'Записала.',
): IntentResult {
  const [first] = lines;
  return act(say, text, context, [
    'CREATE_TASK_DRAFT',
    {
      title,
      description: first ? writeTaskResourceLines(story, lines) : story,
      priority: priorityFromText(text),
      due_date: parseRussianDateTime(text, context),
      assignee_name: assignee ?? null,
      ...objectAndClient(text),
      ...(first?.assetId && { asset_id: first.assetId }),
      asset_name: first?.assetName ?? null,
      quantity: first?.qty ?? null,
      event_type: first?.op ?? null,
    },
  ]);
}
