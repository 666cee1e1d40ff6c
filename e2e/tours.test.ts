/*
 * Walks through the guided tours in a real browser and checks both their layout and their effects.
 * The tests take tours and steps from the application's own course, so its titles and selectors
 * drive the waiting and measuring. A step counts as reached when its title is shown and its card,
 * spotlight and target settle without faults; only then does a test press on. One test runs the
 * whole course by keyboard, the other tries a single tour's demo and the ways of leaving it.
 */
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { type GuidedTour, TOUR_COURSE, type TourStep } from '../src/onboarding/tour/tourCourse.ts';
import { DESKTOP, findFaults, type OpenOptions, startJourneys } from './journey.ts';
import { button } from './screen.ts';

const journeys = await startJourneys();

const SMALL_PHONE = { width: 360, height: 640 };

const helpScreen = (page: Page) => page.getByText('Короткие пошаговые инструкции');
const stepTitle = (page: Page, name: string) => page.getByRole('dialog').getByRole('heading', { name, exact: true });

/**
 * Signs up a new user for each call, so tour progress starts from nothing. The options are spread
 * last and may replace that user.
 */
async function openHelp(options: OpenOptions): Promise<Page> {
  const page = await journeys.open({ user: await journeys.signUp(), ...options });
  await page.locator('[data-tour="app-dock"]').getByRole('button').last().click();
  await button(page, 'Помощь и приложение').click();
  await button(page, 'Как пользоваться Dudedu').click();
  await helpScreen(page).waitFor();
  return page;
}

/** What is wrong with the places of card, spotlight and target. */
function findLayoutFaults(page: Page, step: TourStep): Promise<string[]> {
  // The callback runs inside the browser and sees nothing of this module, so the step is passed as
  // an argument and the faults come back as plain strings.
  return page.evaluate(({ selector }) => {
    const [card, light, target] = ['[role="dialog"]', '[data-spotlight]', selector].map((part) =>
      document.querySelector(part)?.getBoundingClientRect(),
    );
    // The checks below read both boxes, so a missing one ends the measuring here.
    if (!card || !target) return ['card or target is missing'];
    const isOnScreen = (box: DOMRect) =>
      box.top >= 0 && box.left >= 0 && box.bottom <= innerHeight && box.right <= innerWidth;
    const faults = isOnScreen(card) ? [] : ['the card leaves the screen'];
    if (!light) return ['there is no spotlight'];
    if (!isOnScreen(target)) faults.push('the target leaves the screen');
    const edges = ['top', 'left', 'bottom', 'right'] as const;
    // Each edge may differ by up to 7 pixels: for a target whose top is at 100, a spotlight top at
    // 93 passes and one at 92 does not.
    if (edges.some((edge) => Math.abs(light[edge] - target[edge]) > 7)) faults.push('the spotlight misses its target');
    // The boxes overlap only if they do so on both axes. The comparisons are strict, so a card
    // that starts at 300 exactly where the spotlight ends is accepted.
    if (card.top < light.bottom && card.bottom > light.top && card.left < light.right && card.right > light.left) {
      faults.push('the card covers the spotlight');
    }
    return faults;
  }, step);
}

async function expectStep(page: Page, tour: GuidedTour, step: TourStep): Promise<void> {
  await stepTitle(page, step.title).waitFor();
  // Polling gives the card and spotlight time to arrive; the step's title in the message tells
  // which step failed.
  await expect.poll(() => findLayoutFaults(page, step), { message: step.title }).toEqual([]);
  const folder = process.env.PICTURES;
  // Both positions are found by identity and count from 1, so the first step of the first tour on
  // the small phone gives tour-360-1-1.png. A copied tour or step would be numbered 0.
  const name = `tour-${page.viewportSize()?.width}-${TOUR_COURSE.indexOf(tour) + 1}-${tour.steps.indexOf(step) + 1}.png`;
  if (folder) await page.screenshot({ path: join(folder, name) });
}

