/*
 * Pins down how Russian names in any case, short forms and work areas lead to members of a team,
 * and how their states are shown. One small team, built once from the rows below, serves the tests
 * that resolve whole phrases; the others bring their own names or rows.
 */
import { expect, test } from 'vitest';
import { buildAssigneeCandidates, isNameOf, nameMatchKey, peopleCalled } from './assigneeMatching.ts';
import { acceptedAssignee, assignmentStatusGlyph, formatAssigneeStatuses } from './assigneeStates.ts';
import { resolveAssigneeNames } from './resolveNames.ts';

const names = new Map([
  ['o', 'Анна Лесная'],
  ['i', 'Иван Петров'],
  ['j', 'Иван Сидоров'],
]);
/**
 * «i» comes twice to show that the first row wins, and «p» is missing from `names`, so the invite
 * code has to serve as the name.
 */
const members = [
  { user_id: 'i', uchastok: 'Цех №2' },
  { user_id: 'j', uchastok: 'Выезд' },
  { user_id: 'i' },
  { user_id: 'p', invite_code: 'Пётр', uchastok: 'в работе' },
];
const team = buildAssigneeCandidates('o', members, names, 'team');

test('a team offers its owner and each member once, a personal space nobody', () => {
  expect(team.map(({ id }) => id)).toEqual(['o', 'i', 'j', 'p']);
  expect(buildAssigneeCandidates('o', members, names, 'personal')).toEqual([]);
});

// Both Ivans fit «Ване», so nobody is chosen and both are offered. In «Анна, Иван» the doubt about
// the second part also drops Анна, who was already found.
test.each([
  ['Анне и Петру', { ids: ['o', 'p'] }],
  ['Петрову Ивану', { ids: ['i'] }],
  ['цех', { ids: ['i', 'p'] }],
  ['не в работе', { ids: ['j'] }],
  ['Ане и Петьке', { ids: ['o', 'p'] }],
  ['Ване', { ids: [], ask: expect.stringMatching(/^Уточните/), choices: team.slice(1, 3) }],
  ['Анна, Иван', { ids: [], ask: 'Уточните, кого назначить: Петров И., Сидоров И.', choices: team.slice(1, 3) }],
  ['Анна, Ольга', { ids: [], ask: 'Не нашла «Ольга» среди участников. Кого назначить?' }],
  [' ', { ids: [] }],
])('«%s»', (text, result) => expect(resolveAssigneeNames(text, team)).toEqual(result));

// «Иванычу» loses its «у» and becomes «иванич»; «Иванович» loses «ов» and gives the same key.
test.each([
  ['Максику', 'Максим Рощин'],
  ['Димон', 'Дмитрий Лукин'],
  ['Андрюхе', 'Андрей Зимин'],
  ['Машей', 'Мария Белова'],
  ['Иванычу', 'Пётр Иванович Ким'],
  ['дёминой', 'Елена Дёмина'],
])('«%s» is %s', (said, name) => expect(isNameOf(said, name)).toBe(true));

// «валик» has a small letter, so its ending is not taken off as a fond one. «Марина» has the key
// «марин», which differs from «мари» of «Мария».
test.each([
  ['надо', 'Надежда Ким'],
  ['полку', 'Полина Ким'],
  ['свет', 'Светлана Ким'],
  ['валик', 'Валентин Ким'],
  ['Марина', 'Мария Ким'],
])('«%s» is not %s', (said, name) => expect(isNameOf(said, name)).toBe(false));

test('who bears a name comes before those for whom it is short', () => {
  const people = ['Елена Ким', 'Алёна Крот'];
  const called = (said: string) => peopleCalled(said, people, (name) => name);
  expect([called('Алёне'), called('Лене')]).toEqual([['Алёна Крот'], people]);
});

// «Дятловой» and «Дятлову» share the key «дятлов»; only the first has an ending that narrows the
// match to the woman.
test('of a couple with one surname, its ending tells who is meant', () => {
  const people = ['Роман Дятлов', 'Раиса Дятлова'];
  const called = (said: string) => peopleCalled(said, people, (name) => name);
  expect([called('Дятловой'), called('Дятлову')]).toEqual([['Раиса Дятлова'], people]);
});

// The owner's row has no list of tabs, and a missing list does not mark anybody.
test('it is known who could not see a task that they are given', () => {
  const rows = [
    { user_id: 'i', visible_tabs: ['resources'] },
    { user_id: 'j', visible_tabs: ['tasks'] },
  ];
  const marked = buildAssigneeCandidates('o', rows, names, 'team').filter(({ seesNoTasks }) => seesNoTasks);
  expect(marked.map(({ id }) => id)).toEqual(['i']);
});

// Two people have no name in the map and get the general word; the third is only counted.
test('names and answers are shown in one line', () => {
  const states = ['o', 'p', 'i'].map(acceptedAssignee);
  expect(formatAssigneeStatuses(states, new Map([['p', 'Пётр']]))).toBe('Участник (в работе), Пётр (в работе) +1');
  expect(assignmentStatusGlyph('declined', 'done')).toBe('✓');
});

// The keys of both forms are compared, since a key need not be a word: «Павлу» and «Павел» both
// give «павл».
test.each([
  ['Ирине', 'Ирина'],
  ['Сергею', 'Сергей'],
  ['Дмитрия', 'Дмитрий'],
  ['Павлу', 'Павел'],
  ['Орловой', 'Орлова'],
  ['Белой', 'Белая'],
  ['Аглае', 'Аглая'],
  ['Чайковскому', 'Чайковский'],
])('%s is %s', (declined, name) => expect(nameMatchKey(declined)).toBe(nameMatchKey(name)));
