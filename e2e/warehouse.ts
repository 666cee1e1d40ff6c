/*
 * Helpers for journeys through the warehouse: they fill it through a member's client, read it back
 * with SQL, and work its rows, forms and downloads on the screen. rowText and balances return
 * functions, so that a poll reads afresh at each try. Screen and PDF text goes through plain,
 * which turns line breaks and non-breaking spaces into single ordinary spaces.
 */
import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';
import { dataOf } from '../supabase/tests/people.ts';
import type { Journeys } from './journey.ts';
import { press } from './screen.ts';
import type { Team } from './team.ts';

export async function fillStock(team: Team, shelves: Record<string, { name: string; [column: string]: unknown }[]>) {
  const { client } = team.anna;
  const ids: Record<string, string> = {};
  // The order of the keys becomes the sort_order of the shelves, counted from 0.
  for (const [sort_order, [name, items]] of Object.entries(shelves).entries()) {
    const section = { workspace_id: team.id, name, sort_order };
    const [{ id: section_id }] = await dataOf(client.from('asset_sections').insert(section).select('id'));
    for (const [place, item] of items.entries()) {
      // The item is spread last, so it can replace the defaults, such as the quantity of 10.
      const row = { workspace_id: team.id, section_id, sort_order: place, quantity: 10, ...item };
      // Ids are kept by name across all shelves: of two items with one name only the later id
      // remains.
      [{ id: ids[item.name] }] = await dataOf(client.from('assets').insert(row).select('id'));
    }
  }
  return ids;
}

export const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });
export const row = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text }).first();
export const plain = (text: string) => text.replace(/\s+/g, ' ');
export const rowText = (page: Page, text: string) => async () => plain(await row(page, text).innerText());

/** The rows of a query whose `$1` is the team's id. */
export const stored = async ({ server }: Journeys, team: Team, query: string) =>
  (await server.database.query<Record<string, unknown>>(query, [team.id])).rows.map(Object.values);
export const balances = (journeys: Journeys, team: Team) => () =>
  stored(journeys, team, 'select name, quantity::float8 from public.assets where workspace_id = $1 order by name');

/** Fills the form of a movement, opened from the item's menu. */
export async function beginMovement(page: Page, item: string, type: string, fields: Record<string, string>) {
  await press(page, `Действия с позицией ${item}`);
  // This entry opens the form whatever the type; the radio button then sets the one asked for.
  await press(page, 'Приход');
  const form = dialog(page, 'Движение на складе');
  await form.getByRole('radio', { name: type }).check();
  for (const [label, text] of Object.entries(fields)) await form.getByLabel(label, { exact: true }).fill(text);
  return form;
}

export async function download(page: Page, button: string): Promise<Buffer> {
  // The wait starts before the press, or a quick download could be missed.
  const [file] = await Promise.all([page.waitForEvent('download'), press(page, button)]);
  return readFileSync(await file.path());
}

export async function pdfText(page: Page): Promise<string> {
  const input = await download(page, 'Скачать PDF');
  // Needs pdftotext on the machine. The two dashes stand for standard input and output.
  return plain(execFileSync('pdftotext', ['-raw', '-', '-'], { input }).toString());
}
