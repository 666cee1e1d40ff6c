/*
 * Follows single tasks from being given to being closed, in the pages of Анна and Пётр, with the
 * network and the server's answers broken on purpose in places. Each test gathers its own team
 * through prepareTeam and so starts from the same stock, which lets quantities be compared
 * exactly. The steps inside a test build on each other: cards stay open and typed text stays
 * unsent from one step to the next, so their order cannot be changed. Pages show what people see,
 * while Анна's client reads statuses, stock and repeats from the database.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page, Route } from 'playwright-core';
import { expect, test } from 'vitest';
import { dataOf } from '../supabase/tests/people.ts';
import { look, startJourneys } from './journey.ts';
import { chosenFile, printedFiles, wordFile, workbookFile } from './sampleFiles.ts';
import { step } from './step.ts';
import { gatherTeam, openWork, type Team } from './team.ts';

const journeys = await startJourneys();
/**
 * The helpers openCard, tasksOf and openAct look for this title, so a test with another one needs
 * its own way to open its task.
 */
const TITLE = 'Собрать щиток на Лесной';

/** What both people have around the task: cable in stock, and a task that has to be finished first. */
async function prepareTeam() {
  const team = await gatherTeam(journeys);
  const items = [
    { workspace_id: team.id, name: 'Кабель ВВГ', quantity: 40, unit: 'м' },
    { workspace_id: team.id, name: 'Автомат 16А', quantity: 5, unit: 'шт' },
  ];
  await dataOf(team.anna.client.from('assets').insert(items).select('id'));
  // Already done, so the new task can name it as something to wait for without being held up by
  // it.
  await dataOf(
    team.anna.client.from('tasks').insert({ workspace_id: team.id, title: 'Закупить кабель', status: 'done' }).select(),
  );
  return team;
}

async function stockOf(team: Team): Promise<Record<string, number>> {
  const items = await dataOf(team.anna.client.from('assets').select('name,quantity').eq('workspace_id', team.id));
  // Keyed by name, so two items with the same name would leave only the later one. The names in
  // prepareTeam differ.
  return Object.fromEntries(items.map(({ name, quantity }) => [name, quantity]));
}

/**
 * Oldest first, so the task itself comes before the repeat that is made when it is closed. The
 * tests take them by position.
 */
const tasksOf = (team: Team) =>
  dataOf(
    team.anna.client
      .from('tasks')
      .select('id,title,status,due_date,repeat_source_id')
      .eq('workspace_id', team.id)
      .eq('title', TITLE)
      .order('created_at'),
  );

/**
 * Exact, because a loose match would also find the form "Новая задача".
 */
const card = (page: Page) => page.getByRole('dialog', { name: 'Задача', exact: true });
const openCard = async (page: Page) => {
  // A repeat has the same title, so the name can match more than one button; the first is taken.
  await page.getByRole('button', { name: TITLE }).first().click();
  await card(page).waitFor();
};

async function addMaterial(form: Locator, page: Page, name: string, quantity: string): Promise<void> {
  await form.getByRole('combobox', { name: 'Найти позицию на складе' }).fill(name);
  await page.getByRole('option', { name }).click();
  // Every material line has fields with the same labels, so the last ones belong to the line that
  // was just begun. A further line has to be added before the next call.
  await form.getByLabel('Количество').last().fill(quantity);
  await form.getByLabel('Откуда').last().fill('Склад');
  await form.getByLabel('Кому / куда').last().fill('Лесная 12');
}

