/*
 * Drives the inside of a chat: writing, files, recorded notes, drafts, failed sends and work
 * without a network. Each test takes a new team and its chats from `meet`, opens one or more
 * pages, acts on one and checks what another page, the storage or the database then holds. States
 * that are hard to reach by hand are made on purpose: requests are aborted, held back or never
 * answered, and rows are written past the page. Pages of one browser context stand for the tabs of
 * one person, which share what the device stores.
 */
import { readFileSync } from 'node:fs';
import type { Locator, Page } from 'playwright-core';
import { expect, onTestFinished, test } from 'vitest';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { SNAPSHOT_DB_NAME, SNAPSHOT_STORE } from '../src/core/offline/snapshots.ts';
import { formatOperationCard } from '../src/core/records/cardText.ts';
import { messageBody, say } from '../supabase/tests/chats.ts';
import { call, dataOf } from '../supabase/tests/people.ts';
import { bubble, chatRow, chooseInMenu, dockChats, openChatList, personOf, select } from './chats.ts';
import { DESKTOP, findFaults, launchBrowser, startJourneys, takePictures } from './journey.ts';
import { button } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam } from './team.ts';

const journeys = await startJourneys();

/**
 * A real picture, because `isLoaded` needs the browser to decode it. The estimate below only has
 * to come back byte for byte.
 */
const PHOTO = { name: 'стена.png', mimeType: 'image/png', buffer: readFileSync('public/share.png') };
const ESTIMATE = { name: 'Смета на кухню.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4 смета') };

const rows = (page: Page) => page.locator('[data-chat-message-id]');
/**
 * Limited to the visible field, so that one in a hidden view can't be taken for it.
 */
const field = (page: Page) => page.locator('textarea.chat-kb-input:visible');
/**
 * Polled, because a draft may arrive from another tab or come back only after a send has failed.
 */
const expectDraft = (page: Page, text: string) => expect.poll(() => field(page).inputValue()).toBe(text);
const feed = (page: Page) => page.getByRole('region', { name: 'Сообщения' });
/**
 * A picture that is still loading or is broken has a natural width of 0, so its element alone
 * doesn't count as shown.
 */
const isLoaded = (picture: Locator) => picture.evaluate((image: HTMLImageElement) => image.naturalWidth > 0);
/** A note of a second could end before the test has seen it play. */
const loop = (note: Locator) => note.evaluate((media) => media.setAttribute('loop', ''));

/** Whether the device's copy of a chat has a message: it is written a moment after the message is shown. */
const isOnDevice = (page: Page, text: string): Promise<boolean> =>
  page.evaluate(
    ([name, store, text]) =>
      new Promise((resolve) => {
        // Without a version number the database is opened as the page left it, and no upgrade is
        // set off.
        const opening = indexedDB.open(name);
        opening.onsuccess = () => {
          const reading = opening.result.transaction(store).objectStore(store).getAll();
          reading.onsuccess = () => {
            // A connection left open would hold up a later upgrade or deletion of the database by
            // the page.
            opening.result.close();
            // The store may hold other entries too. Only those under `e2ee-chat:` count, so the
            // same words under another key aren't taken for the chat's copy.
            const chats = reading.result.filter(({ key }) => key.startsWith('e2ee-chat:'));
            resolve(JSON.stringify(chats).includes(text));
          };
        };
      }),
    [SNAPSHOT_DB_NAME, SNAPSHOT_STORE, text],
  );

/** What the page sends from now on neither arrives nor fails. */
const swallowWrites = (page: Page) =>
  page.evaluate(() => {
    const { fetch } = window;
    // The promise never settles, which is how a send under way looks to the page. Other requests
    // go on through the kept `fetch`. The change lives in the loaded document only, so a reload
    // would undo it.
    window.fetch = (address, options) => (options?.method === 'POST' ? new Promise(() => {}) : fetch(address, options));
  });

async function openChat(user: SignedUpUser, workspaceId: string, name: string): Promise<Page> {
  const page = await openChatList(journeys, { user, workspaceId });
  // `journeys` outlives the test, so the page is closed with its context here. Otherwise it would
  // stay connected while later tests run.
  onTestFinished(() => page.context().close());
  await chatRow(page, name).click();
  // The composer is visible when this returns, so a caller can write at once.
  await field(page).waitFor();
  return page;
}

/** Анна and Пётр of one team, and their chat. */
async function meet() {
  const team = await gatherTeam(journeys);
  const [anna, petr] = [personOf(team.anna), personOf(team.petr)];
  const group = await call(anna, 'ensure_team_group_conversation', { p_workspace_id: team.id });
  const direct = await call(anna, 'open_or_create_direct_chat', { p_other: petr.id });
  // A function and not finished pages, because some tests have to prepare messages first or need
  // only one page.
  const openBoth = () =>
    Promise.all([openChat(team.anna, team.id, 'Соколов'), openChat(team.petr, team.id, 'Крылова')]);
  return { team, anna, petr, group, direct, openBoth };
}

async function write(page: Page, text: string): Promise<void> {
  // `fill` replaces the whole draft. Enter then sends it or, while a message is being edited,
  // saves the edit.
  await field(page).fill(text);
  await field(page).press('Enter');
}

