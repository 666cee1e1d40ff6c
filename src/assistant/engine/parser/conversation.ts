import { nameStems } from '../../../core/text/matchNames.ts';
import { withoutRuns } from '../../../core/text/withoutRuns.ts';
import { isRecordingAction } from '../actions/actionTypes.ts';
import { keepingDay } from '../dates/russianDate.ts';
import type { HistoryEntry, ProposedAction } from '../orchestrator/requestTypes.ts';
import { asksToSee, hasQuestionForm } from '../requests/questions.ts';
import { isOnlyTalk, isSmallTalk } from '../requests/smallTalk.ts';
import { agreement } from './answers.ts';
import { ask, asProposal, type GivenAnswer, type IntentResult, type SaidBefore } from './intentTypes.ts';
import { takesBack } from './takesBack.ts';
import { withCorrection, wordsInstead, wordsMeant } from './wordsInstead.ts';

/** Reads one order, with what was said before it. */
type OrderReader = (text: string, before: SaidBefore) => IntentResult | null;

/** An order that takes more than one message. */
interface SpokenOrder {
  text: string;
  answers: readonly GivenAnswer[];
  /** What is asked next. Once the answers have completed the order, the last of them can still be corrected. */
  question?: string;
  /** What came of it is written already. */
  isDone?: boolean;
  /** An earlier proposal of it still waits, and must not be confirmed beside the next one. */
  replaces?: boolean;
}

interface Heard {
  result: IntentResult | null;
  /** The order that the next message may answer or correct. */
  order: SpokenOrder | null;
}

interface Exchange {
  text: string;
  reply: string;
  /** What became of the reply's actions; empty when it had none. */
  results: string;
  before: SaidBefore;
}

/** No order takes more questions than that. */
const EXCHANGES_HEARD = 10;
/** Of all of them together. Whoever has sent several long letters has no order open that began before them. */
const LETTERS_HEARD = 32_000;
const RESULTS = /\n*Результаты действий:/;

/**
 * Reads a message as the next one of its conversation. The answer to a question of the parser completes the order that
 * raised it: that order is read again, now with the answer, so nothing has to be kept between two messages. A question
 * waits for the next message only: whatever isn't its answer ends it.
 */
export function readInConversation(
  sent: string,
  history: readonly HistoryEntry[],
  read: OrderReader,
  { offline = false } = {},
): IntentResult | null {
  const hear = listener(read, offline);
  const messages = history.map(({ role, content }) => ({ role, content: withoutRuns(content) }));
  const order = lastOf(exchangesOf(messages)).reduce<SpokenOrder | null>((open, exchange, at, heard) => {
    // Whoever has acted has asked nothing, and only the last order can still be corrected.
    if (!open && exchange.results && at < heard.length - 1) return null;
    return orderBehind(exchange, hear(exchange.text, exchange.before, open));
  }, null);
  const text = withoutRuns(sent);
  const { result } = hear(text, saidBefore(messages), order);
  if (result && result.say !== NOTHING_WRITTEN) return result;
  const { isOffered, waitsAbove } = cardsOf(messages);
  // Without a network no card can be withdrawn.
  if (result || (isOffered && takesBack(text) && !offline)) return ask(waitsAbove ? THIS_NOT_WRITTEN : NOTHING_WRITTEN);
  const isAboutCard = takesBack(text) ? isOffered || waitsAbove : isOffered && agreement(text, false);
  return isAboutCard ? ask(USE_THE_CARD) : null;
}

export const CARD_STILL_WAITS = 'Карточка выше ещё ждёт решения.';
const NOTHING_WRITTEN = 'Хорошо, ничего не записываю.';
const THIS_NOT_WRITTEN = `Хорошо, этого не записываю. ${CARD_STILL_WAITS}`;
/** «Да» to a proposal: its buttons also say what of it is meant. */
export const USE_THE_CARD = 'Решение за вами: подтвердите или отклоните карточку выше.';

/** What «не надо» is said to: the last reply, but for one that only speaks of its card. */
export const isAnswerable = ({ role, content }: HistoryEntry): boolean =>
  role === 'assistant' && content.trim() !== USE_THE_CARD;

