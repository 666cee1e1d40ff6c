/*
 * Exercises interface components in a gallery page, without the rest of the application. One
 * server and one browser are shared by all tests, while each test opens and closes its own page. A
 * general pass looks for faults and small press targets in every listed section; the other tests
 * cover photo zooming, field sizes, the scroll position of a chat feed and the room made for
 * typing. The feed tests compare measured places, so they wait for scrolling to end or poll until
 * the layout settles.
 */
import type { Browser, Page } from 'playwright-core';
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest';
import { serveGallery } from './gallery/serveGallery.ts';
import { DESKTOP, findFaults, launchBrowser, PHONE } from './journey.ts';
import { press } from './screen.ts';

let gallery: Awaited<ReturnType<typeof serveGallery>>;
let browser: Browser;

beforeAll(async () => {
  gallery = await serveGallery();
  browser = await launchBrowser();
});
// The optional calls matter when starting failed halfway: a browser that never launched must not
// keep the gallery from closing.
afterAll(async () => {
  await browser?.close();
  await gallery?.close();
});

/**
 * The section goes into the address unescaped, so a caller can append settings: chat&messages=40
 * becomes ?section=chat&messages=40.
 */
async function openSection(section: string, viewport = PHONE): Promise<Page> {
  const page = await browser.newPage({ viewport, reducedMotion: 'reduce' });
  // While it still gathers libraries, the development server may leave a page without some of them.
  await vi.waitFor(
    async () => {
      await page.goto(`${gallery.url}?section=${section}`);
      // A failed wait throws, which makes the surrounding retry load the page again until 90
      // seconds have passed.
      await page.locator('#root > *').first().waitFor({ state: 'attached', timeout: 20_000 });
    },
    { timeout: 90_000 },
  );
  return page;
}

const SECTIONS = [
  'controls',
  'list',
  'menus',
  'chat',
  'drawer',
  'modal',
  'confirm',
  'sheet',
  'toasts',
  'stickers',
  'photo',
  'textFile',
];

test.each(SECTIONS)('everybody can use: %s', async (section) => {
  const page = await openSection(section);
  // The menu is opened first so that its contents are examined too.
  if (section === 'menus') await page.getByRole('button', { name: 'Тип' }).click();
  const faults = await findFaults(page);
  const small = await findSmallTargets(page);
  // Closing before the expectations keeps a failed one from leaving the page open in the shared
  // browser.
  await page.close();
  expect(faults).toEqual([]);
  expect(small).toEqual([]);
});

test('an enlarged photo can be moved until its edge is seen', async () => {
  const page = await openSection('photo');
  const photo = page.getByRole('dialog').locator('img');
  // Until the image is decoded its box may not have its final size, and every later number is
  // derived from that box.
  await photo.evaluate((image: HTMLImageElement) => image.decode());
  const { x, y, width, height } = (await photo.boundingBox())!;
  const [middle, line] = [x + width / 2, y + height / 2];
  const left = async () => Math.round((await photo.boundingBox())!.x);
  await page.mouse.move(middle, line);
  for (const _ of Array(6)) await page.mouse.wheel(0, -100);
  await expect.poll(async () => (await photo.boundingBox())!.width).toBeCloseTo(width * 1.9);
  const enlarged = await left();
  await page.mouse.down();
  await page.mouse.move(middle + 20, line);
  await expect.poll(left).toBe(enlarged + 20);
  await page.mouse.move(middle + 1000, line);
  // The left edge may not be dragged further right than where it stood before zooming. If a photo
  // 300 wide at 45 grows evenly to 570, its edge goes to -90, a 20-pixel drag brings it to -70,
  // and the long drag stops at 45.
  await expect.poll(left).toBe(Math.round(x));
  await page.mouse.up();
  await photo.waitFor();
  await page.close();
});

test('no field is so small that a phone zooms into the page for it', async () => {
  // The page is made here rather than by openSection because taps need a context with touch.
  const page = await browser.newPage({ viewport: PHONE, hasTouch: true, isMobile: true });
  await page.goto(`${gallery.url}?section=menus`);
  await page.getByRole('button', { name: 'Период' }).tap();
  await page.getByRole('option', { name: 'Своя дата' }).tap();
  const sizes = () =>
    page
      .locator('input, select, textarea')
      .evaluateAll((fields) => fields.map((field) => getComputedStyle(field).fontSize));
  // Mobile Safari zooms into a focused field whose text is under 16 pixels. Comparing sets allows
  // any number of fields but not none, since an empty set would differ.
  expect(new Set(await sizes())).toEqual(new Set(['16px']));
  await page.goto(`${gallery.url}?section=list`);
  await page.getByRole('searchbox').waitFor();
  expect(await sizes()).toEqual(['16px']);
  await page.close();
});

/** What a finger can miss: a press 21 pixels above or below the middle goes elsewhere. */
function findSmallTargets(page: Page): Promise<string[]> {
  // The helper is declared inside the callback because only the callback itself is sent to the
  // browser.
  return page.evaluate(() => {
    const targets = Array.from(document.querySelectorAll<HTMLElement>('button, input, select, textarea, summary, a'));
    return targets.filter(isMissed).map((target) => target.outerHTML.slice(0, 160));

    function isMissed(target: HTMLElement): boolean {
      const box = target.getBoundingClientRect();
      const [x, y] = [box.left + box.width / 2, box.top + box.height / 2];
      // A press on the label around a field goes to the field.
      const reach = target.closest('label') ?? target;
      const isHitAt = (height: number) => reach.contains(document.elementFromPoint(x, height));
      // The margin of 22 keeps both probes within the window, where elementFromPoint can answer.
      // Targets covered at their middle are skipped, since they cannot be pressed there anyway.
      const isInView = y > 22 && y < window.innerHeight - 22 && isHitAt(y);
      // A button from 100 to 144 has its middle at 122, and the probes at 101 and 143 both hit it.
      // One from 100 to 140 is probed at 99 and 141, and is reported unless a label around it
      // catches both.
      return isInView && !(isHitAt(y - 21) && isHitAt(y + 21));
    }
  });
}