async function attach(page: Page, tool: string, files: (typeof PHOTO)[]): Promise<void> {
  await button(page, 'Вложения и действия').click();
  // The waiting begins before the click, or the event could pass unseen. It isn't awaited yet,
  // since the chooser opens only through the click that follows.
  const chooser = page.waitForEvent('filechooser');
  await button(page.getByRole('group', { name: 'Вложения и действия' }), tool).click();
  await (await chooser).setFiles(files);
}

/** With a finger, which the browser may also take for scrolling. */
async function swipeLeft(row: Locator): Promise<void> {
  await row.hover();
  const { x, y } = (await row.boundingBox())!;
  // Playwright's own touchscreen can only tap, so the moves are sent through the DevTools protocol
  // of the browser.
  const screen = await row.page().context().newCDPSession(row.page());
  for (const step of [0, 1, 2, 3, 4]) {
    // Starts 200 pixels inside the row and goes left by 18 a step: 200, 182, 164, 146, 128. The
    // finger sinks by only 4 pixels in all, so the move is clearly sideways but not perfectly
    // straight.
    const touchPoints = [{ x: x + 200 - 18 * step, y: y + 20 + step }];
    await screen.send('Input.dispatchTouchEvent', { type: step === 0 ? 'touchStart' : 'touchMove', touchPoints });
  }
  // The list is empty because no finger is left on the screen.
  await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
}

/** Counts what the next recorder hands over: on a busy machine its clock runs seconds ahead of its encoder. */
const watchRecorder = (page: Page) =>
  page.evaluateHandle(() => {
    const recorded = { bytes: 0 };
    const { start } = MediaRecorder.prototype;
    // Stands in for `start` once: the first recorder puts the original back, gets its listener,
    // and only then begins, so no piece of data is missed and later recorders run as usual.
    MediaRecorder.prototype.start = function (sliceMs) {
      MediaRecorder.prototype.start = start;
      this.addEventListener('dataavailable', ({ data }) => {
        recorded.bytes += data.size;
      });
      start.call(this, sliceMs);
    };
    // Handed over as a handle, the object stays in the page, so `record` can wait on the very
    // count that the listener raises.
    return recorded;
  });

async function record(page: Page, whileHolding?: () => Promise<unknown>): Promise<void> {
  // Has to come before the button is pressed, because the press creates the recorder that is to be
  // watched.
  const recorded = await watchRecorder(page);
  // The name begins this way for voice and for video, so the same function records either. A short
  // click beforehand decides which.
  await page.getByRole('button', { name: /^Удерживайте/ }).hover();
  await page.mouse.down();
  // A busy machine records less than the clock shows.
  await page
    .getByRole('timer')
    .filter({ hasNotText: /0:0[01]/ })
    .waitFor();
  await page.waitForFunction(({ bytes }) => bytes > 2000, recorded);
  // Runs while the button is still down, so a caller can look at the recording or move the pointer
  // away to cancel it. The release comes afterwards.
  await whileHolding?.();
  await page.mouse.up();
}

