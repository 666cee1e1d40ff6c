/*
 * Checks the three tests for follow-up messages: a bare retry, a retry of a failed write, and a
 * search for the last file.
 */
import { expect, test } from 'vitest';
import { isRetryCommand, isRetryWriteRequest, isWhereIsFileQuestion } from './followUps.ts';

test.each([
  ['Ещё раз!', true],
  ['повтори действие', true],
  ['повтори последнюю выдачу', false],
])('«%s» is a bare retry: %s', (text, bare) => expect(isRetryCommand(text)).toBe(bare));

// A bare «повтори» counts only if the assistant spoke of writing before; «ещё раз про погоду»
// fails whatever came earlier.
test.each([
  ['повтори', 'Записываю на склад', true],
  ['повтори', 'Завтра дождь', false],
  ['ты не сохранила', ['Привет', 'Не получилось выполнить действие'], true],
  ['ещё раз про погоду', 'Создаю задачу', false],
])('«%s» after «%s» repeats a write: %s', (text, earlier, repeats) => {
  expect(isRetryWriteRequest(text, earlier)).toBe(repeats);
});

test.each([
  ['а где выписка?', true],
  ['куда делся', true],
  ['скинь сюда…', true],
  ['где лежат болты на складе', false],
  ['', false],
])('«%s» looks for the last file: %s', (text, looks) => expect(isWhereIsFileQuestion(text)).toBe(looks));
