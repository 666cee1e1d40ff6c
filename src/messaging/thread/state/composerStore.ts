import { OFFLINE_SEND_ERROR } from '../../../core/backend/withTimeout.ts';
import { emit } from '../../../core/events/windowEvents.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { isBrowserOffline } from '../../../core/offline/connectivity.ts';
import { holdTabLock, untilLetGo } from '../../../core/offline/tabLock.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { playSound } from '../../../ui/sound/playSound.ts';
import { splitStickers } from '../../../ui/stickers/stickerMarker.ts';
import { isVideoNoteName, isVisualMedia } from '../../data/attachmentNames.ts';
import { rememberLocalMediaUrl } from '../../data/attachments.ts';
import { editConversationMessage } from '../../data/editMessage.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';
import { sendConversationMessage } from '../../data/sendMessage.ts';
import { noteUnsentChat } from '../../data/unsentChats.ts';
import { VIEW_ONCE } from '../ephemeral/burnTimer.ts';
import { describeFailure } from './describeFailure.ts';
import { DraftCopy } from './draftCopy.ts';
import {
  type Content,
  type Draft,
  type FailedSend,
  giveBack,
  isRepeatOf,
  isStillIn,
  type KeptDraft,
  partToBurn,
  splitDraft,
  takeBack,
  timerOf,
} from './failedSends.ts';
import { Observable } from './observable.ts';
import { type OutgoingMessage, optimisticMessage, replyReference } from './optimisticMessage.ts';
import type { ThreadStore } from './threadStore.ts';

export interface ComposerState {
  draft: string;
  files: File[];
  editingId: string | null;
  replyTarget: ChatMessage | null;
  /** For the next photo or video: seconds, `VIEW_ONCE`, or 0 for none. */
  timer: number;
  savingEdit: boolean;
  error: string | null;
}

/** What the thread itself doesn't know of a message. */
export interface Sender {
  authorName: string;
  workspaceId: string | null;
}

/** What the user has chosen for a message beside its content. */
interface Choice extends Pick<ComposerState, 'timer' | 'replyTarget'> {
  givesTextBack?: boolean;
}

/**
 * What the user is writing in one conversation, and its way to the backend. A send that fails comes back here. All tabs
 * show the same: each writes its changes to the device's copy and hears of theirs.
 */
export class ComposerStore extends Observable<ComposerState> {
  /** Hears of a failed send while the conversation isn't on the screen, where `error` would stand. */
  onUnseenFailure: ((error: string) => void) | undefined;

  /** What nobody has confirmed, in the order in which it was written. */
  private unconfirmed: FailedSend[] = [];
  /** Marks its own sends. The lock of that name tells other tabs that it is still there to end them. */
  private readonly name = `composer:${newUuid()}`;
  private readonly letGo = holdTabLock(this.name);
  private readonly waitedFor = new Set<string>();
  /** The draft, with the sends that came back into it, waits here while the field holds a message being edited. */
  private parked: Draft | null = null;
  private edited: ChatMessage | null = null;
  /** The text of an edit that failed. It may have been stored all the same. */
  private failedEdit: string | null = null;
  /** Two requests may overtake each other, so each text waits for the one before it. Uploads run side by side. */
  private lastText: Promise<unknown> = Promise.resolve();
  /** Why the last text that failed did so. */
  private textFailure: unknown = null;
  private readonly copy: DraftCopy;
  /** Not before the copy has been read, nor after the user has signed out. */
  private keepsCopy = false;
  private readonly restored: Promise<void>;
  private readonly stopFollowing: () => void;

  constructor(private readonly thread: ThreadStore) {
    super({ draft: '', files: [], editingId: null, replyTarget: null, timer: 0, savingEdit: false, error: null });
    this.copy = new DraftCopy(thread.userId, thread.conversationId, () => this.saveCopy());
    this.restored = this.restore();
    this.stopFollowing = this.copy.follow(() => void this.followOthers());
    thread.subscribe(() => {
      this.takeBackDelivered();
      this.endStoredEdit();
      this.renewReply();
    });
  }

  set(changes: Partial<ComposerState>): void {
    this.update(changes);
  }

  /** From now on nothing more is written to the device. */
  close(): void {
    this.keepsCopy = false;
    this.stopFollowing();
    this.letGo();
  }