test('two people write, answer, react, edit, forward, search and delete', async () => {
  const { team, group, openBoth } = await meet();
  const [anna, petr] = await openBoth();
  await anna.getByText('Напишите первым').waitFor();
  await takePictures(anna, 'thread-empty');

  await step('They see each other type and read', async () => {
    await expect
      .poll(async () => {
        // The time makes the text differ at each try. A single change could pass before the other
        // page listens, and filling in the same words again would change nothing.
        await field(anna).fill(`Как дела ${Date.now()}`);
        return petr.getByText('Крылова А. печатает…').isVisible();
      })
      .toBe(true);
    await write(anna, 'Как дела на объекте?');
    await bubble(anna, 'Как дела').getByRole('img', { name: 'Прочитано' }).waitFor();
    await write(petr, 'Маяки выставили');
    await write(petr, 'На стяжку не хватает трёх мешков. Успеете подвезти до четырёх?');
  });

  await step('A swipe to the left answers; the quote survives an edit', async () => {
    await swipeLeft(bubble(anna, 'На стяжку'));
    await anna.getByText('Ответ для Соколов П.').waitFor();
    await write(anna, 'Да, машина выедет в два');
    await select(bubble(anna, 'выедет в два'));
    expect(await findFaults(anna)).toEqual([]);
    await takePictures(anna, 'thread-selection');
    await button(anna, 'Изменить').click();
    await write(anna, 'Да, машина выедет в три');
    // The pattern runs over the text of the bubble, whose parts follow each other without spaces:
    // the quoted name and words, the new answer, then `изм.` as the mark of an edit. It fails if
    // the edit has dropped the quote.
    await bubble(petr, /Соколов П\.На стяжку.*выедет в триизм\./).waitFor();
  });

  await step('Both react', async () => {
    await select(bubble(petr, 'выедет в три'));
    await button(petr, '👍').click();
    await button(petr, 'Смайлы').click();
    // Emoji can be found by a word for what they stand for, here a delivery for the lorry.
    await petr.getByRole('textbox', { name: 'Поиск эмодзи' }).fill('доставка');
    await button(petr, '🚚').click();
    await button(petr, 'Отмена').click();
    await button(bubble(anna, 'выедет в три'), '🚚').waitFor();
    // Pressing the mark that the other has left joins it, so one button with `👍 2` is expected and
    // not a second one.
    await button(bubble(anna, 'выедет в три'), '👍').click();
    await button(bubble(petr, 'выедет в три'), '👍 2').waitFor();
  });

  await step('The keyboard selects too, from the composer up', async () => {
    await field(anna).focus();
    await expect
      .poll(async () => {
        // Other controls lie on the way up from the field, and their number isn't fixed here, so
        // the key is repeated until the focus stands on a message.
        await anna.keyboard.press('Shift+Tab');
        return anna.evaluate(() => document.activeElement?.getAttribute('aria-label'));
      })
      .toBe('Выбрать сообщение');
    await anna.keyboard.press('Enter');
    await button(anna, 'Отмена').click();
  });

  await step('Анна sends emoji, a sticker and files', async () => {
    // An emoji replaces what is selected; a sticker goes at once and leaves the draft.
    await field(anna).fill('Вот стена');
    // Characters 0 to 3 are `Вот`, which the emoji replaces. The draft becomes `🔥 стена`, the
    // words by which the later steps find this message.
    await field(anna).evaluate((text: HTMLTextAreaElement) => text.setSelectionRange(0, 3));
    await button(anna, 'Эмодзи и стикеры').click();
    await button(anna, '🔥').click();
    await takePictures(anna, 'thread-emoji');
    await anna.getByRole('tab', { name: 'Стикеры' }).click();
    expect(await findFaults(anna)).toEqual([]);
    await button(anna, 'В работе').click();
    await rows(petr).getByRole('img', { name: 'В работе' }).waitFor();
    await attach(anna, 'Фото', [PHOTO]);
    await attach(anna, 'Файл', [ESTIMATE]);
    await takePictures(anna, 'thread-files');
    // The photo and the file were chosen with different tools, but they wait beside the draft and
    // leave together with it as one message.
    await button(anna, 'Отправить').click();
    await expect.poll(() => isLoaded(bubble(petr, '🔥 стена').getByRole('img', { name: 'Фото' }))).toBe(true);
    expect(await findFaults(petr)).toEqual([]);
    await takePictures(petr, 'thread-direct');
  });

  await step('The search finds a file by its name', async () => {
    await chooseInMenu(petr, 'Поиск в чате');
    await petr.getByRole('textbox', { name: 'Поиск в чате' }).fill('СМЕТА');
    // The capitals must not matter. No message in this chat has the word in its text, so the
    // single hit can come only from `Смета на кухню.pdf`.
    await expect.poll(() => rows(petr).count()).toBe(1);
    await button(petr.getByRole('search'), 'Закрыть').click();
  });

  await step('Пётр forwards the files to the team', async () => {
    await select(bubble(petr, '🔥 стена'));
    await button(petr, 'Переслать').click();
    await petr.getByRole('dialog').getByRole('button', { name: 'Стройка' }).waitFor();
    expect(await findFaults(petr)).toEqual([]);
    await takePictures(petr, 'thread-forward');
    await petr.getByRole('dialog').getByRole('button', { name: 'Стройка' }).click();
    await petr.getByText('Сообщение отправлено в «Стройка»').waitFor();
  });

  await step("Somebody else's message is deleted only for oneself", async () => {
    await select(bubble(petr, 'Как дела'));
    await button(petr, 'Удалить').click();
    // For the message of another only `У себя` is offered. The author, who deletes her own message
    // below, gets both choices.
    expect(await button(petr, 'У обоих').count()).toBe(0);
    await button(petr, 'У себя').click();
    // Deleted after it was forwarded, so that the next step can show whether the copy in the team
    // depends on this one.
    await select(bubble(anna, '🔥 стена'));
    await button(anna, 'Удалить').click();
    await takePictures(anna, 'thread-delete');
    await button(anna, 'У обоих').click();
    // The two deletions look different: one for both leaves a notice in place of the message,
    // while one for oneself takes the bubble away altogether.
    await bubble(petr, 'Сообщение удалено').waitFor();
    await bubble(petr, 'Как дела').waitFor({ state: 'detached' });
    expect(await bubble(anna, 'Как дела').count()).toBe(1);
  });

  await step('The forwarded copy has files of its own', async () => {
    // A body of the wrong shape shows as far as it can be read.
    const broken = {
      text: 'Кривое',
      attachments: [null, { path: 'javascript:alert(1)' }],
      replyTo: 5,
      reactions: { a: 1 },
    };
    // The backend refuses it too, but a row may be older than that rule.
    await journeys.server.database.query('alter table public.team_chat_messages disable trigger check_chat_message');
    await dataOf(say(personOf(team.petr), group, '', { workspace_id: team.id, ciphertext: JSON.stringify(broken) }));
    await button(anna, 'К списку чатов').click();
    await chatRow(anna, 'Стройка').click();
    // All fields but the text have the wrong shape, and still the text has to show. The forwarded
    // message, checked next in the same chat, must not suffer from it either.
    await bubble(anna, 'Кривое').waitFor();
    const copy = bubble(anna, 'Переслано от: Крылова А.');
    await expect.poll(() => isLoaded(copy.getByRole('img', { name: 'Фото' }))).toBe(true);
    const download = anna.waitForEvent('download');
    await copy.getByTitle(ESTIMATE.name).click();
    // The bytes are compared, so the copy has to be a whole file of its own although the original
    // has been deleted for both.
    expect(readFileSync(await (await download).path())).toEqual(ESTIMATE.buffer);
  });
});

