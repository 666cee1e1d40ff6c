/*
 * Turns one message into what stands in its row: a note alone, or a run of bubbles, cards,
 * stickers, pictures and files. `noteFor` is asked first and ends the render if it answers.
 * Otherwise the text is split into stickers and the rest, and the rest into cards and words. Flags
 * taken from those pieces then place the origin, the album and the stamp, which goes to the text
 * if there is one, else to the stickers, else to the last attachment.
 */
import Flame from 'lucide-react/icons/flame';
import Lock from 'lucide-react/icons/lock';
import { Fragment, type ReactNode } from 'react';
import { isEphemeralMedia } from '../../../core/files/kinds.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { splitCardsAndWords } from '../../../core/records/cardText.ts';
import { WorkMagicCard } from '../../../ui/cards/WorkMagicCard.tsx';
import { StickerRow } from '../../../ui/stickers/StickerRow.tsx';
import { splitStickers } from '../../../ui/stickers/stickerMarker.ts';
import type { ChatAttachment, ChatMessage } from '../../data/messageTypes.ts';
import { isLocked } from '../messageKinds.ts';
import { useThread } from '../threadContext.ts';
import { ChatAttachmentView } from './ChatAttachmentView.tsx';
import { LooseStamp } from './LooseStamp.tsx';
import { MessageOrigin } from './MessageOrigin.tsx';

interface MessageContentProps {
  message: ChatMessage;
  mine: boolean;
  author: string;
  /** Time and ticks. They stand in the text, or else with the last thing that the message shows. */
  stamp: ReactNode;
}

export function MessageContent({ message, mine, author, stamp }: MessageContentProps) {
  const { workspaceId } = useThread();
  // `flow-root` makes the bubble enclose the floated stamp, which could otherwise stick out below
  // a short last line.
  const bubble = `${mine ? 'chat-bubble-mine' : 'chat-bubble-theirs'} flow-root max-w-full shadow-card`;
  const inlineStamp = <span className="float-right mt-2 -mr-0.5 -mb-0.75 ml-2.5">{stamp}</span>;

  const note = noteFor(message);
  if (note) {
    return (
      <div className={`${bubble} text-muted italic`}>
        {note}
        {inlineStamp}
      </div>
    );
  }

  const { text, stickers } = splitStickers(message.text);
  const { attachments, opEventId, replyTo, forwardFrom } = message;
  const pieces = splitCardsAndWords(text);
  // Without pieces `at(-1)` gives undefined, so this is false and a message of stickers alone
  // draws its row outside a bubble.
  const endsInWords = pieces.at(-1)?.isCard === false;
  const origin = (replyTo || forwardFrom) && <MessageOrigin replyTo={replyTo} forwardFrom={forwardFrom} />;
  const stickerRow = <StickerRow stickers={stickers} align={mine ? 'end' : 'start'} />;
  const pictures = attachments.filter(isPicture);
  const files = attachments.filter((attachment) => !isPicture(attachment));
  // A file wins over a picture because the files are drawn below the album: with one photo and two
  // files, the second file gets the stamp.
  const stamped = text || stickers.length > 0 ? null : (files.at(-1) ?? pictures.at(-1));
  const attachmentView = (attachment: ChatAttachment) => (
    <ChatAttachmentView
      // The path changes once the file is stored, its place never.
      key={attachments.indexOf(attachment)}
      attachment={attachment}
      message={message}
      mine={mine}
      author={author}
      inAlbum={pictures.length > 1}
      stamp={attachment === stamped ? stamp : null}
    />
  );
  const album = pictures.length > 0 && (
    <div className={`chat-photos ${pictures.length > 1 ? 'chat-album' : ''}`}>{pictures.map(attachmentView)}</div>
  );
  const beginsInWords = pieces[0]?.isCard === false;
  // A round note has no bubble, and what burns is one itself until it is opened.
  const { isVideoNote, viewOnce, timerSec } = message;
  // An album needs a bubble to go into, made by opening words or by an origin. A captioned photo
  // shares the bubble of its caption; if the text opens with a card and there is no origin, the
  // album stands by itself after the pieces.
  const sharesBubble = (beginsInWords || origin) && !isVideoNote && !isEphemeralMedia(viewOnce, timerSec);

  return (
    <>
      {origin && !beginsInWords && (
        <div className={`${bubble} *:last:mb-0`}>
          {origin}
          {sharesBubble && album}
        </div>
      )}
      {pieces.map(({ text: piece, isCard }, place) => {
        // Take words, a card, then words: the third piece gets both the stickers and the stamp. If
        // the card came last, it would get the stamp, and the stickers would follow it outside.
        const isLast = place === pieces.length - 1;
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: the same card may stand in a message twice
          <Fragment key={place}>
            {isCard ? (
              <WorkMagicCard text={piece} workspaceId={workspaceId} eventId={opEventId} stamp={isLast && stamp} />
            ) : (
              <div className={bubble}>
                {place === 0 && origin}
                {place === 0 && sharesBubble && album}
                <div>
                  <WorkMagicCard text={piece} />
                  {isLast && stickerRow}
                  {isLast && inlineStamp}
                </div>
              </div>
            )}
          </Fragment>
        );
      })}
      {!endsInWords && stickerRow}
      {!text && stickers.length > 0 && <LooseStamp>{stamp}</LooseStamp>}
      {!sharesBubble && album}
      {files.map(attachmentView)}
    </>
  );
}

/**
 * Videos count as pictures and join the album, while `audio/ogg` or an empty type goes to the
 * files.
 */
const isPicture = ({ type }: ChatAttachment): boolean => /^(?:image|video)\//.test(type);

/** What stands in place of a content that is gone or can't be shown. */
function noteFor(message: ChatMessage): ReactNode {
  const marked = (Icon: typeof Lock, text: string) => (
    <>
      <Icon size={15} aria-hidden className="mr-1.5 inline align-[-2px]" />
      {text}
    </>
  );
  // The first match wins, so a deleted message reads as deleted even if it was also an invitation,
  // had burned or is locked.
  if (message.deleted) return tx('Сообщение удалено');
  if (message.hockeyInvite) return tx('Приглашение в игру · архив');
  if (message.ephemeralConsumed) return marked(Flame, message.text);
  return isLocked(message) ? marked(Lock, tx('Зашифровано')) : null;
}