  /** What was being written in a conversation that is gone goes on here. Another tab may have brought it already. */
  continueFrom(lost: ComposerStore): void {
    const { draft, files } = lost.parked ?? lost.state;
    lost.changeDraft(() => ({ draft: '', files: [] }));
    if (draft || files.length > 0) {
      this.changeDraft((own) => ({
        draft: own.draft.includes(draft) ? own.draft : [draft, own.draft].filter(Boolean).join('\n'),
        files: [...files, ...own.files],
      }));
    }
  }

  startEdit(message: ChatMessage): void {
    this.parked ??= { draft: this.state.draft, files: this.state.files };
    this.edited = message;
    this.failedEdit = null;
    this.update({ editingId: message.id, draft: splitStickers(message.text).text, files: [], replyTarget: null });
  }

  endEdit(): void {
    const { parked } = this;
    this.parked = null;
    this.update({ ...parked, editingId: null });
  }

  /** A message that was deleted meanwhile is not written anew: the text waits as a draft. */
  private async sendEdit(text: string): Promise<void> {
    const { edited } = this;
    // A thread that was left forgets its older messages.
    const now = edited && this.thread.knows(edited.id) ? this.thread.find(edited.id) : edited;
    // A photo can do without its words.
    if (!text && !now?.attachments.length) return;
    if (now && !now.deleted && !now.ephemeralConsumed) return this.saveEdit(now, text);
    this.endEdit();
    this.changeDraft(({ draft, files }) => ({ draft: [text, draft].filter(Boolean).join('\n'), files }));
    this.update({ error: tx('Сообщение удалено') });
  }

  /** The text and the picked files; while a message is being edited, its new text. */
  async sendDraft(sender: Sender): Promise<void> {
    const { draft, files, editingId, savingEdit } = this.state;
    const text = draft.trim();
    if (savingEdit || this.refuseOffline()) return;
    if (editingId) return this.sendEdit(text);
    if (!text && files.length === 0) return;
    const { timer, replyTarget } = this.state;
    const contents = splitDraft({ draft: text, files }, this.failed);
    const messages = timer ? contents.flatMap(partToBurn) : contents;
    const answer = messages.find((content) => this.wasAnswerTo(replyTarget, content)) ?? messages.at(-1);
    // The device's copy changes together with the sends that take the draft over.
    super.update({ draft: '', files: [] });
    await Promise.all(
      messages.map((content) =>
        this.deliver(sender, content, { timer, replyTarget: content === answer ? replyTarget : null }),
      ),
    );
  }

  /** Asks the backend which of the failed sends have arrived after all, for a chat that isn't open. Never fails. */
  async findDelivered(): Promise<void> {
    await this.restored;
    await Promise.all(this.failed.map(({ outgoing }) => this.thread.reread(outgoing.id)));
  }

  /** A sticker or a recording, which goes out at once and leaves the draft as it is. */
  async sendAside(sender: Sender, content: Partial<Content>): Promise<void> {
    const { timer, replyTarget } = this.state;
    await this.deliver(sender, { text: '', files: [], ...content }, { timer, replyTarget, givesTextBack: false });
  }

  private wasAnswerTo(replyTarget: ChatMessage | null, content: Content): boolean {
    return this.failed.some((failed) => isRepeatOf(failed, content) && failed.replyTarget?.id === replyTarget?.id);
  }

  private refuseOffline(): boolean {
    if (isBrowserOffline()) this.update({ error: tx(OFFLINE_SEND_ERROR) });
    return isBrowserOffline();
  }

  private async deliver(
    sender: Sender,
    content: Content,
    { replyTarget, givesTextBack = true, ...choice }: Choice,
  ): Promise<void> {
    const timer = content.files.some(isVisualMedia) ? choice.timer : 0;
    const outgoing = this.address(sender, content, { timer, replyTarget });
    const unsent = optimisticMessage(outgoing);
    const send = { outgoing, sender: this.name, text: givesTextBack ? content.text : '', replyTarget };
    this.unconfirmed = [...this.unconfirmed, send];
    this.update({ error: null, replyTarget: null, timer: timer ? 0 : this.state.timer });
    this.thread.addUnsent(unsent);

    const failure = await this.store(outgoing, givesTextBack).catch((reason: unknown) => reason ?? true);
    if (!failure) {
      this.forget(send);
      this.confirm(unsent, this.thread.find(outgoing.id));
    } else {
      for (const { path } of unsent.attachments) URL.revokeObjectURL(path);
      this.comeBack(send);
      this.fail(failure);
    }
    this.saveCopy();
    this.thread.removeUnsent(unsent);
  }