test('voice notes and video notes are recorded by holding the button', async () => {
  const [anna, petr] = await (await meet()).openBoth();

  await step('A voice note is cancelled, another one sent and played', async () => {
    await record(anna, async () => {
      await takePictures(anna, 'thread-recording');
      // Moves the pointer off the button while it is held. The release may come only after the
      // page says that it will cancel, or the note would be sent.
      await anna.mouse.move(100, 800);
      await anna.getByText('Отпустите — отмена').waitFor();
    });
    await record(anna);
    // `(?!00)` turns down a length of `0:00`, so the note must have arrived with a real duration.
    await rows(petr)
      .getByText(/^0:(?!00)\d\d$/)
      .waitFor();
    // Two recordings but one row: the cancelled one has left nothing behind.
    expect(await rows(anna).count()).toBe(1);
    await loop(petr.locator('audio[src]'));
    await button(rows(petr), 'Слушать').click();
    await button(petr, '1.5x').click();
  });

  await step('A video note takes over the player', async () => {
    // A short click switches the button from voice to video and records nothing. Only holding it,
    // as `record` does, makes a note.
    await anna.getByRole('button', { name: /^Удерживайте для голосового/ }).click();
    await record(anna, () => anna.getByText('‹ Влево — отмена · отпустите — отправить').waitFor());
    await loop(petr.locator('video[src]'));
    await button(petr, 'Смотреть кружок').click();
    // One note plays at a time, at the speed that was chosen last.
    await button(rows(petr), 'Слушать').waitFor();
    await expect.poll(() => petr.locator('video').evaluate((video: HTMLVideoElement) => video.playbackRate)).toBe(1.5);
    await takePictures(petr, 'thread-player');
    await button(petr, 'Закрыть плеер').click();
    await button(petr, 'Смотреть кружок').waitFor();
  });
});

test('media that burns is seen once', async () => {
  const { petr: reader, anna: author, openBoth } = await meet();
  const [anna, petr] = await openBoth();
  // Пётр's own client goes to the bucket past the page, so a refusal comes from the rules of the
  // storage and not from what the page hides.
  const bucket = reader.client.storage.from('chat-attachments');
  const newestFile = async (): Promise<string> => {
    // Takes the newest message that the author can read and the path from its body, so it has to
    // be called after the message has arrived. Before that it would give the file of an earlier
    // one.
    const newest = author.client.from('team_chat_messages').select().order('created_at', { ascending: false }).limit(1);
    return JSON.parse((await dataOf(newest))[0].ciphertext).attachments[0].path;
  };
  const setTimer = async (choice: string) => {
    await button(anna, 'Вложения и действия').click();
    await button(anna.getByRole('group', { name: 'Вложения и действия' }), 'Сгорит после просмотра').click();
    await button(anna.getByRole('dialog'), choice).click();
  };

  await step("A view-once photo is nobody's to fetch before it is opened, nor after", async () => {
    await setTimer('1 просмотр');
    await attach(anna, 'Фото', [PHOTO]);
    await button(anna, 'Отправить').click();
    await bubble(petr, 'Сгорающее медиа').waitFor();
    const photo = await newestFile();
    // The message has reached the reader, yet `data` is `null`: being a member of the chat isn't
    // enough to fetch the file before it is opened.
    expect((await bucket.download(photo)).data).toBeNull();
    expect(await findFaults(petr)).toEqual([]);
    await takePictures(petr, 'thread-media');
    // Listening starts before the click, and the request is used only after the photo has burnt,
    // when its address and headers are tried once more.
    const asked = petr.waitForRequest((request) => request.url().includes(photo));
    // A browser sends a request again by itself when its connection breaks: that uses up no photo. A route would change
    // what the browser keeps in its cache.
    await petr.evaluate(() => {
      const { fetch } = window;
      // The first call with this name goes out twice, and the page sees only the second answer, as
      // if the first had been lost on the way. The original `fetch` is put back beforehand, so
      // this happens once.
      window.fetch = async (...request) => {
        if (String(request[0]).includes('begin_ephemeral_chat_media')) {
          window.fetch = fetch;
          await fetch(...request);
        }
        return fetch(...request);
      };
    });
    await petr.getByRole('button', { name: /Сгорающее медиа/ }).click();
    await expect.poll(() => isLoaded(petr.getByRole('dialog').getByRole('img', { name: 'Фото' }))).toBe(true);
    // Closing the dialog ends the only view, and the author's page then reports that the photo has
    // burnt.
    await petr.keyboard.press('Escape');
    await bubble(anna, 'Фото сгорело').waitFor();
    const request = await asked;
    // Runs inside the page and so may use nothing but its arguments. It returns only `ok`, because
    // a whole response can't be handed back to the test.
    const askAgain = ([url, headers]: [string, Record<string, string>]) => fetch(url, { headers }).then(({ ok }) => ok);
    expect(await petr.evaluate(askAgain, [request.url(), request.headers()] as Parameters<typeof askAgain>[0])).toBe(
      false,
    );
  });

  await step('A view-once video note burns when it ends; a timed one when its time is up', async () => {
    await anna.getByRole('button', { name: /^Удерживайте для голосового/ }).click();
    // The index tells how many notes have burnt before. Both stay in the chat as notices, so the
    // second round has to wait for the second match and not for the one already there.
    for (const [index, timer] of ['1 просмотр', '10 сек'].entries()) {
      await setTimer(timer);
      await record(anna);
      await bubble(petr, 'Сгорающее медиа').waitFor();
      const note = await newestFile();
      await petr.getByRole('button', { name: /Сгорающее медиа/ }).click();
      // Nothing closes the player here. The note has to burn by itself, at its end in the first
      // round and after its ten seconds in the second.
      await bubble(anna, 'Кружок сгорел').nth(index).waitFor();
      expect((await bucket.download(note)).data).toBeNull();
    }
  });
});

