/*
 * Checks that takeWrittenCalls finds tool calls in the many notations a model may use, gives back
 * the text without them, and stays quick on long broken input.
 */
import { expect, test } from 'vitest';
import { cpuTime } from '../testing/cpuTime.ts';
import { takeWrittenCalls } from './writtenCalls.ts';

/**
 * Ignores case and knows just two names, so other words with underscores count as plain text.
 */
const isTool = (name: string) => ['CREATE_TASK_DRAFT', 'UPDATE_TASK_DRAFT'].includes(name.toUpperCase());
/**
 * The call that most rows expect; the quotes «» in its title must come through untouched.
 */
const task = { type: 'CREATE_TASK_DRAFT', given: { title: 'Купить «соль»' } };

// Each row holds the reply, the calls expected and the text left for the person. The last two rows
// contain no call: a tool merely mentioned, and JSON without a tool name, must leave the text as
// it was.
test.each([
  ['<tool_call>{"name":"CREATE_TASK_DRAFT","arguments":{"title":"Купить «соль»"}}</tool_call>', [task], ''],
  ['<tool_call>\n{"name":"CREATE_TASK_DRAFT","arguments":{"title":"Купить «соль»"}\n</tool_call>', [task], ''],
  ['Конечно!\n```json\n{"name":"CREATE_TASK_DRAFT","parameters":{"title":"Купить «соль»"}}\n```', [task], 'Конечно!'],
  ['[TOOL_CALLS][{"name":"CREATE_TASK_DRAFT","arguments":"{\\"title\\":\\"Купить «соль»\\"}"}]', [task], ''],
  ['<function=CREATE_TASK_DRAFT><parameter=title>Купить «соль»</parameter></function>', [task], ''],
  [
    '<tool_call>CREATE_TASK_DRAFT\n<arg_key>title</arg_key>\n<arg_value>Купить «соль»</arg_value>\n</tool_call>',
    [task],
    '',
  ],
  ["{'tool': 'CREATE_TASK_DRAFT', 'args': {'title': 'Купить «соль»',}}", [task], ''],
  ['Ставлю. CREATE_TASK_DRAFT(title="Купить «соль»")', [task], 'Ставлю.'],
  [
    '{"user_message":"Ставлю.","proposed_actions":[{"type":"CREATE_TASK_DRAFT","payload":{"title":"Купить «соль»"}}]}',
    [task],
    'Ставлю.',
  ],
  [
    "UPDATE_TASK_DRAFT(id='т1', estimated_hours=2)",
    [{ type: 'UPDATE_TASK_DRAFT', given: { id: 'т1', estimated_hours: '2' } }],
    '',
  ],
  ['{"action": "CREATE_TASK_DRAFT", "action_input": {"title": "Купить «соль»"}}', [task], ''],
  ['Action: CREATE_TASK_DRAFT\nAction Input: {"title": "Купить «соль»"}', [task], ''],
  ['Ставлю.\n**CREATE_TASK_DRAFT**\nParameters:\n- title: "Купить «соль»"\n\nГотово!', [task], 'Ставлю.\n\nГотово!'],
  ['CREATE_TASK_DRAFT: title="Купить «соль»"', [task], ''],
  ['Для этого есть CREATE_TASK_DRAFT.', [], 'Для этого есть CREATE_TASK_DRAFT.'],
  ['В смете {черновик} стоит {"name":"Доска"}.', [], 'В смете {черновик} стоит {"name":"Доска"}.'],
])('%s', (written, calls, text) => expect(takeWrittenCalls(written, isTool)).toEqual({ calls, text }));

// Mostly openings that are never closed and bare names: a reader that scanned the rest again at
// each of them would take quadratic time.
test.each([
  '{',
  '{"a":',
  '<function=CREATE_TASK_DRAFT>',
  "{'a\\\\",
  'CREATE_TASK_DRAFT(',
  'CREATE_TASK_DRAFT(a="',
  '```json {',
  'CREATE_TASK_DRAFT ',
  'CREATE_TASK_DRAFT\n{}',
  'CREATE_TASK_DRAFT\na: ',
  '[,',
])('a long answer made of %j is read in a moment', (piece) => {
  // The fraction of the count is dropped by repeat: a piece of 9 characters is repeated 22222
  // times, which makes 199998.
  expect(cpuTime(() => takeWrittenCalls(piece.repeat(200_000 / piece.length), isTool), 400)).toBeLessThan(400);
});
