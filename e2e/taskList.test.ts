/*
 * Drives the task list in browser pages and checks both what a page shows and what the database
 * holds. One team is gathered before the tests and shared by most of them, so its tasks pile up
 * from test to test, and a row is told from the others by its title. Tests that depend on the
 * whole content of a space gather a team of their own. The usual path is to insert rows through
 * Анна's client, open the space, press what the visible labels name, and wait until the page or
 * the database has reached the expected state.
 */
import { randomBytes } from 'node:crypto';
import type { Locator, Page } from 'playwright-core';
import { beforeAll, describe, expect, test } from 'vitest';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { SNAPSHOT_DB_NAME, SNAPSHOT_STORE, snapshotKey } from '../src/core/offline/snapshots.ts';
import { dataOf } from '../supabase/tests/people.ts';
import { assistantOf } from './assistant.ts';
import { DESKTOP, findFaults, PHONE, startJourneys, takePictures } from './journey.ts';
import { button, dock, keepToasts, press } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam, openWork, type Team } from './team.ts';

const journeys = await startJourneys();
/**
 * Filled by the hook below, so it can be read inside tests and in helpers that they call, but not
 * while the module or a describe block is being set up.
 */
let team: Team;

beforeAll(async () => {
  team = await gatherTeam(journeys);
});

/**
 * Steps of 24 hours from this moment, not calendar days: inDays(-1) is exactly one day ago, and
 * inDays(0) is now, which has passed by the time a page shows it.
 */
const inDays = (days: number): string => new Date(Date.now() + days * 86_400_000).toISOString();

/**
 * The default status stands before the spread and the space after it, so a row may bring its own
 * status but always lands in the shared team. Callers match the returned ids to their rows by
 * position.
 */
async function addTasks(...rows: { title: string; [field: string]: unknown }[]): Promise<string[]> {
  const tasks = rows.map((row) => ({ status: 'todo', ...row, workspace_id: team.id }));
  const added = await dataOf(team.anna.client.from('tasks').insert(tasks).select('id'));
  return added.map(({ id }) => id);
}

/**
 * Needs the id of a stored task, so it runs after addTasks. All people go in one call: give(today,
 * anna, petr) sends a list of two user ids.
 */
const give = (taskId: string, ...people: SignedUpUser[]) =>
  dataOf(
    team.anna.client.rpc('set_entity_assignees', {
      p_entity_type: 'task',
      p_entity_id: taskId,
      p_user_ids: people.map(({ user }) => user.id),
    }),
  );

/**
 * The button's name starts with the name of the list, a colon and a space; whatever follows is
 * left open. The name becomes part of a regular expression, so it must not contain characters that
 * have a meaning there.
 */
const choose = async (page: Page, list: string, option: string) => {
  await page.getByRole('button', { name: new RegExp(`^${list}: `) }).click();
  await page.getByRole('option', { name: option, exact: true }).click();
};
/**
 * Matches any part of the row's text and ignores case, so a title that is part of another one
 * finds both rows: "Снять плинтус" also finds "Снять плинтуса". An action on two matches fails,
 * which is why titles in the shared team have to differ enough.
 */
const row = (page: Page, title: string) => page.getByRole('article').filter({ hasText: title });
/**
 * Reads the rows that are in the document at this moment, in their order there, and does not wait
 * for more. Where the list may still change, it is called through expect.poll.
 */
const titles = (page: Page) => page.getByRole('article').getByRole('heading').allInnerTexts();

