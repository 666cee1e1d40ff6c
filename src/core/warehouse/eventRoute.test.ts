/*
 * Checks that an unnamed source is filled in from the shelf of the moved card, found by id or by
 * an unshared name.
 */
import { expect, test } from 'vitest';
import { fillRouteFromSection, type RoutedEvent } from './eventRoute.ts';

const sections = ['Теплица', 'Сарай'].map((name) => ({ id: name, name }));
const pots = sections.map(({ id }) => ({ id: `pots ${id}`, name: 'Горшок', section_id: id }));

test('goods leave their own shelf, and of two cards of one name neither is guessed', () => {
  const sold: RoutedEvent = { event_type: 'issued', asset_name: 'Горшок', target_location: 'Клиент' };
  expect(fillRouteFromSection(sold, pots.slice(0, 1), sections).source_location).toBe('Теплица');
  // toBe demands the very same object: without a shelf the places stay unchanged, so no copy is
  // made.
  expect(fillRouteFromSection(sold, pots, sections)).toBe(sold);
  expect(fillRouteFromSection({ ...sold, asset_id: pots[1].id }, pots, sections).source_location).toBe('Сарай');
});