test.each([
  { viewport: SMALL_PHONE, theme: 'light' as const },
  { viewport: DESKTOP, theme: 'dark' as const },
])('Enter alone leads through the whole course at $viewport.width px, and nothing is written', async (options) => {
  const page = await openHelp(options);
  await page.getByText('Показать пошаговый путь').click();
  await button(page, 'Короткое знакомство').click();
  // These slides can only be gone through, and nothing moves under them.
  await page.goBack();
  for (const _ of [1, 2, 3]) await button(page, 'Дальше').click();
  await page.getByRole('heading', { level: 1, name: 'Duroz', exact: true }).waitFor();
  const writes: string[] = [];
  // Listening starts only now, so requests made by signing up and by the introduction are not
  // counted.
  page.on('request', (request) => {
    // The lookahead exempts table paths that begin with rpc or profiles: a POST to rest/v1/tasks
    // is recorded, one to rest/v1/profiles is not.
    const isSpaceData = /\/(rest\/v1\/(?!rpc|profiles)|storage\/|functions\/v1\/orchestrator)/.test(request.url());
    if (isSpaceData && !['GET', 'HEAD'].includes(request.method())) writes.push(request.url());
  });
  await button(page, 'Начать').click();

  for (const tour of TOUR_COURSE) {
    for (const step of tour.steps) {
      await expectStep(page, tour, step);
      const isEnd = step === TOUR_COURSE.at(-1)?.steps.at(-1);
      // Enter goes to whatever has the focus, so the button must hold it before the key is
      // pressed.
      await button(page, isEnd ? 'Готово' : 'Дальше')
        .and(page.locator(':focus'))
        .waitFor();
      await page.keyboard.press('Enter');
    }
  }
  await page.getByText('7/7').waitFor();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  expect(writes).toEqual([]);
  await page.context().close();
});

test('The cash demo answers inside the spotlight; a click beside it, Escape and Back skip a tour', async () => {
  const page = await openHelp({ viewport: SMALL_PHONE });
  const cashTour = TOUR_COURSE.find(({ view }) => view === 'analytics')!;
  const [cash, currency, result] = cashTour.steps;
  await button(page, cashTour.label).click();
  await expectStep(page, cashTour, cash);
  // Counting does not wait, but the step has already settled, so zero really means that the first
  // step offers no way back.
  expect(await button(page, 'Назад').count()).toBe(0);
  expect(await findFaults(page)).toEqual([]);
  await button(page, '+ Доход').click();
  await page.getByText('266 000 ₽').waitFor();

  await button(page, 'Дальше').click();
  await expectStep(page, cashTour, currency);
  // Tab leads from the card into the spotlight, past the rouble.
  for (const key of ['Tab', 'Tab', 'Enter']) await page.keyboard.press(key);
  await page.getByText(/^1 [A-Z]{3} ≈ \d+\.\d\d ₽$/).waitFor();
  await expect.poll(() => findLayoutFaults(page, currency)).toEqual([]);
  expect(await page.locator(cash.selector).textContent()).not.toContain('₽');
  // Going back to roubles matters for the next step, whose sum is expected in them.
  await button(page, 'RUB').click();
  await button(page, 'Дальше').click();
  await page.locator(result.selector).getByText('+106 200 ₽').waitFor();
  await button(page, 'Назад').click();
  await stepTitle(page, currency.title).waitFor();

  // These are functions so that each way of leaving happens in its own round. The click lands near
  // the top edge, at the middle of the 360-pixel width.
  const skips = [() => page.mouse.click(180, 8), () => page.keyboard.press('Escape'), () => page.goBack()];
  for (const skip of skips) {
    await skip();
    await page.getByRole('dialog').waitFor({ state: 'detached' });
    await page.getByText('0/7').waitFor();
    await button(page, cashTour.label).click();
    // The reopened demo shows 248 000 again, not the 266 000 reached by adding income, so nothing
    // of the earlier run is kept. The last round leaves the tour open for the steps below.
    await page.getByText('248 000 ₽').waitFor();
  }

  for (const name of ['Дальше', 'Дальше', 'Готово']) await button(page, name).click();
  await page.getByText('Дальше — Документы и акты').waitFor();
  await button(page, 'Дальше').click();
  await stepTitle(page, 'Акт за минуту').waitFor();
  expect(await findFaults(page)).toEqual([]);
  await page.context().close();
});
