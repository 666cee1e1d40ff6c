/*
 * Chooses how an attachment is shown. Its name and type give a kind; without one, or when the
 * browser cannot show the file, a file chip takes over. Otherwise `Media` draws a player, a photo
 * or a button for media that burns. `useAttachmentUrl` supplies the address and `resolve`, and
 * `useReveal` builds on that `resolve` for what must be revealed first.
 */
import RotateCw from 'lucide-react/icons/rotate-cw';
import { type ReactNode, useRef, useState } from 'react';
import { isEphemeralMedia } from '../../../core/files/kinds.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { ChatPhoto } from '../../../ui/chat/ChatPhoto.tsx';
import { Button } from '../../../ui/controls/Button.tsx';
import { PhotoLightbox } from '../../../ui/media/PhotoLightbox.tsx';
import { VoiceNotePlayer } from '../../../ui/voice/VoiceNotePlayer.tsx';
import { isVideoNoteName, isVoiceNote } from '../../data/attachmentNames.ts';
import type { ChatAttachment, ChatMessage } from '../../data/messageTypes.ts';
import { CircleVideoPlayer } from '../ephemeral/CircleVideoPlayer.tsx';
import { EphemeralMediaButton } from '../ephemeral/EphemeralMediaButton.tsx';
import { useReveal } from '../ephemeral/useReveal.ts';
import { FileChip } from './FileChip.tsx';
import { LooseStamp } from './LooseStamp.tsx';
import { useAttachmentUrl } from './useAttachmentUrl.ts';

interface ChatAttachmentViewProps {
  attachment: ChatAttachment;
  message: ChatMessage;
  mine: boolean;
  author: string;
  /** It stands among other pictures. */
  inAlbum: boolean;
  stamp: ReactNode;
}

type MediaKind = 'videoNote' | 'image' | 'voice' | 'video';

export function ChatAttachmentView(props: ChatAttachmentViewProps) {
  const kind = mediaKindOf(props.attachment, props.message.isVideoNote);
  // A scan in TIFF or a drawing: not every browser shows what calls itself a picture, and then it can still be saved.
  const [isUnreadable, setIsUnreadable] = useState(false);
  // Nothing sets the flag back, so the chip stays until the view is mounted anew.
  if (!kind || isUnreadable) return <FileChip {...props} />;
  return <Media {...props} kind={kind} onUnreadable={() => setIsUnreadable(true)} />;
}

/**
 * The order matters: what passes as a voice note is taken before the file name is tested, so a
 * recording called `.webm` does not become a video.
 */
function mediaKindOf({ name, type }: ChatAttachment, isVideoNote?: boolean): MediaKind | null {
  if (type.startsWith('image/')) return 'image';
  if (isVoiceNote(name, type)) return 'voice';
  // The ending helps where the type says nothing: `clip.MP4` sent as `application/octet-stream` is
  // still a video.
  const isVideo = type.startsWith('video/') || /\.(webm|mp4)$/i.test(name);
  // The message's flag counts only together with a video, so it cannot by itself turn another file
  // into a circle.
  if (isVideoNoteName(name, isVideoNote && isVideo)) return 'videoNote';
  return isVideo ? 'video' : null;
}

interface MediaProps extends ChatAttachmentViewProps {
  kind: MediaKind;
  onUnreadable: () => void;
}

/** Every kind has its size before its file arrives, so that nothing moves when it does. */
function Media({ attachment, message, mine, author, inAlbum, stamp, kind, onUnreadable }: MediaProps) {
  const { width, height } = attachment;
  const { viewOnce, timerSec } = message;
  const frame = useRef<HTMLDivElement>(null);
  // A voice note is never treated as burning here, even if its message has a timer.
  const isEphemeral = kind !== 'voice' && isEphemeralMedia(viewOnce, timerSec);
  // The sender's own burning media is not sealed: it opens through `resolve`, without `reveal`.
  const isSealed = isEphemeral && !mine;
  const { url, hasFailed, resolve } = useAttachmentUrl(attachment, frame, { burns: isEphemeral, isSealed });
  const { reveal, burn, expiresAt } = useReveal(message, resolve);
  const [isViewerOpen, setIsViewerOpen] = useState(false);
  // Shared by the circle player and the lightbox, so both work with the same expiry and the same
  // `burn`.
  const burning = { mine, viewOnce, timerSec, expiresAt, onBurn: burn };

  // The viewer opens only if an address came back; an empty result leaves it closed.
  const openPhoto = async () => setIsViewerOpen(Boolean(await (isSealed ? reveal() : resolve())));

  // Load errors of pictures and videos do not bubble, so the frame catches them in the capture
  // phase. Media that burns is left out, or an error would swap it for a file chip. The retry
  // button is kept from sealed media too, as it calls `resolve` past `reveal`.
  return (
    <div
      ref={frame}
      onErrorCapture={isEphemeral ? undefined : onUnreadable}
      className="relative max-w-full rounded-card"
    >
      {kind === 'voice' && <VoiceNotePlayer src={url} mine={mine} author={author} stamp={stamp} />}
      {(kind === 'video' || kind === 'videoNote') && (
        <CircleVideoPlayer
          {...burning}
          src={url}
          author={author}
          circular={kind === 'videoNote'}
          onReveal={isSealed ? reveal : undefined}
        />
      )}
      {kind === 'image' &&
        (isEphemeral ? (
          <EphemeralMediaButton mine={mine} viewOnce={viewOnce} timerSec={timerSec} onClick={openPhoto} />
        ) : (
          <ChatPhoto
            url={url}
            size={width && height ? { width, height } : undefined}
            inAlbum={inAlbum}
            onClick={openPhoto}
          />
        ))}
      {isViewerOpen && <PhotoLightbox {...burning} src={url} alt={tx('Фото')} onClose={() => setIsViewerOpen(false)} />}
      {hasFailed && !isSealed && (
        <Button
          variant="secondary"
          size="sm"
          onClick={resolve}
          className="absolute! inset-0 m-auto h-11 w-fit gap-1.5 px-2"
        >
          <RotateCw size={14} aria-hidden />
          {tx('Повторить загрузку')}
        </Button>
      )}
      {kind !== 'voice' && (
        // The placeholder of media that burns is a bubble, and so a background for the time.
        <LooseStamp className="pointer-events-none absolute right-1.5 bottom-1.5 [[class*=chat-bubble]~&]:bg-transparent">
          {stamp}
        </LooseStamp>
      )}
    </div>
  );
}
