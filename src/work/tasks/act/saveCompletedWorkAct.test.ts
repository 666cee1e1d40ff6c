import { expect, test } from 'vitest';
import { offlineScene } from '../../../core/testing/offlineDevice.ts';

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
    const { data } = await supabase.from('tasks').select('updated_at').eq('id', task!.id).single();
    const act = { p_task_id: task!.id, p_expected_updated_at: data!.updated_at, p_content: 'Акт', p_file_size: 3 };
    expect((await supabase.rpc('save_completed_task_act', act)).error).toBeNull();
  };
  const hasAct = [];
  for (const step of [finish, saveAct, finish, saveAct]) {
    await step();
    hasAct.push(await hasCompletedWorkAct(scene.workspaceId, task!.id));
  }
  expect(hasAct).toEqual([false, true, false, true]);
});
