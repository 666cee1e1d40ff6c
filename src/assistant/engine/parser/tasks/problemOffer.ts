import { russian } from '../../../../core/text/russianPattern.ts';
import { isProblemText } from '../../requests/problems.ts';
import { ask, type IntentResult, PASS, type ParserStep } from '../intentTypes.ts';
import { stripPersonaAddress } from '../personaAddress.ts';
import { stripTaskTail } from './taskText.ts';

const OPENINGS = [
  russian`^(?:создай|добавь|заведи|зафиксируй) (?:мне )?проблем[уыеа]?\>[\s:.–—-]{0,9}`,
  russian`^(?:(?:у нас|у меня|возникла?|есть) )?(?:проблем[аыуе]?|поломк[аыуе]?|инцидент)\>[\s:.–—-]{0,9}`,
  russian`^(?:сломалось|сломался|сломалась|сломали|сломал|не работает|авари[яю])\>[\s:.–—-]{0,9}`,
];
const TITLE_MAX_LENGTH = 100;

export const offerTaskForProblem: ParserStep = ({ text }) => problemSuggestion(text) ?? PASS;

/** A problem is offered as a task and never recorded by itself. */
export function problemSuggestion(text: string): IntentResult | null {
  const request = stripPersonaAddress(text);
  if (!isProblemText(request)) return null;
  const title = OPENINGS.reduce((rest, opening) => rest.replace(opening, ''), stripTaskTail(request))
    .trim()
    .slice(0, TITLE_MAX_LENGTH);
  return ask(`Могу оформить это задачей${title && ` «${title}»`}. Скажи «создай задачу …» — пока не пишу.`);
}
