/*
 * Checks how the people and the access rights in a model's action are corrected by the words of
 * the message. Each table row pairs a Russian message with the payload as the model sent it and
 * the payload that should come out. Rows about tasks go through one helper with a fixed team,
 * while rows about access call their own function, which may split one action into several. The
 * rows lean on the shared people, task and members, so a change to those can shift many
 * expectations at once.
 */
import { expect, test } from 'vitest';
import { accessAsSaid } from './accessAsSaid.ts';
import { peopleAsSaid } from './peopleAsSaid.ts';
import { peopleGiven } from './peopleNamed.ts';

/**
 * Some rows need these very names: «роман» is also a novel, as in «дочитать роман», and «лосю» is
 * found by the surname alone.
 */
const people = ['Вера Сомова', 'Роман Ким', 'Анна Белая', 'Сергей Лось'];
/**
 * Вера has the oven already, so each edit of it starts with somebody present who may stay, be
 * joined or leave.
 */
const tasks = [{ id: 'oven', title: 'Почистить печь', status: 'todo', assignee_name: 'Вера Сомова' }];

/**
 * The message is its own history here, as heard equals text. With isOnlyCall false the rows of
 * names, the people beside the task and the single heir would not be looked for, and many
 * corrections below would not happen.
 */
const meant = (text: string, type: string, payload: Record<string, unknown>) =>
  peopleAsSaid(
    { type, payload },
    { text, heard: text, people, speaker: 'Анна Белая', members: [], tasks, isOnlyCall: true },
  ).payload;

const NEW = 'CREATE_TASK_DRAFT';
const EDIT = 'UPDATE_TASK_DRAFT';
const GIVE = 'UPDATE_TASK_ASSIGNEES';
/**
 * The marks of a guess that the person has to confirm. The wording of the hint is left open, but
 * toEqual refuses extra keys, so a row without these marks also demands that nothing be asked.
 */
const asked = { _to_confirm: true, _hint: expect.any(String) };

// A name from the model that the words do not support is kept and marked, as Роман is in «Надо
// вымыть зал». A refusal, «только роме не давай», drops the field and asks. In «мне и роме» the
// model gave one of two, so the whole row of names is put in. A reminder that gives the work to
// nobody goes to the speaker with no question.
test.each<[text: string, given: string | undefined, assignee: Record<string, unknown>]>([
  ['Серому вымыть зал', 'Сергей Лось', { assignee_name: 'Сергей Лось' }],
  ['Сергию вымыть зал', 'Сергей Лось', { assignee_name: 'Сергей Лось' }],
  ['Пусть Рыжий вымоет зал', 'Роман Ким', { assignee_name: 'Роман Ким' }],
  ['напомни мне вымыть зал', undefined, { assignee_name: 'Анна Белая' }],
  ['Надо вымыть зал', 'Роман Ким', { assignee_name: 'Роман Ким', ...asked }],
  ['ромке вымыть зал', 'Анна Белая', { assignee_name: 'Роман Ким', ...asked }],
  ['лосю вымыть зал', undefined, { assignee_name: 'Сергей Лось', ...asked }],
  ['вымыть зал', undefined, {}],
  ['мне и роме вымыть зал', 'Роман Ким', { assignee_name: 'Анна Белая, Роман Ким', ...asked }],
  ['Зал Роману, Вере некогда', 'Вера Сомова, Роман Ким', { assignee_name: 'Роман Ким', ...asked }],
  ['вымыть зал на Ленина, займётся роман', 'Роман Ким', { assignee_name: 'Роман Ким' }],
  ['вымыть зал, только роме не давай', 'Роман Ким', asked],
  ['напомни завтра вымыть зал, роман кухню закончил', 'Роман Ким', { assignee_name: 'Анна Белая' }],
  ['Веры завтра не будет, зал Роману', 'Вера Сомова, Роман Ким', { assignee_name: 'Роман Ким', ...asked }],
])('a new task of «%s», given to %s', (text, assignee_name, assignee) => {
  // Spreading undefined adds nothing, so rows without a given name send no assignee_name at all
  // and take the branch for an empty list.
  const title = 'Вымыть зал';
  expect(meant(text, NEW, { title, ...(assignee_name && { assignee_name }) })).toEqual({ title, ...assignee });
});