test('every view of the tasks can be used by everybody', async () => {
  // Only two ids are taken: the third task is done and is given to nobody.
  const [late, today] = await addTasks(
    {
      title: 'Отгрузить столешницы на объект «Лесная, 8»',
      due_date: inDays(-1),
      checklist: [{ id: 'a', text: 'Упаковать', done: true }],
    },
    { title: 'Заказать фурнитуру', due_date: inDays(0) },
    { title: 'Снять остатки', status: 'done' },
  );
  await give(late!, team.petr);
  // With Пётр as second assignee who has not answered, the row has a waiting name to show, which
  // is measured further down.
  await give(today!, team.anna, team.petr);
  const page = await openWork(journeys, team, team.anna);
  await row(page, 'Заказать фурнитуру').waitFor();
  // Faults are gathered by view and compared once at the end, so one run tells about all views
  // instead of stopping at the first bad one.
  const faults: Record<string, string[]> = {};
  const look = async (name: string) => {
    // The callers change the view and do not wait for it themselves, so the pause here comes
    // before both the picture and the check.
    await page.waitForTimeout(400);
    await takePictures(page, `tasks-${name}`);
    faults[name] = await findFaults(page);
  };
  await look('list');
  const people = row(page, 'Заказать фурнитуру')
    .getByText(/Соколов П. \(ждёт\)/)
    .last();
  // An element whose content does not fit has a scroll size larger than its client size, also when
  // the rest is hidden or ends in dots. Neither direction may overflow.
  const isWhole = await people.evaluate(
    (text) => text.scrollWidth <= text.clientWidth && text.scrollHeight <= text.clientHeight,
  );
  expect(isWhole, 'who has not answered yet is not cut').toBe(true);
  await press(page, 'Фильтры и действия');
  await press(page, 'Выбрать задачи');
  await page.getByRole('checkbox').first().check();
  await look('selection');
  await page.getByRole('button', { name: /^Изменить выбранные/ }).click();
  await look('plan');
  await page.keyboard.press('Escape');
  await press(page, 'Отменить выбор');
  for (const [name, mode] of Object.entries({ week: 'Неделя', board: 'Доска' })) {
    await choose(page, 'Отображение задач', mode);
    await look(name);
  }
  await press(page, 'Корзина');
  await look('trash');
  // The expected value is built from the names that were looked at, as in { list: [], selection:
  // [], plan: [] }, so a new view needs no change here, and a failure shows the view beside its
  // faults.
  expect(faults).toEqual(Object.fromEntries(Object.keys(faults).map((name) => [name, []])));
  await page.context().close();
});

test('a member answers, reports and fails from the list; the others see it at once', async () => {
  const [shelf, door] = await addTasks(
    { title: 'Собрать стеллаж', checklist: [{ id: 'a', text: 'Закрепить к стене', done: false }] },
    { title: 'Навесить дверь' },
  );
  await give(shelf!, team.petr);
  await give(door!, team.petr);
  // Both pages are open before anything happens, and neither is reloaded later, so what one person
  // does has to reach the other's page by itself.
  const [anna, petr] = await Promise.all([openWork(journeys, team, team.anna), openWork(journeys, team, team.petr)]);

  await row(petr, 'Собрать стеллаж').getByRole('button', { name: 'Принять' }).click();
  await row(anna, 'Собрать стеллаж').getByText('в работе', { exact: false }).first().waitFor();
  await row(petr, 'Собрать стеллаж').getByRole('button', { name: 'Завершить' }).click();
  const card = petr.getByRole('dialog', { name: 'Задача', exact: true });
  await card.getByRole('checkbox', { name: 'Закрепить к стене' }).check();
  await press(card, 'Завершить');
  await petr.getByText('Задача завершена').first().waitFor();
  // A finished task leaves the open rows on the other page, too. That is why the finished tasks
  // are unfolded there before the failed one is looked for.
  await row(anna, 'Собрать стеллаж').waitFor({ state: 'detached' });

  // Finishing leaves the card open, so it is closed before the rows are used again.
  await press(card, 'Закрыть');
  await row(petr, 'Навесить дверь').getByRole('button', { name: 'Принять' }).click();
  await row(petr, 'Навесить дверь').getByRole('button', { name: 'Ещё' }).click();
  await press(petr, 'Не получилось');
  await petr.getByRole('textbox', { name: 'Что помешало?' }).fill('Нет петель');
  await press(petr, 'Записать');
  await petr.getByText('Задача не выполнена').waitFor();
  await press(anna, /^Завершённые задачи/);
  await row(anna, 'Навесить дверь').getByText('Нет петель', { exact: false }).waitFor();
  await Promise.all([anna, petr].map((page) => page.context().close()));
});

