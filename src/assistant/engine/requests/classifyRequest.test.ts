/*
 * Checks which kind and tool classifyRequest gives for typical Russian phrases, and that a
 * question for the user comes only with "clarify".
 */
import { expect, test } from 'vitest';
import { classifyRequest } from './classifyRequest.ts';

// «убыт 5 дрелей» counts as a stock move but has none of the known verbs, hence the question.
test.each([
  ['', 'talk'],
  ['Спасибо!', 'talk'],
  ['расскажи о погоде', 'talk'],
  ['кому выдали дрель?', 'talk'],
  ['удали все задачи', 'confirm task.delete'],
  ['создай раздел Крепёж и добавь 5 шт болтов', 'operate asset.create'],
  ['проведи то что выше', 'operate inventory.issue'],
  ['Спиши 2 дрели со склада на объект', 'confirm inventory.write_off'],
  ['Спиши дрель', 'confirm inventory.write_off'],
  ['Выдай дрель', 'operate inventory.issue'],
  ['перекинь дрель 3 шт из цеха в офис', 'operate inventory.transfer'],
  ['оприходуй кабель со склада', 'operate inventory.receive'],
  ['убыт 5 дрелей', 'clarify inventory.receive'],
  ['составь акт', 'operate report.generate'],
  ['создай задачу купить хлеб', 'operate task.create'],
])('«%s» is %s', (text, kind) => {
  const request = classifyRequest(text);
  // Kind and tool are joined into one string; filtering drops the missing tool, so small talk is
  // just "talk".
  expect([request.kind, request.tool].filter(Boolean).join(' ')).toBe(kind);
  expect(request.question).toBe(request.kind === 'clarify' ? 'Какую позицию провести?' : undefined);
});