// A name inside the title is part of the work. In «Купить Вере цветы» Вера is the only one given
// and is heard once, so the list of assignees becomes empty and is joined to '', which is why the
// field is expected blank and not absent. In «Напомни Роме забрать ключи у Веры» she is passed
// over as well, and Роман is left as the only heir.
test.each<[text: string, title: string, given: string, assignee: Record<string, unknown>]>([
  [
    'Напомни Роме забрать ключи у Веры',
    'Забрать ключи у Веры',
    'Вера Сомова',
    { assignee_name: 'Роман Ким', ...asked },
  ],
  ['Поставь задачу купить Вере цветы', 'Купить Вере цветы', 'Вера Сомова', { assignee_name: '' }],
  ['Роману купить печенье, я не успеваю', 'Купить печенье', 'Анна Белая', { assignee_name: 'Роман Ким', ...asked }],
  [
    'Сергею и Роману дочитать роман',
    'Дочитать роман',
    'Сергей Лось, Роман Ким',
    { assignee_name: 'Сергей Лось, Роман Ким' },
  ],
  [
    'Встреча с банком, идём мы с Романом',
    'Встреча с банком',
    'Анна Белая, Роман Ким',
    { assignee_name: 'Анна Белая, Роман Ким' },
  ],
  ['напомни мне запечь утку, Вера придёт', 'Запечь утку', 'Вера Сомова', { assignee_name: 'Анна Белая' }],
])('whoever is only spoken of in «%s» gets no task', (text, title, assignee_name, assignee) =>
  expect(meant(text, NEW, { title, assignee_name })).toEqual({ title, ...assignee }),
);

const edit = (assignee_name: string) => ({ id: 'oven', assignee_name });
/**
 * The mode is left out when not passed, so a row can show that «replace» is filled in.
 */
const give = (assignee_names: string, mode?: string) => ({ id: 'oven', assignee_names, ...(mode && { mode }) });
/**
 * Names are compared as one string, so their order counts: who has the task already stands before
 * who joins.
 */
const both = 'Вера Сомова, Роман Ким';

// Words such as «добавь», «вторым» and «в помощь» keep Вера beside Роман, while a bare «Печь
// Роману» replaces her. In «Печь на завтра» the blank assignee is dropped, because nobody was
// spoken of and the due date changes anyway. «Печь срочно» loses «Вера» likewise, as she only
// repeats who does it now. «Печь вместо Веры Роман» is sent wrong in two ways, with both names and
// as a removal, and both must end as a replacement by Роман.
test.each<[text: string, type: string, payload: Record<string, unknown>, expected: Record<string, unknown>]>([
  ['К печи подключи Романа', EDIT, edit('Роман Ким'), edit(both)],
  ['Добавь Романа к печи, Вера одна не успеет', EDIT, edit('Роман Ким'), edit(both)],
  ['На печь вторым Романа', EDIT, edit('Роман Ким'), edit(both)],
  ['роман пусть тоже печь чистит', EDIT, edit('Роман Ким'), edit(both)],
  ['Пусть Вере с печью Роман поможет', EDIT, edit('Роман Ким'), edit(both)],
  ['дай Вере в помощь Романа, печь чистить', EDIT, edit('Роман Ким'), edit(both)],
  ['Печь тоже Роману', EDIT, edit('Роман Ким'), edit('Роман Ким')],
  ['Вера с Романом поменялись, печь теперь на Романе', EDIT, edit('Роман Ким'), edit('Роман Ким')],
  ['Печь Роману', EDIT, edit('Роман Ким'), edit('Роман Ким')],
  ['Печь отдай Роману, Веру сними', EDIT, edit('Роман Ким'), edit('Роман Ким')],
  ['Печь на завтра', EDIT, { ...edit(''), due_date: '2026-12-29' }, { id: 'oven', due_date: '2026-12-29' }],
  ['Печь почистит Роман, и в описание добавь: без соды', EDIT, edit('Роман Ким'), edit('Роман Ким')],
  ['Печь поручи Роману, у Сергея отпуск', EDIT, edit('Роман Ким'), edit('Роман Ким')],
  ['Печь срочно', EDIT, { ...edit('Вера'), priority: 'high' }, { id: 'oven', priority: 'high' }],
  ['Вера заболела, печь на Романа', GIVE, give('Роман Ким'), give('Роман Ким', 'replace')],
  [
    'печь у веры забери, сама почищу',
    GIVE,
    give('Вера Сомова', 'remove'),
    { ...give('Анна Белая', 'replace'), ...asked },
  ],
  ['печь забери у веры, пусть рома', GIVE, give('Роман Ким', 'add'), { ...give('Роман Ким', 'replace'), ...asked }],
  ['Печь делает Роман, Вера в отпуске', GIVE, give('Роман Ким', 'replace'), give('Роман Ким', 'replace')],
  ['Печь вместо Веры Роман', GIVE, give(both, 'replace'), give('Роман Ким', 'replace')],
  ['Печь вместо Веры Роман', GIVE, give('Вера Сомова', 'remove'), give('Роман Ким', 'replace')],
  [
    'Вера уехала, печь почистит Роман',
    GIVE,
    give('Вера Сомова', 'remove'),
    { ...give('Роман Ким', 'replace'), ...asked },
  ],
  [
    'веру с печи сними, почистит ким',
    GIVE,
    give('Вера Сомова', 'remove'),
    { ...give('Роман Ким', 'replace'), ...asked },
  ],
  ['Вере некогда, печь за Романом', EDIT, edit(''), { ...edit('Роман Ким'), ...asked }],
  ['Сними Веру с печи, Роман её уже почистил', GIVE, give('Вера Сомова', 'remove'), give('Вера Сомова', 'remove')],
  ['Печь делает Роман, Вере некогда', EDIT, edit('Вера, Роман'), edit('Роман')],
  ['Сними с Веры печь, отдай Роме', GIVE, give('Роман Ким', 'remove'), give('Роман Ким', 'replace')],
  ['Печь пусть делают Вера и Роман', GIVE, give('Роман Ким'), give(both, 'replace')],
  ['На печь Романа', GIVE, give('Роман Ким', 'add'), { ...give('Роман Ким', 'add'), ...asked }],
])('those who do a task: «%s» sent as %s %j', (text, type, payload, expected) => {
  expect(meant(text, type, payload)).toEqual(expected);
});