test('a photo keeps its edges, and shares a bubble with its words', async () => {
  const { openBoth } = await meet();
  const [anna, petr] = await openBoth();
  const [width, height] = [900, 1270];
  // A screenshot has the size of the window, so an empty page of 900 × 1270 gives a real picture
  // of known proportions.
  const sheet = await journeys.browser.newPage({ viewport: { width, height } });
  const invoice = { name: 'накладная.png', mimeType: 'image/png', buffer: Buffer.from(await sheet.screenshot()) };
  await sheet.context().close();
  await attach(anna, 'Фото', [invoice]);
  await write(anna, 'Двух позиций не хватает');
  for (const page of [anna, petr]) {
    const photo = bubble(page, 'Двух позиций').getByRole('img', { name: 'Фото' });
    await expect.poll(() => isLoaded(photo)).toBe(true);
    const shown = (await photo.boundingBox())!;
    expect(shown.height).toBeCloseTo(280, 0);
    // The height is held at 280 pixels, so the width has to follow at about 280 × 900 / 1270 ≈
    // 198. A picture cropped to a square would give a ratio of 1 and not 0.71.
    expect(shown.width / shown.height).toBeCloseTo(width / height, 1);
    const inBubble = { has: page.getByRole('img', { name: 'Фото' }), hasText: 'Двух позиций' };
    // The filter asks for picture and words in the same bubble. If they were drawn as two, neither
    // would match and the count would be 0.
    expect(await page.locator('[class*=chat-bubble]').filter(inBubble).count()).toBe(1);
  }
});

test('on a computer a card is shown with the words around it, and emoji are picked without leaving the field', async () => {
  const { team, petr, direct } = await meet();
  const card = formatOperationCard({ eventType: 'received', quantity: 5, assetName: 'Кабель ВВГ', target: 'Лесная' });
  // The card travels as plain text between the other lines. The page has to find it there, and the
  // line of the task, without losing the words before and after.
  await dataOf(say(petr, direct, `Кабель привезли:\n${card}\n\nЗадача · Проложить кабель\n\nУспеем сегодня?`));
  const page = await openChatList(journeys, { user: team.anna, workspaceId: team.id, viewport: DESKTOP });
  onTestFinished(() => page.context().close());
  await chatRow(page, 'Соколов').click();
  const row = bubble(page, 'Успеем сегодня?');
  // All three are looked for inside the row that ends with the question, so the message must not
  // fall apart into several.
  for (const text of ['Кабель привезли:', 'Кабель ВВГ', 'Проложить кабель']) await row.getByText(text).waitFor();
  await takePictures(page, 'thread-cards');

  await field(page).click();
  await button(page, 'Эмодзи и стикеры').click();
  await button(page, '🔥').click();
  await button(page, '👍').click();
  // The keys go to whatever has the focus, so the words reach the field only if both picks have
  // left it there, with the caret behind the emoji.
  await page.keyboard.type(' успеем');
  expect(await field(page).inputValue()).toBe('🔥👍 успеем');
  await page.keyboard.press('Escape');

  await select(row);
  // Cut off only when the chat is loaded and the message selected, so that the dialog is the part
  // that has to cope with the missing network.
  await page.context().setOffline(true);
  await button(page, 'Переслать').click();
  await page.getByRole('dialog').getByText('Нет интернета').waitFor();
  await takePictures(page, 'thread-forward-offline');
});

