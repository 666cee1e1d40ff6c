import { type Played, type Seen, say } from '../playedModel.ts';

const sinceTheMessage = ({ text }: Seen): string => text.split('Сообщение:').at(-1) ?? '';

/** Tells what a question has brought, and goes on otherwise. */
export const heard =
  (needed: RegExp, conclusion: string, otherwise: Played): Played =>
  (seen) =>
    needed.test(sinceTheMessage(seen)) ? say(conclusion)(seen) : otherwise(seen);
