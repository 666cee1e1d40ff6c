import { specOf } from '../../../src/assistant/engine/actions/table/actions.ts';
import type { FieldSchema } from '../../../src/assistant/engine/orchestrator/fieldSchema.ts';
import type { Fault } from '../../../src/assistant/engine/orchestrator/readCall.ts';
import type { ModelAnswer, ModelMessage } from './askModel.ts';
import { callMessages } from './history.ts';
import { kindsOf, type RecordNumbers } from './recordNumbers.ts';
import type { WorkspaceRecords } from './records.ts';

/** These calls need ids that the history has not used. */
const SECOND_ROUND = 999;

export const toolAnswers = ({ text, calls }: ModelAnswer, answers: readonly string[]): ModelMessage[] =>
  callMessages(text, calls, answers, SECOND_ROUND);

/** Of a longer message the beginning shows what it was about. */
const QUOTED = 300;

/**
 * What was wrong with an answer, in words that a small model can follow: what the user said, which call and field don't
 * fit, the numbers of the records that may be meant, and what such a call looks like.
 */
export function complaint(
  answer: ModelAnswer,
  faults: readonly Fault[],
  said: string,
  numbers: RecordNumbers,
  records: WorkspaceRecords,
): ModelMessage[] {
  const reply = [
    'Не принято, ничего не выполнено.',
    said && `Человек написал: «${said.slice(0, QUOTED)}»`,
    ...new Set(faults.map(({ told }) => `- ${withNumbers(told, numbers, records)}`)),
    ...new Set(faults.flatMap(({ told }) => told.match(TOOL) ?? []).flatMap((type) => exampleOf(type) ?? [])),
    'Исправь это и повтори все нужные вызовы. Если всё верно, повтори их как есть: человек подтвердит. Если чего-то не хватает, задай ему один вопрос.',
  ]
    .filter(Boolean)
    .join('\n');
  if (answer.calls.length > 0) return toolAnswers(answer, [reply, ...answer.calls.slice(1).map(() => 'Не выполнено.')]);
  return [
    { role: 'assistant', content: answer.text },
    { role: 'user', content: reply },
  ];
}

const TOOL = /\b[A-Z]{3,20}(?:_[A-Z]{2,20}){1,4}\b/g;
const ANY_ID = /[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}/gi;

/** The records that a fault names go by the numbers that the model knows them by. */
const withNumbers = (told: string, numbers: RecordNumbers, records: WorkspaceRecords): string =>
  told.replace(ANY_ID, (id) => numbers.numberOf(kindsOf(records).get(id) ?? 'tasks', id));

/** «Вызов выглядит так: UPDATE_TASK_DRAFT {"id": "номер записи", …}» */
function exampleOf(type: string): string | undefined {
  const { needs = [], fields = {} } = specOf(type)?.schema ?? {};
  const needed = needs.map(([field]) => `"${field}": ${placeholder(field, fields[field])}`);
  return needed.length > 0 ? `Вызов выглядит так: ${type} {${needed.join(', ')}, …}` : undefined;
}

function placeholder(field: string, { type, enum: codes }: FieldSchema): string {
  if (codes) return `"${codes.join('|')}"`;
  if (type === 'number') return 'число';
  return type === 'array' ? '[…]' : /(?:^|_)id$/.test(field) ? '"номер записи"' : '"…"';
}
