import { withTimeout } from '../../../core/backend/withTimeout.ts';
import { peekConversationKey } from '../../../core/chatKeys/resolveKey.ts';
import { debounce } from '../../../core/live/debounce.ts';
import { createRefreshRunner } from '../../../core/live/refreshRunner.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../../../core/offline/snapshots.ts';
import { sameItems } from '../../../core/records/sameItems.ts';
import { currentTime } from '../../../core/time/currentTime.ts';
import { HISTORY_PAGE_SIZE, type HistoryCursor, loadMessageRow } from '../../data/history.ts';
import { decodeMessages } from '../../data/messageDecode.ts';
import { compareMessages } from '../../data/messageRules.ts';
import type { ChatMessage, ChatMessageRow } from '../../data/messageTypes.ts';
import { describeFailure } from './describeFailure.ts';
import { KnownMessages, type MessagePage, type Tick } from './knownMessages.ts';
import { Observable } from './observable.ts';
import { storedIdOf } from './optimisticMessage.ts';
import { PAGE_FAILURE_TEXTS, readPage } from './readPage.ts';

export interface ThreadState {
  /** The stored messages, oldest first; then those being sent, whatever the device's clock says. */
  messages: ChatMessage[];
  /** The newest row that the backend has given, shown or hidden: reading goes up to it. */
  newestRow: HistoryCursor | null;
  loading: boolean;
  hasOlder: boolean;
  loadingOlder: boolean;
  error: string | null;
}

/** What a closed thread keeps in memory and on the device. All of it is checked again at the next opening. */
const KEPT_MESSAGES = 3 * HISTORY_PAGE_SIZE;
/** After a longer absence the thread starts from its newest pages, and what it had becomes "older messages". */
const LONGEST_GAP_PAGES = 10;
const RELOAD_DELAY_MS = 120;
/** A message that a reload brings is announced only when it is this new. */
const FRESH_MS = 60_000;

/** The messages of one conversation as one user sees them. */
export class ThreadStore extends Observable<ThreadState> {
  /** Hears each message that the thread didn't know while it was current. */
  onArrival: ((message: ChatMessage) => void) | undefined;

  private readonly known = new KnownMessages();
  private stored: ChatMessage[] = [];
  private unsent: ChatMessage[] = [];
  /** Where the loaded history begins; null when that is the beginning of the conversation. */
  private loadedFrom: HistoryCursor | null = null;
  /** The newest message of the last load. Null after a break: then anything that is shown may have changed. */
  private checkedUpTo: HistoryCursor | null = null;
  private breaks = 0;
  private hasLoaded = false;
  /** What the first load after an opening brings is no news: the user has come for it. */
  private announcesLoads = false;
  private pageReads: Promise<unknown> = Promise.resolve();
  private readonly copyKey: string;

  constructor(
    readonly userId: string,
    readonly conversationId: string,
  ) {
    super({ messages: [], newestRow: null, loading: true, hasOlder: false, loadingOlder: false, error: null });
    this.copyKey = snapshotKey(['e2ee-chat', userId, conversationId]);
  }

  /** Shows the device's copy at once, then what the backend has. */
  async open(): Promise<void> {
    if (!this.hasLoaded) await this.showDeviceCopy();
    await this.catchUp();
  }

  close(): void {
    this.scheduleReload.cancel();
    void this.inTurn(async () => {
      this.announcesLoads = false;
      const oldestKept = this.stored.at(-KEPT_MESSAGES);
      if (!oldestKept) return;
      this.startAt(oldestKept);
      this.show();
    });
  }

  /** Reads what has arrived since the last load. Never fails. */
  readonly reload = createRefreshRunner(
    () => this.inTurn(() => this.load()),
    () => true,
  );
  readonly scheduleReload = debounce(this.reload, RELOAD_DELAY_MS);

  /** After a time in which row changes may have been missed: checks everything that is shown. */
  catchUp(): Promise<void> {
    this.noteBreak();
    return this.reload();
  }

  async loadOlder(): Promise<void> {
    if (this.state.loadingOlder) return;
    this.update({ loadingOlder: true, error: null });
    await this.inTurn(async () => {
      try {
        if (this.loadedFrom) await this.readBefore(this.loadedFrom);
        this.update({ loadingOlder: false });
      } catch (failure) {
        this.update({ loadingOlder: false, error: describeFailure(failure, PAGE_FAILURE_TEXTS.older) });
      }
    });
  }

  /** To be taken before a request whose answer goes to `receive`. */
  now(): Tick {
    return this.known.now();
  }

  knows(id: string): boolean {
    return this.known.has(id);
  }

  find(id: string | null): ChatMessage | undefined {
    return id ? this.known.get(id) : undefined;
  }

  async receive(row: ChatMessageRow, at = this.now()): Promise<void> {
    if (row.conversation_id !== this.conversationId) return;
    // A row change that was too large for the socket comes without its long columns.
    if (!row.created_at || !row.nonce || typeof row.ciphertext !== 'string') return this.reread(row.id);
    const [message] = await decodeMessages(peekConversationKey(this.conversationId), [row]);
    const before = this.known.get(row.id);
    const isNew = !this.known.has(row.id);
    this.known.learn(row.id, message, at);
    if (this.known.get(row.id) === before) return;
    this.show({ newestRow: this.newerOf(row) });
    if (isNew && this.stored.includes(message)) this.onArrival?.(message);
  }

  /** Reads one message again. Never fails. */
  async reread(id: string): Promise<void> {
    const at = this.now();
    try {
      const row = await withTimeout(loadMessageRow(this.conversationId, id));
      if (row) await this.receive(row, at);
    } catch {
      this.noteBreak();
      this.scheduleReload();
    }
  }

