/*
 * Reads how much of a card the user means from an answer, or hands back the question that is still
 * open.
 */
import type { Asset } from '../../../../core/warehouse/warehouseTypes.ts';
import { amountIn } from '../answers.ts';
import { answerOrAsk, type IntentContext, type IntentResult } from '../intentTypes.ts';
import { askQuantity, quantityQuestion, spokenWord, unitQuestion } from './units.ts';

type Counted = Pick<Asset, 'name' | 'unit'>;

/** How much of a card is meant, in its own unit. */
export const askAmount = (
  card: Counted,
  context: IntentContext,
  question = askQuantity(card.name),
): number | IntentResult =>
  answerOrAsk(
    question,
    (words) => {
      const given = amountIn(words);
      // A number alone is not enough: a doubt about its unit or its size makes the answer null.
      const isClear = given && !unitQuestion(spokenWord(words, card), card) && !quantityQuestion(given.written, card);
      return isClear ? given.amount : null;
    },
    context,
  );