/** Анна gives Пётр an important task with steps, materials, a weekly repeat and something to wait for. */
async function createTask(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Новая задача' }).click();
  const form = page.getByRole('dialog', { name: 'Новая задача' });
  await form.getByLabel('Что нужно сделать?').fill(TITLE);
  await form.getByRole('button', { name: 'Выбрать срок' }).click();
  await form.getByRole('button', { name: 'Завтра' }).click();
  await form.getByText('Выбрать участников').click();
  await form.getByRole('button', { name: 'Соколов' }).click();

  await form.getByText('Описание и дополнительные детали').click();
  await form.getByLabel('Приоритет').selectOption('Высокий');
  // Inside this loop, step is the text of a checklist item and hides the imported function.
  for (const step of ['Замерить трассу', 'Подписать группы']) {
    await form.getByLabel('Новый пункт').fill(step);
    // Enter adds the item, and the same field then serves for the next one.
    await form.getByLabel('Новый пункт').press('Enter');
  }
  await form.getByText('Расписание и зависимости').click();
  await form.getByLabel('Повторение').selectOption('Каждую неделю');
  await form.getByLabel('Закупить кабель').check();
  await form.getByText('Материалы для задачи').click();
  // 12 of 40 and, below, 2 of 5 are planned. Once the task is closed, 28 and 3 have to be left,
  // which two tests check.
  await addMaterial(form, page, 'Кабель ВВГ', '12');
  await form.getByRole('button', { name: 'Добавить', exact: true }).click();
  await addMaterial(form, page, 'Автомат 16А', '2');
  await look(page, 'new-task');
  await form.getByRole('button', { name: 'Создать' }).click();
  // Waits until the form is gone, so the title that callers look for next is not one inside it.
  await form.waitFor({ state: 'detached' });
}

test('a task goes from one person to another, and both see every step of it', async () => {
  const team = await prepareTeam();
  const anna = await openWork(journeys, team, team.anna);
  const petr = await openWork(journeys, team, team.petr);
  await anna.getByText('Завершённые задачи').waitFor();

  await step('Анна gives a task, and Пётр accepts it', async () => {
    await createTask(anna);
    await openCard(petr);
    await look(petr, 'invited');
    await card(petr).getByRole('button', { name: 'Принять' }).click();
    // Her page is not reloaded, so his answer has to arrive there by itself.
    await anna.getByText('В работе', { exact: true }).waitFor();
  });

  await step('She sees which steps he ticks', async () => {
    // Her card is opened before he ticks anything, so the count of two out of two must reach a
    // card that is already open.
    await openCard(anna);
    for (const step of ['Замерить трассу', 'Подписать группы']) await card(petr).getByLabel(step).check();
    await card(anna).getByText('Дополнительные детали').click();
    await card(anna).getByText('2/2').first().waitFor();
    await look(anna, 'editor');
  });

  await step('Without a proof the task stays open', async () => {
    await card(petr).getByRole('button', { name: 'Завершить' }).click();
    await petr.getByRole('dialog', { name: 'Добавьте доказательство' }).getByRole('button', { name: 'Позже' }).click();
    // Putting the proof off closes nothing, so no material may have left the stock.
    expect(await stockOf(team)).toEqual({ 'Кабель ВВГ': 40, 'Автомат 16А': 5 });
  });

  await step('Пётр adds a solution with files', async () => {
    await card(petr).getByText('Обсуждение и история').click();
    await card(petr).getByRole('button', { name: 'Решение' }).click();
    await card(petr).getByLabel('Комментарий').fill('Щиток собран, группы подписаны');
    // The wait begins before the click; an event that came before it would be missed.
    const picked = petr.waitForEvent('filechooser');
    await card(petr).getByRole('button', { name: 'Документ' }).click();
    await (await picked).setFiles([
      chosenFile('протокол.docx', await wordFile('Сопротивление в норме')),
      chosenFile('схема.pdf', (await printedFiles(journeys.browser, '<p>Группа 1: кухня</p>')).pdf),
      chosenFile('замеры.xlsx', await workbookFile({ Замеры: [['Линия', 0.5]] })),
    ]);
    // The button to remove the last file shows that the form has taken it, before the comment is
    // sent.
    await card(petr).getByRole('button', { name: 'Удалить файл замеры.xlsx' }).waitFor();
    // Whoever types sees the button that sends it, above the card's footer.
    await card(petr).getByLabel('Комментарий').focus();
    const footer = (await card(petr).getByRole('button', { name: 'Завершить' }).boundingBox())!;
    const send = card(petr).getByRole('button', { name: 'Отправить', exact: true });
    // Asked repeatedly, because the layout may still move after the focus. The lower edge of the
    // button must lie above the upper edge of the footer.
    await expect.poll(() => send.boundingBox().then((box) => box!.y + box!.height)).toBeLessThan(footer.y);
    await card(petr).getByLabel('Комментарий').press('Enter');
    await card(anna).getByText('Обсуждение и история').click();
    await card(anna).getByText('Щиток собран, группы подписаны').waitFor();
    // The assistant reads what the file says.
    const comments = await dataOf(team.anna.client.from('comments').select('attachments').eq('kind', 'solution'));
    const texts = ['Сопротивление в норме', 'Группа 1: кухня', 'Линия,0.5'];
    // Exactly one solution with three attachments, in the order in which they were picked. The row
    // ['Линия', 0.5] of the workbook becomes the text "Линия,0.5".
    expect(comments).toMatchObject([{ attachments: texts.map((text) => ({ text })) }]);
  });

  await step('The closed task has its act, takes its materials and repeats', async () => {
    // The same button as in the step without a proof: with the solution sent, it now closes the
    // task.
    await card(petr).getByRole('button', { name: 'Завершить' }).click();
    for (const page of [petr, anna]) await card(page).getByRole('button', { name: 'Открыть акт' }).waitFor();
    await look(petr, 'closed');
    await openAct(petr);
    // 40 less 12 and 5 less 2.
    expect(await stockOf(team)).toEqual({ 'Кабель ВВГ': 28, 'Автомат 16А': 3 });
    const [done, next] = await tasksOf(team);
    // The repeat is a new open task that points to the one just closed.
    expect([done!.status, next!.status, next!.repeat_source_id]).toEqual(['done', 'todo', done!.id]);
    // A weekly repeat: its due date lies seven days after the old due date, however early the task
    // was closed.
    expect(Date.parse(next!.due_date!) - Date.parse(done!.due_date!)).toBe(7 * 86_400_000);
  });

  await step('What is corrected in the stock later stands on its card, too', async () => {
    // Finds the booking of the cable by its amount, which is stored as a positive 12 although it
    // was taken out. The breakers have 2, so they are not touched.
    const cable = team.anna.client.from('inventory_events').update({ quantity_change: 13 }).eq('quantity_change', 12);
    await dataOf(cable.select('id'));
    await card(anna).getByRole('button', { name: 'Закрыть', exact: true }).click();
    // The next repeat has the same title.
    const finished = anna.locator('section').filter({ hasText: 'Завершённые задачи' });
    await finished.getByText('Завершённые задачи').click();
    await finished.getByRole('button', { name: TITLE }).click();
    await card(anna).getByText('13 м').waitFor();
  });
});

