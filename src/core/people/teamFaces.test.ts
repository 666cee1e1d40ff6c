/*
 * Pins the Russian count forms, where 11 and 112 take the last form though 21 takes the first, and
 * the online line for one, two, three and no people online.
 */
import { expect, test } from 'vitest';
import { formatMemberCount, teamOnlineLine } from './teamFaces.ts';

test.each([
  [1, '1 участник'],
  [3, '3 участника'],
  [11, '11 участников'],
  [21, '21 участник'],
  [112, '112 участников'],
  [-1, '0 участников'],
])('%d: %s', (count, text) => expect(formatMemberCount(count)).toBe(text));

/**
 * Ids are array positions as strings: '1' is Борис.
 */
const people = ['Анна Лесная', 'Борис Речной', 'Вера'].map((name, index) => ({ id: String(index), name }));

test.each([
  [['1'], 'Борис в сети'],
  [['0', '2'], 'Анна и Вера в сети'],
  [['0', '1', '2'], '3 в сети'],
  [[], '3 человек'],
])('With %j online: %s', (online, line) => expect(teamOnlineLine(people, (id) => online.includes(id))).toBe(line));
