/*
 * Checks that a model's answer is reduced to plain text: JSON and code fences are peeled off, then
 * calls written into the text are cut out and returned as actions. Broken input has to keep its
 * readable text.
 */
import { expect, test } from 'vitest';
import { cpuTime } from '../testing/cpuTime.ts';
import { stripEmbeddedActions, unwrapAssistantText, unwrapReplyJson } from './replyText.ts';

// Nested JSON takes one pass per layer, and cut-off JSON, which cannot be parsed, is read up to
// where it stops.
test.each([
  ['Обычный ответ', 'Обычный ответ'],
  ['```json\n{"user_message": "Привет"}\n```', 'Привет'],
  ['{"reply": "{\\"user_message\\": \\"Внутри\\"}"}', 'Внутри'],
  ['{"user_message": "Первая\\nВторая \\"строка\\"", "actions": [', 'Первая\nВторая "строка"'],
  ['{"answer": "Час стоит 1400 ₽."}', 'Час стоит 1400 ₽.'],
  ['{"user_message": "Оборван', 'Оборван'],
  ['{"title": "Не ответ"}', '{"title": "Не ответ"}'],
])('%s', (reply, text) => expect(unwrapReplyJson(reply)).toBe(text));

test('a picture call leaves the text and becomes an action', () => {
  // The bracket inside the quotes must not end the argument list.
  const { text, actions } = stripEmbeddedActions('Рисую.\n\n\n\ngenerate_image (query="кот (рыжий)", mood="happy")');
  expect(text).toBe('Рисую.');
  expect(actions).toEqual([
    {
      type: 'GENERATE_IMAGE',
      payload: { query: 'кот (рыжий)', subject: '', mood: 'happy', image_url: '' },
      confidence: 'HIGH',
      requires_human_confirmation: false,
    },
  ]);
});

test('a document call without arguments has defaults, an unclosed one is text', () => {
  expect(stripEmbeddedActions('GENERATE_DOCUMENT()').actions[0].payload).toEqual({
    title: 'Документ',
    format: 'doc',
    content: '',
  });
  // The quote never closes, so the bracket after it counts as quoted and the call has no end.
  const unclosed = 'GENERATE_IMAGE(query="кот)';
  expect(stripEmbeddedActions(unclosed)).toEqual({ text: unclosed, actions: [] });
});

// Openings, quotes and escapes that never close would expose any rescanning from each start.
test.each(['GENERATE_IMAGE(', `GENERATE_IMAGE("'`, 'GENERATE_IMAGE(a="', 'a_', '\\"', ' \t'])(
  'a long answer made of %j is read in a moment',
  (piece) => {
    expect(cpuTime(() => unwrapAssistantText(piece.repeat(200_000 / piece.length)), 400)).toBeLessThan(400);
  },
);