test('the host closes what was handed in, and its materials leave the stock', async () => {
  const item = { workspace_id: team.id, name: 'Петля дверная', quantity: 10 };
  const { id } = await dataOf(team.anna.client.from('assets').insert(item).select('id').single());
  // One material line as the description carries it: JSON inside an HTML comment that starts with
  // "zv:". Its id ties the line to the item stored just before, so the item has to be inserted
  // first.
  const line = { op: 'issued', qty: 3, n: item.name, id, s: 'Склад', t: 'Лесная' };
  await addTasks({ title: 'Сдать двери', status: 'review', description: `<!--zv:${JSON.stringify(line)}-->` });
  const page = await openWork(journeys, team, team.anna);
  await press(page, 'Сдать двери');
  // Goes up to the element around the question, so that "Закрыть" is looked for only there and not
  // on the rest of the page.
  const review = page.getByText('Закрыть или вернуть в работу?').locator('..');
  await review.getByRole('button', { name: 'Закрыть' }).click();
  // The act is awaited before the stock is read; a read right after the click could still find the
  // old quantity. Ten hinges less the three issued leave seven.
  await page.getByRole('button', { name: 'Открыть акт' }).waitFor();
  expect(await dataOf(team.anna.client.from('assets').select('quantity').eq('id', id))).toEqual([{ quantity: 7 }]);
  await page.context().close();
});

test('whoever ticks off one task after another has ticked off all of them, though their acts take long', async () => {
  // The check below finds these tasks by title alone, and later tests put tasks with two of the
  // same titles into this team. This test therefore has to run before them.
  const chores = ['Вымыть витрину', 'Сменить лампы', 'Принять хлеб', 'Полить цветы'];
  await addTasks(...chores.map((title) => ({ title })));
  const page = await openWork(journeys, team, team.anna);
  // Holds back each act by one and a half seconds, so that acts are still on their way while the
  // next task is ticked off.
  await page.route('**/rpc/save_completed_task_act', async (act) => {
    await new Promise((done) => setTimeout(done, 1500));
    // Continuing fails when the page has gone in the meantime. The rejection is swallowed, because
    // nobody waits for this handler.
    await act.continue().catch(() => {});
  });
  // "last" is last in time, not in the array: it takes the first chore, "Вымыть витрину", and the
  // other three are ticked off in the list before it.
  const [last, ...ticked] = chores;
  for (const title of ticked) await row(page, title).getByRole('button', { name: 'Завершить' }).click();

  await row(page, last!).getByRole('button', { name: last }).click();
  const card = page.getByRole('dialog', { name: 'Задача', exact: true });
  await card.getByRole('button', { name: 'Завершить' }).click();
  // Either text shows that the act is not there yet. The statuses are read at this point to prove
  // that a task counts as done without waiting for its act; only then is the act itself awaited.
  await card.getByText('Проверяем акт…').or(card.getByText('Акт пока недоступен.')).first().waitFor();
  const stored = await dataOf(team.anna.client.from('tasks').select('title,status').in('title', chores));
  expect(stored.filter(({ status }) => status !== 'done')).toEqual([]);
  await card.getByRole('button', { name: 'Открыть акт' }).waitFor();
});

