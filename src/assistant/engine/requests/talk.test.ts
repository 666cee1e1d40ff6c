/*
 * Tests three yes-or-no readers of chat messages against short Russian phrases. Each test runs a
 * list of phrases through `wrong` together with the answer they should get, and compares what is
 * left with an empty array, so a failure prints the misjudged phrases themselves.
 */
import { expect, test } from 'vitest';
import { wantsAnswer } from './questions.ts';
import { isGoodbye, isOnlyTalk } from './smallTalk.ts';

/**
 * Keeps the texts for which `is` gives the opposite of `expected`; an empty result means that the
 * whole list was read rightly.
 */
const wrong = (is: (text: string) => boolean, expected: boolean, texts: readonly string[]): string[] =>
  texts.filter((text) => is(text) !== expected);

test('thanks, wishes and farewells order nothing, and what is said beside them may', () => {
  const talk = [
    'ну всё, я спать, доброй ночи',
    'поняла, хорошего вечера!',
    'ага, с наступающим',
    'спасибо 🙏 до завтра',
    'ладно, спасибо, пойду чай пить',
  ];
  const orders = [
    'с Мариной',
    'до понедельника',
    'хорошего чая',
    'спасибо, закажи краску',
    'отлично, 5 взяла',
    'ушла банка эмали',
    'пойду завтра к врачу',
  ];
  expect([...wrong(isOnlyTalk, true, talk), ...wrong(isOnlyTalk, false, orders)]).toEqual([]);
});

test('beside a farewell one verb orders no new work, and a thing may', () => {
  expect(wrong(isGoodbye, true, ['хороших выходных, отдыхайте', 'ушла на обед, не теряйте'])).toEqual([]);
  expect(wrong(isGoodbye, false, ['доброе утро! Молоко', 'я домой, закрой кассу', 'пока оставь'])).toEqual([]);
});

test('whoever asks to be told something wants an answer, and an errand with a question in it is none', () => {
  const questions = [
    'напомни, о чём просил хозяин',
    'глянь-ка в шкафу, сколько там бумаги',
    'чего там хотел начальник',
    'подскажи, хватит ли ленты',
    'помнишь, сколько мы должны?',
  ];
  // Near misses of the list above: «напомни, о чём просил хозяин» wants an answer now, while
  // «напомни завтра спросить, сколько стоит» is an errand, though both open with the same verb and
  // hold a question word.
  const orders = [
    'напомни завтра спросить, сколько стоит',
    'напомни, что в пятницу приедет мастер',
    'скажи Вере, когда прийти',
    'узнай у Пети, сколько стоит доска',
    'когда Олег придёт, отдай ему ключи',
    'проверь завтра, сколько осталось',
  ];
  expect([...wrong(wantsAnswer, true, questions), ...wrong(wantsAnswer, false, orders)]).toEqual([]);
});
