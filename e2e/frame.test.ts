/*
 * Drives the frame around the views: the dock, the way back, swipes, search, the switch between
 * spaces, and what happens when the network or a part of the program is missing. The tests share
 * one server, while each opens a context of its own and closes it at the end, so routes, lost
 * networks and storage don't reach the next one. Most go by the place that the dock marks as
 * current, polled because views change after the press has returned. Where something must be set
 * before the application starts, the page is first opened on the manifest and then sent to the
 * application.
 */
import type { Page } from 'playwright-core';
import { describe, expect, test, vi } from 'vitest';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { dataOf, makeTeam } from '../supabase/tests/people.ts';
import { DESKTOP, findFaults, PHONE, startJourneys, takePictures } from './journey.ts';
import { dock, press } from './screen.ts';
import { gatherTeam } from './team.ts';

const journeys = await startJourneys();
const { server } = journeys;

/**
 * The label is the last span of the current button; what stands before it, such as an icon, is
 * left out.
 */
const place = (page: Page) => dock(page).locator('[aria-current="page"] > span:last-child').innerText();
/**
 * A string given as name matches a part of the label, so letters before "Профиль" do no harm.
 */
const openPlace = (page: Page, name: string) => dock(page).getByRole('button', { name }).click();

describe('every screen of the frame can be used by everybody', () => {
  test.each([
    ['ru', PHONE],
    ['en', DESKTOP],
  ] as const)('in %s on %o', async (language, viewport) => {
    const page = await journeys.open({ user: await journeys.signUp(), language, viewport });
    // The order counts, since each step starts from where the one before it ended: the search lies
    // over the profile, and has to be closed with Escape before the switch of spaces can be
    // pressed.
    const screens: Record<string, () => Promise<unknown>> = {
      assistant: async () => {},
      chats: () => openPlace(page, language === 'ru' ? 'Чаты' : 'Chats'),
      work: () => openPlace(page, language === 'ru' ? 'Планы' : 'Plans'),
      profile: () => openPlace(page, language === 'ru' ? 'Профиль' : 'Profile'),
      search: () => page.keyboard.press('Control+k'),
      spaces: async () => {
        await page.keyboard.press('Escape');
        await page.locator('[data-tour="workspace-switch"]').click();
      },
    };
    const faults: Record<string, string[]> = {};
    for (const [name, open] of Object.entries(screens)) {
      await dock(page).waitFor();
      await open();
      // Gives what was opened time to settle before it is pictured and examined.
      await page.waitForTimeout(400);
      await takePictures(page, `${language}-${name}`);
      faults[name] = await findFaults(page);
    }
    // Compared once at the end, so a failure names the faults of all the screens and not just of
    // the first.
    expect(faults).toEqual(Object.fromEntries(Object.keys(screens).map((name) => [name, []])));
    await page.context().close();
  });
});

test('the way back leads through five views, and closes what lies over them first', async () => {
  const page = await journeys.open({ user: await journeys.signUp() });
  // Together with the view the page starts in, this makes six entries. The profile comes twice, so
  // the way back has to follow the visits and not a list of places.
  for (const name of ['Чаты', 'Планы', 'Профиль', 'Duroz', 'Профиль']) await openPlace(page, name);
  await press(page, 'Безопасность и вход');
  await press(page, 'Выйти из аккаунта');
  const dialog = page.getByRole('dialog', { name: 'Выйти из аккаунта?' });
  await dialog.waitFor();

  // The dialog goes first, then the settings under it, and both times the place stays the profile.
  // Only the third step back leaves it.
  await page.goBack();
  await dialog.waitFor({ state: 'detached' });
  await page.goBack();
  await page.getByText('Быстрый доступ').waitFor();
  expect(await place(page)).toBe('Профиль');
  // The same five visits backwards without the last, and then the view in which the page began.
  for (const name of ['Duroz', 'Профиль', 'Планы', 'Чаты', 'Duroz']) {
    await page.goBack();
    await expect.poll(() => place(page)).toBe(name);
  }
  await page.context().close();
});

