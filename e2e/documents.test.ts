/*
 * Drives the documents section in a real browser and compares what the pages show with what the
 * database and the storage hold. The tests share one set of journeys, but each gathers its own
 * team, so their rows do not mix. Rows are either uploaded through the page or inserted by
 * addDocument when the upload is not the subject. Within a test the steps build on each other:
 * later ones open files, folders and titles left by earlier ones, so their order matters.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { SignedUpUser } from '../server/testing/testServer.ts';
import { dataOf } from '../supabase/tests/people.ts';
import { look, startJourneys, takePictures } from './journey.ts';
import { chosenFile, oldWorkbookFile, printedFiles, wordFile, workbookFile } from './sampleFiles.ts';
import { press } from './screen.ts';
import { step } from './step.ts';
import { gatherTeam, openWork, type Team } from './team.ts';

const journeys = await startJourneys();

/**
 * The exact name keeps "Договор" from also matching "Договор аренды".
 */
const entry = (page: Page, title: string) =>
  page.getByRole('article').getByRole('button', { name: title, exact: true });
const titles = (page: Page) => page.locator('[data-tour="documents-list"] h3').allInnerTexts();
/**
 * Polls, because the list changes some time after an action, and compares the order as well as the
 * titles.
 */
const expectTitles = (page: Page, expected: string[]) => expect.poll(() => titles(page)).toEqual(expected);
const rowsOf = (team: Team) =>
  dataOf(team.anna.client.from('documents').select('*').eq('workspace_id', team.id).order('created_at'));

async function openDocuments(team: Team, user: SignedUpUser): Promise<Page> {
  const page = await openWork(journeys, team, user);
  await press(page, 'Разделы пространства');
  await press(page, 'Документы');
  return page;
}

async function choose(page: Page, source: RegExp, files: ReturnType<typeof chosenFile>[]): Promise<void> {
  // The wait begins before the press, since a chooser that opened earlier than the listener would
  // be missed. It is awaited only afterwards, or the press would never happen.
  const chooser = page.waitForEvent('filechooser');
  await press(page, source);
  await (await chooser).setFiles(files);
}

async function act(page: Page, title: string, action: string): Promise<void> {
  await press(page, `Действия с документом ${title}`);
  await press(page, action);
}