test.each([PHONE, DESKTOP, { width: 1440, height: 650 }])(
  'a new task is told beside all that is pressed next: $width × $height',
  async (viewport) => {
    const page = await openWork(journeys, team, team.anna, { viewport });
    await keepToasts(page);
    // Gives the markup of each button and input in the place that the notice overlaps, so an empty
    // list means that nothing is covered. Elements cannot leave the page, and their markup makes a
    // failure readable.
    const covered = (within: Locator) =>
      within.evaluate((place) => {
        // Takes the first status that has a button as a direct child and is not inside something
        // marked as leaving. Without such a notice the next line throws, so a notice that has
        // vanished cannot pass as one that covers nothing.
        const notice = document.querySelector('[role="status"]:has(> button):not([data-leaving] *)')!;
        const { left, right, top, bottom } = notice.getBoundingClientRect();
        // The notice's own buttons lie under it by nature and are left out.
        const parts = [...place.querySelectorAll('button, input')].filter((part) => !notice.contains(part));
        // Two boxes overlap when each begins before the other ends, in both directions. Touching
        // edges do not count: a part that ends at 100 is free of a notice that begins at 100.
        const isUnder = (box: DOMRect) => box.left < right && box.right > left && box.top < bottom && box.bottom > top;
        return parts.filter((part) => isUnder(part.getBoundingClientRect())).map((part) => part.outerHTML);
      });
    const create = async (title: string) => {
      await press(page, 'Новая задача');
      await page.getByRole('dialog').getByRole('textbox').first().fill(title);
      await press(page, 'Создать');
      // Ends only when the notice with this title is shown, because covered needs it on the page.
      await page.getByRole('status').filter({ hasText: title }).waitFor();
    };
    await create('Заказать петли');
    await press(page, 'Фильтры и действия');
    await expect.poll(() => covered(page.locator('body'))).toEqual([]);
    await create('Заказать ручки');
    // With the form open, only what is inside the dialog can be pressed next, so only that is
    // measured. The notice of the second task is still the one that counts.
    await press(page, 'Новая задача');
    await expect.poll(() => covered(page.getByRole('dialog'))).toEqual([]);
    await page.keyboard.press('Escape');
    const sections = page.getByRole('button', { name: 'Разделы пространства' });
    // isVisible answers at once and does not wait, so a layout without this button goes straight
    // on.
    if (await sections.isVisible()) await sections.click();
    await page.getByText('Касса', { exact: true }).last().click();
    await page.getByRole('button', { name: 'Приход', exact: true }).waitFor();
    await expect.poll(() => covered(page.locator('body'))).toEqual([]);
    await page.context().close();
  },
);

test('a task that was begun and left comes back as a draft, with all that it holds in sight', async () => {
  const page = await openWork(journeys, team, team.anna);
  // A locator is looked up anew at each use, so this one serves all three openings of the form.
  const form = page.getByRole('dialog', { name: 'Новая задача' });
  await press(page, 'Новая задача');
  await form.getByLabel('Что нужно сделать?').fill('Заказать замки');
  await form.getByText('Описание и дополнительные детали').click();
  await form.getByLabel('Описание').fill('Как в прошлый раз');
  await press(form, 'Отмена');

  await press(page, 'Новая задача');
  await form.getByText('Восстановлен черновик').waitFor();
  // Reading the value works on a hidden field as well. The click that follows needs the field to
  // be visible, and so proves that the section around it is unfolded again.
  expect(await form.getByLabel('Описание').inputValue()).toBe('Как в прошлый раз');
  await form.getByLabel('Описание').click();
  await press(form, 'Удалить черновик');

  await press(page, 'Новая задача');
  await expect.poll(() => form.getByLabel('Что нужно сделать?').inputValue()).toBe('');
  await page.context().close();
});

