/*
 * Puts a bound on the processor time that readers of free text take on long input. The first test
 * fills a message of about 20,000 signs with one repeated piece at a time, hands it to groups of
 * readers, and collects the pieces that went over the limit. Later tests build inputs for single
 * readers: runs of tabs or hyphens, tables with thousands of lines, a stock of 5,000 cards, a
 * thousand open tasks. One test counts letters instead of time, to show how much of a conversation
 * is read again.
 */
import { describe, expect, test } from 'vitest';
import { goodsSaid } from '../../core/warehouse/goodsSaid.ts';
import { nameMatchesToken } from '../../reports/modifiers/filter.ts';
import { isStockBalancesRequest } from '../../reports/requests/documentRequests.ts';
import { saidAsWithout } from '../../reports/requests/filterWords.ts';
import { isReportEditRequest } from '../../reports/requests/sheetEditRequests.ts';
import { sanitizeAssistantReply } from './actions/sanitizeReply.ts';
import { orderExamples } from './advice/orderExamples.ts';
import { stripIssueListLines } from './drafts/issueLines.ts';
import { parseIssueList } from './drafts/issueList.ts';
import { unwrapAssistantText } from './orchestrator/replyText.ts';
import { readInConversation } from './parser/conversation.ts';
import { parseLocalIntent } from './parser/parseLocalIntent.ts';
import { parseAssetSheet } from './requests/assetSheet.ts';
import { isNotifyTeamRequest } from './requests/notifyTeam.ts';
import { extractImageSubject, isSelfPictureRequest } from './requests/personaPicture.ts';
import { cpuTime } from './testing/cpuTime.ts';
import { card, SHOP } from './testing/shop.ts';

/**
 * Counted in string units, since it is divided by `piece.length` below: the smiley has length 2
 * and is repeated 10,000 times.
 */
const LENGTH = 20_000;
/** A message that takes longer would be felt in the page. An open repeat in one pattern takes seconds. */
const LIMIT_MS = 400;

/** What makes patterns go back and forth: beginnings of phrases that never end, and runs of what they skip. */
const PIECES = [
  ' ',
  '\n',
  'а',
  '1',
  '1 000 ',
  '«',
  '"',
  'с ',
  'из на ',
  'в ',
  'выдай 5 ',
  'выдай 5 кирпичей на лесную и ',
  'расход из кассы на ',
  'комментарий к задаче отчёт ',
  'спиши 1 с ',
  'пришло 10 кабель ',
  'задача ',
  'создай задачу ',
  'переименуй задачу в ',
  'назови раздел на ',
  'в задаче комментарий ',
  'срок задачи через ',
  'поставь остаток ',
  'поставь задачу высокий ',
  'добавь позицию 5 шт ',
  'создай раздел и ',
  'серийник ab-1 ',
  'описание для ',
  'переведи 5 с ',
  'внеси на кассу ',
  'внеси 5 на счет ',
  'подготовь 5 штук и ',
  'Иванов — Дрон: ',
  'от кому для ',
  'пожалуйста ',
  'duroz ',
  'не смогла создать ',
  'скинь мне фото ',
  'запомни ',
  'за 5 ',
  '12.03.',
  '🙂',
  ')',
];

/**
 * The readers of one entry run inside one measured call, so they share a single limit, and a
 * failure names the group rather than the reader.
 */
const READERS: [string, (text: string) => unknown][] = [
  ['the parser', (text) => parseLocalIntent(text, { workspaceId: 'ws', assets: [], sections: [], events: [] })],
  ['report requests', (text) => [isStockBalancesRequest(text), isReportEditRequest(saidAsWithout(text))]],
  ['small tests', (text) => [isNotifyTeamRequest(text), isSelfPictureRequest(text), extractImageSubject(text)]],
  [
    'checks of a reply',
    (text) => [
      sanitizeAssistantReply(text, []),
      stripIssueListLines(text),
      parseIssueList(text),
      unwrapAssistantText(text),
    ],
  ],
];

test.each(READERS)(
  '%s read a long message of any content in a moment',
  (_, read) => {
    // `repeat` drops the fraction of its count: «1 000 » has 6 signs, so it is repeated 3,333
    // times and gives 19,998 signs before the full stop.
    const slow = PIECES.map((piece) => {
      // What all but fits to the end is tried the longest.
      const text = `${piece.repeat(LENGTH / piece.length)}.`;
      return { piece, ms: cpuTime(() => read(text), LIMIT_MS) };
    }).filter(({ ms }) => ms > LIMIT_MS);
    // Comparing with an empty list, instead of stopping at the first slow piece, makes a failure
    // print all the slow pieces together with their times.
    expect(slow).toEqual([]);
  },
  120_000,
);