/** The act of the open task, first on the screen and then as a file. */
async function openAct(page: Page): Promise<void> {
  await card(page).getByRole('button', { name: 'Открыть акт' }).click();
  const act = page.getByRole('dialog', { name: `Акт: ${TITLE}` });
  await act.getByText('12 × Кабель ВВГ · Выдача').waitFor();
  await look(page, 'act');
  // As with the file chooser, the wait is set up before the click that causes the download.
  const saved = page.waitForEvent('download');
  await act.getByRole('button', { name: 'Скачать' }).click();
  const file = readFileSync(await (await saved).path());
  // Every PDF file begins with these five characters, so an error page saved as a file would fail
  // here.
  expect(file.subarray(0, 5).toString()).toBe('%PDF-');
}

/** The device stores the application, as it does on an installed phone. */
async function openInstalled(team: Team, user: Team['anna']): Promise<Page> {
  const page = await openWork(journeys, team, user, { host: 'app.localhost' });
  // Resolves once a service worker is active. Going offline before that would test a page that
  // nothing stands behind.
  await page.evaluate(() => navigator.serviceWorker.ready);
  return page;
}

test('a network that breaks loses nothing, doubles nothing and announces nothing early', async () => {
  const team = await prepareTeam();
  const anna = await openInstalled(team, team.anna);
  const petr = await openInstalled(team, team.petr);
  await anna.getByText('Завершённые задачи').waitFor();

  await step('A task made offline is announced once it is stored', async () => {
    // The form shows the stock that it knew last.
    await anna.getByRole('button', { name: 'Новая задача' }).click();
    await anna.getByText('Описание и дополнительные детали').click();
    await anna.getByText('Материалы для задачи').click();
    // Opening this list while still online lets the form learn the stock that it has to offer
    // offline, where createTask picks from it.
    await anna.getByRole('combobox', { name: 'Найти позицию на складе' }).click();
    await anna.getByRole('option', { name: 'Кабель ВВГ' }).waitFor();
    // Closes the list of options first, so that the cancel button can be pressed.
    await anna.keyboard.press('Escape');
    await anna.getByRole('button', { name: 'Отмена' }).click();
    // A form that is opened again while it still leaves has its sections unfolded as they were.
    await anna.getByText('Материалы для задачи').waitFor({ state: 'detached' });
    await anna.context().setOffline(true);
    await createTask(anna);
    await anna.getByText('Задача в очереди отправки').waitFor();
    await anna.getByRole('button', { name: TITLE }).waitFor();
    expect(await anna.getByText('В работе', { exact: true }).count()).toBe(0);
    // The row stands on her screen while the server has nothing, so what is announced must not run
    // ahead of what is stored.
    expect(await tasksOf(team)).toEqual([]);
    await anna.context().setOffline(false);
  });

  await step('Пётр works on it', async () => {
    await openCard(petr);
    await card(petr).getByRole('button', { name: 'Принять' }).click();
    for (const step of ['Замерить трассу', 'Подписать группы']) await card(petr).getByLabel(step).check();
    await card(petr).getByText('Обсуждение и история').click();
    // Chosen while he is online and left as it is: the comment in the next step is written in this
    // form.
    await card(petr).getByRole('button', { name: 'Решение' }).click();
  });

  await step('Without a network his comment stays in the field, and the task open', async () => {
    await petr.context().setOffline(true);
    const comment = card(petr).getByLabel('Комментарий');
    await comment.fill('Щиток собран');
    await comment.press('Enter');
    await petr.getByText('Не удалось отправить комментарий').waitFor();
    // The text has to survive the failed sending. Once the network is back, Enter sends the same
    // text without typing it again.
    expect(await comment.inputValue()).toBe('Щиток собран');
    await card(petr).getByRole('button', { name: 'Завершить' }).click();
    await petr.getByText('Закрыть задачу можно, когда появится интернет').waitFor();
    await petr.context().setOffline(false);
    await comment.press('Enter');
    await card(petr).getByText('Щиток собран').waitFor();
  });

  await step('The server closes the task, and every answer is lost on the way', async () => {
    // The request is really carried out, from outside the page, and only then is the page told
    // that it failed. The server has therefore done its work while the device believes the
    // opposite.
    const losingAnswer = async (route: Route) => {
      // Outside the browser names below "localhost" mean nothing.
      await route.fetch({ url: route.request().url().replace('app.', '') });
      await route.abort();
    };
    // Only the first two calls lose their answer; after that the handler is gone and calls pass as
    // usual.
    await petr.route('**/rpc/finish_task', losingAnswer, { times: 2 });
    await card(petr).getByRole('button', { name: 'Завершить' }).click();
    await petr.getByText('Не закрылось').waitFor();
    await card(petr).getByRole('button', { name: 'Создать акт' }).waitFor();
    // His device could not go on; the next one that opens makes the act.
    await anna.reload();
    await card(petr).getByRole('button', { name: 'Открыть акт' }).waitFor();
  });

  // The material is taken once, even though the device never learned that its call had worked.
  // Twice would leave 16 and 1. In the same way there is one repeat, not two.
  expect(await stockOf(team)).toEqual({ 'Кабель ВВГ': 28, 'Автомат 16А': 3 });
  expect((await tasksOf(team)).map(({ status }) => status)).toEqual(['done', 'todo']);
});