/** Whether the last reply offers what still waits, and whether an earlier one does. */
export function cardsOf(messages: readonly HistoryEntry[]): { isOffered: boolean; waitsAbove: boolean } {
  const waiting = messages.filter(isAnswerable).map(({ content }) => WAITING.test(content.split(RESULTS, 2)[1] ?? ''));
  return { isOffered: waiting.at(-1) ?? false, waitsAbove: waiting.slice(0, -1).includes(true) };
}

function exchangesOf(messages: readonly HistoryEntry[]): Exchange[] {
  return messages.flatMap(({ role, content }, at) => {
    const answer = messages[at + 1];
    if (role !== 'user' || answer?.role !== 'assistant') return [];
    const [reply, results = ''] = answer.content.split(RESULTS, 2);
    return { text: content, reply: reply.trim(), results, before: saidBefore(messages.slice(0, at)) };
  });
}

function lastOf(exchanges: readonly Exchange[]): readonly Exchange[] {
  let letters = 0;
  const tooFar = exchanges.findLastIndex(({ text }) => {
    letters += text.length;
    return letters > LETTERS_HEARD;
  });
  return exchanges.slice(tooFar + 1).slice(-EXCHANGES_HEARD);
}

function saidBefore(messages: readonly HistoryEntry[]): SaidBefore {
  const ofUser = messages.filter(({ role }) => role === 'user').map(({ content }) => content);
  const lastAssistant = messages.findLast(({ role }) => role === 'assistant')?.content.split(RESULTS, 1)[0];
  return { lastAssistant: lastAssistant?.trim(), recentUser: ofUser.slice(-3).join('\n') };
}

/** Something else may have answered the message, such as the device's own look into the stock. */
function orderBehind({ reply, results }: Exchange, { result, order }: Heard): SpokenOrder | null {
  // What it has made by now, such as a task of that name, would be asked about.
  if (order?.question && WRITTEN.test(results)) return { ...order, question: undefined, isDone: true };
  const isAnswered = result && ((results && result.actions.length > 0) || reply.startsWith(withoutChoices(result)));
  if (!isAnswered || !order) return null;
  const replaces = results ? WAITING.test(results) : order.replaces;
  return { ...order, isDone: results ? WRITTEN.test(results) : order.isDone, replaces };
}