test('on a wide window the list stays in use beside the open card', async () => {
  await addTasks({ title: 'Разметить стены' }, { title: 'Снять плинтус' });
  const page = await openWork(journeys, team, team.anna, { viewport: DESKTOP });
  // The exact name matters: a loose match on "Задача" would also find the dialog "Новая задача".
  const card = page.getByRole('dialog', { name: 'Задача', exact: true });
  const title = (name: string) => card.getByRole('button', { name: `Название: ${name}` });
  await press(page, 'Разметить стены');
  await title('Разметить стены').waitFor();
  expect(await findFaults(page)).toEqual([]);

  // The answer to the save comes when another card is open already, which must stay.
  let answer = () => {};
  // The function given to a promise runs at once, so answer already releases it when the constant
  // is set.
  const isOtherOpen = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Only saves are held. Reads pass, so the second card can load meanwhile. Once released, the
  // promise stays resolved, and the later save of the new title goes through without a stop.
  await page.route('**/rest/v1/tasks?*', async (route) => {
    if (route.request().method() === 'PATCH') await isOtherOpen;
    await route.continue();
  });
  await card.getByRole('button', { name: 'Выбрать срок' }).click();
  await card.getByRole('button', { name: 'Завтра' }).click();
  await card.getByRole('button', { name: 'Сохранить' }).click();
  await press(page, 'Снять плинтус');
  await title('Снять плинтус').waitFor();
  answer();
  // The notice proves that the held save has been answered. Only now does it mean something that
  // the second card is still there and can be edited.
  await page.getByText('Задача обновлена').waitFor();
  await title('Снять плинтус').click();
  await card.getByRole('textbox', { name: 'Название' }).fill('Снять плинтуса');
  await button(card, 'Сохранить').first().click();
  await title('Снять плинтуса').waitFor();

  await page.getByRole('button', { name: 'Профиль' }).click();
  await card.waitFor({ state: 'detached' });
  const titles = await dataOf(team.anna.client.from('tasks').select('title').eq('workspace_id', team.id));
  expect(titles).toContainEqual({ title: 'Снять плинтуса' });
  await page.context().close();
});

test('a phone shows six tasks at once, and keeps search and main action in reach of a long list', async () => {
  // A team of its own, since the number of rows and their positions are compared.
  const own = await gatherTeam(journeys);
  const tasks = Array.from({ length: 200 }, (_, n) => ({
    workspace_id: own.id,
    title: `Дело ${n}`,
    due_date: inDays(n),
  }));
  await dataOf(own.anna.client.from('tasks').insert(tasks));
  const page = await openWork(journeys, own, own.anna);
  const rows = page.getByRole('article');
  // An element that is not drawn has no box, and the read then throws instead of comparing with a
  // made-up number.
  const bottomOf = (element: Locator) => element.boundingBox().then((box) => box!.y + box!.height);
  const create = page.getByRole('button', { name: 'Новая задача' });
  // The newest tasks stand there first, in rows that go when the others arrive.
  await page.locator('[aria-setsize="200"]').nth(5).waitFor();
  await takePictures(page, 'tasks-many');
  // nth counts from zero, so this is the sixth row: it has to end higher than the button does.
  expect(await bottomOf(rows.nth(5))).toBeLessThan(await bottomOf(create));

  const fixed = () => Promise.all([create, page.getByRole('searchbox')].map(bottomOf));
  const before = await fixed();
  // Not in the document until the list is scrolled near its end, which is why its count is asked
  // before its position.
  const last = page.locator('[aria-posinset="200"]');
  await expect
    .poll(async () => {
      // Scrolls again on every try, because the height of the list can still change while further
      // rows are drawn.
      await page.locator('[data-work-scroll]').evaluate((list) => list.scrollTo(0, list.scrollHeight));
      // The last row ends above the floating button.
      return (await last.count()) === 1 && (await bottomOf(last)) < before[0]! - 56;
    })
    .toBe(true);
  expect(await fixed()).toEqual(before);
  // Of 200 tasks fewer than 30 rows may be in the document, even at the end of the list: rows out
  // of sight are not kept.
  expect(await rows.count()).toBeLessThan(30);
  await page.context().close();
});