test('real files are uploaded with what they say, and broken ones stop nothing', async () => {
  const team = await gatherTeam(journeys);
  // Fourteen pages are printed, but the stored text is expected to hold twelve, so the document
  // has to be longer than that limit.
  const pages = Array.from(
    { length: 14 },
    (_, n) => `<h1 style="break-after:page">Договор подряда, страница ${n + 1}</h1>`,
  );
  const { pdf, photo } = await printedFiles(journeys.browser, `<body style="background:#c4935a">${pages.join('')}`);
  const word = await wordFile('Замечания: 2 < 3, <b>не жирно</b>');
  const page = await openDocuments(team, team.anna);
  const isReader = (address: string) => /pdfText|pdf\.worker|docxWorker|spreadsheetWorker/.test(address);
  const readers: string[] = [];
  // Listening starts before the upload dialog opens, which lets the check below show that opening
  // it loads no reader.
  page.context().on('request', (request) => isReader(request.url()) && readers.push(request.url()));
  await page.getByText('Документов пока нет').waitFor();
  await look(page, 'documents-empty');

  await step("Nine files are uploaded, two of which can't be read", async () => {
    await press(page, 'Ещё');
    await press(page, 'Новая папка');
    await page.keyboard.type('Лесная, 8');
    await page.keyboard.press('Enter');
    await page.getByText('В папке нет файлов').waitFor();
    await press(page, 'Загрузить');
    await look(page, 'documents-upload');
    expect(readers).toEqual([]);
    // The first two files are cut short, to 400 and 2000 bytes, and so cannot be read. The page of
    // HTML tries to set window.hasRun in two ways, by a failing picture and by a script; the last
    // step looks for that mark.
    await choose(page, /^Загрузить файлы/, [
      chosenFile('Обрезан.pdf', pdf.subarray(0, 400), 'application/pdf'),
      chosenFile('Не архив.docx', word.subarray(0, 2000)),
      chosenFile(
        'Страница.html',
        '<p>Привет</p><img src=x onerror="window.hasRun=1"><script>window.hasRun=1</script>',
        'text/html',
      ),
      chosenFile('Прайс.xls', oldWorkbookFile([['Саморезы', 1000]])),
      chosenFile('Замечания.docx', word),
      chosenFile('Смета.xlsx', await workbookFile({ Материалы: [['Цемент', 14.5]], Работы: [['Стяжка', 2]] })),
      chosenFile('Столешница.jpeg', photo, 'image/jpeg'),
      // What follows the picture makes it a large file, and is shown nowhere.
      chosenFile('Накладная 418.jpg', Buffer.concat([photo, Buffer.alloc(200_000)]), 'image/jpeg'),
      chosenFile('Договор № 47.pdf', pdf, 'application/pdf'),
    ]);
    // All nine count as added: a file that can't be read is still stored, and is named in a
    // separate message.
    await page.getByText('Добавлено файлов: 9').waitFor();
    await page.getByText('Не удалось прочитать: Обрезан.pdf, Не архив.docx', { exact: true }).waitFor();
    const texts = Object.fromEntries((await rowsOf(team)).map(({ title, content }) => [title, content]));
    // Titles have lost their extensions, and unreadable files have empty text. A workbook of two
    // sheets gets a heading for each and a blank line between them, while each row becomes cells
    // joined by commas. The photos and the HTML page are left out, which toMatchObject allows.
    expect(texts).toMatchObject({
      Обрезан: '',
      'Не архив': '',
      Прайс: 'Саморезы,1000',
      Замечания: 'Замечания: 2 < 3, <b>не жирно</b>',
      Смета: 'Лист «Материалы»\nЦемент,14.5\n\nЛист «Работы»\nСтяжка,2',
      'Договор № 47': Array.from({ length: 12 }, (_, n) => `Договор подряда, страница ${n + 1}`).join('\n'),
    });
    // Workers started for reading have to end once the texts are stored.
    await expect.poll(() => page.workers().length).toBe(0);
    const serviceWorker = await (await fetch(`${journeys.server.url}/sw.js`)).text();
    // Proves that the pattern does match the readers' addresses; otherwise the checks for their
    // absence, above and below, would pass whatever was loaded.
    expect(readers).not.toEqual([]);
    expect(isReader(serviceWorker)).toBe(false);
  });

  await look(page, 'documents-list');
  await step('Only a large photo has a small copy for its tile', async () => {
    const tile = (title: string) => page.getByRole('article').filter({ hasText: title }).locator('img');
    // The padding of 200,000 bytes takes this photo over the size at which a preview is made. The
    // same photo without padding must show a source that has no "preview" in it.
    await tile('Накладная 418').and(page.locator('[src*=".preview.jpg?"]')).waitFor();
    await tile('Столешница').and(page.locator('[src]:not([src*="preview"])')).waitFor();
  });

  await step('A browser without a viewer of PDF files, as on phones, shows their text', async () => {
    // Without a viewer the dialog must show the text, down to page 12, the last one stored; with a
    // viewer it must show a frame with a blob address.
    for (const [value, shown] of [
      [false, 'text=страница 12'],
      [true, 'iframe[src^="blob:"]'],
    ] as const) {
      // The browser's own property is read-only, so it is redefined. It has to be configurable, or
      // the second round could not change false to true.
      await page.evaluate(
        (value) => void Object.defineProperty(navigator, 'pdfViewerEnabled', { value, configurable: true }),
        value,
      );
      await entry(page, 'Договор № 47').click();
      await page.getByRole('dialog').locator(shown).waitFor();
      await takePictures(page, `documents-pdf-${value}`);
      await press(page, 'Закрыть');
    }
  });

  await step('A photo and a document are shown and downloaded', async () => {
    await entry(page, 'Столешница').click();
    // The natural width is 0 until the picture has been decoded, so 480 shows that it loaded, not
    // just that its element exists.
    await expect
      .poll(() => page.getByRole('img', { name: 'Столешница' }).evaluate((img: HTMLImageElement) => img.naturalWidth))
      .toBe(480);
    await page.keyboard.press('Escape');
    await entry(page, 'Замечания').click();
    // The tags have to appear as typed: text taken from a document is not treated as markup.
    await page.getByText('2 < 3, <b>не жирно</b>').waitFor();
    await look(page, 'documents-viewer');
    const download = page.waitForEvent('download');
    await press(page, 'Скачать');
    expect((await download).suggestedFilename()).toBe('Замечания.docx');
    // The download must equal the uploaded file byte for byte, not a file rebuilt from the
    // extracted text.
    expect((await readFile(await (await download).path())).equals(word)).toBe(true);
    await page.keyboard.press('Escape');
  });

  await step('The search of the root finds a file in a folder by what it says', async () => {
    await press(page, 'Документы');
    // The word stands in a cell of the second sheet, with a capital letter, and not in the title,
    // so a match proves a search of the content that ignores case.
    await page.getByRole('searchbox').fill('стяжка');
    await expectTitles(page, ['Смета']);
  });

  await step('The script of an uploaded page does not run', async () => {
    await page.getByRole('searchbox').fill('привет');
    await entry(page, 'Страница').click();
    await page.getByRole('dialog').getByText('Привет').waitFor();
    // Checked after the text is visible, when the page has been rendered and its script would have
    // had its chance.
    expect(await page.evaluate(() => 'hasRun' in window)).toBe(false);
  });
  await page.context().close();
});

