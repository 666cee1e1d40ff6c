/*
 * Drives the assistant chat of one task card in a browser, while a local peer answers in place of
 * the model. A step queues the tool calls that the model is to return, sends a text, and compares
 * the reply on the page with the row in `tasks`. The steps share one page and one task and need
 * their order: the last one looks for a text that the second one sent.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { calls, startModelPeer } from '../supabase/functions/_shared/testing/modelPeer.ts';
import { dataOf } from '../supabase/tests/people.ts';
import { findFaults, startJourneys, takePictures } from './journey.ts';
import { step } from './step.ts';
import { gatherTeam, openWork } from './team.ts';

const [journeys, model] = await Promise.all([startJourneys(), startModelPeer()]);
vi.stubEnv('ASSISTANT_API_URL', model.address);
vi.stubEnv('ASSISTANT_MODEL', 'small');
afterAll(() => model.close());

test('The assistant on a card changes its task, refuses to close it without proof, and loses no text', async () => {
  const team = await gatherTeam(journeys);
  const row = { workspace_id: team.id, title: 'Заменить щиток', priority: 'high' };
  const { id } = await dataOf(team.anna.client.from('tasks').insert(row).select('id').single());
  // Queries the database at each call, so the checks see what was saved and not what the page
  // shows.
  const stored = () =>
    dataOf(team.anna.client.from('tasks').select('description,status,assignee_id').eq('id', id).single());

  const page = await openWork(journeys, team, team.anna);
  const chat = page.getByRole('dialog', { name: 'Чат с Dudedu' });
  const field = chat.getByRole('textbox', { name: 'Спросите Dirud...' });
  const openChat = () => page.getByRole('button', { name: 'Обсудить с Dudedu' }).click();
  const say = async (text: string) => {
    await field.fill(text);
    await chat.getByRole('button', { name: 'Отправить', exact: true }).click();
  };
  await page.getByRole('button', { name: row.title }).first().click();
  await openChat();
  await chat.getByText('Рассматриваю задачу «Заменить щиток»').waitFor();

  await step('The assistant changes the task', async () => {
    // The reply is queued before the text is sent, or the model would have nothing to answer with.
    // Its two calls change different fields of one task, and neither may undo the other.
    model.replies.push(
      calls(
        ['UPDATE_TASK_DRAFT', { id, description: 'Автоматы на 16 А', object_context: 'Лесная 12' }],
        ['UPDATE_TASK_DRAFT', { id, assignee_name: 'Пётр Соколов' }],
      ),
    );
    await say('Пусть Пётр поставит автоматы на 16 А, объект Лесная 12');
    await chat.getByText('Готово: задача «Заменить щиток» обновлена').waitFor();
    // The model gave only a name, so the stored id shows that it was matched to a member. The
    // description is compared by its beginning, because a `<!--ztc` comment follows the text.
    expect(await stored()).toMatchObject({
      description: expect.stringMatching(/^Автоматы на 16 А<!--ztc/),
      assignee_id: team.petr.user.id,
    });
  });

  await step('It does not close the task without a proof', async () => {
    // The model itself proposes `done`, so the refusal has to come from the program around it.
    model.replies.push(
      calls(['PROPOSE_STATUS_CHANGE', { entity_type: 'task', entity_id: id, proposed_status: 'done' }]),
    );
    await say('Закрой задачу');
    await chat.getByText('Ничего не сохранила. Сначала добавьте решение').waitFor();
    expect((await stored()).status).not.toBe('done');
    await takePictures(page, 'card-assistant');
    expect(await findFaults(page)).toEqual([]);
  });

  await step('A request that fails gives the text back', async () => {
    // Aborted in the browser, the request never reaches the function, so no model reply is queued
    // for it.
    await page.route('**/functions/v1/orchestrator', (route) => route.abort());
    await say('Что ещё нужно?');
    await expect.poll(() => field.inputValue()).toBe('Что ещё нужно?');
    await chat.getByRole('radio', { name: 'Комментарии' }).check();
    await takePictures(page, 'card-assistant-comments');
    await page.keyboard.press('Escape');
    // Escape may close only the chat: the task's dialog stays beneath it and shows the assignee
    // stored in the first step.
    await chat.waitFor({ state: 'detached' });
    await page.getByRole('dialog', { name: 'Задача', exact: true }).getByText('Соколов').first().waitFor();
  });

  await step('A device that has forgotten the conversation loads it', async () => {
    await page.evaluate(() => {
      // `Object.keys` gives a finished list, so removing entries during the loop skips none.
      for (const key of Object.keys(localStorage)) if (key.includes('guardian')) localStorage.removeItem(key);
    });
    await page.reload();
    await page.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();
    await page.getByRole('button', { name: row.title }).first().click();
    await openChat();
    await chat.getByText('Закрой задачу').waitFor();
  });
});