test('a chat of three shows who writes, and all of them see each change', async () => {
  const { team, anna, petr, group } = await meet();
  const vera = await journeys.signUp({ name: 'Вера Орлова' });
  const { invite_code } = await dataOf(
    vera.client.from('profiles').select('invite_code').eq('id', vera.user.id).single(),
  );
  const invitation = await call(anna, 'invite_team_member', { p_invite_code: invite_code, p_workspace_id: team.id });
  // Вера belongs to the team only after she has accepted with her own client, so her page is
  // opened later than this.
  await call(personOf(vera), 'accept_team_invite', { p_invite_id: invitation });
  const [annas, veras] = await Promise.all([team.anna, vera].map((user) => openChat(user, team.id, 'Стройка')));

  await write(annas, 'Доброе утро! Что с поставкой?');
  await bubble(veras, 'Доброе утро').waitFor();
  await write(veras, 'Фанера пришла, пересчитала: всё по накладной');
  // The browser can't show the scan, so it is offered as a file.
  const scan = { name: 'Накладная.tiff', mimeType: 'image/tiff', buffer: Buffer.from('II*') };
  await attach(veras, 'Файл', [ESTIMATE, scan]);
  await button(veras, 'Отправить').click();
  await button(bubble(annas, 'Фанера пришла'), 'Орлова В.').waitFor();
  // Both files were sent as one message, so the scan is looked for in the bubble that has the
  // estimate.
  await bubble(annas, ESTIMATE.name).getByTitle(scan.name).waitFor();
  const card = formatOperationCard({ eventType: 'received', assetName: 'Фанера 18 мм', quantity: 20, unit: 'шт' });
  await dataOf(say(petr, group, card, { workspace_id: team.id }));
  await select(bubble(annas, 'Фанера 18 мм'));
  await button(annas, '🔥').click();
  await button(annas, 'Ответить').click();
  await write(annas, 'Тогда начинаем кухню');
  // The answer quotes the card, so these words can stand in two bubbles. The first is the card
  // itself, which got the reaction.
  await button(bubble(veras, 'Фанера 18 мм').first(), '🔥').waitFor();
  await bubble(veras, 'Тогда начинаем кухню').waitFor();

  // Only the first message of a run has a face, and ticks would not say who has read.
  expect(await button(rows(annas), 'Орлова В.').count()).toBe(1);
  expect(
    await rows(annas)
      .getByRole('img', { name: /Отправлено|Прочитано/ })
      .count(),
  ).toBe(0);
  expect(await findFaults(annas)).toEqual([]);
  await takePictures(annas, 'thread-team');
  // The face in the team chat leads to a direct chat with its owner. Nobody has written there yet,
  // so it opens empty.
  await button(rows(annas), 'Орлова В.').click();
  await annas.getByText('Напишите первым').waitFor();
});

test('the row being read stays where it is', async () => {
  const { team, anna, group } = await meet();
  const inGroup = { workspace_id: team.id };
  // Written in one query with chosen times. Row n is (151 − n) × 50 minutes old: row 150 is 50
  // minutes old, row 1 is 7500 minutes or a little over five days. The full stop after the number
  // keeps `Запись 15.` apart from `Запись 150.`.
  await journeys.server.database.query(
    `insert into public.team_chat_messages (conversation_id, workspace_id, author_id, author_name, ciphertext, nonce, created_at)
     select $1, $2, $3, 'Крылова А.', replace($4, '#', n::text), 'plain', now() - (151 - n) * interval '50 minutes'
     from generate_series(1, 150) n`,
    [group, team.id, anna.id, messageBody('Запись #.')],
  );
  const page = await openChat(team.petr, team.id, 'Стройка');
  const topOf = async (text: string) => Math.round((await bubble(page, text).boundingBox())!.y);
  // Compares the top of a row before and after a change. One pixel is allowed, because both
  // positions are rounded.
  const expectStill = async (text: string, change: () => Promise<unknown>) => {
    const before = await topOf(text);
    await change();
    // Waits for two frames, so that the new layout and a scroll correction made in the frame after
    // the change are both in place before the row is measured.
    await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))));
    expect(Math.abs((await topOf(text)) - before)).toBeLessThanOrEqual(1);
  };

  await bubble(page, 'Запись 150.').waitFor();
  await expect
    .poll(async () => {
      // The wheel acts on what lies under the pointer, so the feed has to be hovered first. It is
      // turned again and again until the very top is reached, where the button for earlier
      // messages is.
      await feed(page).hover();
      await page.mouse.wheel(0, -10_000);
      return feed(page).evaluate(({ scrollTop }) => scrollTop);
    })
    .toBe(0);
  // The older rows are put in above this one. The scroll position has to grow by their height, or
  // the row would be pushed down.
  await expectStill('Запись 92.', async () => {
    await button(page, 'Показать предыдущие сообщения').click();
    await bubble(page, 'Запись 31.').waitFor();
  });
  // Two changes at once: a picture makes row 88 above taller, and a new message is added at the
  // end. Neither may move the row being read.
  await expectStill('Запись 92.', async () => {
    const path = `team-chat/${team.id}/${group}/1-a.png`;
    await anna.client.storage.from('chat-attachments').upload(path, PHOTO.buffer, { contentType: 'image/png' });
    const attachments = [{ name: 'a.png', type: 'image/png', size: 1, path, nonce: 'plain' }];
    const above = anna.client.from('team_chat_messages').update({ ciphertext: messageBody('Снимок', { attachments }) });
    // The update was only put together in the line above. It is sent here, when it is awaited,
    // with the filter that limits it to one message.
    await dataOf(above.like('ciphertext', '%Запись 88.%'));
    await dataOf(say(anna, group, 'Новое', inGroup));
    await expect.poll(() => isLoaded(bubble(page, 'Снимок').getByRole('img', { name: 'Фото' }))).toBe(true);
    // Only the new message is counted, not the edited old one. The page says so on a button and
    // doesn't scroll down by itself.
    await button(page, 'Вниз к новым сообщениям').getByText('1').waitFor();
  });
});