test('whoever is replaced leaves those who do it with them', () => {
  // The helper above knows only a task that Вера does alone, so this case brings its own team.
  const shared = [{ id: 'oven', title: 'Почистить печь', status: 'todo', assignee_name: 'Вера Сомова, Сергей Лось' }];
  const team = { people, speaker: 'Анна Белая', members: [], tasks: shared, isOnlyCall: true };
  const text = 'Печь вместо Веры Роман';
  const action = peopleAsSaid({ type: GIVE, payload: give('Вера Сомова', 'remove') }, { ...team, text, heard: text });
  // A replacement lists the whole crew. Сергей has to be in it though nobody mentioned him, or he
  // would lose the task together with Вера.
  expect(action.payload).toEqual(give('Сергей Лось, Роман Ким', 'replace'));
});

const open = ['tasks', 'resources', 'documents', 'analytics'];
/**
 * Null means that no tab is closed to Вера: the test below finds «документы» already granted to
 * her. Роман sees tasks alone, so opening documents for him has to add to them, not replace them.
 */
const members = [
  { id: 'vera', full_name: 'Вера Сомова', visible_tabs: null },
  { id: 'roman', full_name: 'Роман Ким', visible_tabs: ['tasks'] },
];

const only = (mode: string, ...visible_tabs: string[]) => ({ visible_tabs, mode });
/**
 * Everything but tasks, for «всё, кроме задач».
 */
const closed = open.slice(1);

// A row may expect several payloads, in order: «видит только склад и ничего не меняет» is sent as
// one and comes back as two, the right to edit first and the tabs after it. Where the words say
// nothing of editing, as in «Вере оставь склад», can_edit is dropped.
test.each<[text: string, payload: Record<string, unknown>, ...expected: Record<string, unknown>[]]>([
  ['Убери у Веры документы', { visible_tabs: ['documents'] }, only('remove', 'documents')],
  ['Убери у Веры документы', only('remove', 'tasks', 'analytics'), only('remove', 'documents')],
  ['Вере оставь склад', { visible_tabs: ['resources'], can_edit: false }, only('replace', 'resources')],
  ['Закрой Вере всё, кроме задач', only('remove', ...closed), only('remove', ...closed)],
  ['Закрой Вере склад и открой отчёты', only('remove', 'resources'), only('remove', 'resources')],
  ['Вере склад не видеть', { visible_tabs: ['resources'] }, only('remove', 'resources')],
  ['Вере оставь склад, остальное закрой', only('remove', 'resources'), only('replace', 'resources')],
  ['Вере склад, а не документы', only('replace', 'resources'), only('replace', 'resources')],
  ['Вера пусть только смотрит', { visible_tabs: open, can_edit: false }, { can_edit: false }],
  [
    'Вера видит только склад и ничего не меняет',
    { visible_tabs: ['resources'], can_edit: false },
    { can_edit: false },
    only('replace', 'resources'),
  ],
  [
    'Роме открой документы',
    { member_id: 'roman', ...only('replace', 'documents') },
    { member_id: 'roman', ...only('add', 'documents') },
  ],
])('access: «%s» sent as %j', (text, payload, ...expected) => {
  // The payload is spread after the default member, so the row about Роман can put his id in place
  // of hers.
  const action = { type: 'UPDATE_TEAM_ACCESS', payload: { member_id: 'vera', ...payload } };
  const rights = expected.map((one) => ({ ...action, payload: { member_id: 'vera', ...one } }));
  expect(accessAsSaid(action, text, members)).toEqual(rights);
});

test('access that would stay as it is needs another word', () => {
  const payload = { member_id: 'vera', visible_tabs: ['documents'] };
  const doubt = accessAsSaid({ type: 'UPDATE_TEAM_ACCESS', payload }, 'Вере документы', members);
  // No list of actions comes back here but an object with a question, and only a piece of its
  // wording is checked.
  expect(doubt).toMatchObject({ ask: expect.stringContaining('уже такой') });
});

// Being named is not enough to be given work: «приболела» leaves Вера out. «Больницу» and «отдыха»
// belong to the errand and must not be taken for her absence.
test.each([
  ['Анализы в больницу пусть отвезёт Вера', ['Вера Сомова']],
  ['Отдай базу отдыха Вере', ['Вера Сомова']],
  ['Зал Роману, Вера приболела', ['Роман Ким']],
])('«%s» gives work to %j', (text, given) => expect(peopleGiven(text, people)).toEqual(given));
