import { recordsHeard, saysHalf } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { beginsTakingBack } from '../../../src/assistant/engine/parser/takesBack.ts';
import { isQuestion } from '../../../src/assistant/engine/requests/questions.ts';
import { isSmallTalk } from '../../../src/assistant/engine/requests/smallTalk.ts';
import { russian, says } from '../../../src/core/text/russianPattern.ts';
import type { WorkspaceRecords } from './records.ts';

const SHOWN = 3;
/** A text to send, or an explanation. */
const WANTS_WORDS = russian`^(?:напиши|набросай|сочини|придумай|посоветуй|объясни|расскажи|подскажи)(?:те)?\>|\<с(?:кольк|кок)[оа]\>`;

/** The answer claims work without a call, or only talks where somebody has told of a record or ordered something. */
export function leftUndone(
  said: string,
  answer: string,
  isTrue: boolean,
  { tasks, assets }: WorkspaceRecords,
): string[] {
  const isTalk = [isQuestion, isSmallTalk, beginsTakingBack].some((is) => is(said)) || says(said, WANTS_WORDS);
  const isOrder = said && !isTalk && !answer.includes('?');
  const all = [...tasks.map(({ id, title }) => ({ id, name: title })), ...assets];
  const named = isOrder ? recordsHeard(all, said).filter(({ name }) => saysHalf(said, name)) : [];
  if (isTrue && named.length === 0) return [];
  const listed = named
    .slice(0, SHOWN)
    .map(({ id, name }) => `${id} «${name}»`)
    .join(', ');
  return [listed ? `${NOTHING_CALLED} Может быть, речь о записях: ${listed}` : NOTHING_CALLED];
}

const NOTHING_CALLED =
  'Инструмент не вызван, поэтому ничего не изменилось. Если человек что-то поручил или рассказал, что сделано, вызови инструмент. Если нет, ответь ещё раз.';