test('a failed send comes back with its file, also at the next start', async () => {
  const { team } = await meet();
  const page = await openChat(team.petr, team.id, 'Стройка');
  // Only sending fails. Reads of the same table go through, so the chat stays loaded and the
  // failure concerns just this message.
  await page.route('**/rest/v1/team_chat_messages*', (route) =>
    route.request().method() === 'POST' ? route.abort() : route.continue(),
  );
  await attach(page, 'Файл', [ESTIMATE]);
  await write(page, 'Смета готова');
  await page.getByRole('alert').waitFor();
  await expectDraft(page, 'Смета готова');
  // The bubble shown in advance has to go when the text returns to the field, or the same message
  // would stand there twice.
  await bubble(page, 'Смета готова').waitFor({ state: 'detached' });
  await takePictures(page, 'thread-failed');
  // The reload empties the page's memory, while the route stays in force. What is in the composer
  // afterwards has been kept on the device.
  await page.reload();
  await dockChats(page).click();
  await chatRow(page, 'Не удалось отправить').click();
  await page.getByTitle(ESTIMATE.name).waitFor();
  await expectDraft(page, 'Смета готова');
  await page.unrouteAll();
  await button(page, 'Отправить').click();
  // The file's name also stands in the composer and on a bubble shown in advance, whose id begins
  // with `tmp-`. A row with another kind of id is the one that has really been sent.
  await page.locator('[data-chat-message-id]:not([data-chat-message-id^="tmp-"])').getByTitle(ESTIMATE.name).waitFor();
});

test('all tabs of a chat hold one draft, and what one of them could not send', async () => {
  const { team } = await meet();
  const first = await openChat(team.anna, team.id, 'Соколов');
  // Opened in the context of the first page, this one shares its storage and its sign-in, as a
  // second tab does.
  const second = await first.context().newPage();
  await second.goto(first.url());
  await dockChats(second).click();
  await chatRow(second, 'Соколов').click();

  await step('What is typed in one is sent from the other, once', async () => {
    await attach(first, 'Файл', [ESTIMATE]);
    await field(first).fill('Смета готова');
    // The file was attached in the first tab only. The second has to have it before it sends, or
    // the message would leave without it.
    await second.getByTitle(ESTIMATE.name).waitFor();
    await write(second, 'Смета готова');
    await bubble(first, 'Смета готова').getByTitle(ESTIMATE.name).waitFor();
    await expectDraft(first, '');
    // The first tab has to give up the file as well as the words. With nothing left to send its
    // button disappears, so the same message can't go out twice.
    await button(first, 'Отправить').waitFor({ state: 'detached' });
  });

  await step('What is deleted in one is gone from the other', async () => {
    await field(first).fill('Или без фурнитуры');
    await expectDraft(second, 'Или без фурнитуры');
    // An empty text is a change like any other: it has to replace the longer draft in the first
    // tab and not be overwritten by it.
    await field(second).fill('');
    await expectDraft(first, '');
  });

  await step('A message that was not sent outlives what is typed in the other', async () => {
    // The route belongs to the first page alone, so a message that fails there can still be sent
    // from the second.
    await first.route('**/rest/v1/team_chat_messages*', (request) =>
      request.request().method() === 'POST' ? request.abort() : request.continue(),
    );
    await write(first, 'Захвати рулетку');
    await first.getByRole('alert').waitFor();
    await expectDraft(second, 'Захвати рулетку');
    // Puts the caret behind the text that came back. Shift+Enter then breaks the line without
    // sending, so both parts form one draft.
    await field(second).press('End');
    await second.keyboard.press('Shift+Enter');
    await second.keyboard.type('и уровень');
    await expectDraft(first, 'Захвати рулетку\nи уровень');
    await button(second, 'Отправить').click();
    await bubble(first, 'и уровень').waitFor();
    await expectDraft(first, '');
    // The returned text and what was added to it went out as one message, so it stands there once,
    // and the alert in the first tab has lost its reason.
    expect(await bubble(first, 'Захвати рулетку').count()).toBe(1);
    await expect.poll(() => first.getByRole('alert').count()).toBe(0);
  });

  await step('What a tab was sending when it closed comes back in the other', async () => {
    await swallowWrites(first);
    await write(first, 'Не забудь ключи');
    await expectDraft(first, '');
    // While the first tab lives, its message counts as under way and isn't offered here, where it
    // could be sent a second time.
    await expectDraft(second, '');
    // Closing the tab ends the send without an answer. The other tab has to notice that its
    // neighbour is gone and take the text over.
    await first.close();
    await expectDraft(second, 'Не забудь ключи');
  });
});