  /** The repeat of a failed send keeps its id: if the first one was stored after all, the backend keeps one. */
  private address(sender: Sender, content: Content, { timer, replyTarget }: Choice): OutgoingMessage {
    const first = this.failed.find((failed) => isRepeatOf(failed, content));
    if (first) this.forget(first);
    return {
      ...sender,
      ...content,
      id: first?.outgoing.id ?? newUuid(),
      conversationId: this.thread.conversationId,
      authorId: this.thread.userId,
      replyTo: replyTarget ? replyReference(replyTarget) : undefined,
      isVideoNote: content.files.some(({ name }) => isVideoNoteName(name)),
      timerSec: timer > 0 ? timer : undefined,
      viewOnce: timer === VIEW_ONCE,
    };
  }

  private async store(outgoing: OutgoingMessage, waitsInDraft: boolean): Promise<void> {
    if (outgoing.files.length > 0) return this.send(outgoing);
    const { textFailure } = this;
    const sent = this.lastText.then(async () => {
      // The text before it has failed meanwhile, and is sent again first.
      if (waitsInDraft && this.textFailure !== textFailure) throw this.textFailure;
      await this.send(outgoing);
    });
    this.lastText = sent.catch((failure) => {
      if (waitsInDraft) this.textFailure = failure;
    });
    return sent;
  }

  private async send(outgoing: OutgoingMessage): Promise<void> {
    const at = this.thread.now();
    try {
      const row = await sendConversationMessage(outgoing);
      if (row) await this.thread.receive(row, at);
    } catch (failure) {
      await this.lookAgain(outgoing.id);
      if (!this.thread.knows(outgoing.id)) throw failure;
    }
  }

  /** An answer may be lost although the row was stored. An open thread hears of the row, another one has to ask. */
  private async lookAgain(messageId: string): Promise<void> {
    if (this.onUnseenFailure) await this.thread.reread(messageId);
  }

  private get failed(): FailedSend[] {
    return this.unconfirmed.filter(({ sender }) => !sender);
  }

  /** Without those that the user has taken out of the draft since. */
  private get unsentInDraft(): FailedSend[] {
    return this.unconfirmed.filter((send) => send.sender || isStillIn(this.parked ?? this.state, send));
  }

  /** Its text and files return to where they were written. */
  private comeBack(send: FailedSend): void {
    const place = this.unconfirmed.indexOf(send);
    this.unconfirmed = this.unconfirmed.with(place, { ...send, sender: undefined });
    this.changeDraft((draft) => giveBack(draft, send, this.unconfirmed.slice(0, place)));
    this.update({
      replyTarget: this.state.replyTarget ?? send.replyTarget,
      // A photo that was meant to burn must not come back as an ordinary one.
      timer: this.state.timer || timerOf(send),
    });
  }

  private forget(send: FailedSend): void {
    this.unconfirmed = this.unconfirmed.filter((other) => other !== send);
  }

  private confirm(unsent: ChatMessage, stored: ChatMessage | undefined): void {
    playSound('sent');
    if (!stored) return;
    for (const [index, { path }] of stored.attachments.entries()) {
      rememberLocalMediaUrl(path, unsent.attachments[index]?.path ?? '');
    }
    emit('direct-chats-changed', { conversationId: stored.conversation_id });
  }

  private async saveEdit(message: ChatMessage, text: string): Promise<void> {
    const at = this.thread.now();
    this.update({ savingEdit: true, error: null });
    try {
      // The reply, the origin and the timer stand in the body too, and must survive its replacement.
      const { reactions: _, ...body } = message;
      const row = await editConversationMessage({ ...body, text, messageId: message.id, previous: message });
      if (row) {
        playSound('save');
        await this.thread.receive(row, at);
      }
      this.update({ savingEdit: false });
      this.endEdit();
    } catch (failure) {
      await this.lookAgain(message.id);
      this.failedEdit = text;
      this.update({ savingEdit: false });
      if (!this.endStoredEdit()) this.fail(failure);
    }
  }

  /** An edit that was reported as failed has shown up in the thread. What was typed since goes on. */
  private endStoredEdit(): boolean {
    const { editingId, savingEdit, draft } = this.state;
    const { failedEdit } = this;
    if (savingEdit || failedEdit === null || this.thread.find(editingId)?.text !== failedEdit) return false;
    this.failedEdit = null;
    this.update({ error: null });
    if (draft.trim() === failedEdit) this.endEdit();
    return true;
  }

