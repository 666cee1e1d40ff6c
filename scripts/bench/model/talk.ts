import { type Played, say } from './playedModel.ts';
import type { RequestCase } from './requestCase.ts';

/** A conversation with what a model answers to each message, however often it is asked about it. */
export function talk(...turns: readonly [said: string, answer: Played][]): Pick<RequestCase, 'said' | 'answers'> {
  return {
    said: turns.map(([said]) => said),
    answers: (seen) => {
      const last = seen.text.split('Сообщение:').at(-1)?.trim() ?? '';
      const turn = turns.find(([said]) => last === said || last.startsWith(`${said}\n`));
      return (turn?.[1] ?? say(`Не нашла ответа на «${last.slice(0, 80)}».`))(seen);
    },
  };
}
