/*
 * Fills a workspace with tasks assigned to their owner, then hands `measureList` the ways to open
 * the list and to change a task, and returns its verdict.
 */
import { measureList, openWorkArea, withWorkPage } from './pages/workPage.ts';

/** How the task list behaves in a browser when a space has ten thousand tasks. */
const TASKS = 10_000;
/**
 * The task with n = 1, created one minute ago while the others are older.
 */
const NEWEST = 'Отгрузить столешницы, заказ 1';

export const measureTasks = () =>
  withWorkPage(async (scene) => {
    const { server, client, user, page } = scene;
    // Due dates run from 200 days ago to 199 days ahead, and each third task is done.
    await server.database.query(
      `insert into public.tasks (workspace_id, user_id, title, description, due_date, status, created_at)
       select w.id, w.owner_id, 'Отгрузить столешницы, заказ ' || n,
         'Позвонить за час до выезда, взять накладную и ключ от бытовки. Дом ' || n || repeat('. Подъезд со двора', 6),
         now() + (n % 400 - 200) * interval '1 day', case when n % 3 = 0 then 'done' else 'todo' end,
         now() - n * interval '1 minute'
       from public.workspaces w, generate_series(1, $2::int) n where w.owner_id = $1`,
      [user.id, TASKS],
    );
    await server.database.query(
      `insert into public.entity_assignees (entity_type, entity_id, user_id, workspace_id, status)
       select 'task', id, user_id, workspace_id, 'accepted' from public.tasks where user_id = $1`,
      [user.id],
    );
    return measureList(page, {
      table: 'tasks',
      search: 'столешницы 77',
      async open() {
        await openWorkArea(scene);
        await page.getByText(NEWEST, { exact: true }).waitFor();
      },
      // Works once per filling: afterwards no task bears the title it looks for.
      async change() {
        await client.from('tasks').update({ title: 'Перенесли отгрузку' }).eq('title', NEWEST);
        await page.getByText('Перенесли отгрузку').waitFor();
      },
    });
  });
