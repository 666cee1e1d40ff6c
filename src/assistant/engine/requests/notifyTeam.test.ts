/*
 * Checks that a message asks to tell the team only when it really orders so, not when it declines
 * or merely mentions it.
 */
import { expect, test } from 'vitest';
import { isNotifyTeamRequest } from './notifyTeam.ts';

test.each([
  ['напиши в общий чат что пришли аккумуляторы', true],
  ['спиши 2 дрели и уведоми команду', true],
  ['не надо никому сообщать', false],
  ['сообщить команде', false],
  ['напиши отчёт. Команде привет', false],
  ['без уведомлений, отправь всем', false],
])('«%s» tells the team: %s', (text, tells) => expect(isNotifyTeamRequest(text)).toBe(tells));
