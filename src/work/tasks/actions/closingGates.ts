/*
 * Holds the checks that come before closing a task: each returns quietly when the task may go on
 * and throws when it may not. The class of the error tells the caller what is lacking.
 */
import { supabase } from '../../../core/backend/client.ts';
import type { Task } from '../../../core/tasks/taskTypes.ts';
import { checkSolutionEvidence } from '../../../core/tasks/workItems/evidence.ts';
import { ActionStop, ProofMissing, StepsLeft } from './actionStop.ts';

/** What has to be finished before a task is. */
export async function passPlanGates({ checklist, depends_on: dependencies }: Task): Promise<void> {
  // Steps are checked first, since that needs no request. A task without a checklist passes.
  if (checklist?.some(({ done }) => !done)) throw new StepsLeft();
  if (!dependencies?.length) return;
  // Only a count is fetched, no rows: with two prerequisites, one of them done, it is 1 and the
  // task stops.
  const { count, error } = await supabase
    .from('tasks')
    .select('id', { count: 'exact', head: true })
    .in('id', dependencies)
    .neq('status', 'done');
  if (error) throw error;
  if (count) throw new ActionStop('warning', 'Сначала завершите предшествующие задачи');
}

/** The proof of an important task comes from the actor; without one, from anybody. */
export async function passEvidenceGate({ id, priority }: Task, actorId: string | null): Promise<void> {
  const evidence = await checkSolutionEvidence({ taskId: id, priority, actorId });
  if (evidence.allowed) return;
  // Any other state means the check itself gave no answer, and the task stays open then too.
  if (evidence.state === 'missing') throw new ProofMissing();
  const advice = 'Не удалось проверить доказательство. Повторите при стабильной связи.';
  throw new ActionStop('error', 'Задача не закрыта', advice);
}
