import { callTaskProcedure } from '../workItems/workflow.ts';

/** The signed-in person takes a task or declines it, and those who gave it hear of it. */
export async function answerAssignment(taskId: string, accept: boolean): Promise<void> {
  await callTaskProcedure('answer_assignment', { p_task_id: taskId, p_accept: accept });
}