test('a scan survives a network that breaks, and is stored once', async () => {
  const team = await gatherTeam(journeys);
  const page = await openDocuments(team, team.anna);
  await press(page, 'Загрузить');
  // The network goes once the dialog is open, so the first sending fails and leaves a button to
  // send the same file again.
  await page.context().setOffline(true);
  await choose(page, /^Сканировать камерой/, [chosenFile('image.jpg', 'снимок', 'image/jpeg')]);
  const again = page.getByRole('button', { name: 'Отправить ещё раз: image.jpg' });
  await again.waitFor();
  await takePictures(page, 'documents-failed');

  await page.context().setOffline(false);
  let isAnswerLost = false;
  await page.route('**/rest/v1/documents*', async (route) => {
    if (route.request().method() !== 'POST' || isAnswerLost) return route.continue();
    // The request reaches the server and its answer is then thrown away: the row is written, but
    // the page sees a failure. Later requests pass untouched, because isAnswerLost is set.
    await route.fetch();
    isAnswerLost = true;
    await route.abort();
  });
  await again.click();
  // The second try must not begin before the first answer is lost, or it would not meet a row that
  // already exists.
  await expect.poll(() => isAnswerLost).toBe(true);
  await again.click();
  await page.getByText('Скан добавлен').waitFor();

  const rows = await rowsOf(team);
  // An array in toMatchObject must have the same length, so a second row from the repeated sending
  // would fail here.
  expect(rows).toMatchObject([{ title: 'image', format: 'jpg', source_message: 'камера' }]);
  const stored = await journeys.server.database.query('select name from storage.objects where name like $1', [
    `${team.id}/%`,
  ]);
  // The storage must hold one file too, the very one the row points to, so no try may leave a
  // stray copy.
  expect(stored.rows).toEqual([{ name: rows[0].file_url }]);
  await page.context().close();
});

async function addDocument(team: Team, title: string, fields = {}): Promise<string> {
  // The given fields come last and replace the defaults: a folder, for example, passes its own
  // format and empty content.
  const row = { workspace_id: team.id, title, format: 'txt', content: `Текст: ${title}`, ...fields };
  return (await dataOf(team.anna.client.from('documents').insert(row).select('id')))[0]!.id;
}

test('a document is renamed without loss, and an early version comes back', async () => {
  const team = await gatherTeam(journeys);
  const contractId = await addDocument(team, 'Договор');
  const anna = await openDocuments(team, team.anna);

  await step('What was typed outlasts the dialog, and joins what another device has saved', async () => {
    await act(anna, 'Договор', 'Редактировать');
    await anna.getByLabel('Название').fill('Договор аренды');
    await press(anna, 'Отмена');
    await dataOf(team.anna.client.from('documents').update({ subtitle: 'С планшета' }).eq('id', contractId));
    // Waits until the open page has received the other device's change, so the dialog is reopened
    // over newer data. The kept draft changed the title and the other device the subtitle, so
    // saving must retain both.
    await anna.getByText('С планшета').waitFor();
    await act(anna, 'Договор', 'Редактировать');
    await press(anna, 'Сохранить');
    await entry(anna, 'Договор аренды').waitFor();
    await anna.getByText('С планшета').waitFor();
  });

  await step('Whoever replaces what another has written reads so before', async () => {
    await act(anna, 'Договор аренды', 'Редактировать');
    await anna.getByLabel('Название').fill('Договор подряда');
    await press(anna, 'Отмена');
    // This time both sides change the title, so the draft "Договор подряда" would overwrite
    // "Договор займа". The notice has to be seen before the save, which then lets the draft win.
    await dataOf(team.anna.client.from('documents').update({ title: 'Договор займа' }).eq('id', contractId));
    await entry(anna, 'Договор займа').waitFor();
    await act(anna, 'Договор займа', 'Редактировать');
    await anna.getByText('Эти поля изменили и другие').waitFor();
    await press(anna, 'Сохранить');
    await entry(anna, 'Договор подряда').waitFor();
    await act(anna, 'Договор подряда', 'Редактировать');
    await anna.getByLabel('Название').fill('Договор поставки');
    await anna.keyboard.press('Enter');
    await entry(anna, 'Договор поставки').waitFor();
  });

  await step('An early version comes back', async () => {
    // Twenty edits push the first version off the part of the history shown at once, which is why
    // more has to be asked for below.
    for (let n = 0; n < 20; n++) {
      await journeys.server.database.query('update public.documents set content = $1 where id = $2', [
        `Правка ${n}`,
        contractId,
      ]);
    }
    // The last edit can be found only when the page has caught up with the database.
    await anna.getByRole('searchbox').fill('правка 19');
    await expectTitles(anna, ['Договор поставки']);
    await act(anna, 'Договор поставки', 'Редактировать');
    await press(anna, 'История версий');
    await press(anna, 'Показать ещё');
    // The end of the pattern excludes the later titles, such as "Договор поставки".
    await press(anna, / · Договор$/);
    await anna.getByRole('button', { name: 'Восстановить версию' }).scrollIntoViewIfNeeded();
    await look(anna, 'documents-versions');
    await press(anna, 'Восстановить версию');
    // The restored text no longer contains "правка 19", so the old search would hide the document.
    await press(anna, 'Сбросить поиск и тип');

    await expectTitles(anna, ['Договор']);
    await expect
      .poll(() => rowsOf(team))
      .toMatchObject([{ title: 'Договор', subtitle: '', content: 'Текст: Договор' }]);
  });
  await anna.context().close();
});