test('without https, too, another tab leaves a send alone that is under way', async () => {
  const { team } = await meet();
  const host = 'shop.test';
  // Browsers treat plain http on the loopback address as a secure context, but not on another host
  // name. The name is therefore mapped inside a browser of its own, since the flag works only at
  // launch. Features kept for secure contexts, such as Web Locks, are then missing.
  const browser = await launchBrowser({ devices: [`--host-resolver-rules=MAP ${host} 127.0.0.1`] });
  onTestFinished(() => browser.close());
  const first = await openChatList(journeys, { user: team.anna, workspaceId: team.id, host, on: browser });
  // Makes sure of the premise: in a secure context the rest would only repeat the test of tabs
  // above.
  expect(await first.evaluate(() => window.isSecureContext)).toBe(false);
  const second = await first.context().newPage();
  await second.goto(first.url());
  await dockChats(second).click();
  for (const page of [first, second]) await chatRow(page, 'Соколов').click();

  let release = () => {};
  // The function given to a promise runs at once, so `release` is already the real one when the
  // route below is set.
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  await first.route('**/rest/v1/team_chat_messages*', async (route) => {
    // The send is held back, not refused: it waits for `release`, while all other requests go
    // straight on.
    if (route.request().method() === 'POST') await held;
    await route.continue();
  });
  await write(first, 'Выезжаем');
  // Longer than a tab waits for the answer of another.
  await second.waitForTimeout(5000);
  // The first tab is slow but alive, so the second may show neither the text nor an alert. Taking
  // it over now would lead to two messages.
  expect([await field(second).inputValue(), await second.getByRole('alert').count()]).toEqual(['', 0]);
  release();
  await bubble(second, 'Выезжаем').waitFor();

  // The opposite case: here the sending tab is closed midway, and now the other one has to take
  // the text back.
  await swallowWrites(first);
  await write(first, 'Забыл ключи');
  await expectDraft(first, '');
  await first.close();
  await expectDraft(second, 'Забыл ключи');
});

test('a chat opens without a network, and goes with the membership', async () => {
  const { team, anna, group } = await meet();
  const inGroup = { workspace_id: team.id };
  await dataOf(say(anna, group, 'Смета готова', inGroup));
  const page = await openChat(team.petr, team.id, 'Стройка');
  // After a reload only the device has the messages.
  await expect.poll(() => isOnDevice(page, 'Смета готова')).toBe(true);
  // Cuts off reading as well as writing, so the message seen after the reload can come only from
  // the copy on the device.
  await page.route('**/rest/v1/team_chat_messages*', (route) => route.abort());
  await page.reload();
  await dockChats(page).click();
  await chatRow(page, 'Стройка').click();
  await bubble(page, 'Смета готова').waitFor();
  // The whole context is now without a network, not just one table. The chat is left and opened
  // once more inside the loaded page.
  await page.context().setOffline(true);
  await button(page, 'К списку чатов').click();
  await chatRow(page, 'Стройка').click();
  await bubble(page, 'Смета готова').waitFor();
  await page.getByPlaceholder('Нет сети — чат не отправляется').waitFor();
  // The test's own client isn't part of the browser context, so it can still write while the page
  // is offline.
  await dataOf(say(anna, group, 'Пока тебя не было', inGroup));
  await page.unrouteAll();
  await page.context().setOffline(false);
  await bubble(page, 'Пока тебя не было').waitFor();
  // The page now has the message both from the device and from the server, and has to show the two
  // as one.
  expect(await bubble(page, 'Смета готова').count()).toBe(1);

  // The open chat gets nothing more, and loses what it had at its next load.
  await dataOf(anna.client.from('team_members').delete().eq('member_id', team.petr.user.id));
  await dataOf(say(anna, group, 'Без Петра', inGroup));
  // Sets off the next load. By now the membership has ended, so that load brings nothing for this
  // reader.
  await page.evaluate(() => window.dispatchEvent(new Event('app-resume')));
  // An empty answer of the server has to win over the copy on the device. The aborted requests
  // above were no answer, which is why the copy stayed in use there.
  await expect.poll(() => rows(page).count()).toBe(0);
});

test('a very long message shows its beginning, and one that is too long comes back with the reason', async () => {
  const { petr, direct, openBoth } = await meet();
  // A thousand numbered sentences, so that the first and the last can be told apart. The colon
  // keeps `День 99:` from matching `День 999:`.
  const text = Array.from({ length: 1000 }, (_, day) => `День ${day}: приняли кабель, считаем остатки.`).join(' ');
  await dataOf(say(petr, direct, text));
  const [page] = await openBoth();
  expect(await bubble(page, 'День 0:').innerText()).not.toContain('День 999:');
  await button(bubble(page, 'День 0:'), 'Ещё').click();
  await bubble(page, 'День 999:').waitFor();

  // The text was accepted once at its own length, and three times that length is over the limit.
  await field(page).fill(text.repeat(3));
  await field(page).press('Enter');
  await page.getByText('Текст слишком длинный. Сократите его или приложите файлом.').waitFor();
  // The draft has to come back whole and not cut to the limit, so that its author can decide what
  // to shorten.
  await expectDraft(page, text.repeat(3));
});
