import { russian, says } from '../../../core/text/russianPattern.ts';
import { needsConfirmation } from '../actions/confirmation.ts';
import type { HistoryEntry } from '../orchestrator/requestTypes.ts';
import { hasQuestionForm } from '../requests/questions.ts';
import { isSmallTalk } from '../requests/smallTalk.ts';
import { ask, type GivenAnswer, type IntentResult, type SaidBefore } from './intentTypes.ts';

/** Reads one order, with what was said before it. */
type OrderReader = (text: string, before: SaidBefore) => IntentResult | null;

interface OpenOrder {
  text: string;
  question: string;
  answers: readonly GivenAnswer[];
}

const MOST_ANSWERS = 6;
/** Patterns try every blank as the last one before a word: a run of thousands would hold them for minutes. */
const withoutGaps = (text: string): string => text.replace(/\s{20,}/g, (gap) => (gap.includes('\n') ? '\n' : ' '));
const RESULTS = /\n*Результаты действий:/;

const TAKEN_BACK = russian`^(?:ой,? |да |ну |а )?(?:нет|не надо|не нужно|не стоит|стоп|стой|отмен(?:а|и|ить|яй)|отбой|забудь|(?:я )?передумал[аи]?|хватит|никак|не буд(?:у|ем)|оставь(?: так| как есть)?)(?:,? (?:спасибо|не надо|не нужно|стоп|отмена|(?:я )?передумал[аи]?|забудь|уже|пока|это|всё|его|ничего))?[.!…]{0,3}$`;

/**
 * Reads a message as the next one of its conversation. The answer to a question of the parser completes the order that
 * raised it: that order is read again, now with the answer, so nothing has to be kept between two messages.
 */
export function readInConversation(
  sent: string,
  history: readonly HistoryEntry[],
  read: OrderReader,
  { offline = false } = {},
): IntentResult | null {
  const text = withoutGaps(sent);
  const said = history.map(({ role, content }) => ({
    role,
    content: withoutGaps(content).split(RESULTS, 1)[0].trim(),
  }));
  const ofUser = said.filter(({ role }) => role === 'user').map(({ content }) => content);
  const before = {
    lastAssistant: said.findLast(({ role }) => role === 'assistant')?.content,
    recentUser: ofUser.slice(-3).join('\n'),
  };
  const open = openOrder(said, read);
  if (!open) return read(text, before);
  if (says(text, TAKEN_BACK)) return ask('Хорошо, ничего не записываю.');

  const complete = (isExact: boolean): IntentResult | null => {
    const answers = [...open.answers, { question: open.question, words: text, isExact }];
    const completed = read(open.text, { answers });
    return completed?.say === open.question ? null : completed;
  };
  const exact = complete(true);
  if (exact) return offline ? exact : asProposal(exact);
  const own = read(text, before);
  if (own && (own.actions.length > 0 || own.awaitsAnswer)) return own;
  const completed = complete(false);
  // Without a network nothing can be offered for confirmation that would not wait for it anyway.
  if (completed && (!offline || completed.actions.every(needsConfirmation))) return asProposal(completed);
  return own ?? (mayMeanAnswer(text) ? { ...ask(open.question), awaitsAnswer: true } : null);
}

/** A word or two that don't settle the question: «стакан» where there are two. */
const mayMeanAnswer = (text: string): boolean =>
  text.trim().split(/\s+/).length <= 3 && !isSmallTalk(text) && !hasQuestionForm(text);

/** The order that the assistant's last message asked about. */
function openOrder(said: readonly HistoryEntry[], read: OrderReader): OpenOrder | null {
  const answers: GivenAnswer[] = [];
  for (let at = said.length - 1; at > 0 && answers.length < MOST_ANSWERS; at -= 2) {
    const [order, question] = said.slice(at - 1, at + 1);
    if (question.role !== 'assistant' || order.role !== 'user') return null;
    const result = read(order.content, { answers });
    const last = said[said.length - 1].content;
    if (result?.awaitsAnswer && last.startsWith(result.say))
      return { text: order.content, question: result.say, answers };
    answers.unshift({ question: said[at - 2]?.content ?? '', words: order.content });
  }
  return null;
}

/** What was put together from several messages waits for the user's word: a wrong guess must not write. */
const asProposal = (result: IntentResult): IntentResult => ({
  ...result,
  actions: result.actions.map((action) =>
    needsConfirmation(action) ? action : { ...action, payload: { ...action.payload, _to_confirm: true } },
  ),
});