test('an editor keeps the library in order, and a reader follows it, also without a network', async () => {
  const team = await gatherTeam(journeys);
  await addDocument(team, 'Архив', { format: 'folder', is_folder: true, content: '' });
  await addDocument(team, 'Договор');
  // Three pinned documents fill the limit, so pinning a fourth is refused until "А" is unpinned.
  for (const title of ['А', 'Б', 'В']) await addDocument(team, title, { is_pinned: true });
  // Petr's page opens before the changes and is not reloaded, so what it shows later has to reach
  // it by itself.
  const [anna, petr] = await Promise.all([openDocuments(team, team.anna), openDocuments(team, team.petr)]);

  await act(anna, 'Договор', 'Закрепить');
  await anna.getByText('Можно закрепить не больше 3 документов').waitFor();
  await act(anna, 'А', 'Открепить');
  // The folder leads, then come "В" and "Б", still pinned, and then the two that are not.
  await expectTitles(anna, ['Архив', 'В', 'Б', 'А', 'Договор']);

  await act(anna, 'Договор', 'Переместить в папку');
  await anna.getByLabel('Папка', { exact: true }).selectOption({ label: 'Архив' });
  await press(anna, 'Переместить');
  await anna.getByText('Папка · 1 элемент').waitFor();
  // A folder with something in it can't be deleted; the document inside is therefore opened and
  // deleted on its own.
  await act(anna, 'Архив', 'Удалить');
  await press(anna, 'В корзину');
  await anna.getByText('Сначала переместите содержимое папки.').waitFor();
  await entry(anna, 'Архив').click();
  await act(anna, 'Договор', 'Удалить');
  await press(anna, 'В корзину');
  await anna.getByText('В папке нет файлов').waitFor();
  await press(anna, 'Корзина');
  await expectTitles(anna, ['Договор']);
  await takePictures(anna, 'documents-trash');
  await press(anna, 'Восстановить');
  await anna.getByText('Корзина пуста').waitFor();

  await expectTitles(petr, ['Архив', 'В', 'Б', 'А', 'Договор']);
  // count() does not wait, so this follows the check of the list, when the buttons would already
  // be there. The pattern covers whole names, so the menu of a plain document, used below, is not
  // counted.
  expect(await petr.getByRole('button', { name: /^(Загрузить|Ещё|Действия с документом Архив)$/ }).count()).toBe(0);
  await petr.getByText('Только просмотр.').waitFor();
  await petr.context().setOffline(true);
  await petr.getByText('Нет сети · показан кэш').waitFor();
  await press(petr, 'Действия с документом Договор');
  // The menu is compared in full, so an editing action offered to a reader would fail the test.
  await expect.poll(() => petr.locator('[data-popover] button').allInnerTexts()).toEqual(['Просмотр', 'Скачать']);
  await press(petr, 'Просмотр');
  // The text has to come from what the device holds, as the network is still off.
  await petr.getByText('Текст: Договор').waitFor();
  await Promise.all([anna, petr].map((page) => page.context().close()));
});