test('the newest tasks of a long list can be used before the others are there, also when the network breaks off', async () => {
  const own = await gatherTeam(journeys);
  // Each task is a day older than the one before it, and number 1 is done. Newest first, the open
  // ones therefore begin with 0, 2, 3, and 59 of the 60 are open.
  const tasks = Array.from({ length: 60 }, (_, n) => ({
    workspace_id: own.id,
    title: `Дело ${n}`,
    status: n === 1 ? 'done' : 'todo',
    created_at: inDays(-n),
  }));
  await dataOf(own.anna.client.from('tasks').insert(tasks));
  // Opens the space without going to the tasks, so that the route below is in place before the
  // list sends its first request.
  const page = await journeys.open({ user: own.anna, workspaceId: own.id });
  let giveAll = () => {};
  const isAllowed = new Promise<void>((resolve) => {
    giveAll = resolve;
  });
  // Holds the requests for the full list from its beginning until giveAll is called. What the
  // newest rows need has to come by another request, or the next wait would never end.
  await page.route(/rest\/v1\/tasks\?select=\*.*offset=0/, (route) => isAllowed.then(() => route.continue()));
  await page.locator('[data-tour="app-dock"]').getByRole('button').nth(2).click();

  await row(page, 'Дело 3').waitFor();
  // How many more are drawn depends on the room below them.
  const firstTitles = async () => (await titles(page)).slice(0, 3);
  const newest = ['Дело 0', 'Дело 2', 'Дело 3'];
  expect(await firstTitles()).toEqual(newest);
  // The text is compared as a whole: as long as the full list has not come, the heading carries no
  // number.
  expect(await page.getByRole('heading', { name: 'Открытые задачи' }).innerText()).toBe('Открытые задачи');
  await page.context().setOffline(true);
  await page.getByText('Нет сети · показан кэш').waitFor();
  expect(await firstTitles()).toEqual(newest);

  // The network returns before the held requests are let go; the other way round they would be
  // sent while offline.
  await page.context().setOffline(false);
  giveAll();
  await page.getByRole('heading', { name: 'Открытые задачи 59' }).waitFor();
  await expect.poll(firstTitles).toEqual(newest);
  await page.context().close();
});

describe('looking for tasks', () => {
  test('by a word in the middle of which somebody types', async () => {
    await addTasks({ title: 'Покрасить забор' }, { title: 'Покрасить крышу' });
    const page = await openWork(journeys, team, team.anna);
    await row(page, 'Покрасить забор').waitFor();
    const search = page.getByRole('searchbox').first();
    await search.pressSequentially('забр');
    // Waits until the search for the mistyped word has been carried out, so the next letter meets
    // a field that the page has already worked with.
    await page.getByText('Ничего не найдено').waitFor();
    // Puts the caret between "б" and "р", so the next letter makes "забор". If the page had set
    // the field anew and moved the caret to the end, the result would be "забро".
    await search.press('ArrowLeft');
    await search.pressSequentially('о');
    expect(await search.inputValue()).toBe('забор');
    await expect.poll(() => titles(page)).toEqual(['Покрасить забор']);
    await press(page, 'Сбросить всё');
    await row(page, 'Покрасить крышу').waitFor();
    await page.context().close();
  });

  test('what goes to the trash comes back from it', async () => {
    await addTasks({ title: 'Лишнее дело' });
    const page = await openWork(journeys, team, team.anna);
    await row(page, 'Лишнее дело').getByRole('button', { name: 'Ещё' }).click();
    await press(page, 'Удалить');
    await press(page, 'В корзину');
    await row(page, 'Лишнее дело').waitFor({ state: 'detached' });
    await press(page, 'Фильтры и действия');
    await press(page, 'Корзина');
    await press(page, 'Восстановить');
    // This text can follow a single restore only if nothing else is in the trash, so tests before
    // this one must not leave deleted tasks in the shared team.
    await page.getByText('Корзина пуста').waitFor();
    await press(page, 'Закрыть корзину');
    await row(page, 'Лишнее дело').waitFor();
    await page.context().close();
  });
});

