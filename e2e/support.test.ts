/*
 * Sends a letter to support through the page and checks that repeated attempts leave a single
 * ticket. The steps share one open dialog: the first attaches the file, the second fails, changes
 * the text and sends, and the last compares the database with what the dialog shows. The ids of
 * the requests are collected from the start, because they tell a repetition from a new letter.
 */
import { expect, test } from 'vitest';
import { findFaults, startJourneys, takePictures } from './journey.ts';
import { press } from './screen.ts';
import { step } from './step.ts';

const journeys = await startJourneys();
const { server } = journeys;

const SUPPORT = '**/functions/v1/support-ticket';
/**
 * The size is exact, one byte for each `a`, and 0 gives an empty file. The limits below are tested
 * to the byte.
 */
const file = (name: string, bytes: number) => ({ name, mimeType: 'text/plain', buffer: Buffer.alloc(bytes, 'a') });

test('a letter to support arrives once, however often it had to be sent', async () => {
  const user = await journeys.signUp();
  const page = await journeys.open({ user });
  const sentIds: string[] = [];
  // Requests are noted as the page makes them, so those that are aborted later are counted too.
  page.on('request', (request) => {
    if (request.url().endsWith('/support-ticket')) sentIds.push(request.postDataJSON().id);
  });
  await press(page, 'Профиль');
  await press(page, 'Помощь и приложение');
  await press(page, 'Написать в поддержку');
  const dialog = page.getByRole('dialog', { name: 'Поддержка Doroz' });
  // Nothing can be sent yet: the closed section is the last stop, and what it hides is none.
  await dialog.locator('summary').focus();
  await page.keyboard.press('Tab');
  await expect.poll(() => page.evaluate(() => document.activeElement?.getAttribute('aria-label'))).toBe('Закрыть');
  const question = dialog.getByLabel('Ваш вопрос');
  await question.fill('Не открывается отчёт');
  expect(await dialog.getByLabel('Контакт для ответа').inputValue()).toBe(user.user.email);

  await step('Files that are too many, too large or empty are refused', async () => {
    await dialog.getByText('Файлы и сведения о приложении').click();
    const picker = dialog.getByLabel('Вложения обращения');
    await picker.setInputFiles([file('отчёт.txt', 2000)]);
    // One file of 2000 bytes is already attached. Six more make seven. The large one brings the
    // sum to 10,485,761 bytes, one more than 10 MiB, though alone it would fit. The last has a
    // name of 151 characters.
    const refused = [
      Array.from({ length: 6 }, (_, index) => file(`${index}.txt`, 1)),
      [file('пустой.txt', 0)],
      [file('большой.txt', 10 * 1024 * 1024 - 1999)],
      [file('а'.repeat(151), 1)],
    ];
    for (const files of refused) {
      await picker.setInputFiles(files);
      expect(await dialog.getByRole('alert').innerText()).toContain('Прикрепите до 6 непустых файлов');
      // A refused choice is refused as a whole: of the six small files not even those that would
      // fit are added, and the first file stays.
      expect(await dialog.getByRole('listitem').count()).toBe(1);
    }
    await takePictures(page, 'support');
    expect(await findFaults(page)).toEqual([]);
  });

  await step('A letter that did not get through is sent again, a changed one as a new one', async () => {
    // Aborted in the browser, so neither of the first two attempts reaches the server.
    await page.route(SUPPORT, (request) => request.abort());
    await press(page, 'Отправить обращение');
    await dialog.getByText('Поддержка временно недоступна').waitFor();
    await press(page, 'Отправить обращение');
    await expect.poll(() => sentIds.length).toBe(2);
    await question.fill('Не открывается отчёт за декабрь');
    await page.unroute(SUPPORT);
    await dialog.getByRole('button', { name: 'Отправить обращение' }).dblclick();
    await dialog.getByText('Обращение отправлено').waitFor();
    // The unchanged letter keeps its id at the second attempt, the changed text gets a new one,
    // and the double click adds no fourth request.
    expect(sentIds).toEqual([sentIds[0], sentIds[0], expect.not.stringMatching(sentIds[0])]);
    await takePictures(page, 'support-sent');
    expect(await findFaults(page)).toEqual([]);
  });

  await step('It has arrived once', async () => {
    const { rows } = await server.database.query('select number, topic, message, files from support_tickets');
    // The lists must be equally long, so this also proves that there is just one ticket.
    expect(rows).toMatchObject([
      { topic: 'bug', message: 'Не открывается отчёт за декабрь', files: [{ name: 'отчёт.txt' }] },
    ]);
    await dialog.getByText(`D-${rows[0].number}`, { exact: true }).waitFor();
    await press(page, 'Готово');
    await dialog.waitFor({ state: 'hidden' });
  });
  await page.context().close();
});
