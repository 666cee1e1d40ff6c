import { createListeners } from '../../../core/events/createListeners.ts';
import { queueOwner } from '../../../core/offline/queueStore.ts';
import { putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import type { AssistantMessage, PendingAction } from '../../engine/actions/chatRecords.ts';

export interface ThreadMessage extends AssistantMessage {
  /** The backend has not confirmed this copy; it is sent again with the next load. */
  unsent?: boolean;
}

/** A placeholder stands for a message that is still being made, and is never stored. */
export const isPlaceholder = ({ id }: Pick<AssistantMessage, 'id'>): boolean => id.startsWith('tmp-');

/** One user's conversation with the assistant. Work that began in a thread ends in it, whatever is shown by then. */
export class AssistantThread {
  messages: readonly ThreadMessage[] = [];
  /** A load has ended: a thread that is empty now has nothing to show. */
  isKnown = false;
  /** Raised by every clear, so that a load that was under way brings nothing back. */
  generation = 0;
  /** While a send handles its reply, the stored rows are half done and must not be shown. */
  isHeld = false;
  /** The ids of the messages with a write under way, once for each write. */
  readonly writing: string[] = [];
  lastLoad: Promise<unknown> = Promise.resolve();
  private lastWrite: Promise<unknown> = Promise.resolve();
  private readonly listeners = createListeners();
  readonly subscribe = this.listeners.subscribe;

  constructor(
    readonly userId: string,
    /** Empty while the personal workspace is loading. */
    readonly workspaceId: string,
  ) {}

  get snapshotKey(): string {
    return snapshotKey(['chat', this.userId, this.workspaceId]);
  }

  find(id: string | null | undefined): ThreadMessage | undefined {
    return this.messages.find((message) => message.id === id);
  }

  /** The message whose proposals include the action. */
  carrierOf(actionId: string | null | undefined): ThreadMessage | undefined {
    return this.messages.find(({ proposed_actions }) => proposed_actions?.some(({ id }) => id === actionId));
  }

  update(change: (messages: readonly ThreadMessage[]) => readonly ThreadMessage[]): void {
    const changed = change(this.messages);
    if (changed === this.messages) return;
    this.messages = changed;
    this.listeners.tell();
    void this.keepOnDevice();
  }

  markKnown(): void {
    if (this.isKnown) return;
    this.isKnown = true;
    this.listeners.tell();
  }

  /** Shows a message at the end, in place of an earlier copy of it. */
  append(message: ThreadMessage): void {
    this.update((messages) => [...messages.filter(({ id }) => id !== message.id), message]);
  }

  remove(messageId: string): void {
    this.update((messages) => messages.filter(({ id }) => id !== messageId));
  }

  patch(messageId: string, change: (message: ThreadMessage) => Partial<ThreadMessage>): void {
    this.update((messages) =>
      messages.map((message) => (message.id === messageId ? { ...message, ...change(message) } : message)),
    );
  }

  /** Changes an action on the screen, in whichever message it stands. */
  patchAction(actionId: string, change: Partial<PendingAction>): void {
    const carrier = this.carrierOf(actionId);
    if (!carrier) return;
    this.patch(carrier.id, ({ proposed_actions }) => ({
      proposed_actions: (proposed_actions ?? []).map((action) =>
        action.id === actionId ? { ...action, ...change } : action,
      ),
    }));
  }

  /** Writes go one after another: the backend stamps the rows, and the stamps are the order of the conversation. */
  inTurn<Result>(messageId: string, write: () => Promise<Result>): Promise<Result> {
    this.writing.push(messageId);
    const turn = this.lastWrite.then(write).finally(() => this.writing.splice(this.writing.indexOf(messageId), 1));
    this.lastWrite = turn.catch(() => undefined);
    return turn;
  }

  private async keepOnDevice(): Promise<void> {
    // An answer that comes after the sign-out must not bring the thread back to the device.
    if (!this.workspaceId || (await queueOwner()) !== this.userId) return;
    await putSnapshot(
      this.snapshotKey,
      this.messages.filter((message) => !isPlaceholder(message)),
    );
  }
}

const THREAD_MESSAGE_CACHE = new Map<string, AssistantThread>();

/** Threads live as long as the page, so one that was shown before is on the screen at once. */
export function threadOf(userId: string, workspaceId: string | null): AssistantThread {
  const key = `${userId}:${workspaceId}`;
  const thread = THREAD_MESSAGE_CACHE.get(key) ?? new AssistantThread(userId, workspaceId ?? '');
  THREAD_MESSAGE_CACHE.set(key, thread);
  return thread;
}