test('a task that only sounds like materials is saved, and closed with a photo', async () => {
  const team = await prepareTeam();
  // The number and the noun in the title look like a quantity of something, but no material line
  // is given.
  const task = { workspace_id: team.id, title: 'Подготовить 3 договора', priority: 'high' };
  await dataOf(team.anna.client.from('tasks').insert(task).select('id'));
  const anna = await openInstalled(team, team.anna);
  const open = () => anna.getByRole('button', { name: task.title }).first().click();
  await step('An edit waits for the network', async () => {
    await open();
    await card(anna).getByRole('button', { name: 'Выбрать срок' }).click();
    await card(anna).getByRole('button', { name: 'Завтра' }).click();

    await anna.context().setOffline(true);
    await card(anna).getByRole('button', { name: 'Сохранить' }).click();
    // The card stays open with the new date, so the same button can be pressed again once the
    // network is back. Only the save that succeeds closes it.
    await anna.getByText('Нет сети — изменения не отправлены').waitFor();
    await anna.context().setOffline(false);
    await card(anna).getByRole('button', { name: 'Сохранить' }).click();
    await card(anna).waitFor({ state: 'detached' });
  });

  // A locator finds its element only when it is used, so it can be named before the proof exists.
  const proof = card(anna).getByRole('region', { name: 'Доказательство' });
  await step('The task is closed with a photo', async () => {
    await open();
    await card(anna).getByRole('button', { name: 'Завершить' }).click();
    // The screenshot is a real picture, so the page can show it as an image later.
    const photo = { name: 'договор.png', mimeType: 'image/png', buffer: await anna.screenshot() };
    // Hands the file straight to the input, without a file chooser.
    await anna
      .getByRole('dialog', { name: 'Добавьте доказательство' })
      .locator('input[type=file]')
      .first()
      .setInputFiles(photo);
    await proof.locator('img').waitFor();
    await look(anna, 'proof');
  });
});

