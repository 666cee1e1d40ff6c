import type { HistoryCursor } from '../../data/history.ts';
import { compareMessages, filterHiddenMessages } from '../../data/messageRules.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';

/** A moment of one thread's own clock. Only the order of two ticks means anything. */
export type Tick = number;

/** One page of history, and the stretch about which it says everything. An open end has no cursor. */
export interface MessagePage {
  messages: ChatMessage[];
  /** The last row, also when the user has hidden it. */
  newest: HistoryCursor | null;
  from: HistoryCursor | null;
  before: HistoryCursor | null;
  hiddenIds: Iterable<string>;
  clearedAt: string | null;
}

/**
 * What a thread knows of each stored message. Pages, single reads, answers to writes and row changes arrive in any
 * order, so each carries the tick at which it was asked for, and never replaces what was learnt later than that.
 */
export class KnownMessages {
  private clock: Tick = 0;
  /** `message` is null for one that is gone: a page that was under way must not bring it back. */
  private readonly entries = new Map<string, { message: ChatMessage | null; at: Tick }>();
  private readonly hiddenIds = new Set<string>();
  private clearedAt: string | null = null;

  now(): Tick {
    return ++this.clock;
  }

  has(id: string): boolean {
    return this.entries.has(id);
  }

  get(id: string): ChatMessage | undefined {
    return this.entries.get(id)?.message ?? undefined;
  }

  learn(id: string, message: ChatMessage | null, at: Tick): void {
    const known = this.entries.get(id);
    if (known && known.at > at) return;
    const keepsCopy = known?.message && message && addsNothing(message, known.message);
    this.entries.set(id, { message: keepsCopy ? known.message : message, at });
  }

  learnPage(page: MessagePage, at: Tick): void {
    const listed = new Set(page.messages.map(({ id }) => id));
    for (const [id, { message }] of this.entries) {
      if (message && !listed.has(id) && liesWithin(message, page)) this.learn(id, null, at);
    }
    for (const message of page.messages) this.learn(message.id, message, at);
    this.hide(page.hiddenIds);
    this.clearedAt = page.clearedAt ?? this.clearedAt;
  }

  hide(ids: Iterable<string>): void {
    for (const id of ids) this.hiddenIds.add(id);
  }

  forgetBefore(cursor: HistoryCursor): void {
    for (const [id, { message }] of this.entries) {
      if (message && compareMessages(message, cursor) < 0) this.entries.delete(id);
    }
  }

  /** Oldest first. A change of a message before `from` is known, but would stand there without its neighbours. */
  list(from: HistoryCursor | null): ChatMessage[] {
    const messages: ChatMessage[] = [];
    for (const { message } of this.entries.values()) {
      if (message && liesWithin(message, { from, before: null })) messages.push(message);
    }
    return filterHiddenMessages(messages, { hiddenIds: this.hiddenIds, clearedAt: this.clearedAt }).sort(
      compareMessages,
    );
  }
}

function liesWithin(message: ChatMessage, { from, before }: Pick<MessagePage, 'from' | 'before'>): boolean {
  return (!from || compareMessages(message, from) >= 0) && (!before || compareMessages(message, before) < 0);
}

/** An unchanged message keeps its object, so that its bubble isn't rendered again; and nothing undoes a deletion. */
function addsNothing(next: ChatMessage, known: ChatMessage): boolean {
  const isErased = (message: ChatMessage) => message.deleted || message.ephemeralConsumed;
  return (isErased(known) && !isErased(next)) || fingerprint(next) === fingerprint(known);
}

const fingerprint = (message: ChatMessage): string =>
  JSON.stringify([
    message.ciphertext,
    message.nonce,
    message.text,
    message.edited_at,
    message.ephemeral_opened_at,
    message.reactions,
  ]);