test.each(['прошёл Миронов', '5 ламп'])('%s behind a column of a sheet is read in a moment', (text) => {
  // Forty tabs stand between the words and «вчера», as empty cells would in a pasted row.
  const read = () => orderExamples(`${text}${'\t'.repeat(40)}вчера`, SHOP, () => true);
  expect(cpuTime(read, LIMIT_MS)).toBeLessThan(LIMIT_MS);
});

test('a letter of 200,000 signs is read in a second', () => {
  // Two signs repeated 100,000 times make one unbroken word of 200,000 signs, held to 5 * 400 =
  // 2,000 ms.
  const letter = `расход 500 на ${'а-'.repeat(100_000)}`;
  expect(cpuTime(() => parseLocalIntent(letter, SHOP), 5 * LIMIT_MS)).toBeLessThan(5 * LIMIT_MS);
});

// These inputs are about ten times the usual length or close to it: 190,000 hyphens, 20,000 lines
// of 7 signs, and 14,000 lines of 14 signs in which the heading keeps coming back.
test.each<[string, () => unknown]>([
  [
    'an order with a run of marks',
    () => readInConversation(`Купить${'-'.repeat(190_000)} x`, [], (text) => parseLocalIntent(text, SHOP)),
  ],
  ['a list of 20,000 lines', () => parseAssetSheet('Болт;5\n'.repeat(20_000))],
  ['a list with a heading above each line', () => parseAssetSheet('Название;Цена\n'.repeat(14_000))],
])('%s is read in a moment', (_, read) => {
  expect(cpuTime(read, 5 * LIMIT_MS)).toBeLessThan(5 * LIMIT_MS);
});

test('of several long letters before a message only the last is read again', () => {
  // One letter has 21 * 1,500 = 31,500 signs, and the conversation below holds ten of them, so
  // reading them all again would show plainly in the count.
  const sent = 'расход 500 на краску '.repeat(1500);
  const exchange = [
    { role: 'user' as const, content: sent },
    { role: 'assistant' as const, content: 'Из какой кассы?' },
  ];
  let letters = 0;
  // Returning null means that no text is ever understood, so the reader gets no early success that
  // would hide further reading.
  const read = (text: string) => {
    letters += text.length;
    return null;
  };
  readInConversation('да', Array(10).fill(exchange).flat(), read);
  // The sum is 31,500 + 2. A second old letter, or a second pass over the same one, would break
  // the equality.
  expect(letters).toBe(sent.length + 'да'.length);
});

describe('In a stock of thousands', () => {
  const names = ['Болт белый', 'Гайка синяя', 'Труба большая', 'Лист узкий', 'Лента красная'];
  // Each of the five names falls on 1,000 cards, so a common word matches a large part of the
  // stock, while the number at the end keeps the names distinct.
  const goods = Array.from({ length: 5000 }, (_, at) =>
    card(`g${at}`, `${names[at % names.length]} М${at % 37} ${at}`),
  );
  const pieces = ['белый синий большой узкий красный ', '5 болтов ', 'болт гайка труба лист лента '];

  test.each<[string, number, (text: string) => unknown]>([
    ['advice about a message', 20, (text) => orderExamples(text, { ...SHOP, assets: goods }, () => true)],
    ['the goods of a long letter', 200, (text) => goodsSaid(text, goods)],
  ])('%s full of words that many of them have keeps nobody waiting', (_, times, read) => {
    const slow = pieces
      .map((piece) => ({ piece, ms: cpuTime(() => read(piece.repeat(times)), 3 * LIMIT_MS) }))
      .filter(({ ms }) => ms > 3 * LIMIT_MS);
    expect(slow).toEqual([]);
  });

  test('a word is looked up once, however often its question is read anew', () => {
    // The slang map is created anew on each of the 50 rounds. Whatever is remembered by the
    // identity of that object is lost between rounds, and 250,000 comparisons must still fit into
    // 400 ms.
    const readAnew = () => {
      const slang = { розы: 'Розы' };
      return goods.filter(({ name }) => nameMatchesToken(name, 'тюльпанов', slang));
    };
    expect(cpuTime(() => Array.from({ length: 50 }, readAnew), LIMIT_MS)).toBeLessThan(LIMIT_MS);
  });
});

test('a long list of errands is compared with a thousand open tasks at once', () => {
  const tasks = Array.from({ length: 1000 }, (_, at) => ({ id: `t${at}`, title: `Вымыть окно ${at}`, status: 'todo' }));
  // Five signs repeated 4,000 times give the usual 20,000, now set against 1,000 titles.
  const read = () => parseLocalIntent('купи '.repeat(LENGTH / 5), { ...SHOP, tasks });
  expect(cpuTime(read, 3 * LIMIT_MS)).toBeLessThan(3 * LIMIT_MS);
});
