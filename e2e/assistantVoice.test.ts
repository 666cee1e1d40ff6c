/*
 * Speaks to the assistant and shows it a photo, in a browser whose microphone plays a file with a
 * synthetic voice. A local server answers for the speech and language models: it keeps the
 * requests in `received` and takes its answers from `replies`, so an answer has to be queued
 * before the action that asks for it. Environment variables say where the models are and which of
 * them exist. They are set before the requests and taken back after each test, as are the two
 * lists.
 */
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import { answerJson, refuse, startModelPeer, words } from '../supabase/functions/_shared/testing/modelPeer.ts';
import { assistantOf } from './assistant.ts';
import { findBrowser } from './findBrowser.ts';
import { findFaults, startJourneys, takePictures } from './journey.ts';
import { step } from './step.ts';

/**
 * Spoken into the file, given back as the transcript and looked for in the database, so it has to
 * be one text.
 */
const ORDER = 'Создай задачу купить цемент';
const folder = mkdtempSync(join(tmpdir(), 'duroz-speech-'));
const speech = join(folder, 'speech.wav');
// The file must be complete before the browser starts, because a launch flag names it. Without
// `espeak-ng` on the machine this throws and no test here runs.
execFileSync('espeak-ng', ['-v', 'ru', '-w', speech, ORDER]);

const journeys = await startJourneys({
  program: findBrowser(),
  devices: ['--use-fake-device-for-media-stream', `--use-file-for-fake-audio-capture=${speech}`],
});
const model = await startModelPeer();
const rows = async (sql: string, ...values: unknown[]) => (await journeys.server.database.query(sql, values)).rows;

beforeEach(() => {
  // Emptied in place, as the model's server goes on using these same arrays. A reply left over
  // would answer the next test's first request.
  model.received.length = 0;
  model.replies.length = 0;
  vi.stubEnv('ASSISTANT_API_URL', model.address);
});
afterEach(() => void vi.unstubAllEnvs());
afterAll(async () => {
  await model.close();
  rmSync(folder, { recursive: true });
});

/** Holds the microphone button for two seconds of speech. */
async function record(page: Page, beforeRelease: (x: number, y: number) => Promise<unknown> = async () => {}) {
  const button = page.getByRole('button', { name: 'Удерживайте, чтобы записать голосовое' });
  // Brings the mouse over the button, so that the press below lands on it.
  await button.hover();
  const { x = 0, y = 0 } = (await button.boundingBox()) ?? {};
  await page.mouse.down();
  // The timer proves that sound is being recorded, which a fixed pause would not. Later seconds
  // count as well, in case the look comes late.
  await page
    .locator('[data-tour="chat-input"]')
    .getByText(/^0:0[2-9]/)
    .waitFor();
  // Runs while the button is still held, which is when sliding away can cancel.
  await beforeRelease(x, y);
  await page.mouse.up();
}

/** The root mean square of the recording in a request to the speech service. */
function loudnessOf(page: Page, form: Buffer): Promise<number> {
  // The file is one part of a multipart form. Its headers end with an empty line, so the content
  // starts four bytes after the `\r\n\r\n` that follows the file name, and it ends before the line
  // break and dashes of the next boundary.
  const start = form.indexOf('\r\n\r\n', form.indexOf('filename=')) + 4;
  const file = form.subarray(start, form.indexOf('\r\n--', start));
  // The browser does the decoding, as it knows the format it recorded. The bytes go there as plain
  // numbers, since arguments are serialized.
  return page.evaluate(
    async (bytes) => {
      // The length of one frame concerns rendering, which isn't used; decoding gives the whole
      // recording.
      const sound = await new OfflineAudioContext(1, 1, 44_100).decodeAudioData(new Uint8Array(bytes).buffer);
      const samples = sound.getChannelData(0);
      // Squares keep positive and negative samples from cancelling out: 0.1 and −0.1 give 0.1, and
      // silence gives 0.
      return Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length);
    },
    [...file],
  );
}

test('A spoken order is heard, done and can be played back; one that was slid away is not sent', async () => {
  vi.stubEnv('SPEECH_MODEL', 'ears');
  const anna = await journeys.signUp();
  const page = await journeys.open({ user: anna, hasSound: true, permissions: ['microphone'] });

  // Slid 120 pixels to the left and released there. No reply is queued yet, and the single request
  // counted below is that of the second recording.
  await record(page, async (x, y) => {
    await page.mouse.move(x - 120, y, { steps: 4 });
    await page.getByText('Отпустите — отмена').waitFor();
  });
  model.replies.push(answerJson({ text: ORDER }));
  await record(page);
  await assistantOf(page)
    .card(/купить цемент/i)
    .waitFor();
  expect(model.received).toHaveLength(1);
  // A recording of silence would have been answered just the same, so the sound itself is
  // measured.
  expect(await loudnessOf(page, model.received[0].body)).toBeGreaterThan(0.02);

  await page.reload();
  await page.getByRole('log').getByRole('button', { name: 'Слушать' }).click();
  await page.getByRole('log').getByRole('button', { name: 'Пауза' }).waitFor();
  const waveform = await page.getByTitle('Нажмите для перемотки').boundingBox();
  await page.mouse.move(waveform!.x + 100, waveform!.y + 10);
  await page.mouse.down();
  // Dragged to the left in several moves, as a swipe would be.
  await page.mouse.move(waveform!.x + 5, waveform!.y + 10, { steps: 4 });
  await page.mouse.up();
  // Winding back turns no page.
  await page.getByRole('log').waitFor();
  await takePictures(page, 'assistant-voice');
  expect(await findFaults(page)).toEqual([]);
  const sent = await rows(`select content from chat_messages where user_id = $1 and role = 'user'`, anna.user.id);
  expect(sent).toEqual([{ content: ORDER }]);
});