test('a finger turns the page to the neighbouring place', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), hasTouch: true, isMobile: true });
  await dock(page).waitFor();
  // Playwright's own touchscreen can only tap, so moves are sent through Chromium's protocol.
  const touch = await page.context().newCDPSession(page);
  // One finger from (195, 300) in five moves: with dx = -120 it passes x = 171, 147, 123, 99 and
  // ends at 75. The end carries no points, because no finger is left.
  const swipe = async (dx: number, dy = 0) => {
    const at = (part: number) => [{ x: 195 + dx * part, y: 300 + dy * part }];
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: at(0) });
    for (const part of [0.2, 0.4, 0.6, 0.8, 1]) {
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: at(part) });
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
  };

  await swipe(-120);
  await expect.poll(() => place(page)).toBe('Планы');
  await swipe(120);
  await expect.poll(() => place(page)).toBe('Duroz');
  // Too short, and then more down than aside: neither may turn the page. That is checked below,
  // together with the zoom.
  await swipe(-40);
  await swipe(-60, 120);
  // Two fingers that move apart zoom.
  for (const [type, ...fingers] of [
    ['touchStart', 170],
    ['touchStart', 170, 230],
    ['touchMove', 150, 250],
    ['touchMove', 60, 340],
    ['touchEnd'],
  ] as const) {
    // The place in the list is the finger's id, so the first stays the same finger when the second
    // comes down. Their distance grows from 60 to 280.
    const touchPoints = fingers.map((x, id) => ({ id, x, y: 300 }));
    await touch.send('Input.dispatchTouchEvent', { type, touchPoints });
  }
  // Nothing is expected to change, so there is nothing to poll for: a page that turned wrongly
  // gets time to show it.
  await page.waitForTimeout(200);
  expect(await place(page)).toBe('Duroz');
  // Who has zoomed in moves about the page with one.
  const leftEdge = () => page.evaluate(() => window.visualViewport!.offsetLeft);
  // Must be above 0, or it could not fall: a finger drawn to the right brings the part on the left
  // into view, and the offset shrinks.
  const before = await leftEdge();
  await swipe(120);
  await expect.poll(leftEdge).toBeLessThan(before);
  expect(await place(page)).toBe('Duroz');
  await page.context().close();
});

test('a mouse drawn aside turns the page too, and presses nothing on it', async () => {
  const page = await journeys.open({ user: await journeys.signUp() });
  await openPlace(page, 'Профиль');
  const row = (await page.getByRole('button', { name: 'Безопасность и вход' }).boundingBox())!;
  // The press begins on a button and the release is 120 to the right, in steps, as a hand would do
  // it. If the drag were also taken for a click, the security settings would open.
  await page.mouse.move(row.x + 10, row.y + 10);
  await page.mouse.down();
  await page.mouse.move(row.x + 130, row.y + 10, { steps: 4 });
  await page.mouse.up();
  await expect.poll(() => place(page)).toBe('Планы');
  await openPlace(page, 'Профиль');
  // This text stands on the profile's first view, so the button under the mouse was not pressed.
  await page.getByText('Быстрый доступ').waitFor();
  await page.context().close();
});

test('the bar speaks in the words of the space from its first frame on', async () => {
  const team = await gatherTeam(journeys);
  const page = await journeys.open({ user: team.petr, workspaceId: team.id, path: '/manifest.webmanifest' });
  // The answer about the spaces is held back for half a second, so that words shown before it
  // comes stay long enough to be noticed.
  await page.route('**/rest/v1/workspaces?*', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 500));
    await route.continue();
  });
  // Runs before the scripts of each page that is loaded, and begins with an empty set each time.
  // It looks once per frame, so even a word that stood there for a single frame is kept.
  await page.addInitScript(() => {
    const words = new Set<string>();
    Object.assign(window, { words });
    const look = () => {
      for (const label of document.querySelectorAll('.dock-item, .workspace-name')) words.add(label.textContent.trim());
      requestAnimationFrame(look);
    };
    look();
  });
  for (const visit of ['first', 'second']) {
    await page.goto(server.url);
    await dock(page).getByRole('button', { name: 'Работа' }).waitFor();
    // Longer than the delay of the answer, so a change of words on its arrival is gathered too.
    await page.waitForTimeout(800);
    const words = () => page.evaluate(() => [...(window as unknown as { words: Set<string> }).words]);
    // A set keeps the order of first appearance and the list must match exactly: had the bar said
    // "Планы" for one frame, there would be a sixth entry. The text of an item runs its parts
    // together, hence "СППрофиль".
    await expect.poll(words, { message: visit }).toEqual(['Чаты', 'Duroz', 'Работа', 'СППрофиль', 'Стройка']);
  }
  await page.context().close();
});

