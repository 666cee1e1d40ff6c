import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { findSolutionEvidence } from '../../../src/core/tasks/workItems/findEvidence.ts';
import type { CheckedActions } from './checkActions.ts';
import type { TaskRow } from './records.ts';
import type { Conversation } from './reply.ts';

const closes = ({ payload }: ProposedAction): boolean => (payload.status ?? payload.proposed_status) === 'done';
const taskOf = ({ payload }: ProposedAction): unknown => payload.id ?? payload.entity_id;

/** An important task closes only with its outcome, which the application would refuse later: it is asked for first. */
export async function withoutUnprovenEnds(
  { caller, asked }: Conversation,
  actions: readonly ProposedAction[],
  tasks: readonly TaskRow[],
): Promise<CheckedActions> {
  const concluded = actions.filter(({ type }) => type === 'ADD_TASK_COMMENT').map(taskOf);
  const unproven: ProposedAction[] = [];
  let question: string | null = null;
  // Beside its card the task says itself what is missing.
  for (const action of asked.purpose === 'card' ? [] : actions.filter(closes)) {
    const task = tasks.find(({ id }) => id === taskOf(action));
    if (!task || concluded.includes(task.id)) continue;
    const proof = { taskId: task.id, priority: task.priority, actorId: caller.user.id };
    const { state } = await findSolutionEvidence(caller.backend, proof);
    if (state !== 'missing') continue;
    unproven.push(action);
    question ??= `Чем закончилась задача «${task.title}»? Запишу это итогом и закрою её.`;
  }
  return {
    actions: actions.filter((action) => !unproven.includes(action)),
    question,
    problems: unproven.map(({ type }) => `${type}: ${CONCLUSION_FIRST}`),
  };
}

const CONCLUSION_FIRST =
  'важная задача закроется, только когда под ней записан итог. Если человек о нём рассказал, добавь ADD_TASK_COMMENT';
