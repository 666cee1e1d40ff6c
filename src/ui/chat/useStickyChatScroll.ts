import { type RefObject, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { STICK_TO_BOTTOM_PX } from './feedConstants.ts';
import { FeedScroll } from './feedScroll.ts';
import { holdReadRow } from './holdReadRow.ts';
import { useKeepBottomOnViewportShrink } from './useKeepBottomOnViewportShrink.ts';

interface StickyChatOptions {
  /** Names the conversation whose place is remembered. */
  threadKey?: string;
  messageCount: number;
  /** In display order; lets messages that were put in above the end go uncounted. */
  messageIds?: readonly string[];
  thresholdPx?: number;
}

/** The scrolling of every chat feed. `area` is the scrolling element; `active` is false while its view is hidden. */
export function useStickyChatScroll(area: RefObject<HTMLElement | null>, active = true, options: StickyChatOptions) {
  const { threadKey, messageCount, messageIds, thresholdPx = STICK_TO_BOTTOM_PX } = options;
  const [isScrolledUp, setIsScrolledUp] = useState(false);
  const [unreadCount, setUnreadCount] = useState(0);
  const [feed] = useState(() => new FeedScroll({ onScrolledUp: setIsScrolledUp, onCaughtUp: () => setUnreadCount(0) }));
  useFeedElement(feed, area);
  useKeepBottomOnViewportShrink(area);

  const lastId = messageIds?.at(-1);
  const seen = useRef({ count: messageCount, lastId });

  useLayoutEffect(() => {
    feed.isActive = active;
    feed.thresholdPx = thresholdPx;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another conversation starts anew
  useLayoutEffect(() => {
    feed.openThread(threadKey);
    seen.current = { count: messageCount, lastId };
    setIsScrolledUp(false);
    setUnreadCount(0);
  }, [feed, threadKey]);

  useLayoutEffect(() => {
    if (active) feed.recall();
  }, [feed, active]);

  const hasMessages = messageCount > 0;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each of these may bring the feed that a place is remembered for
  useLayoutEffect(() => {
    if (active) feed.restore(hasMessages);
  }, [feed, active, hasMessages, threadKey]);

  useEffect(() => {
    const before = seen.current;
    seen.current = { count: messageCount, lastId };
    if (messageCount <= before.count) return;
    const place = before.lastId === undefined ? -1 : (messageIds?.lastIndexOf(before.lastId) ?? -1);
    const arrived = place >= 0 ? messageIds!.length - 1 - place : messageCount - before.count;
    if (feed.stickRef.current) requestAnimationFrame(() => feed.pin());
    else setUnreadCount((count) => count + arrived);
  }, [feed, messageCount, messageIds, lastId]);

  return {
    pin: useCallback(() => feed.pin(), [feed]),
    stickRef: feed.stickRef,
    isScrolledUp,
    unreadCount,
    scrollToBottom: useCallback((behaviour = 'smooth') => feed.scrollToEnd(behaviour), [feed]),
  };
}

/** Ties the feed to its element, which may only appear once the messages have loaded. */
function useFeedElement(feed: FeedScroll, area: RefObject<HTMLElement | null>): void {
  const [element, setElement] = useState<HTMLElement | null>(null);
  useLayoutEffect(() => {
    feed.area = area.current;
    setElement(area.current);
  });

  useEffect(() => {
    if (!element) return;
    const listening = new AbortController();
    const { signal } = listening;
    const passive = { signal, passive: true };
    element.addEventListener('scroll', () => feed.handleScroll(), passive);
    element.addEventListener('scrollend', () => feed.handleGlideEnd(), passive);
    element.addEventListener('wheel', () => feed.handleWheel(), passive);

    // A finger is followed by touch events: its pointer is cancelled as soon as the browser starts to scroll.
    const press = () => feed.handlePress();
    const release = () => feed.handleRelease();
    element.addEventListener('touchstart', press, passive);
    window.addEventListener('touchend', (event) => event.touches.length === 0 && release(), passive);
    window.addEventListener('touchcancel', release, passive);
    element.addEventListener('pointerdown', (event) => event.pointerType !== 'touch' && press(), passive);
    window.addEventListener('pointerup', (event) => event.pointerType !== 'touch' && release(), passive);
    window.addEventListener('pointercancel', (event) => event.pointerType !== 'touch' && release(), passive);

    const sizes = new ResizeObserver(() => feed.handleResize());
    sizes.observe(element);
    if (element.firstElementChild) sizes.observe(element.firstElementChild);
    const letGo = holdReadRow(element, feed.stickRef);
    return () => {
      listening.abort();
      sizes.disconnect();
      letGo();
    };
  }, [feed, element]);
}