describe('a view that does not load', () => {
  test('waits for the network, however long it is away', async () => {
    const page = await journeys.open({ user: await journeys.signUp() });
    await dock(page).getByRole('button', { name: 'Планы' }).waitFor();
    // The device still believes that it is online.
    await page.route('**/*', (route) => route.abort());
    await openPlace(page, 'Планы');
    // After six seconds of failed requests the view must still be waiting and not have given up
    // with an error.
    await page.waitForTimeout(6000);
    expect(await page.getByRole('alert').filter({ hasText: 'Что-то пошло не так' }).count()).toBe(0);
    // Nothing is pressed after this: the view has to try again by itself.
    await page.unroute('**/*');
    await page.getByRole('heading', { name: 'Мои планы' }).waitFor();
    await page.context().close();
  });

  test('leaves the others working, and is shown as soon as it has come', async () => {
    const page = await journeys.open({ user: await journeys.signUp() });
    // Just this one script fails while other requests get through, so it counts as a broken view
    // and not as a lost network.
    await page.route('**/assets/work-*.js', (route) => route.abort());
    await openPlace(page, 'Планы');
    await page.getByRole('alert').getByText('Что-то пошло не так').waitFor();
    await takePictures(page, 'broken-view');
    expect(await findFaults(page)).toEqual([]);
    await openPlace(page, 'Профиль');
    await page.getByText('Быстрый доступ').waitFor();
    await page.unroute('**/assets/work-*.js');
    // The failure must not be remembered: opening the place again has to request the script again.
    await openPlace(page, 'Планы');
    await page.getByRole('heading', { name: 'Мои планы' }).waitFor();
    await page.context().close();
  });
});

test('a newcomer whose network fails for a moment is greeted all the same', async () => {
  const page = await journeys.open({
    user: await journeys.signUp(),
    isFirstVisit: true,
    path: '/manifest.webmanifest',
  });
  // Each route gives up after three requests, and the next one gets through. The first steps and
  // the style sheet therefore both need repeated attempts.
  await page.route('**/assets/OnboardingLayers-*.js', (route) => route.abort(), { times: 3 });
  await page.route('**/assets/style-*.css', (route) => route.abort(), { times: 3 });
  let loads = 0;
  page.on('load', () => loads++);
  await page.goto(server.url);
  await page.getByText('Начните с полезного').waitFor();
  // The font is named in the style sheet, so this shows that the sheet has arrived in the end.
  await expect.poll(() => page.evaluate(() => getComputedStyle(document.body).fontFamily)).toContain('Onest');
  // The page did not begin anew for it.
  expect(loads).toBe(1);
  await page.context().close();
});

test('after the first visit the application starts without a network, and says so', async () => {
  const user = await journeys.signUp({ name: 'Анна Лесная' });
  // The tests that wait for the service worker all open this host.
  const page = await journeys.open({ user, host: 'app.localhost' });
  // Resolves once a worker is active. Going offline earlier would leave nobody to answer the
  // navigation below.
  await page.evaluate(() => navigator.serviceWorker.ready);
  await openPlace(page, 'Профиль');
  await page.getByText('Анна Лесная').waitFor();

  await page.context().setOffline(true);
  // A path that was not visited before: the worker has to answer it with the page it keeps.
  await page.goto(`${server.url.replace('localhost', 'app.localhost')}/any/place`);
  await page.getByText('Нет сети · показан кэш').waitFor();
  // Neither view was opened before the network went away.
  await openPlace(page, 'Планы');
  await page.getByRole('heading', { name: 'Мои планы' }).waitFor();
  await takePictures(page, 'offline');
  expect(await findFaults(page)).toEqual([]);
  await page.context().close();
});

