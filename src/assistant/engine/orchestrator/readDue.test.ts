import { expect, test } from 'vitest';
import { readDue } from './readDue.ts';

const SUNDAY = { timeZone: 'Europe/Moscow', now: new Date('2026-12-27T15:00:00Z') };

test.each([
  ['пятница', '', '2027-01-01'],
  ['tomorrow at 9:00', '', '2026-12-28T06:00:00.000Z'],
  ['2026-12-28T18:00', '', '2026-12-28T15:00:00.000Z'],
  ['2026-12-28T00:00:00+03:00', '', '2026-12-28'],
  ['как-нибудь', '', null],
  ['next Tuesday', 'Афиши нужны ко вторнику', '2026-12-29'],
  // Small models count weekdays badly, live in the year of their training and take our hours for Greenwich's.
  ['2027-01-01', 'Меню нужно к четвергу', '2026-12-31'],
  ['2024-01-08', 'Ранец к 8 января', '2027-01-08'],
  ['2026-12-28T10:00:00Z', 'Завтра в десять принять машину', '2026-12-28T07:00:00.000Z'],
  ['2026-12-28T07:00', 'Собрание завтра на семь вечера', '2026-12-28T16:00:00.000Z'],
  // Who names a day may mean another one.
  ['2026-12-31', 'Сдача в пятницу, подготовь за день до неё', '2026-12-31'],
  ['2027-01-04', 'В понедельник проверить проводку', '2027-01-04'],
])('«%s» for «%s» is %s', (given, said, due) => expect(readDue(given, said, SUNDAY)).toBe(due));
