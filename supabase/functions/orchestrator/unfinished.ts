import { closes, taskOf } from '../../../src/assistant/engine/actions/prepareReply.ts';
import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { asksForReport, isReportName } from '../../../src/assistant/engine/requests/reportRequest.ts';
import { findSolutionEvidence } from '../../../src/core/tasks/workItems/findEvidence.ts';
import { normalizeNameKey, trimText } from '../../../src/core/text/normalizeText.ts';
import { textMade, titlesMade } from './ownDocument.ts';
import type { WorkspaceRecords } from './records.ts';
import { textCalled } from './recordTexts.ts';
import type { Conversation } from './reply.ts';

/**
 * Leaves out what the application would refuse later because something is still missing, and says what. The text of a
 * file that is called as a document of the space is there already.
 */
export async function unfinished(
  conversation: Conversation,
  actions: readonly ProposedAction[],
  { tasks, documents }: Pick<WorkspaceRecords, 'tasks' | 'documents'>,
): Promise<{ actions: ProposedAction[]; faults: Fault[] }> {
  const { caller, asked } = conversation;
  const made = titlesMade(conversation).at(-1);
  const concluded = actions.filter(({ type }) => type === 'ADD_TASK_COMMENT').map(taskOf);
  const faults = new Map<ProposedAction, Fault>();
  const texts = new Map<ProposedAction, string>();
  for (const action of actions) {
    const task = tasks.find(({ id }) => id === taskOf(action));
    // Beside its card the task says itself what is missing.
    if (task && closes(action) && asked.purpose !== 'card' && !concluded.includes(task.id)) {
      const proof = { taskId: task.id, priority: task.priority, actorId: caller.user.id };
      const { state } = await findSolutionEvidence(caller.backend, proof);
      const question = `Чем закончилась задача «${task.title}»? Запишу это итогом и закрою её.`;
      if (state === 'missing')
        faults.set(action, { check: 'outcome', told: `${action.type}: ${OUTCOME_FIRST}`, question });
    }
    if (lacksText(action)) {
      const { title } = action.payload;
      // The client still has the last file, also where the library could not take it.
      const isLast = normalizeNameKey(title) === normalizeNameKey(made);
      // «Скинь меню в pdf»
      const called = isLast ? undefined : await textCalled(conversation, documents, title);
      const content = called || (await textMade(conversation, title));
      if (content) texts.set(action, content);
      else if (!isLast && !asksForReport(`${asked.text} ${trimText(title)}`))
        faults.set(action, {
          check: 'text',
          told: WRITE_TEXT,
          question: 'О чём написать? Пришлите главное своими словами.',
        });
    }
  }
  const ready = actions.filter((action) => !faults.has(action));
  const withText = (action: ProposedAction): ProposedAction =>
    texts.has(action) ? { ...action, payload: { ...action.payload, content: texts.get(action) } } : action;
  return { actions: ready.map(withText), faults: [...faults.values()] };
}

const OUTCOME_FIRST =
  'важная задача закроется, только когда под ней записан итог. Если человек о нём рассказал, добавь ADD_TASK_COMMENT';

/** Reports the application builds itself; any other file needs its text. */
const lacksText = ({ type, payload }: ProposedAction): boolean =>
  type === 'GENERATE_DOCUMENT' &&
  !trimText(payload.content) &&
  !payload.report &&
  !payload.handover &&
  !isReportName(trimText(payload.title));

const WRITE_TEXT =
  'GENERATE_DOCUMENT: отчёты приложение собирает само, а этому документу нужен готовый текст в content';
