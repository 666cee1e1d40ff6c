import { writeTaskResourceLines } from '../../../../core/tasks/description/resourceLines.ts';
import { parsePrepareList, prepareTaskTitle } from '../../../../core/tasks/materials/parseLines.ts';
import type { ResourceLine } from '../../../../core/tasks/materials/resourceLine.ts';
import { dueFrom } from '../../dates/dueParts.ts';
import { parseRussianDateTime } from '../../dates/russianDate.ts';
import { act, type IntentContext, type IntentResult } from '../intentTypes.ts';
import { objectAndClient } from './objectAndClient.ts';
import { NO_SERIES, readRepetition, repeatsOtherwise } from './repetition.ts';
import { priorityFromText } from './taskText.ts';
import { namesSeveralTimes, unclearTime } from './withoutDeadline.ts';

interface NewTask {
  /** Empty when the order names none. */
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
): IntentResult {
  const [first] = lines;
  // The materials say what «5 ламп и 3 розетки» are.
  const list = lines.length > 1 ? parsePrepareList(title) : null;
  const shortTitle = (list ? prepareTaskTitle(list.heading) : title) || 'Новая задача';
  const repeated = readRepetition(text, context);
  // What repeats begins at once.
  const due = parseRussianDateTime(repeated?.rest ?? text, context) ?? (repeated && dueFrom({}, context));
  const say = first ? `Ставлю задачу «${shortTitle}».` : 'Записала.';
  return act(whatIsMissing(text, title, due) ?? say, text, context, [
    'CREATE_TASK_DRAFT',
    {
      title: shortTitle,
      description: first ? writeTaskResourceLines(story, lines) : story,
      priority: priorityFromText(text),
      due_date: due,
      ...(repeated && { repeat_rule: repeated.rule }),
      assignee_name: assignee ?? null,
      ...objectAndClient(text),
      ...(first?.assetId && { asset_id: first.assetId }),
      asset_name: first?.assetName ?? null,
      quantity: first?.qty ?? null,
      event_type: first?.op ?? null,
    },
  ]);
}

/** What was said of the time and the task doesn't hold, or nothing. */
function whatIsMissing(text: string, title: string, due: string | null): string | undefined {
  if (repeatsOtherwise(text)) return NO_SERIES;
  if (due) return namesSeveralTimes(readRepetition(text)?.rest ?? text) ? ONE_DUE : undefined;
  const unclear = unclearTime(title);
  return unclear && `Срока у задачи пока нет: какой день «${unclear}», не знаю.`;
}

const ONE_DUE = 'Срок у задачи один: для второго нужна ещё одна.';
