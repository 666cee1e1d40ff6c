import { type RefObject, useEffect, useEffectEvent, useRef, useState } from 'react';
import { peekConversationKey } from '../../../core/chatKeys/resolveKey.ts';
import { isExternalAttachmentPath, isPlainAttachment } from '../../data/attachmentNames.ts';
import { downloadChatAttachment, localMediaUrl } from '../../data/attachments.ts';
import type { ChatAttachment } from '../../data/messageTypes.ts';
import { useThread } from '../threadContext.ts';

const NEAR_VIEW = '240px';

/**
 * The address of a photo, video or voice note. It is fetched once: when `frame` comes near the view, or, while it
 * `isSealed`, only when `resolve` is called.
 */
export function useAttachmentUrl(
  attachment: ChatAttachment,
  frame: RefObject<Element | null>,
  { burns, isSealed }: { burns: boolean; isSealed: boolean },
) {
  const { conversationId } = useThread().thread;
  const [url, setUrl] = useState(() => (!isSealed && localAddress(attachment)) || '');
  const [hasFailed, setHasFailed] = useState(false);
  const fetching = useRef<Promise<string> | null>(null);

  const download = async (): Promise<string> => {
    if (isExternalAttachmentPath(attachment.path)) return attachment.path;
    const key = peekConversationKey(conversationId);
    if (!key && !isPlainAttachment(attachment)) return '';
    // Media that burns must not outlive that in the browser's cache.
    const { blob } = await downloadChatAttachment(key, attachment, burns ? 'no-store' : 'default');
    return URL.createObjectURL(blob);
  };

  /** Empty when it could not be had. */
  const resolve = async (): Promise<string> => {
    if (url) return url;
    setHasFailed(false);
    try {
      fetching.current ??= download();
      const address = await fetching.current;
      setUrl(address);
      return address;
    } catch {
      fetching.current = null;
      setHasFailed(true);
      return '';
    }
  };

  const load = useEffectEvent(() => void resolve());
  const isWanted = !isSealed && !url;
  useEffect(() => {
    if (!isWanted || !frame.current) return;
    const retry = () => load();
    const sight = new IntersectionObserver(
      (entries) => {
        if (!entries.some((entry) => entry.isIntersecting)) return;
        sight.disconnect();
        window.addEventListener('online', retry);
        load();
      },
      { root: frame.current.closest('.tg-chat-scroll'), rootMargin: NEAR_VIEW },
    );
    sight.observe(frame.current);
    return () => {
      sight.disconnect();
      window.removeEventListener('online', retry);
    };
  }, [isWanted, frame]);

  useEffect(() => () => void fetching.current?.then(URL.revokeObjectURL, () => {}), []);

  return { url, hasFailed, resolve };
}

/** What the user has sent from this page needs no download. */
const localAddress = ({ path }: ChatAttachment) => (path.startsWith('blob:') ? path : localMediaUrl(path));
