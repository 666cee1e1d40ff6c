import { MIN_FEED_HEIGHT_PX } from './feedConstants.ts';
import { firstVisibleMessage } from './firstVisibleMessage.ts';
import { type ThreadScrollEntry, threadScrollMemory } from './threadScrollMemory.ts';

/** Farther than this from the end the button back to it shows. */
const SCROLLED_UP_PX = 180;

interface FeedScrollEvents {
  onScrolledUp: (isScrolledUp: boolean) => void;
  onCaughtUp: () => void;
}

/**
 * The scroll position of one feed: it follows new messages while the reader is at the end, stays where it is when they
 * have scrolled up, and is remembered for each conversation.
 */
export class FeedScroll {
  area: HTMLElement | null = null;
  /** The view is shown; a hidden one keeps its hands off. */
  isActive = true;
  thresholdPx = 0;
  readonly stickRef = { current: true };

  private thread: string | undefined;
  private pendingRestore: ThreadScrollEntry | undefined;
  private isDragging = false;
  /** A scroll made by the program: its events are not the reader's. */
  private isJumping = false;
  private isGliding = false;
  private seen = { top: 0, height: 0 };

  constructor(private readonly events: FeedScrollEvents) {}

  openThread(thread: string | undefined): void {
    this.thread = thread;
    this.isDragging = false;
    this.isGliding = false;
    this.recall();
  }

  /** Takes the place that was remembered, to be restored once there is something to scroll. */
  recall(): void {
    this.pendingRestore = this.thread === undefined ? undefined : threadScrollMemory.read(this.thread);
    this.stickRef.current = this.pendingRestore?.stick ?? true;
  }

  restore(hasMessages: boolean): void {
    const entry = this.pendingRestore;
    if (entry && this.isActive && this.isLaidOut() && hasMessages) {
      this.pendingRestore = undefined;
      this.stickRef.current = entry.stick;
      if (!entry.stick) this.returnTo(entry);
      this.events.onScrolledUp(!entry.stick && this.distanceToEnd() > SCROLLED_UP_PX);
      this.save();
    }
    this.pin();
  }

  /** Jumps to the end, if the feed follows it. */
  pin(): void {
    if (!this.area || !this.stickRef.current || this.isDragging || !this.isLaidOut()) return;
    this.jumpTo(this.area.scrollHeight);
    this.save();
  }

  scrollToEnd(behaviour: string): void {
    this.stickRef.current = true;
    this.pendingRestore = undefined;
    this.events.onScrolledUp(false);
    this.events.onCaughtUp();
    if (!this.area) return;
    if (behaviour === 'smooth') {
      this.isGliding = true;
      this.area.scrollTo({ top: this.area.scrollHeight, behavior: 'smooth' });
    } else {
      this.jumpTo(this.area.scrollHeight);
    }
  }

  handleScroll(): void {
    if (this.isGliding && this.distanceToEnd() <= 1) this.isGliding = false;
    if (this.isGliding) this.notePlace();
    if (this.isJumping || this.isGliding || this.pendingRestore || !this.isLaidOut()) return;
    const hasMovedUp = this.hasReaderMovedUp();
    const distance = this.distanceToEnd();
    if (this.stickRef.current && !hasMovedUp && !this.isDragging && distance >= this.thresholdPx) {
      this.pin();
      return;
    }
    this.stickRef.current = distance < this.thresholdPx;
    this.events.onScrolledUp(distance > SCROLLED_UP_PX);
    if (this.stickRef.current) this.events.onCaughtUp();
    this.save();
  }

  /** A search may leave nothing to scroll, and no scroll event says so. */
  handleResize(): void {
    this.pin();
    if (this.stickRef.current || this.pendingRestore || !this.isLaidOut()) return;
    this.events.onScrolledUp(this.distanceToEnd() > SCROLLED_UP_PX);
  }

  handlePress(): void {
    this.isDragging = true;
    this.handleWheel();
  }

  handleRelease(): void {
    if (!this.isDragging) return;
    this.isDragging = false;
    this.handleScroll();
  }

  /** The reader moves the feed: nothing else may. */
  handleWheel(): void {
    this.pendingRestore = undefined;
    this.isGliding = false;
  }

  handleGlideEnd(): void {
    if (!this.isGliding) return;
    this.isGliding = false;
    this.handleScroll();
  }

  /**
   * Scroll events come before the news of a resize, so the end may be far away only because the keyboard has opened or
   * a card has grown.
   */
  private hasReaderMovedUp(): boolean {
    const { top, height } = this.seen;
    this.notePlace();
    return this.seen.top < top && this.seen.height === height;
  }

  private notePlace(): void {
    this.seen = { top: this.area!.scrollTop, height: this.area!.clientHeight };
  }

  private returnTo(entry: ThreadScrollEntry): void {
    const area = this.area!;
    this.jumpTo(entry.top);
    const anchor = entry.anchor && area.querySelector(`[data-chat-message-id="${CSS.escape(entry.anchor)}"]`);
    if (anchor) this.jumpTo(area.scrollTop + distanceBetweenTops(area, anchor) - (entry.offset ?? 0));
  }

  private jumpTo(top: number): void {
    this.isJumping = true;
    this.isGliding = false;
    this.area!.scrollTo({ top, behavior: 'instant' });
    this.notePlace();
    requestAnimationFrame(() => {
      this.isJumping = false;
    });
  }

  private save(): void {
    if (this.thread === undefined || !this.area || !this.isActive || !this.isLaidOut() || this.pendingRestore) return;
    const place = { top: this.area.scrollTop, stick: this.stickRef.current };
    threadScrollMemory.save(this.thread, place.stick ? place : { ...place, ...anchorOf(this.area) });
  }

  private isLaidOut(): boolean {
    return (this.area?.clientHeight ?? 0) >= MIN_FEED_HEIGHT_PX;
  }

  private distanceToEnd(): number {
    const area = this.area;
    return area ? area.scrollHeight - area.scrollTop - area.clientHeight : 0;
  }
}

function anchorOf(area: HTMLElement): Pick<ThreadScrollEntry, 'anchor' | 'offset'> {
  const message = firstVisibleMessage(area);
  return message ? { anchor: message.dataset.chatMessageId, offset: distanceBetweenTops(area, message) } : {};
}

function distanceBetweenTops(area: Element, message: Element): number {
  return message.getBoundingClientRect().top - area.getBoundingClientRect().top;
}
