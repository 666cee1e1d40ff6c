import { closes, taskOf } from '../../../src/assistant/engine/actions/prepareReply.ts';
import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { asksForReport, isReportName } from '../../../src/assistant/engine/requests/reportRequest.ts';
import { findSolutionEvidence } from '../../../src/core/tasks/workItems/findEvidence.ts';
import { normalizeNameKey, trimText } from '../../../src/core/text/normalizeText.ts';
import { titlesMade } from './ownDocument.ts';
import type { TaskRow } from './records.ts';
import type { Conversation } from './reply.ts';

/** Leaves out what the application would refuse later because something is still missing, and says what. */
export async function unfinished(
  conversation: Conversation,
  actions: readonly ProposedAction[],
  { tasks }: { tasks: readonly TaskRow[] },
): Promise<{ actions: ProposedAction[]; faults: Fault[] }> {
  const { caller, asked } = conversation;
  const made = titlesMade(conversation).at(-1);
  const concluded = actions.filter(({ type }) => type === 'ADD_TASK_COMMENT').map(taskOf);
  const faults = new Map<ProposedAction, Fault>();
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
    if (lacksText(action, asked.text, made)) {
      faults.set(action, {
        check: 'text',
        told: WRITE_TEXT,
        question: 'О чём написать? Пришлите главное своими словами.',
      });
    }
  }
  return { actions: actions.filter((action) => !faults.has(action)), faults: [...faults.values()] };
}

const OUTCOME_FIRST =
  'важная задача закроется, только когда под ней записан итог. Если человек о нём рассказал, добавь ADD_TASK_COMMENT';

/** Reports the application builds itself; any other file needs its text. */
const lacksText = ({ type, payload }: ProposedAction, asked: string, made: string | undefined): boolean =>
  type === 'GENERATE_DOCUMENT' &&
  !trimText(payload.content) &&
  !payload.report &&
  !payload.handover &&
  // The same file in another format
  normalizeNameKey(payload.title) !== normalizeNameKey(made) &&
  !isReportName(trimText(payload.title)) &&
  !asksForReport(`${asked} ${trimText(payload.title)}`);

const WRITE_TEXT =
  'GENERATE_DOCUMENT: отчёты приложение собирает само, а этому документу нужен готовый текст в content';