  private changeDraft(change: (draft: Draft) => Draft): void {
    if (this.parked) this.parked = change(this.parked);
    else this.update(change(this.state));
  }

  private fail(failure: unknown): void {
    const error = describeFailure(failure, OFFLINE_SEND_ERROR);
    this.update({ error });
    if (this.onUnseenFailure) this.onUnseenFailure(error);
    else playSound('error');
  }

  protected override update(changes: Partial<ComposerState>): void {
    super.update(changes);
    this.saveCopy();
  }

  private saveCopy(): void {
    if (!this.keepsCopy) return;
    const { timer, replyTarget } = this.state;
    const { draft, files } = this.parked ?? this.state;
    const failed = this.unsentInDraft;
    this.copy.write({ draft, files, timer, replyTarget, failed });
    const hasFailed = failed.some(({ sender }) => !sender);
    const state = hasFailed ? 'failed' : failed.length > 0 ? 'under way' : null;
    noteUnsentChat(this.thread.userId, this.thread.conversationId, state);
  }

  /** Puts what an earlier page has left behind before what was typed since this one opened. */
  private async restore(): Promise<void> {
    const kept = await this.copy.read();
    this.keepsCopy = true;
    const typed = this.parked ?? this.state;
    this.adopt({
      failed: kept.failed,
      draft: [kept.draft, typed.draft].filter(Boolean).join('\n'),
      files: [...kept.files, ...typed.files],
      timer: this.state.timer || kept.timer,
      replyTarget: this.state.replyTarget ?? kept.replyTarget,
    });
    this.saveCopy();
  }

  private async followOthers(): Promise<void> {
    await this.restored;
    const kept = await this.copy.read();
    if (this.keepsCopy) this.adopt(kept);
  }

  /** Writes nothing itself, or the tabs would answer each other without end. */
  private adopt({ failed, timer, replyTarget, ...shared }: KeptDraft): void {
    const own = this.unconfirmed.filter(({ sender }) => sender === this.name);
    // The other tab may not have heard yet how a send of this one ended, and two may be sending the same again.
    const others = failed.filter(
      ({ outgoing, sender }) => sender !== this.name && !own.some((send) => send.outgoing.id === outgoing.id),
    );
    this.unconfirmed = [...others, ...own];
    const draft = own.reduce(takeBack, shared);
    if (this.parked) this.parked = draft;
    const error = this.failed.length > 0 ? (this.state.error ?? tx('Не удалось отправить')) : null;
    super.update({ ...(!this.parked && draft), timer, replyTarget: this.asItIsNow(replyTarget), error });
    for (const { sender } of others) if (sender) void this.takeOverFrom(sender);
    this.takeBackDelivered();
  }

  /** What a tab was sending when it closed comes back in those that are left. */
  private async takeOverFrom(sender: string): Promise<void> {
    if (this.waitedFor.has(sender)) return;
    this.waitedFor.add(sender);
    await untilLetGo(sender);
    this.waitedFor.delete(sender);
    if (!this.keepsCopy) return;
    for (const send of this.unconfirmed.filter((send) => send.sender === sender)) {
      this.comeBack(send);
      this.update({ error: tx('Не удалось отправить') });
    }
    this.takeBackDelivered();
  }

  /** The quote that goes out says what the message says now, and nothing of one that was deleted meanwhile. */
  private renewReply(): void {
    const { replyTarget } = this.state;
    const now = this.asItIsNow(replyTarget);
    if (now !== replyTarget) this.update({ replyTarget: now });
  }

  private asItIsNow(message: ChatMessage | null): ChatMessage | null {
    if (!message || !this.thread.knows(message.id)) return message;
    const now = this.thread.find(message.id);
    return now && !now.deleted ? now : null;
  }

  /** A send that was reported as failed has shown up in the thread: it must not wait in the composer too. */
  private takeBackDelivered(): void {
    for (const failed of this.failed.filter(({ outgoing }) => this.thread.knows(outgoing.id))) {
      this.forget(failed);
      const { replyTarget, timer } = this.state;
      this.changeDraft((draft) => takeBack(draft, failed));
      this.update({
        replyTarget: replyTarget?.id === failed.outgoing.replyTo?.id ? null : replyTarget,
        timer: timerOf(failed) ? 0 : timer,
        error: this.unsentInDraft.some(({ sender }) => !sender) ? this.state.error : null,
      });
    }
  }
}
