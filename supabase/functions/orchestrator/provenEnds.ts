import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import type { ProposedAction } from '../../../src/assistant/engine/orchestrator/requestTypes.ts';
import { findSolutionEvidence } from '../../../src/core/tasks/workItems/findEvidence.ts';
import { capitalize } from '../../../src/core/text/normalizeText.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { CheckedActions } from './checkActions.ts';
import type { TaskRow } from './records.ts';
import type { Conversation } from './reply.ts';

const closes = ({ payload }: ProposedAction): boolean => (payload.status ?? payload.proposed_status) === 'done';
const taskOf = ({ payload }: ProposedAction): unknown => payload.id ?? payload.entity_id;

const CLAUSE = /[,;:.!]\s+|\s[–—-]\s|[.!]+$/;
/** Orders, and no news: «закрой задачу», «Вере купить краску» */
const ORDERS = russian`^итог|\<(?:закр|заверш|задач|отмет|готов|спасибо|пожалуйста)|(?:ть|ти|чь)(?:ся)?\>`;

/** «Техосмотр прошли, замечаний нет»: whoever says more than that it is done has told the outcome. */
function saidOutcome(text: string, title: string): string | null {
  const heard = listenTo(title);
  const [, ...clauses] = text.split(CLAUSE).map((clause) => clause.trim());
  const news = clauses.filter((clause) => clause && heard(clause).length === 0 && !says(clause, ORDERS));
  return news.some((clause) => clause.includes(' ')) ? capitalize(news.join(', ')) : null;
}

const outcomeQuestion = (title: string): string => `Чем закончилась задача «${title}»? Запишу это итогом и закрою её.`;

/** An important task closes only with its outcome, which the application would refuse later: it is asked for first. */
export async function withoutUnprovenEnds(
  { caller, asked }: Conversation,
  actions: readonly ProposedAction[],
  tasks: readonly TaskRow[],
): Promise<CheckedActions> {
  const concluded = actions.filter(({ type }) => type === 'ADD_TASK_COMMENT').map(taskOf);
  const told = asked.history.findLast(({ role }) => role === 'assistant')?.content;
  const awaited = tasks.find(({ title }) => told === outcomeQuestion(title));
  // The outcome that was asked for ends the task, as the question has promised.
  if (awaited && concluded.includes(awaited.id) && !actions.some(closes)) {
    const end = { type: 'UPDATE_TASK_DRAFT', payload: { id: awaited.id, status: 'done' } };
    return { actions: [...actions, end], question: null, problems: [] };
  }
  const unproven: ProposedAction[] = [];
  let question: string | null = null;
  // Beside its card the task says itself what is missing.
  for (const action of asked.purpose === 'card' ? [] : actions.filter(closes)) {
    const task = tasks.find(({ id }) => id === taskOf(action));
    if (!task || concluded.includes(task.id)) continue;
    const proof = { taskId: task.id, priority: task.priority, actorId: caller.user.id };
    const { state } = await findSolutionEvidence(caller.backend, proof);
    if (state !== 'missing') continue;
    const isAnswer = task === awaited && !says(asked.text, ORDERS);
    const outcome = actions.length > 1 ? null : isAnswer ? capitalize(asked.text) : saidOutcome(asked.text, task.title);
    if (outcome) {
      const payload = { id: task.id, content: outcome };
      // Some models write the outcome into the task's description.
      const { description: _, ...end } = action.payload;
      const concluded = [
        { ...action, type: 'ADD_TASK_COMMENT', payload },
        { ...action, payload: end },
      ];
      return { actions: concluded, question: null, problems: [] };
    }
    unproven.push(action);
    question ??= outcomeQuestion(task.title);
  }
  return {
    actions: actions.filter((action) => !unproven.includes(action)),
    question,
    problems: unproven.map(({ type }) => `${type}: ${CONCLUSION_FIRST}`),
  };
}

const CONCLUSION_FIRST =
  'важная задача закроется, только когда под ней записан итог. Если человек о нём рассказал, добавь ADD_TASK_COMMENT';
