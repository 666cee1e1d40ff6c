/*
 * Carries an order through its which-card questions until each has a card, then builds the task.
 * The state between messages lies in openQuestions under the key of the conversation: the
 * questions still to ask and the cards chosen so far.
 */
import { russian, says } from '../../../../core/text/russianPattern.ts';
import { findUniqueAsset } from '../../../../core/warehouse/findAssets.ts';
import { parseStockMoveSentence } from '../../requests/stockMove.ts';
import { ask, PASS, type ParserStep } from '../intentTypes.ts';
import { bindChosenResources, taskWithResourcesIntent } from './taskWithResources.ts';
import { clarificationKey, pickCardFromAnswer, whichCardQuestion, withSections } from './whichCard.ts';

const SPEAKS_OF_CARDS = russian`налич|списан|склад|раздел|карт`;

/** The answer to a which-card question. Anything else drops the question and is read as a new message. */
export const answerWhichCard: ParserStep = ({ text }, context) => {
  const questions = context.openQuestions;
  const key = clarificationKey(context);
  const pending = questions?.get(key);
  if (!questions || !pending) return PASS;
  // A full movement sentence is a new order, so this test comes before its words can be taken for
  // a choice of card.
  if (parseStockMoveSentence(text)) {
    questions.delete(key);
    return PASS;
  }
  const [first, ...queue] = pending.queue;
  const hits = withSections(first.hits, context.sections);
  const chosen = pickCardFromAnswer(hits, text) ?? findUniqueAsset(first.hits, text);
  if (!chosen) {
    // The entry stays in the map here, so the next message can still answer the same question.
    if (says(text, SPEAKS_OF_CARDS)) return ask(whichCardQuestion(hits, first.needle));
    questions.delete(key);
    return PASS;
  }

  // Cards are added in the order of the questions. With two queued, the first answer stores one
  // card and asks again, the second ends the queue.
  const bound = [...pending.bound, chosen];
  if (queue.length > 0) {
    questions.set(key, { ...pending, queue, bound });
    return ask(whichCardQuestion(withSections(queue[0].hits, context.sections), queue[0].needle));
  }
  questions.delete(key);
  const lines = bindChosenResources(pending.order, context.assets, bound);
  return taskWithResourcesIntent(pending.order, lines, context.workspaceId, pending.message, pending.priority, context);
};