test('Whatever fails is said, and nothing that was recorded or typed is lost', async () => {
  const anna = await journeys.signUp();
  const page = await journeys.open({ user: anna });
  const { field, say } = assistantOf(page);
  const log = page.getByRole('log');

  await step('Without the microphone it says what is missing', async () => {
    await page.getByRole('button', { name: 'Удерживайте, чтобы записать голосовое' }).hover();
    // `record` would wait in vain for its timer here, so the button is held by hand until the
    // message appears.
    await page.mouse.down();
    await log.getByText('Нужен доступ к микрофону').waitFor();
    await page.mouse.up();
  });

  await step('Without a speech service the recording itself is sent', async () => {
    // Granted for the rest of the test; the next step records too.
    await page.context().grantPermissions(['microphone']);
    await record(page);
    await page.getByText('Речь не распозналась — отвечу по записи, если получится.').waitFor();
    await log.getByText(/разбирает языковая модель/).waitFor();
    await log.getByRole('button', { name: 'Слушать' }).waitFor();
  });

  await step('Without a network the recording waits in the composer', async () => {
    await page.context().setOffline(true);
    await record(page);
    const again = page.getByRole('button', { name: /^Отправить ещё раз: voice/ });
    await again.waitFor();
    await takePictures(page, 'assistant-voice-kept');
    // The network has to be back before the second try. The recording then lies in the composer as
    // a file, and is removed so that the later steps send text alone.
    await page.context().setOffline(false);
    await again.click();
    // Both conditions must hold for one button: the name, and a place directly in the list item
    // that has the player.
    await page
      .getByRole('button', { name: /^Удалить файл voice/ })
      .and(page.locator('li:has(audio) > button'))
      .click();
  });

  await step('A model that is down answers so', async () => {
    vi.stubEnv('ASSISTANT_MODEL', 'small');
    vi.spyOn(console, 'error').mockReturnValue();
    // Two refusals, so that a second try fails as well. The error log is silenced because this
    // failure is intended.
    model.replies.push(refuse(500), refuse(500));
    await say('Как дела?');
    await log.getByText('Модель не ответила. Повтори ещё раз.').waitFor();
  });

  await step('A page that is reloaded while the answer is being made shows that it is', async () => {
    let answer = () => {};
    // Clears what is left in the queue and puts in a reply that keeps the response open until
    // `answer` is called.
    model.replies.splice(0, Infinity, (response) => {
      answer = () => words('Новостей нет.')(response);
    });
    const asked = model.received.length;
    // Not with `say`, which waits for the end of typing: that comes only after `answer()` further
    // down.
    await field.fill('Есть новости?');
    await field.press('Enter');
    // Until the model has been asked, `answer` is still the empty function, and calling it would
    // release nothing.
    await expect.poll(() => model.received.length).toBeGreaterThan(asked);
    await page.reload();
    await page.getByRole('status', { name: 'Duroz печатает' }).waitFor();
    answer();
    await log.getByText('Новостей нет.').waitFor();
  });

  await step('A refused request gives the text back', async () => {
    // Answered in the browser, so the request doesn't get as far as the server.
    await page.route('**/functions/v1/orchestrator', (route) => route.fulfill({ status: 403, body: 'Нет доступа.' }));
    await field.fill('Что нового?');
    await field.press('Enter');
    await log.getByText('Duroz не смогла ответить. Попробуйте ещё раз.').waitFor();
    await expect.poll(() => field.inputValue()).toBe('Что нового?');
  });
});

test('A large photo reaches the model as a small JPEG, and stays in the thread', async () => {
  vi.stubEnv('ASSISTANT_MODEL', 'small');
  const page = await journeys.open({ user: await journeys.signUp() });
  // A black rectangle in the middle of a transparent picture: its corner shows later what became
  // of the transparency.
  const transparent = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 });
    canvas.getContext('2d')?.fillRect(1000, 1000, 2000, 1000);
    return canvas.toDataURL().split(',')[1];
  });
  const buffer = Buffer.from(transparent, 'base64');
  await page.getByLabel('Снять на камеру').setInputFiles({ name: 'доска.png', mimeType: 'image/png', buffer });
  await page.getByRole('img', { name: 'доска.jpg' }).waitFor();
  model.replies.push(answerJson({ choices: [{ message: { content: 'Вижу **чёрную** доску.' } }] }));
  await page.getByRole('button', { name: 'Отправить', exact: true }).click();
  await page.getByText('Вижу чёрную доску.').waitFor();

  const [sent] = model.received[0].body.toString().match(/data:image\/jpeg;base64,[^"]+/) ?? [];
  const seen = await page.evaluate(async (src) => {
    const image = Object.assign(new Image(), { src });
    await image.decode();
    // A surface of one pixel keeps just the top left corner of the picture.
    const surface = new OffscreenCanvas(1, 1).getContext('2d');
    surface?.drawImage(image, 0, 0);
    return [image.width, image.height, surface?.getImageData(0, 0, 1, 1).data[0]];
  }, sent);
  // The longer side is cut to 1280, and 3000 · 1280 / 4000 = 960. JPEG has no transparency, so the
  // clear corner must have been laid on white: 255, where black would give 0.
  expect(seen).toEqual([1280, 960, 255]);
  await page.reload();
  await page.getByRole('log').getByRole('img', { name: 'Фото' }).click();
  await page.getByRole('dialog', { name: 'Просмотр фото' }).waitFor();
});
