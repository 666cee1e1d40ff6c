/*
 * Talks to a chat whose assistant address is empty and checks that what the application itself
 * suggests saying gets a useful answer. Most tests open a cleared chat, send a text through
 * answerTo, and then either compare the answer with NOT_UNDERSTOOD or take the «quoted» examples
 * out of it and send those in turn. Where an order should change something, the database rows are
 * compared afterwards. The sayings to try come from the application's constants and from its
 * source texts, so a new hint is tested without being listed here.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { beforeEach, expect, test, vi } from 'vitest';
import { loadEnglishTexts } from '../../../core/i18n/englishTexts.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { writeBriefing } from '../../../core/tasks/briefing.ts';
import { EXAMPLE_SCENARIOS } from '../../../ui/text/ExampleShowcase.tsx';
import { PERSONAL_STARTER_OPTIONS, TEAM_STARTER_OPTIONS } from '../components/chatSuggestions.ts';
import { chatScene, ids, type OpenChat } from '../testing/chatScene.ts';

const scene = await chatScene();
// The scene connects its model before each test.
beforeEach(() => void vi.stubEnv('ASSISTANT_API_URL', ''));

/**
 * The last two alternatives stand in answers that admit to having left out a part, so a message
 * that was read in part fails as well.
 */
const NOT_UNDERSTOOD = /Свободный разговор|Free conversation|Поняла не всё|Не учла/;

/** A conversation that nobody has begun. */
async function openNewChat(): Promise<OpenChat> {
  // Just the chat's own tables are emptied. Tasks, stock and money that an earlier chat of the
  // same test has changed stay changed.
  for (const table of ['pending_actions', 'chat_messages']) await scene.rows(`delete from ${table}`);
  return scene.openChat();
}

/** What a message is answered. */
async function answerTo(chat: OpenChat, text: string): Promise<string> {
  // Counted before sending, so that the slice holds what this message added. The user's own
  // message is among it and goes out by role. Several replies are joined, and none at all gives an
  // empty string, which would pass a not.toMatch; the test of the buttons therefore checks the
  // length too.
  const before = chat.session.thread.messages.length;
  await chat.send(text);
  const replies = chat.session.thread.messages.slice(before).filter(({ role }) => role === 'assistant');
  return replies.map(({ content }) => content).join('\n');
}

/**
 * Gives the inside of each pair of quotes: «закрой» или «верни всё» becomes two strings without
 * the quotes.
 */
const quoted = (text: string): string[] => Array.from(text.matchAll(/«([^»]+)»/g), ([, example]) => example);

/**
 * All are Russian source texts. The tests translate them, so one list serves both languages.
 */
const texts = [
  ...[...TEAM_STARTER_OPTIONS, ...PERSONAL_STARTER_OPTIONS].map(({ text }) => text),
  ...Object.values(EXAMPLE_SCENARIOS).flatMap((examples) => examples.map(({ prompt }) => prompt)),
  ...[writeBriefing(2, 0, []), writeBriefing(0, 1, ['Ольга']), writeBriefing(0, 0, [])].map(({ prompt }) => prompt),
  'Сводка по остаткам склада за сегодня',
];

test.each(['ru', 'en'] as const)('Without a language model every button gets an answer (%s)', async (language) => {
  // This loads the texts for the test's own tx below. The opened chat needs its own loading inside
  // the loop.
  await loadEnglishTexts();
  // Two texts may coincide after translation, and the set then asks once.
  for (const text of new Set(texts.map((russian) => tx(russian, {}, language)))) {
    const chat = await openNewChat();
    // Each page has its own.
    if (language === 'en') await (await import('../../../core/i18n/englishTexts.ts')).loadEnglishTexts();
    const told = await answerTo(chat, text);
    // Soft expectations let the loop go on, so one run names each text that fails.
    expect.soft(told.length, text).toBeGreaterThan(5);
    expect.soft(told, text).not.toMatch(NOT_UNDERSTOOD);
    expect.soft(told, text).not.toMatch(/не вышло|не удалось|не записывала/i);
  }
});

test('An order that a button has begun in English is read, however it goes on', async () => {
  await loadEnglishTexts();
  const chat = await openNewChat();
  await (await import('../../../core/i18n/englishTexts.ts')).loadEnglishTexts();
  await chat.send('Create a task: call the glazier');
  // The order was typed with a small letter, and the stored title begins with a capital.
  expect(await scene.rows(`select title from tasks where title = 'Call the glazier'`)).toHaveLength(1);
  // Nothing follows the colon, as when a button has filled in the beginning and the user has sent
  // it so. It must still be recognised as an order.
  expect(await answerTo(chat, 'Write off from stock:')).not.toMatch(NOT_UNDERSTOOD);
});

