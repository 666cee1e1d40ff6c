/*
 * Runs every form in the shared table of movement words through the parser and the two recognisers
 * that must agree with it. The type in the table is the expected answer, so a new row is tested
 * without any change here. The last test covers the opposite risk, a movement taken for a report.
 */
import { expect, test } from 'vitest';
import { MOVEMENT_WORDS } from '../../../../core/warehouse/movementTable.ts';
import { movementNamed } from '../../../../core/warehouse/movementWords.ts';
import { tellsMovement } from '../../../../reports/requests/movementRequests.ts';
import { isStockMoveCommand } from '../../requests/stockMove.ts';
import { SHOP } from '../../testing/shop.ts';
import { parseLocalIntent } from '../parseLocalIntent.ts';

/**
 * Forms that a row lacks are skipped, and so is «приход», which may also mean money.
 */
const orders = MOVEMENT_WORDS.flatMap(({ type, order, infinitive, noun }) =>
  [order, infinitive, noun].flatMap((word) => (word && word !== 'приход' ? [[word, type] as const] : [])),
);

/**
 * Each type gets a complete route, since a question in reply would book nothing.
 */
const PLACES = {
  received: 'с базы на склад',
  issued: 'со склада на объект',
  transferred: 'со склада на объект',
  written_off: 'со склада, брак',
};

/** Whoever adds a word to the table need look nowhere else. */
test.each(orders)('«%s 2 дрели» is booked as %s', (word, type) => {
  const text = `${word} 2 дрели ${PLACES[type]}`;
  // An order that is not understood gives undefined, so it fails the comparison as well.
  const booked = parseLocalIntent(text, SHOP)?.actions.map(({ payload }) => payload.event_type);
  expect(booked).toEqual([type]);
  expect(movementNamed(text)).toBe(type);
  expect(isStockMoveCommand(text)).toBe(true);
});

test('Whoever orders or tells a movement asks for no report', () => {
  for (const { order } of MOVEMENT_WORDS) if (order) expect(tellsMovement(`${order} 2 дрели`), order).toBe(true);
  expect(tellsMovement('Две дрели и кабель отдали Вере, по ведомости')).toBe(true);
  expect(tellsMovement('3 дня продаж в excel')).toBe(false);
});