/** Whether the device's copy of the space's tasks holds that one. */
const knowsTask = (page: Page, workspaceId: string, title: string): Promise<boolean> =>
  page.evaluate(
    ([name, store, key, wanted]) =>
      new Promise<boolean>((resolve) => {
        // This function runs in the page, where the module's constants do not exist; they come in
        // as arguments.
        const opening = indexedDB.open(name!);
        opening.onsuccess = () => {
          const reading = opening.result.transaction(store!).objectStore(store!).get(key!);
          reading.onsuccess = () => {
            // An open connection would hold up the page if it wanted to upgrade or delete this
            // database.
            opening.result.close();
            // Searches the whole record as text, so it does not depend on its shape. A key without
            // a record becomes an empty text and gives false.
            resolve(JSON.stringify(reading.result ?? '').includes(wanted!));
          };
        };
      }),
    [SNAPSHOT_DB_NAME, SNAPSHOT_STORE, snapshotKey(['tasks-newest', workspaceId]), title],
  );

test('without a network the tasks that the bell has announced can be opened, in a space that was never looked at', async () => {
  const petr = await journeys.signUp({ name: 'Пётр Рогов' });
  // Membership is written straight into the database, so Пётр belongs to the space without ever
  // having opened it.
  await journeys.server.database.query(
    `insert into public.team_members (workspace_id, team_owner_id, member_id, status, visible_tabs)
     values ($1, $2, $3, 'active', '{tasks}')`,
    [team.id, team.anna.user.id, petr.user.id],
  );
  // No space is named here, and the greeting is awaited, so the tasks arrive while he is looking
  // at another screen.
  const page = await journeys.open({ user: petr });
  await page.getByRole('heading', { name: /^Привет, / }).waitFor();
  const ids = await addTasks({ title: 'Вымыть подвал' }, { title: 'Сменить лампы' });
  for (const id of ids) await give(id, petr);
  await page.getByRole('button', { name: 'Уведомления, 2' }).waitFor();
  // The network may be cut only when the device has its copy; otherwise the test would depend on
  // which of the two is faster.
  await expect.poll(() => knowsTask(page, team.id, 'Сменить лампы')).toBe(true);

  await page.context().setOffline(true);
  await press(page, 'Уведомления, 2');
  await page.getByRole('listitem').filter({ hasText: 'Вымыть подвал' }).getByRole('button').click();
  await page.getByRole('dialog').getByRole('button', { name: 'Принять' }).waitFor();
  await page.keyboard.press('Escape');
  for (const title of ['Вымыть подвал', 'Сменить лампы']) await row(page, title).waitFor();
});

test('without a network the list has the task that the assistant has just made', async () => {
  const page = await journeys.open({ user: team.anna, workspaceId: team.id });
  await assistantOf(page).say('создай задачу: вымыть витрину');
  await expect.poll(() => knowsTask(page, team.id, 'Вымыть витрину')).toBe(true);
  await page.context().setOffline(true);
  // The dock comes back once nobody writes any more.
  await page.getByRole('log').click();
  await dock(page).getByRole('button').nth(2).click();
  await row(page, 'Вымыть витрину').waitFor();
});

test('without a network the tasks stand there, and what is made meanwhile arrives later', async () => {
  await addTasks({ title: 'Известное дело' });
  const page = await openWork(journeys, team, team.anna);
  await row(page, 'Известное дело').waitFor();
  await page.context().setOffline(true);
  await page.getByText('Нет сети · показан кэш').waitFor();
  await press(page, 'Новая задача');
  await page.getByRole('textbox', { name: 'Что нужно сделать?' }).fill('Дело из подвала');
  await press(page, 'Создать');
  await row(page, 'Дело из подвала').waitFor();
  expect(await titles(page)).toContain('Известное дело');

  await page.context().setOffline(false);
  // Reads the answer without dataOf, so a failed request gives undefined and the poll tries again.
  const arrived = () => team.anna.client.from('tasks').select('id').eq('title', 'Дело из подвала');
  // Exactly one: the task made offline must be stored, and not stored twice. The next line asks
  // the same of the list, where the waiting row and the stored one must not stand side by side.
  await expect.poll(async () => (await arrived()).data?.length).toBe(1);
  await expect.poll(async () => (await titles(page)).filter((title) => title === 'Дело из подвала').length).toBe(1);
  await page.context().close();
});