/**
 * Finds an introducing word, then at most 60 characters on the same line without quotes, then a
 * run of quoted sayings joined by a comma, a space or «или». «Скажите: «закрой» или «верни всё»»
 * gives both. Quotes that hold $ or … are passed over, because they are templates or unfinished
 * phrases that nobody could say as they stand.
 */
const OFFER =
  /(?:скажи(?:те)?|напиши(?:те)?|например|вернуть остальное)[^«»\n]{0,60}(?<sayings>(?:«[^»$…]+»(?:,? (?:или )?)?)+)/gi;
/**
 * Takes single-quoted prompts; one built as a template literal doesn't match.
 */
const PROMPT = /\bprompt:\s+'(?<prompt>[^']+)'/g;
/**
 * Matches lines that begin as a comment. They quote sayings to explain the code, and users don't
 * see them. A comment that follows code on its line is kept.
 */
const COMMENT = /^\s*(?:\/\/|\/?\*)/;

/** Whatever a text of the application tells people to say. What models are told is none of it. */
function offeredSayings(): string[] {
  // The path is relative, so the tests have to run from the project's root.
  const sources = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter(
    (file) => /\.tsx?$/.test(file) && !/\.test\.|i18n|actions.table|describeError/.test(file),
  );
  return sources.flatMap((file) => {
    const lines = readFileSync(`src/${file}`, 'utf8').split('\n');
    const code = lines.filter((line) => !COMMENT.test(line)).join('\n');
    const sayings = Array.from(code.matchAll(OFFER)).flatMap(({ groups }) => quoted(groups?.sayings ?? ''));
    return [...sayings, ...Array.from(code.matchAll(PROMPT), ({ groups }) => groups?.prompt ?? '')];
  });
}

/** Said beside the card of a task, whose own tests hold them. */
const ABOUT_OPEN_TASK = ['закрой задачу', 'отложи задачу'];

/** What was said before, where a saying answers or changes something. */
const BEFORE: Record<string, string[]> = {
  последнюю: ['исправь операцию, количество 1'],
  'количество 5': ['исправь последнюю операцию'],
  'со склада в цех': ['исправь последнюю операцию'],
  'примечание: без упаковки': ['исправь последнюю операцию'],
  закрой: ['создай задачу: оплатить аренду', 'оплатить аренду'],
  'верни всё': ['отчёт за неделю в excel', 'только ушло'],
};

test('Whatever the application tells people to say is understood', async () => {
  const sayings = [...new Set(offeredSayings())].filter((saying) => !ABOUT_OPEN_TASK.includes(saying));
  // Should the patterns stop finding anything, the loop below would pass without having tried a
  // single saying.
  expect(sayings.length).toBeGreaterThan(15);
  for (const saying of sayings) {
    const chat = await openNewChat();
    // These go into the same chat, because the saying refers to what they leave behind.
    for (const text of BEFORE[saying] ?? []) await chat.send(text);
    expect.soft(await answerTo(chat, saying), saying).not.toMatch(NOT_UNDERSTOOD);
  }
});

// Each row pairs a message that isn't understood with something that the hint must contain. Where
// the message names goods from the stock, the hint has to come back with those goods.
test.each([
  ['зарплату Вере скинули', /расход 850 с кассы/],
  ['у меня тут цемент какой-то странный', /Цемент М500/],
  ['сокол улетел', /создай задачу/],
  ['погладь рубашки', /создай задачу/],
  ['а где у нас кабель-то', /сколько осталось Кабель/],
  ['какие сроки по забору', /задачи/],
  ['цемент сегодня не привезли', /сколько осталось Цемент М500/],
  ['кассир заболел', /что ты умеешь/],
])('Who is not understood learns what works, and it does: %s', async (text, own) => {
  const told = await answerTo(await openNewChat(), text);
  expect(told).toMatch(own);
  // Exactly two examples are expected. Each is tried in a chat of its own, so that the first can't
  // prepare the ground for the second.
  expect(quoted(told)).toHaveLength(2);
  for (const example of quoted(told)) {
    expect.soft(await answerTo(await openNewChat(), example), example).not.toMatch(NOT_UNDERSTOOD);
  }
});

