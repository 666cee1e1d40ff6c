const USUAL_REPLIES = ['hello', 'thanks', 'zen'];
const AT_WORK = ['work', 'think', 'zen'];
const FINISHED = ['done', 'thanks', 'hello'];
const IN_HASTE = ['hurry', 'new-task', 'done'];

const STICKER_REPLIES: Readonly<Record<string, readonly string[]>> = {
  hello: USUAL_REPLIES,
  work: AT_WORK,
  think: AT_WORK,
  zen: AT_WORK,
  done: FINISHED,
  thanks: FINISHED,
  hurry: IN_HASTE,
  'new-task': IN_HASTE,
  shield: ['shield', 'zen', 'thanks'],
};

/** The sticker with which the assistant answers one: a fitting one, but never the same. */
export function pickReplySticker(id: string): string {
  const fitting = Object.hasOwn(STICKER_REPLIES, id) ? STICKER_REPLIES[id]! : USUAL_REPLIES;
  const others = fitting.filter((reply) => reply !== id);
  return others[Math.floor(Math.random() * others.length)]!;
}
