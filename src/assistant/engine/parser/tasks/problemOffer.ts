/*
 * Answers a message about a problem with an offer to make a task of it, and drafts that task only
 * when the outcome of the offer is no reply of its own. A text that is no problem gives null,
 * which the parser step turns into PASS.
 */
import { capitalize } from '../../../../core/text/normalizeText.ts';
import { russian } from '../../../../core/text/russianPattern.ts';
import { stripPersonaAddress } from '../../personaAddress.ts';
import { isProblemText } from '../../requests/problems.ts';
import { agreement } from '../answers.ts';
import {
  answerOrAsk,
  type IntentContext,
  type IntentResult,
  isReply,
  outcomeOf,
  PASS,
  type ParserStep,
} from '../intentTypes.ts';
import { taskDraft } from './taskDraft.ts';
import { stripTaskTail } from './taskText.ts';

const OPENINGS = [
  russian`^(?:создай|добавь|заведи|зафиксируй) (?:мне )?проблем[уыеа]?\>[\s:.–—-]{0,9}`,
  russian`^(?:(?:у нас|у меня|возникла?|есть) )?(?:проблем[аыуе]?|поломк[аыуе]?|инцидент)\>[\s:.–—-]{0,9}`,
];
const WHAT_HAPPENED = russian`^(?:сломалось|сломался|сломалась|сломали|сломал|не работает|авари[яю])\>[\s:.–—-]{0,9}`;
const TITLE_MAX_LENGTH = 100;

export const offerTaskForProblem: ParserStep = ({ text }, context) => problemSuggestion(text, context) ?? PASS;

/** A problem is offered as a task and never recorded by itself. */
export function problemSuggestion(text: string, context: IntentContext): IntentResult | null {
  const request = stripPersonaAddress(text);
  if (!isProblemText(request)) return null;
  // Each opening is cut from what the one before it left: «создай проблему: поломка крана» loses
  // both and leaves «крана».
  const title = OPENINGS.reduce((rest, opening) => rest.replace(opening, ''), stripTaskTail(request)).trim();
  // Only the offer drops the verb: «сломался кран» is offered as «кран», while the draft keeps it
  // in the title. With nothing left, the offer omits the quotes and the draft is called by the
  // whole request.
  const about = title.replace(WHAT_HAPPENED, '').slice(0, TITLE_MAX_LENGTH);
  const offer = `Могу оформить это задачей${about && ` «${about}»`}. Скажи «создай задачу …» — пока не пишу.`;
  const isWanted = outcomeOf(() => answerOrAsk(offer, agreement, context));
  return isReply(isWanted)
    ? { ...isWanted, isOffer: true }
    : taskDraft(text, { title: capitalize(title.slice(0, TITLE_MAX_LENGTH) || request) }, context);
}
