/*
 * Opens the work area in a window as narrow as enlarged text leaves it and walks through tasks,
 * stock, money and reports, asking on each screen whether a control sticks out beyond the right
 * edge. The order of the walk matters: a screen must have drawn its content before it is measured,
 * because an empty page has nothing out of reach and would pass, and an open dialog is closed
 * before the next tab is chosen.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { startJourneys } from './journey.ts';
import { press } from './screen.ts';
import { gatherTeam, openWork } from './team.ts';
import { fillStock, row } from './warehouse.ts';

const journeys = await startJourneys();

/** A phone of 360 pixels whose owner has set the text size to 130 %. */
const LARGE_LETTERS = { viewport: { width: 277, height: 492 }, deviceScaleFactor: 1.3 };

/** What can be pressed or filled in, and stands partly beside the window. Rows that scroll sideways may go on there. */
const outOfReach = (page: Page) =>
  page
    .locator('button, input, select, textarea, summary')
    .filter({ visible: true })
    .evaluateAll((controls) =>
      controls
        .filter((control) => !control.closest('.overflow-x-auto, [aria-hidden=true], .sr-only'))
        .filter((control) => control.getBoundingClientRect().right > window.innerWidth + 1)
        .map((control) => control.getAttribute('aria-label') ?? control.textContent),
    );

test('With large letters on a small phone every button and field of the work area is in reach', async () => {
  const team = await gatherTeam(journeys);
  // The long name and the seven-digit quantity are there to stretch rows, menus and dialogs; short
  // values could fit a layout that does not wrap.
  const goods = { name: 'Саморез жёлтый оцинкованный универсальный 4,0×40 мм', quantity: 1_250_000 };
  await fillStock(team, {
    Крепёж: [goods],
    'Счета и кассы': [{ name: 'Расчётный счёт в банке', unit: '₽', quantity: 45_678_901.5 }],
  });
  await team.anna.client.from('tasks').insert({ workspace_id: team.id, title: 'Отгрузить столешницы на Лесную' });
  const page = await openWork(journeys, team, team.anna, LARGE_LETTERS);
  const openTab = async (name: string) => {
    await press(page, 'Разделы пространства');
    await press(page, name);
  };
  /** Until its font is there, a text may be wider. */
  const look = (place: string) => expect.poll(() => outOfReach(page), { message: place }).toEqual([]);

  await row(page, 'Отгрузить').waitFor();
  // The polled list holds the labels of the controls that stick out, so a failure names them. With
  // a window of 277 pixels a right edge at 278 still passes, and one at 278.5 is reported.
  await look('tasks');
  await press(page, 'Отгрузить столешницы на Лесную');
  await page.getByRole('dialog').getByText('Дополнительные детали').waitFor();
  await look('task');
  await page.keyboard.press('Escape');

  await openTab('Склад');
  await row(page, goods.name).waitFor();
  await look('stock');
  await press(page, goods.name);
  await page.getByRole('dialog').getByText('История изменений').waitFor();
  await look('item');
  await page.keyboard.press('Escape');
  await press(page, `Действия с позицией ${goods.name}`);
  await press(page, 'Списание');
  await page.getByLabel('Количество').waitFor();
  await look('movement');
  await page.keyboard.press('Escape');

  await openTab('Касса');
  await page.getByText('Счета, выплаты и структура расходов').click();
  await look('money');
  await openTab('Отчёты');
  await page.getByText('Скачать отчёт').waitFor();
  await look('reports');
});