test('a page kept on the device follows the settings of its server', async () => {
  const page = await journeys.open({ host: 'app.localhost' });
  await page.evaluate(() => navigator.serviceWorker.ready);
  // Changed only after the first load, so the page kept on the device can't know the new key.
  vi.stubEnv('WEB_PUSH_PUBLIC_KEY', 'a-new-key');
  // Each poll reloads, because the first answer may still be the old one.
  const key = async () => {
    await page.reload();
    return page.evaluate(() => window.__DUROZ__?.webPushKey);
  };
  await expect.poll(key).toBe('a-new-key');
  // The environment belongs to the whole process, and the tests below would see the key too.
  vi.unstubAllEnvs();
  await page.context().close();
});

test('a phone in the same network, which has no secure address, can work too', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), path: '/manifest.webmanifest' });
  // What browsers keep from such a page.
  await page.addInitScript(() => {
    // Browsers offer both only on secure addresses, and localhost counts as one, so they have to
    // be taken away by hand. It is done before the application starts, or it could have used them
    // already.
    for (const name of ['randomUUID', 'subtle']) Object.defineProperty(Crypto.prototype, name, { value: undefined });
  });
  await page.goto(server.url);
  const order = page.locator('[data-tour="chat-input"]').getByRole('textbox');
  await order.fill('Создай задачу купить цемент');
  await page.keyboard.press('Enter');
  await page.getByText('Создано Dudedu').waitFor();
  await order.blur();
  for (const name of ['Чаты', 'Профиль', 'Планы']) await openPlace(page, name);
  // The title may also stand in a view that is kept but hidden, so only visible ones count.
  await page.getByText('Купить цемент').filter({ visible: true }).first().waitFor();
  expect(await page.getByRole('alert').getByText('Что-то пошло не так').count()).toBe(0);
  await page.context().close();
});

test('the browser offers to install the application', async () => {
  const page = await journeys.open({ host: 'app.localhost' });
  const devtools = await page.context().newCDPSession(page);
  // Chromium lists its reasons against installing; an empty list means that it would offer it.
  const { installabilityErrors } = await devtools.send('Page.getInstallabilityErrors');
  // Pages of tests are private windows, where nothing can be installed.
  expect(installabilityErrors.map(({ errorId }) => errorId).filter((id) => id !== 'in-incognito')).toEqual([]);
  await page.context().close();
});

test('the backend keeps its addresses beside the worker', async () => {
  const page = await journeys.open({ host: 'app.localhost' });
  await page.evaluate(() => navigator.serviceWorker.ready);
  // After the reload the worker stands between the page and the server.
  await page.reload();
  const answer = await page.goto(`${server.url.replace('localhost', 'app.localhost')}/auth/v1/nothing`);
  // A worker that took this address for one of the application would answer with the kept page and
  // 200. The 404 shows that the request went to the server.
  expect(answer?.status()).toBe(404);
  await page.context().close();
});