test('a task that failed and is given again ends with its new result, and what somebody was typing stays', async () => {
  const team = await prepareTeam();
  // The material line in the description refers to the item by its id, which the database has
  // given.
  const [item] = await dataOf(team.anna.client.from('assets').select('id').eq('name', 'Кабель ВВГ'));
  const line = { op: 'issued', qty: 4, n: 'Кабель ВВГ', id: item!.id, s: 'Склад', t: 'Лесная' };
  const row = { workspace_id: team.id, title: TITLE, description: `<!--zv:${JSON.stringify(line)}-->` };
  const { id } = await dataOf(team.anna.client.from('tasks').insert(row).select('id').single());
  const assignment = { p_entity_type: 'task', p_entity_id: id, p_user_ids: [team.petr.user.id] };
  await dataOf(team.anna.client.rpc('set_entity_assignees', assignment));

  const [anna, petr] = await Promise.all([openWork(journeys, team, team.anna), openWork(journeys, team, team.petr)]);
  await step('Пётр reports that he failed', async () => {
    await openCard(petr);
    await card(petr).getByRole('button', { name: 'Принять' }).click();
    await card(petr).getByRole('button', { name: 'Не получилось' }).click();
    await petr.getByRole('textbox', { name: 'Что помешало?' }).fill('Нет лестницы');
    await petr.getByRole('button', { name: 'Записать' }).click();
    await petr.getByText('Задача не выполнена').waitFor();
    // A failed task takes its materials as well: 40 less 4.
    expect((await stockOf(team))['Кабель ВВГ']).toBe(36);
  });

  await step('Анна gives him the task again, and begins to edit it', async () => {
    await anna.getByRole('button', { name: /^Завершённые задачи/ }).click();
    await openCard(anna);
    await card(anna).getByRole('button', { name: 'Назначить повторно' }).click();
    await card(anna).getByText('Дополнительные детали').click();
    // The planned quantity goes from 4 to 10 and is saved, so the final stock tells which of the
    // two results was booked.
    await card(anna).getByLabel('Количество').last().fill('10');
    await card(anna).getByRole('button', { name: 'Сохранить' }).click();
    await card(anna).waitFor({ state: 'detached' });
    await openCard(anna);
    await card(anna)
      .getByRole('button', { name: /^Название/ })
      .click();
    // Typed and not saved, so it is still open when he closes the task.
    await card(anna).getByRole('textbox', { name: 'Название' }).fill('Щиток и ввод');
  });

  await step('He closes it', async () => {
    // His page is gone as soon as the card is closed.
    await petr.getByRole('button', { name: 'Принять' }).first().click();
    // The answer is awaited from before the click, so it cannot slip by. It also makes sure that
    // the server has closed the task before his page goes.
    await Promise.all([
      petr.waitForResponse('**/rpc/finish_task'),
      petr.getByRole('button', { name: 'Завершить' }).first().click(),
    ]);
    await petr.context().close();
  });

  await step('What she was typing stays beside his result', async () => {
    await card(anna).getByText('Задачу закрыли, пока вы её меняли').waitFor();
    await card(anna).getByText('Щиток и ввод').waitFor();
    // The result of the first try must not stay beside the new one, so there is exactly one.
    await expect.poll(() => card(anna).getByText('Решение').count()).toBe(1);
    await look(anna, 'closed-while-typing');
    // 40 less the new 10. If the 4 of the failed try still counted, 26 would be left.
    expect((await stockOf(team))['Кабель ВВГ']).toBe(30);
  });

  await step('It is still there after a reload', async () => {
    // A reload empties the page's memory, so the title can come back only if it was kept somewhere
    // else.
    await anna.reload();
    await anna.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();
    await anna.getByRole('button', { name: /^Завершённые задачи/ }).click();
    await openCard(anna);
    await card(anna).getByText('Щиток и ввод').waitFor();
    await card(anna).getByRole('button', { name: 'Открыть акт' }).click();
    await anna
      .getByRole('dialog', { name: `Акт: ${TITLE}` })
      .getByText('10 × Кабель ВВГ · Выдача')
      .waitFor();
  });
});

