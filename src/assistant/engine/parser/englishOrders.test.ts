/*
 * Checks that an English order, turned into Russian by orderInRussian and then read by
 * parseLocalIntent, gives the expected task. The first two tables go through both steps by way of
 * payloadOf and look at the title with either the due moment or the repeat rule. The last table
 * looks at the Russian wording alone. The date expectations all count from one fixed moment, so
 * moving it means working them out again.
 */
import { expect, test, vi } from 'vitest';
import { orderInRussian } from '../../../core/i18n/englishOrder.ts';
import { SHOP } from '../testing/shop.ts';
import { parseLocalIntent } from './parseLocalIntent.ts';

/** A Wednesday. */
const now = new Date(2026, 11, 30, 9, 0);
// Code that asks for the current date itself, rather than taking the now passed in, sees the same
// day.
vi.setSystemTime(now);

/**
 * Gives the payload of the first action only, or undefined when the reply is missing or has no
 * action.
 */
function payloadOf(order: string) {
  const reply = parseLocalIntent(orderInRussian(order)!, { ...SHOP, now, timeZone: undefined });
  return reply?.actions?.[0]?.payload as Record<string, unknown> | undefined;
}

// From Wednesday 30 December, Friday is already 1.1, and "next Thursday" is 7.1, not tomorrow's
// 31.12. "In two months" ends on 28.2, as February has no 30th. A day without an hour falls due at
// 18:00. Rows with null keep their date-like words in the title and get no due date.
test.each([
  ['buy groceries tomorrow', 'Buy groceries', '31.12 18:00'],
  ['call the bank tomorrow at 10', 'Call the bank', '31.12 10:00'],
  ['send the report by Friday 5pm', 'Send the report', '1.1 17:00'],
  ['tomorrow morning call the plumber', 'Call the plumber', '31.12 09:00'],
  ['order flour next Monday at 9:30', 'Order flour', '4.1 09:30'],
  ['pay the rent on January 5th, 2027', 'Pay the rent', '5.1 18:00'],
  ['water the plants in two days', 'Water the plants', '1.1 18:00'],
  ['meet Bob at 3 p.m. on Sunday about the loan', 'Meet Bob about the loan', '3.1 15:00'],
  ['book a table for Friday at 7:30pm', 'Book a table', '1.1 19:30'],
  ['book a table for two tomorrow night', 'Book a table for two', '31.12 18:00'],
  ['send the invoice no later than Monday', 'Send the invoice', '4.1 18:00'],
  ['call the bank, deadline tomorrow at 10', 'Call the bank', '31.12 10:00'],
  ['pay the rent by the 5th', 'Pay the rent', '5.1 18:00'],
  ['renew the insurance by 3/15', 'Renew the insurance', '15.3 18:00'],
  ['renew the insurance on 2027-03-15', 'Renew the insurance', '15.3 18:00'],
  ['send the report by the end of the week', 'Send the report', '3.1 18:00'],
  ['wash the car next weekend', 'Wash the car', '10.1 18:00'],
  ['pay the rent by the end of next month', 'Pay the rent', '31.1 18:00'],
  ['water the plants on Monday and Thursday', 'Water the plants on Monday and Thursday', null],
  ['plan the weekend before the weekend', 'Plan the weekend', '1.1 18:00'],
  ['call Bob next Thursday', 'Call Bob', '7.1 18:00'],
  ['call Bob at 5 today', 'Call Bob', '30.12 17:00'],
  ['pay next month’s rent this week', 'Pay next month’s rent', '3.1 18:00'],
  ['service the boiler in two months', 'Service the boiler', '28.2 18:00'],
  ['cut 3/4 of the pipes on the 5th floor', 'Cut 3/4 of the pipes on the 5th floor', null],
  ['write a menu for every day', 'Write a menu for every day', null],
  ['prepare tomorrow’s meeting', 'Prepare tomorrow’s meeting', null],
  ['watch Friday Night Lights at 10 Baker Street', 'Watch Friday Night Lights at 10 Baker Street', null],
])('Create a task: %s', (order, title, due) => {
  const task = payloadOf(`Create a task: ${order}`);
  const moment = task?.due_date ? new Date(String(task.due_date)) : null;
  // Local time, as now is built in local time too: "17:00:00 GMT…" is cut to "17:00".
  const time = moment?.toTimeString().slice(0, 5);
  expect([task?.title, moment && `${moment.getDate()}.${moment.getMonth() + 1} ${time}`]).toEqual([title, due]);
});

// A yearly repeat is expressed as 12 months, and "every other day" as a daily rule with interval
// 2.
test.each([
  ['clean the office every Monday at 9', 'Clean the office', 'weekly', 1],
  ['water the plants every other day', 'Water the plants', 'daily', 2],
  ['pay the rent every month', 'Pay the rent', 'monthly', 1],
  ['close the books every December 31', 'Close the books', 'monthly', 12],
])('Create a task: %s', (order, title, frequency, interval) => {
  expect(payloadOf(`Create a task: ${order}`)).toMatchObject({ title, repeat_rule: { frequency, interval } });
});

// The thousands comma goes, so 1,200.50 becomes 1200.50, while names of goods and reasons stay in
// English. Text that is no known order gives undefined.
test.each([
  ['Write off from stock: 1,200.50 kg of sand, reason: wet', 'Списать со склада: 1200.50 кг sand, причина: wet'],
  ['Write off from stock: 3 boxes of screws', 'Списать со склада: 3 коробок screws'],
  ['Tomorrow at 10', 'завтра в 10'],
  ['the last one', 'последнюю'],
  ['Hello there', undefined],
])('%s', (english, russian) => expect(orderInRussian(english)).toBe(russian));