test('"clear cache and session" leaves nothing of the person on the device, unsent changes only with a warning', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), host: 'app.localhost' });
  await page.evaluate(() => navigator.serviceWorker.ready);
  // Without a network the plan made below can't be sent, and stays on the device as the one change
  // to be warned of.
  await page.context().setOffline(true);
  await openPlace(page, 'Планы');
  await press(page, 'Новый план');
  await page.getByRole('dialog').getByRole('textbox').first().fill('Купить саморезы');
  await page.getByRole('dialog').getByRole('button', { name: 'Создать' }).last().click();
  await page.getByText('Нет сети · в черновике 1').waitFor();
  await page.getByRole('article').waitFor();

  // A screen that breaks, wherever it came from.
  await page.evaluate(() => {
    // The next screen that scrolls throws, and what is shown in its place offers to clear the
    // device.
    Element.prototype.scrollTo = () => {
      throw new Error('Broken');
    };
  });
  await press(page, 'Разделы пространства');
  await press(page, 'Мои вещи');
  await press(page, 'Очистить кэш и сессию');
  await page.getByText('Не отправлено изменений: 1').waitFor();
  await takePictures(page, 'reset');
  await page.context().setOffline(false);
  await press(page, 'Удалить и очистить');
  await page.getByRole('button', { name: 'Войти' }).first().waitFor();
  // Not even a key may be left, neither the session nor the unsent plan.
  expect(await page.evaluate(() => Object.keys(localStorage))).toEqual([]);
  await page.context().close();
});

test('what was found is one press away', async () => {
  const { client, user } = await journeys.signUp();
  const { data: space } = await client.from('workspaces').select('id').eq('type', 'personal').single();
  const title = 'Отгрузить столешницы';
  const { error } = await client.from('tasks').insert({ workspace_id: space?.id, title });
  // The client returns an error instead of throwing it; unchecked, a refused insert would show
  // only as a search that finds nothing.
  expect(error).toBeNull();
  const page = await journeys.open({ user: { client, user }, viewport: DESKTOP });
  await dock(page).waitFor();
  await page.keyboard.press('Control+k');
  // Only the beginning of the second word: the search has to find parts of a title.
  await page.keyboard.type('столешн');
  await page.getByRole('option', { name: title }).waitFor();
  await takePictures(page, 'found');
  await page.keyboard.press('Enter');
  await expect.poll(() => place(page)).toBe('Планы');
  await page.getByText(title).first().click();
  await page.getByRole('dialog').getByText(title).first().waitFor();
  await page.context().close();
});

test('without a network the search says that records need one', async () => {
  const page = await journeys.open({ user: await journeys.signUp(), viewport: DESKTOP });
  await dock(page).waitFor();
  await page.keyboard.press('Control+k');
  const found = page.getByRole('listbox', { name: 'Поиск и быстрые действия' });
  await found.waitFor();
  // The network goes after the search is open and before anything is typed, so no earlier answer
  // can stand in for the message.
  await page.context().setOffline(true);
  await page.keyboard.type('договора');
  await page.getByText('Поиск по записям заработает, когда появится связь').waitFor();
  await page.context().setOffline(false);
  await page.keyboard.press('Escape');
  await found.waitFor({ state: 'detached' });
  await page.context().close();
});