/**
 * What the books hold before each case. Accounts, debts and goods are all rows of assets, so one
 * query compares them together.
 */
const BOOKS = { Касса: 10_000, 'Расчётный счёт': 0, 'Долг Лесторгу': 3000, 'Цемент М500': 10, 'Кабель UTP': 0 };

// The second column names just what changes. Handing over 500 of a debt takes 10,000 to 9500 in
// the till and 3000 to 2500 in the debt, while «в кассе 9000» sets the balance instead of adding
// to it. An empty object means that following the advice must move nothing.
test.each<[string, Partial<typeof BOOKS>]>([
  ['отдали Лесторгу 500 долга', { Касса: 9500, 'Долг Лесторгу': 2500 }],
  ['Лесторг вернул долг 500', { 'Долг Лесторгу': 2500 }],
  ['взяли ещё 700 в долг у Лесторга', { 'Долг Лесторгу': 3700 }],
  ['кассир перекинул 300 с кассы на расчётный', { Касса: 9700, 'Расчётный счёт': 300 }],
  ['сегодня привезли 4 мешка цемента', { 'Цемент М500': 14 }],
  ['3 цемента выбросили', { 'Цемент М500': 7 }],
  ['соседи заплатили 400', { Касса: 10_400 }],
  ['заплатил соседям 400', { Касса: 9600 }],
  ['цемент отсырел, 2 мешка', { 'Цемент М500': 8 }],
  ['в кассе 9000', { Касса: 9000 }],
  ['цемент кончается', {}],
  ['удали цемент', {}],
  ['кассир заболел', {}],
  // There is none to hand out.
  ['UTP кабель весь продали', {}],
])('What is advised does what was wanted: %s', async (text, changed) => {
  // Only the first example is followed; others in the answer aren't checked here.
  const [example] = quoted(await answerTo(await openNewChat(), text));
  const chat = await openNewChat();
  await chat.send(example);
  // An order may leave several cards, and one may appear after another, so the list is asked again
  // after each consent.
  while (chat.waiting().length > 0) await chat.answer(true);
  const books = await scene.rows<{ name: string; quantity: number }>('select name, quantity::float from assets');
  // Rows that BOOKS doesn't name are ignored, while those it names must keep their quantity unless
  // the case changes it.
  expect(Object.fromEntries(books.map(({ name, quantity }) => [name, quantity])), example).toMatchObject({
    ...BOOKS,
    ...changed,
  });
});

test('Whoever pays an unknown debt is told how to add it, and it is added', async () => {
  const chat = await openNewChat();
  // The second example is the one that adds the debt, hence the skipped first element.
  const [, order] = quoted(await answerTo(chat, 'погаси долг Сомову 400 с кассы'));
  await chat.send(order);
  // «Сомову» may be of Сомов or Сомова.
  await chat.send('Сомов');
  await chat.answer(true);
  // The debt starts at zero: the 400 of the first message isn't booked by adding it.
  expect(await scene.rows(`select name, quantity::float from assets where kind = 'debt' and name = 'Сомов'`)).toEqual([
    { name: 'Сомов', quantity: 0 },
  ]);
});

// Small talk is compared word for word, so an added hint or a second reply would fail.
test.each([
  ['Привет!', 'Здравствуйте! Чем помочь?'],
  ['Здравствуй', 'Здравствуйте! Чем помочь?'],
  ['спасибо большое', 'Пожалуйста!'],
  ['хорошего вечера', 'Всего доброго!'],
  ['ну всё, я спать, доброй ночи', 'Всего доброго!'],
  ['ок, понял', 'Я на связи.'],
])('%s', async (text, reply) => expect(await answerTo(await openNewChat(), text)).toBe(reply));

test('A reminder is a task, and the banner is told who has not answered', async () => {
  const chat = await openNewChat();
  await chat.send('Напомни оплатить интернет в пятницу');
  expect(
    await scene.rows(`select title from tasks where title like 'Оплатить%' and due_date is not null`),
  ).toHaveLength(1);
  // A pending assignment gives the briefing's question somebody to name in the answer.
  await scene.insert('entity_assignees', [
    { entity_type: 'task', entity_id: ids.fence, user_id: scene.petr.id, status: 'pending' },
  ]);
  expect(await answerTo(chat, writeBriefing(0, 1, ['Пётр']).prompt)).toMatch(/Пётр: «Покрасить забор»/);
});