describe('a chat feed', () => {
  const feed = (page: Page) =>
    page.evaluate(() => {
      const area = document.querySelector('[data-feed]')!;
      const top = area.getBoundingClientRect().top;
      // The first message whose bottom lies below the area's top is the one being read, even if
      // partly cut off; its offset is then negative.
      const first = [...area.querySelectorAll<HTMLElement>('[data-chat-message-id]')].find(
        (message) => message.getBoundingClientRect().bottom > top,
      );
      return {
        toEnd: Math.round(area.scrollHeight - area.scrollTop - area.clientHeight),
        first: first?.dataset.chatMessageId,
        offset: Math.round((first?.getBoundingClientRect().top ?? 0) - top),
      };
    });
  // Negative pixels scroll up. The listener is set before the wheel turns so that the end of
  // scrolling cannot be missed, and the mark is removed so that the next call waits for its own.
  // The feed must have room to move, or scrollend never comes.
  const scrollBy = async (page: Page, pixels: number) => {
    const area = page.locator('[data-feed]');
    await area.hover();
    await area.evaluate((feed) => {
      feed.addEventListener('scrollend', () => feed.setAttribute('data-scrolled', ''), { once: true });
    });
    await page.mouse.wheel(0, pixels);
    await page.locator('[data-scrolled]').waitFor();
    await area.evaluate((feed) => feed.removeAttribute('data-scrolled'));
  };

  test('follows new messages at its end and counts them for a reader who has scrolled up', async () => {
    const page = await openSection('chat&messages=40');
    await expect.poll(() => feed(page).then((place) => place.toEnd)).toBeLessThanOrEqual(1);
    await press(page, 'Сообщение');
    await expect.poll(() => feed(page).then((place) => place.toEnd)).toBeLessThanOrEqual(1);

    await scrollBy(page, -500);
    const before = await feed(page);
    await press(page, 'Сообщение');
    await press(page, 'Сообщение');
    const jump = page.getByRole('button', { name: 'Вниз к новым сообщениям' });
    await expect.poll(() => jump.textContent()).toBe('2');
    // The distance to the end is left out because it grows with the new messages; what the reader
    // sees must not move.
    expect(await feed(page)).toMatchObject({ first: before.first, offset: before.offset });

    await jump.click();
    await expect.poll(() => feed(page).then((place) => place.toEnd)).toBeLessThanOrEqual(1);
    await expect.poll(() => jump.count()).toBe(0);
    await page.close();
  });

  test('stays at its end when each new message takes the place of the oldest', async () => {
    const page = await openSection('chat&messages=40&limit=12');
    for (let message = 0; message < 6; message++) {
      await press(page, 'Сообщение');
      // Without this pause the poll could pass at once on the place held before the message
      // arrived.
      await page.waitForTimeout(200);
      await expect.poll(() => feed(page).then((place) => place.toEnd)).toBeLessThanOrEqual(1);
    }
    await page.close();
  });

  test('opens again where the reader left it', async () => {
    const page = await openSection('chat&messages=40');
    await scrollBy(page, -900);
    const place = await feed(page);
    // Makes sure that the remembered place is far from the end, where a newly opened chat would
    // land by itself.
    expect(place.toEnd).toBeGreaterThan(500);

    await press(page, 'Другой чат');
    // Waiting for the other chat to settle at its end proves that the feed really changed before
    // the first one is opened again.
    await expect.poll(() => feed(page).then((other) => other.toEnd)).toBeLessThanOrEqual(1);
    await press(page, 'Другой чат');
    await expect.poll(() => feed(page)).toEqual(place);

    await press(page, 'Скрыть');
    await press(page, 'Скрыть');
    await expect.poll(() => feed(page)).toEqual(place);
    await page.close();
  });
});

test('the application makes room while somebody writes in a chat on a phone, also after a press beside the field', async () => {
  const page = await openSection('chat&messages=40');
  const isRoomy = () => page.evaluate(() => document.documentElement.classList.contains('chat-kb-open'));
  await page.getByLabel('Сообщение чата').focus();
  await expect.poll(isRoomy).toBe(true);

  // The press takes the focus away; until it ends, nothing may jump from under the finger.
  const send = await page.getByRole('button', { name: 'Отправить' }).boundingBox();
  await page.mouse.move(send!.x + 20, send!.y + 20);
  await page.mouse.down();
  // The class is already set, so an immediate check would prove nothing; the pause gives a
  // premature change time to show.
  await page.waitForTimeout(100);
  expect(await isRoomy()).toBe(true);

  await page.mouse.up();
  await expect.poll(isRoomy).toBe(false);
  await page.close();
});

test('a computer keeps its layout while somebody writes', async () => {
  const page = await openSection('chat', DESKTOP);
  await page.getByLabel('Сообщение чата').focus();
  // The class is absent from the start, so the check has to come after the layout has had time to
  // react to the focus.
  await page.waitForTimeout(200);
  expect(await page.evaluate(() => document.documentElement.classList.contains('chat-kb-open'))).toBe(false);
  await page.close();
});