test('what the server refuses of a task is marked in the list, and mended or taken back', async () => {
  const own = await gatherTeam(journeys, { canEdit: true });
  const fence = { workspace_id: own.id, title: 'Покрасить забор' };
  await dataOf(own.anna.client.from('tasks').insert(fence).select('id'));
  const petr = await openWork(journeys, own, own.petr);
  await row(petr, fence.title).waitFor();
  // Looks for the first 20 characters only, which is enough for a very long title. It works
  // offline too, because it waits for the row and not for the server.
  const create = async (title: string) => {
    await press(petr, 'Новая задача');
    await petr.getByRole('textbox', { name: 'Что нужно сделать?' }).fill(title);
    await press(petr, 'Создать');
    await row(petr, title.slice(0, 20)).waitFor();
  };
  const stored = async () =>
    (await dataOf(own.anna.client.from('tasks').select('title').eq('workspace_id', own.id).order('title'))).map(
      ({ title }) => title,
    );

  await step('A title that is too long is shortened', async () => {
    await petr.context().setOffline(true);
    // 3000 random bytes give 6000 hexadecimal digits, so the title has 6006 characters. It is made
    // offline, so the refusal comes with the later sending and not in the form.
    await create(`Смета ${randomBytes(3000).toString('hex')}`);
    await petr.context().setOffline(false);
    await row(petr, 'Текст слишком длинный')
      .getByRole('button', { name: /^Смета/ })
      .click();
    const card = petr.getByRole('dialog', { name: 'Задача' });
    await card.getByRole('button', { name: /^Название/ }).click();
    await card.getByRole('textbox', { name: 'Название' }).fill('Смета на забор');
    await press(card, 'Сохранить');
    await expect.poll(stored).toEqual([fence.title, 'Смета на забор']);
    await row(petr, 'Ещё не отправлено').waitFor({ state: 'detached' });
  });

  await step('Пётр loses his right to edit before the network takes his work', async () => {
    // Only changes to existing tasks are stopped, so the new status stays on the device. Other
    // requests go on to the next handler.
    await petr.route('**/rest/v1/tasks?*', (route) =>
      route.request().method() === 'PATCH' ? route.abort() : route.fallback(),
    );
    await petr.evaluate(() => dispatchEvent(new CustomEvent('navigate', { detail: 'chat' })));
    await assistantOf(petr).say(`отложи задачу ${fence.title}`);
    await petr.context().setOffline(true);
    await petr.evaluate(() => dispatchEvent(new CustomEvent('navigate', { detail: 'tasks' })));
    await create('Купить краску');
    // Анна takes the right away while Пётр is offline. It has to happen before his network
    // returns, or the server would accept both pieces of work.
    await dataOf(
      own.anna.client.from('team_members').update({ can_edit: false }).eq('member_id', own.petr.user.id).select('id'),
    );
    // Removed before the network returns, so the waiting change reaches the server and is refused
    // there instead of failing on the way.
    await petr.unroute('**/rest/v1/tasks?*');
    await petr.context().setOffline(false);
  });

  await step('He takes back what was refused', async () => {
    await row(petr, fence.title).getByText('Ваш вариант: Статус — Отложено').waitFor();
    await takePictures(petr, 'tasks-refused');
    expect(await findFaults(petr)).toEqual([]);
    // One of the two exists only on his device, the other is stored: the first must vanish from
    // the list, the second loses only his version.
    for (const title of ['Купить краску', fence.title]) {
      await press(row(petr, title), 'Убрать');
      await press(petr.getByRole('dialog', { name: 'Убрать неотправленное?' }), 'Убрать');
      await petr.getByRole('dialog').waitFor({ state: 'detached' });
    }
    await row(petr, 'Ещё не отправлено').waitFor({ state: 'detached' });
    expect(await titles(petr)).not.toContain('Купить краску');
  });
  // Nothing that was refused has reached the database, and the title that he shortened earlier is
  // still there.
  expect(await stored()).toEqual([fence.title, 'Смета на забор']);
  await petr.context().close();
});
