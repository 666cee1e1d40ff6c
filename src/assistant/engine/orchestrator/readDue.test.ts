import { expect, test } from 'vitest';
import { readDue } from './readDue.ts';

const SUNDAY = { timeZone: 'Europe/Moscow', now: new Date('2026-12-27T15:00:00Z') };

test.each([
  ['пятница', '2027-01-01'],
  ['tomorrow at 9:00', '2026-12-28T06:00:00.000Z'],
  ['завтра в семь вечера', '2026-12-28T16:00:00.000Z'],
  ['2026-12-28T18:00', '2026-12-28T15:00:00.000Z'],
  ['2026-12-28T18:00:00Z', '2026-12-28T18:00:00.000Z'],
  ['2026-12-28T00:00:00+03:00', '2026-12-28'],
  ['как-нибудь', null],
])('«%s» is %s', (given, due) => expect(readDue(given, SUNDAY)).toBe(due));
