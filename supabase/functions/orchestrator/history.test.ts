/*
 * Checks that waitingCards still finds a card after two consents in words, each answered with a
 * reminder.
 */
import { expect, test } from 'vitest';
import { USE_THE_CARD } from '../../../src/assistant/engine/parser/conversation.ts';
import { waitingCards } from './history.ts';

test('a card waits on, however often it is agreed to in words', () => {
  const card = { type: 'CREATE_INVENTORY_EVENT_DRAFT', payload: { quantity_change: 15 }, status: 'pending' };
  // Carries no results, so it adds no action: of three assistant messages only the first yields a
  // card.
  const reminder = { role: 'assistant', content: USE_THE_CARD } as const;
  const history = [
    { role: 'user', content: 'приехала сенча, 15 кило' },
    { role: 'assistant', content: `Проверьте детали.\nРезультаты действий: ${JSON.stringify([card])}` },
    { role: 'user', content: 'да' },
    reminder,
    { role: 'user', content: 'подтверждаю' },
    reminder,
  ] as const;
  // An array must also match in length here, so a card counted twice would fail.
  expect(waitingCards(history)).toMatchObject([{ payload: card.payload }]);
});