  /** Shows what the user has just done, until the backend's row says otherwise. */
  patch(id: string, changes: Partial<ChatMessage>, at = this.now()): void {
    const message = this.known.get(id);
    if (!message) return;
    this.known.learn(id, { ...message, ...changes }, at);
    this.show();
  }

  remove(id: string): void {
    this.known.learn(id, null, this.now());
    this.show();
  }

  hide(ids: readonly string[]): void {
    this.known.hide(ids);
    this.show();
  }

  /** The user has cleared or deleted the chat: nothing of it stays in memory or on the device. */
  clear(): Promise<void> {
    for (const { id } of this.known.list(null)) this.known.learn(id, null, this.now());
    this.loadedFrom = null;
    this.show({ hasOlder: false });
    return putSnapshot(this.copyKey, []);
  }

  /** Its stored row replaces it as soon as that is known, from whatever source. */
  addUnsent(message: ChatMessage): void {
    this.unsent = [...this.unsent, message];
    this.show();
  }

  removeUnsent(message: ChatMessage): void {
    this.unsent = this.unsent.filter((other) => other !== message);
    this.show();
  }

  private noteBreak(): void {
    this.breaks += 1;
    this.checkedUpTo = null;
  }

  private async load(): Promise<void> {
    const { breaks, stored: shownBefore } = this;
    // Not the oldest that is shown: in an empty chat that can be a row change which has overtaken this load.
    const goal = this.checkedUpTo ?? this.loadedFrom;
    const hasHistory = this.hasLoaded || goal !== null;
    const gapBefore = ({ from }: MessagePage) =>
      hasHistory && from && (!goal || compareMessages(from, goal) > 0) ? from : null;
    const mostPages = Math.ceil(shownBefore.length / HISTORY_PAGE_SIZE) + LONGEST_GAP_PAGES;
    if (this.state.error) this.update({ error: null, loading: shownBefore.length === 0 });
    try {
      // The client would go on trying for seconds.
      if (isBrowserOffline()) throw new Error(PAGE_FAILURE_TEXTS.newest);
      const page = await this.readBefore(null);
      if (this.announcesLoads) this.announceFresh(page.messages, shownBefore);
      this.announcesLoads = true;
      let gap = gapBefore(page);
      for (let pages = 1; gap && pages < mostPages; pages++) gap = gapBefore(await this.readBefore(gap));
      if (gap) this.startAt(gap);
      if (breaks === this.breaks) this.checkedUpTo = page.newest;
      this.show({ loading: false, error: null });
    } catch (failure) {
      const error = this.stored.length > 0 ? null : describeFailure(failure, PAGE_FAILURE_TEXTS.newest);
      this.update({ loading: false, error });
    }
  }

  private async readBefore(cursor: HistoryCursor | null): Promise<MessagePage> {
    const at = this.now();
    const page = await readPage(this.userId, this.conversationId, cursor);
    this.known.learnPage(page, at);
    const isFirst = !this.hasLoaded && !this.loadedFrom;
    const reachesFurther = !page.from || (this.loadedFrom && compareMessages(page.from, this.loadedFrom) < 0);
    if (isFirst || reachesFurther) this.loadedFrom = page.from;
    const hadLoaded = this.hasLoaded;
    this.hasLoaded = true;
    this.show({ loading: false, hasOlder: this.loadedFrom !== null, newestRow: this.newerOf(page.newest) });
    // What came or was sent before is shown already, and is no change to `show`.
    if (!hadLoaded) void this.saveDeviceCopy();
    return page;
  }

  private newerOf(row: HistoryCursor | null): HistoryCursor | null {
    const { newestRow } = this.state;
    return row && (!newestRow || compareMessages(row, newestRow) > 0) ? row : newestRow;
  }

  private startAt(cursor: HistoryCursor): void {
    this.loadedFrom = cursor;
    this.known.forgetBefore(cursor);
    this.update({ hasOlder: true });
  }

  private announceFresh(loaded: ChatMessage[], shownBefore: ChatMessage[]): void {
    const newestBefore = shownBefore.at(-1);
    for (const message of loaded) {
      const isNew = !newestBefore || compareMessages(message, newestBefore) > 0;
      if (isNew && currentTime().getTime() - Date.parse(message.created_at) < FRESH_MS) this.onArrival?.(message);
    }
  }

  /** Each page is asked for with the cursor that the one before it has left. */
  private inTurn(work: () => Promise<void>): Promise<void> {
    const turn = this.pageReads.then(work);
    this.pageReads = turn;
    return turn;
  }

  private async showDeviceCopy(): Promise<void> {
    const copy = (await getSnapshot<ChatMessage[]>(this.copyKey))?.data;
    if (this.hasLoaded || !copy?.length) return;
    for (const message of copy) this.known.learn(message.id, message, 0);
    this.loadedFrom = copy[0];
    this.show({ loading: false });
  }

  private readonly saveDeviceCopy = createRefreshRunner(
    () => putSnapshot(this.copyKey, this.stored.slice(-KEPT_MESSAGES)),
    () => this.hasLoaded,
  );

  private show(changes: Partial<ThreadState> = {}): void {
    const stored = this.known.list(this.loadedFrom);
    if (!sameItems(stored, this.stored)) {
      this.stored = stored;
      void this.saveDeviceCopy();
    }
    const messages = [...stored, ...this.unsent.filter(({ id }) => !this.known.has(storedIdOf(id)))];
    this.update({ ...changes, messages: sameItems(messages, this.state.messages) ? this.state.messages : messages });
  }
}
