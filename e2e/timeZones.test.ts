/*
 * Follows a deadline from the assistant's chat to the task list and the date picker, in browsers
 * whose clock may differ from Moscow's. Each test gathers its own team over the shared journeys
 * and opens pages with an explicit time zone. The first speaks on one member's page and reads on
 * another's, so the hour has to survive saving; the second inserts dates directly and reads them
 * on the screen and in the chat.
 */
import { expect, test } from 'vitest';
import { dataOf } from '../supabase/tests/people.ts';
import { assistantOf } from './assistant.ts';
import { startJourneys } from './journey.ts';
import { button, press } from './screen.ts';
import { gatherTeam, openWork } from './team.ts';

const journeys = await startJourneys();

// Each row gives the zone, the hour said there and the same moment in Moscow: Vladivostok is seven
// hours ahead, so 10:00 becomes 03:00. Null means that the hour said is already Moscow's.
test.each([
  // Midnight by UTC and midnight in Moscow are hours like others.
  ['Asia/Vladivostok', '10:00', '03:00'],
  ['Asia/Kamchatka', '09:00', '00:00'],
  ['Asia/Yekaterinburg', '09:30', '07:30'],
  ['Europe/Moscow', '03:00', null],
])('in %s a deadline is kept at the hour that was said, %s, and names its clock', async (timezoneId, said, moscow) => {
  const team = await gatherTeam(journeys, { canEdit: true });
  const page = await journeys.open({ user: team.anna, workspaceId: team.id, timezoneId });
  const { say, card } = assistantOf(page);
  await say(`Создай задачу: позвонить в банк завтра в ${said}`);
  const due = card('Позвонить в банк').getByText(/^Срок: /);
  expect(await due.innerText()).toMatch(moscow ? `${moscow} МСК (у вас ${said})` : new RegExp(` ${said}$`));

  const list = await openWork(journeys, team, team.petr, { timezoneId });
  const row = list.getByRole('listitem').filter({ hasText: 'Позвонить в банк' });
  await row.getByText(moscow ? `${moscow} МСК` : said).waitFor();
  await press(list, 'Новая задача');
  await button(list, /^Выбрать срок/).click();
  // A locator is looked up afresh at each wait, so this one serves both dates picked below.
  const evening = list.getByRole('dialog').getByText(moscow ? 'у вас 18:00' : '18:00 (МСК)');
  await press(list, 'Завтра');
  await evening.waitFor();
  await press(list, 'Очистить');
  await button(list, /^Выбрать срок/).click();
  await press(list, 'Следующий месяц');
  await button(list, /^15 /).click();
  await evening.waitFor();
});

test('in New York a task for the whole of today is not late, on the screen or in the chat', async () => {
  const team = await gatherTeam(journeys, { canEdit: true });
  const timezoneId = 'America/New_York';
  // Index 0 goes back 86,400,000 ms, one day, and index 1 stays at now. The Swedish locale writes
  // year-month-day, and the day is New York's, not that of the machine running the test.
  const tasks = ['Вчерашняя', 'Сегодняшняя'].map((title, at) => ({
    workspace_id: team.id,
    title,
    due_date: new Date(Date.now() - (1 - at) * 86_400_000).toLocaleDateString('sv', { timeZone: timezoneId }),
  }));
  await dataOf(team.anna.client.from('tasks').insert(tasks).select('id'));
  const page = await journeys.open({ user: team.anna, workspaceId: team.id, timezoneId });
  await page.getByText('одна просрочена').waitFor();
  const { say } = assistantOf(page);
  await say('Что просрочено?');
  await page.getByText('Всего: 1.').waitFor();
  await page.getByText(/^• Вчерашняя/).waitFor();
});
