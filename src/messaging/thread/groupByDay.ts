import type { ChatMessage } from '../data/messageTypes.ts';

export interface MessageDay {
  /** Its midnight on the device's clock, in milliseconds. */
  start: number;
  /** Places in the list that was grouped. */
  indexes: number[];
}

/** A message that is being sent carries the device's time, which may lag: it never opens an earlier day. */
export function groupByDay(messages: readonly ChatMessage[]): MessageDay[] {
  const days: MessageDay[] = [];
  let dayEnd = Number.NEGATIVE_INFINITY;
  for (const [index, { created_at }] of messages.entries()) {
    const time = Date.parse(created_at);
    if (days.length === 0 || time >= dayEnd) {
      days.push({ start: new Date(time).setHours(0, 0, 0, 0), indexes: [] });
      dayEnd = new Date(time).setHours(24, 0, 0, 0);
    }
    days.at(-1)!.indexes.push(index);
  }
  return days;
}
