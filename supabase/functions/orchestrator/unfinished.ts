import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { asksForReport } from '../../../src/assistant/engine/requests/reportRequest.ts';
import { findSolutionEvidence } from '../../../src/core/tasks/workItems/findEvidence.ts';
import { trimText } from '../../../src/core/text/normalizeText.ts';
import type { TaskRow } from './records.ts';
import type { Conversation } from './reply.ts';

const closes = ({ payload }: ProposedAction): boolean => (payload.status ?? payload.proposed_status) === 'done';
const taskOf = ({ payload }: ProposedAction): unknown => payload.id ?? payload.entity_id;

/** Leaves out what the application would refuse later because something is still missing, and says what. */
export async function unfinished(
  { caller, asked }: Conversation,
  actions: readonly ProposedAction[],
  { tasks }: { tasks: readonly TaskRow[] },
): Promise<{ actions: ProposedAction[]; faults: Fault[] }> {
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
    if (lacksText(action, asked.text)) {
      faults.set(action, {
        check: 'text',
        told: WRITE_TEXT,
        question: 'О чём написать? Пришлите главное своими словами.',
      });
    }
  }
  // The outcome is written before the task closes.
  const ready = actions.filter((action) => !faults.has(action));
  const isComment = ({ type }: ProposedAction) => type === 'ADD_TASK_COMMENT';
  return {
    actions: [...ready.filter(isComment), ...ready.filter((action) => !isComment(action))],
    faults: [...faults.values()],
  };
}

const OUTCOME_FIRST =
  'важная задача закроется, только когда под ней записан итог. Если человек о нём рассказал, добавь ADD_TASK_COMMENT';

/** Reports the application builds itself; any other file needs its text. */
const lacksText = ({ type, payload }: ProposedAction, asked: string): boolean =>
  type === 'GENERATE_DOCUMENT' &&
  !trimText(payload.content) &&
  !payload.handover &&
  !asksForReport(`${asked} ${trimText(payload.title)}`);

const WRITE_TEXT =
  'GENERATE_DOCUMENT: отчёты приложение собирает само, а этому документу нужен готовый текст в content';