/** Goods and sections may have come since the question named them. */
const withoutChoices = ({ say, awaitsAnswer }: IntentResult): string => (awaitsAnswer ? say.split(/[:(]/, 1)[0] : say);

const WRITTEN = /"status":"(?:done|confirmed)"/;
const WAITING = /"status":"pending"/;

/** Gives what a message comes to while an order stands open. */
function listener(read: OrderReader, offline: boolean) {
  const answered = (order: SpokenOrder, question: string, words: string, isExact: boolean): Heard | null => {
    const answers = [...order.answers, { question, words, isExact }];
    const result = read(order.text, { answers });
    if (!result || result.say === question) return null;
    return { ...heardOrder(order.text, result, answers), result: offline && isExact ? result : asProposal(result) };
  };

  /** Without a network nothing can be offered for confirmation that would not wait for it anyway. */
  const canBeOffered = ({ result }: Heard) => !offline || !result?.actions.some((action) => action.shown_first);

  /** What stands in the order itself, or in any answer to it, is changed there; the other answers hold. */
  const reread = (order: SpokenOrder, text: string): Heard | null => {
    const [first, ...words] = withCorrection([order.text, ...order.answers.map((answer) => answer.words)], text) ?? [];
    if (!first) return null;
    if (order.isDone) return { result: ask(ALREADY_DONE), order };
    let heard = heardOrder(first, read(first, {}));
    for (const [at, said] of words.entries()) {
      const isExact = order.answers[at].isExact && said === order.answers[at].words;
      heard = (heard.order?.question && answered(heard.order, heard.order.question, said, isExact ?? false)) || heard;
    }
    if (!heard.result || !canBeOffered(heard)) return null;
    return { ...heard, result: asProposal(heard.result) };
  };

  /** «нет, Софье»: the last answer that this can stand for is changed, and those behind it hold. */
  const corrected = (order: SpokenOrder, text: string): Heard | null => {
    for (const [at, answer] of [...order.answers.entries()].reverse()) {
      const instead = wordsInstead(text, answer.words);
      if (instead === null && !(mayReplace(text) && at === order.answers.length - 1)) continue;
      // «нет крышки» is no other shelf, but the reason that is asked for.
      const isPlain = instead !== null && (!order.question || /[,.!]/.test(text));
      const rest = { ...order, answers: order.answers.slice(0, at) };
      const changed = answered(rest, answer.question, keepingDay(answer.words, instead ?? text), !isPlain);
      const heard = order.answers
        .slice(at + 1)
        .reduce<Heard | null>(
          (next, { question, words }) => (next?.order ? answered(next.order, question, words, false) : null),
          changed,
        );
      if (heard && order.isDone) return instead === null ? null : { result: ask(ALREADY_DONE), order };
      if (heard && canBeOffered(heard)) return heard;
    }
    return null;
  };

  /** «нет, спиши 3 скатерти»: a whole order in place of the last one. */
  const orderedAnew = (text: string, before: SaidBefore): Heard | null => {
    const instead = wordsInstead(text, '');
    const result = instead && read(instead, before);
    const heard = result && isOrder(result) ? heardOrder(instead, asProposal(result)) : null;
    return heard && canBeOffered(heard) ? heard : null;
  };

  return (text: string, before: SaidBefore, order: SpokenOrder | null): Heard => {
    const { question } = order ?? {};
    if (question && takesBack(text)) return { result: ask(NOTHING_WRITTEN), order: null };
    const exact = order && question && answered(order, question, text, true);
    if (exact) return goingOn(order, exact);
    const own = read(text, before);
    // «сломался» is no order, but the reason that is asked for.
    if (!order || isOrder(own) || asksToSee(text)) return heardOrder(text, own);
    const anew = own || order.isDone ? null : orderedAnew(text, before);
    if (anew) return goingOn(order, anew);
    if (own && own.actions.length > 0) return { result: own, order: null };
    const correction = reread(order, text) ?? corrected(order, text);
    if (correction) return goingOn(order, correction);
    // «расход 500 с кассы Дальняя» is an order, also where there is no such account, and not the name that is asked for.
    const mayAnswer = !own || own.isOffer;
    const meant = question && mayAnswer && answered(order, question, wordsMeant(text), false);
    if (meant && canBeOffered(meant)) return goingOn(order, meant);
    if (own) return own.isOffer ? heardOrder(text, own) : { result: own, order: null };
    if (question && leavesOpen(question, text)) return { result: { ...ask(question), awaitsAnswer: true }, order };
    // «нет, на послезавтра»
    const isLate = order.isDone && !isOnlyTalk(text) && wordsInstead(text, '') !== null;
    return { result: isLate ? ask(ALREADY_DONE) : null, order: null };
  };
}

const isOrder = (result: IntentResult | null): boolean =>
  Boolean(result && ((result.awaitsAnswer && !result.isOffer) || result.actions.some(isRecordingAction)));

/** The same order, one message later. */
function goingOn({ replaces }: SpokenOrder, { result, order }: Heard): Heard {
  return {
    result: result && replaces ? { ...result, actions: result.actions.map((action) => replacing(action)) } : result,
    order: order && { ...order, replaces },
  };
}

function heardOrder(text: string, result: IntentResult | null, answers: readonly GivenAnswer[] = []): Heard {
  const isOpen = result?.awaitsAnswer || result?.actions.length;
  return { result, order: isOpen ? { text, answers, question: result?.awaitsAnswer && result.say } : null };
}

const ALREADY_DONE = 'Прежнее поручение уже в учёте. Исправьте саму запись: её карточка открывается из чата.';

/** «Софье» behind «Рустаму»: whoever begins to talk of something else says more. */
const mayReplace = (text: string): boolean =>
  text.trim().split(/\s+/).length <= 2 &&
  !hasQuestionForm(text) &&
  !isSmallTalk(text) &&
  agreement(text, true) === null;

/** «Стакан» where the question names two, or «да»: an answer, but none that settles it. */
const leavesOpen = (question: string, text: string): boolean =>
  agreement(text, false) !== null ||
  (!hasQuestionForm(text) &&
    nameStems(text)
      .split(' ')
      .every((word) => nameStems(question).split(' ').includes(word)));

/** The device withdraws the earlier proposal when it shows this one: all that waits, or the cards of these ids. */
export const replacing = <Action extends ProposedAction>(
  action: Action,
  cards: readonly string[] | true = true,
): Action => ({
  ...action,
  payload: { ...action.payload, _replaces: cards },
});
