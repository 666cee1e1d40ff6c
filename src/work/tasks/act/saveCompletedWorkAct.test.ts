/*
 * Checks against a test server that an act belongs to one particular finish of its task, and that
 * it names people who did their part before leaving the team. The PDF writer is replaced by one
 * that records the act it was given, so the second test can look at the data instead of a
 * document. Both tests use the scene's signed-in user and load the module under test only once
 * they run.
 */
import { expect, test, vi } from 'vitest';
import { call, dataOf, makeTeam, signUp } from '../../../../supabase/tests/people.ts';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';
import type { CompletedWorkAct } from './completedWorkAct.ts';

/**
 * `vi.mock` is moved above the imports, so a list that its factory uses has to be hoisted with it.
 */
const written = vi.hoisted(() => [] as CompletedWorkAct[]);
vi.mock('./completedWorkAct.ts', () => ({
  generateCompletedWorkActPdf: async (act: CompletedWorkAct) => {
    written.push(act);
    return { storedContent: '', blob: new Blob() };
  },
}));

const scene = offlineScene();

test('the act of an earlier end is not the act of a task that was finished again', async () => {
  const { supabase } = scene.tab;
  const { hasCompletedWorkAct } = await import('./saveCompletedWorkAct.ts');
  const { data: task } = await supabase
    .from('tasks')
    .insert({ workspace_id: scene.workspaceId, title: 'Витрина' })
    .select('id')
    .single();
  const finish = async () => {
    await supabase.from('tasks').update({ status: 'todo' }).eq('id', task!.id);
    await supabase.rpc('finish_task', { p_task_id: task!.id, p_outcome: null, p_reason: '', p_materials: [] });
  };
  const saveAct = async () => {
    // The save names the version of the task it was written for, so `updated_at` is read afresh
    // after each finish.
    const { data } = await supabase.from('tasks').select('updated_at').eq('id', task!.id).single();
    const act = { p_task_id: task!.id, p_expected_updated_at: data!.updated_at, p_content: 'Акт', p_file_size: 3 };
    expect((await supabase.rpc('save_completed_task_act', act)).error).toBeNull();
  };
  const hasAct = [];
  // The answer is taken after each step: no act after the first finish, one after saving, none
  // again after the second finish, one after saving anew.
  for (const step of [finish, saveAct, finish, saveAct]) {
    await step();
    hasAct.push(await hasCompletedWorkAct(scene.workspaceId, task!.id));
  }
  expect(hasAct).toEqual([false, true, false, true]);
});

test('the act names who did their part and has left the team since', async () => {
  const host = { id: scene.userId, client: scene.tab.supabase };
  const { Борис: boris, Вера: vera } = await signUp(scene.server, 'Борис', 'Вера');
  const workspaceId = await makeTeam(host, boris, vera);
  const task = await dataOf(
    host.client.from('tasks').insert({ workspace_id: workspaceId, title: 'Витрина' }).select('id').single(),
  );
  const people = { p_entity_type: 'task', p_entity_id: task.id, p_user_ids: [boris.id, vera.id] };
  await call(host, 'set_entity_assignees', people);
  // Both accept before either finishes, each through their own client.
  for (const person of [boris, vera]) await call(person, 'answer_assignment', { p_task_id: task.id, p_accept: true });
  const report = { p_task_id: task.id, p_outcome: 'done', p_reason: '', p_materials: [] };
  // The order is the point of the test: one person finishes and is removed from the team, and only
  // then does the other finish. The act is made when the first is no longer a member.
  await call(boris, 'finish_task', report);
  await dataOf(host.client.from('team_members').delete().eq('member_id', boris.id).select());
  await call(vera, 'finish_task', report);

  const { saveCompletedWorkAct } = await import('./saveCompletedWorkAct.ts');
  expect(await saveCompletedWorkAct({ workspaceId, task })).toBe(true);
  // Sorted, since the order of the names is not part of what is checked.
  expect(written[0].assignees.map(({ name }) => name).sort()).toEqual(['Борис', 'Вера']);
  // Someone who has left the team gets an empty list of its former colleagues.
  expect(await call(boris, 'former_colleagues', { p_workspace_id: workspaceId })).toEqual([]);
});