describe('a member of a team', () => {
  /** Anna, who sees these sections in the team "Стройка". */
  async function joinTeam(sections: string[]) {
    const [owner, anna] = [await journeys.signUp({ name: 'Сергей Петров' }), await journeys.signUp()];
    const person = ({ user, client }: SignedUpUser) => ({ id: user.id, client });
    const team = await makeTeam(person(owner), person(anna));
    // The sections are set by the id of the membership, not of the user, so the row is looked up
    // first.
    const row = await dataOf(
      owner.client.from('team_members').select('id').match({ workspace_id: team, member_id: anna.user.id }).single(),
    );
    const { error } = await owner.client.rpc('set_team_member_visible_tabs', {
      p_team_member_id: row.id,
      p_tabs: sections,
    });
    expect(error).toBeNull();
    return anna;
  }
  const openSpace = async (page: Page, name: string) => {
    await page.locator('[data-tour="workspace-switch"]').click();
    await page.locator('[data-popover]').getByRole('button', { name }).click();
  };

  test('sees the sections that are open to her, and hears which are not', async () => {
    const anna = await joinTeam(['documents']);
    const page = await journeys.open({ user: anna });
    await openPlace(page, 'Планы');
    await openSpace(page, 'Стройка');
    await page.getByRole('heading', { name: 'Документы' }).first().waitFor();
    // With one section open there is nothing to choose from, so the list of sections is not
    // offered.
    expect(await page.getByRole('button', { name: 'Разделы пространства' }).count()).toBe(0);
    // No button leads to a closed section, so the event asks for it as other parts of the program
    // would.
    await page.evaluate(() => window.dispatchEvent(new CustomEvent('navigate', { detail: 'resources' })));
    await page.getByText('Раздел закрыт').waitFor();
    await page.context().close();
  });

  /** A second space of hers, «Мастерская», in which she was given a task. */
  async function getTaskIn(anna: SignedUpUser): Promise<string> {
    const petr = await journeys.signUp({ name: 'Пётр Соколов' });
    const workshop = await makeTeam(
      { id: petr.user.id, client: petr.client },
      { id: anna.user.id, client: anna.client },
    );
    await server.database.query(`update public.workspaces set name = 'Мастерская' where id = $1`, [workshop]);
    await openSectionsOf(workshop, null);
    const task = { workspace_id: workshop, title: 'Принять кабель' };
    const { id } = await dataOf(petr.client.from('tasks').insert(task).select('id').single());
    const people = { p_entity_type: 'task', p_entity_id: id, p_user_ids: [anna.user.id] };
    await dataOf(petr.client.rpc('set_entity_assignees', people));
    return workshop;
  }
  // Applies to each member of the team, the owner too. Null closes nothing, while an empty list
  // closes every section.
  const openSectionsOf = (team: string, sections: string[] | null) =>
    server.database.query('update public.team_members set visible_tabs = $2 where workspace_id = $1', [team, sections]);
  const followNotice = async (page: Page) => {
    await page.getByRole('button', { name: /^Уведомления, / }).click();
    await press(page.getByRole('dialog', { name: 'Уведомления' }), 'Новая задача');
  };

  test('opens the task of a notice in its own space, whatever is closed to her in the present one', async () => {
    const anna = await joinTeam(['documents']);
    await getTaskIn(anna);
    const page = await journeys.open({ user: anna });
    // The present space shows only documents, so following the notice has to change the space
    // before it opens the task.
    await openSpace(page, 'Стройка');
    await followNotice(page);
    await page.getByRole('dialog').getByText('Принять кабель').first().waitFor();
    expect(await page.getByText('Раздел закрыт').count()).toBe(0);
    await page.locator('[data-tour="workspace-switch"]').filter({ hasText: 'Мастерская' }).waitFor();
    await page.context().close();
  });

  test('hears that the task of a notice is closed to her, and it does not open by itself later', async () => {
    const anna = await journeys.signUp();
    const workshop = await getTaskIn(anna);
    // Closed after the assignment, so the notice is there but its task can't be seen.
    await openSectionsOf(workshop, ['documents']);
    const page = await journeys.open({ user: anna, viewport: DESKTOP });
    await followNotice(page);
    await page.getByText('Раздел закрыт').waitFor();
    await openSectionsOf(workshop, null);
    // Tells the page that it is in use again, so that it notices the reopened sections.
    await page.evaluate(() => window.dispatchEvent(new Event('app-resume')));
    await press(page, 'Задачи');
    await page.getByText('Принять кабель').first().waitFor();
    // The task is in the list now, but the refused attempt to open it must not be made up for.
    expect(await page.getByRole('dialog').count()).toBe(0);
    await page.context().close();
  });

  test('keeps her chats and her profile when every section is closed', async () => {
    const anna = await joinTeam([]);
    const page = await journeys.open({ user: anna });
    await openPlace(page, 'Планы');
    await openSpace(page, 'Стройка');
    await page.getByText('разделы с делами пока закрыты').waitFor();
    // She was in the plans, which this space doesn't have for her, so the page has to move on to a
    // place that is left.
    await expect.poll(() => place(page)).toBe('Профиль');
    expect(await dock(page).getByRole('button').count()).toBe(3);
    await takePictures(page, 'closed');
    expect(await findFaults(page)).toEqual([]);
    await page.context().close();
  });
});