test('a task whose only assignee has left is given to somebody else, and one that was put off goes on', async () => {
  const team = await prepareTeam();
  const { id } = await dataOf(
    team.anna.client.from('tasks').insert({ workspace_id: team.id, title: TITLE }).select('id').single(),
  );
  const assignment = { p_entity_type: 'task', p_entity_id: id, p_user_ids: [team.petr.user.id] };
  await dataOf(team.anna.client.rpc('set_entity_assignees', assignment));
  const [anna, petr] = await Promise.all([openWork(journeys, team, team.anna), openWork(journeys, team, team.petr)]);
  // Used for a failed task and for one put off by hand: both lie among the finished ones and are
  // sent back with the same button.
  const sendBack = async () => {
    const closed = anna.getByRole('button', { name: /^Завершённые задачи/ });
    // The heading works as a switch. Pressing it when the section is already open would fold it
    // up, and on the second use it may still be open from the first.
    if ((await closed.getAttribute('aria-expanded')) === 'false') await closed.click();
    await openCard(anna);
    await look(anna, 'task-put-off');
    await card(anna).getByRole('button', { name: 'Вернуть в работу' }).click();
    // The card has something to save now. Each caller decides what happens next.
    await card(anna).getByRole('button', { name: 'Сохранить' }).waitFor();
  };

  await step('Пётр fails, and leaves the team', async () => {
    await openCard(petr);
    await card(petr).getByRole('button', { name: 'Принять' }).click();
    await card(petr).getByRole('button', { name: 'Не получилось' }).click();
    await petr.getByRole('textbox', { name: 'Что помешало?' }).fill('Нет лестницы');
    await petr.getByRole('button', { name: 'Записать' }).click();
    await petr.getByText('Задача не выполнена').waitFor();
    await dataOf(leaveTeam(team));
    // With his membership deleted and his page closed, the task is left without anybody who could
    // work on it.
    await petr.context().close();
  });

  await step('Анна takes the task over', async () => {
    await sendBack();
    await look(anna, 'task-sent-back');
    await card(anna).getByText('Выбрать участников').click();
    await card(anna).getByRole('button', { name: 'Крылова' }).click();
    await card(anna).getByRole('button', { name: 'Сохранить' }).click();
    await card(anna).waitFor({ state: 'detached' });
    await anna.getByRole('button', { name: 'Принять' }).first().click();
    // No repeat was planned, so the first task with this title is the only one.
    await expect.poll(async () => (await tasksOf(team))[0]!.status).toBe('in_progress');
  });

  await step('She puts it off by hand, and sends it back to work', async () => {
    // An empty list leaves the task without assignees, so it goes on as nobody's in particular.
    await dataOf(team.anna.client.rpc('set_entity_assignees', { ...assignment, p_user_ids: [] }));
    await openCard(anna);
    await card(anna).getByText('Дополнительные детали').click();
    await card(anna).getByLabel('Статус').selectOption('Отложено');
    await card(anna).getByRole('button', { name: 'Сохранить' }).click();
    await card(anna).waitFor({ state: 'detached' });
    await sendBack();
    // Finished from the card without saving first, so sending it back and closing it happen in one
    // go.
    await card(anna).getByRole('button', { name: 'Завершить' }).click();
    await expect.poll(async () => (await tasksOf(team))[0]!.status).toBe('done');
  });
  await anna.context().close();
});

/**
 * Пётр's own client deletes the row, so he leaves by himself and is not removed. The request goes
 * out when dataOf awaits it. The constant may stand below the tests that use it, because their
 * bodies run after the module has been read to its end.
 */
const leaveTeam = (team: Team) =>
  team.petr.client.from('team_members').delete().eq('member_id', team.petr.user.id).select('id');
