/*
 * Lays out one chat message: its text and stickers in a bubble, its photos, other files, result
 * cards and the proposals that wait for an answer. The content is first split into text, stickers
 * and cards, and each part is drawn by its own component. What the text holds decides the layout:
 * with text, photos and time go inside the bubble; without it, photos and stickers stand alone and
 * the time moves to the files.
 */
import { memo } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import type { WorkspacePeople } from '../../../core/workspace/useWorkspacePeople.ts';
import { StickerRow } from '../../../ui/stickers/StickerRow.tsx';
import { splitStickers } from '../../../ui/stickers/stickerMarker.ts';
import { FormattedText } from '../../../ui/text/FormattedText.tsx';
import { LongText } from '../../../ui/text/LongText.tsx';
import { pendingActionsToConfirm } from '../../engine/actions/actionFilters.ts';
import type { AssistantMessage } from '../../engine/actions/chatRecords.ts';
import { ActionCard, type ProposalHandler } from './ActionCard.tsx';
import { InlineCard } from './InlineCard.tsx';
import { MessageAttachment } from './MessageAttachment.tsx';
import { MessageTime } from './MessageTime.tsx';
import { splitMessage } from './splitMessage.ts';
import './messages.css';

interface MessageBubbleProps {
  message: AssistantMessage;
  /** A later message gives the reason why its action failed. */
  hidesFailure?: boolean;
  /** Follows another message of the same side, or is followed by one. */
  continuesRun?: boolean;
  runGoesOn?: boolean;
  /** Without it, waiting proposals are not shown. */
  onConfirm?: ProposalHandler;
  /** Where a result card looks for a record that the backend does not have yet. */
  workspaceId?: string;
  /**
   * Passed on to the result cards. A task card without it leaves out the row of assignees.
   */
  people?: WorkspacePeople;
  /** People who have too much urgent work already. */
  heavyNames?: readonly string[];
}

/**
 * The memo compares props by identity. A message changed in place would not be drawn again, so an
 * update has to bring a new object, and the handler has to be stable to gain anything.
 */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  const { message, hidesFailure, continuesRun, runGoesOn, onConfirm, workspaceId, people, heavyNames } = props;
  const { tx } = useLanguage();
  const { id, content, attachments, proposed_actions, created_at } = message;
  const mine = message.role === 'user';
  const proposals = pendingActionsToConfirm(proposed_actions);
  // The second argument is truthy when a later message tells the failure or when a proposal here
  // carries an error of its own. In both cases the reason is available elsewhere in the chat.
  const { text, stickers, cards } = splitMessage(
    message,
    hidesFailure || proposals.some(({ result }) => result?.error),
  );
  const side = mine ? 'end' : 'start';
  // An attachment without a type is not taken for a photo and ends up among the files below.
  const photos = attachments?.filter(({ type }) => type?.startsWith('image/')) ?? [];
  // A single photo is not an album, so it gets neither the album class nor the album form.
  const inAlbum = photos.length > 1;
  // Without text the last photo carries the time: of three photos only the third is stamped. With
  // text the stamp is false, since the bubble shows the time itself. With no photos the whole
  // value is false, which React renders as nothing.
  const album = photos.length > 0 && (
    <div className={`chat-photos ${inAlbum ? 'chat-album' : ''}`}>
      {photos.map((photo) => (
        <div key={photo.url}>
          <MessageAttachment
            attachment={photo}
            mine={mine}
            inAlbum={inAlbum}
            stamp={!text && photo === photos.at(-1) && <MessageTime iso={created_at} />}
          />
        </div>
      ))}
    </div>
  );

  // A row with nothing in it is hidden by its empty: class, so the parts must render nothing at
  // all rather than an empty wrapper. The data-run-goes-on attribute is left out when undefined,
  // which lets a style test its mere presence. A reply's copy button takes the full content
  // without stickers, not the split text, while the user's own messages get no copy button. The
  // remaining files are found by object identity, which works because the photo list holds the
  // same objects.
  return (
    <div
      data-chat-message-id={id}
      data-clustered={continuesRun}
      data-run-goes-on={runGoesOn ? '' : undefined}
      className={`chat-row flex flex-col gap-1.5 empty:hidden ${mine ? 'items-end pl-[15%] sm:pl-[25%]' : 'items-start pr-[8%] sm:pr-[15%]'}`}
    >
      {text ? (
        <div className={`group wrap-anywhere flow-root max-w-full ${mine ? 'chat-bubble-mine' : 'chat-bubble-theirs'}`}>
          <span className="sr-only">{`${tx(mine ? 'Вы' : 'Duroz')}: `}</span>
          {album}
          <div>
            {mine ? (
              <p className="inline whitespace-pre-wrap">
                <LongText text={text} />
              </p>
            ) : (
              <FormattedText content={text} className="assistant-text" />
            )}
            {stickers.length > 0 && <StickerRow stickers={stickers} align={side} />}
            <span className="float-right mt-1.5 -mb-0.5 ml-2.5">
              <MessageTime iso={created_at} textToCopy={mine ? undefined : splitStickers(content).text} />
            </span>
          </div>
        </div>
      ) : (
        stickers.length > 0 && <StickerRow stickers={stickers} align={side} />
      )}
      {!text && album}
      {attachments
        ?.filter((file) => !photos.includes(file))
        .map((file) => (
          <MessageAttachment key={file.url} attachment={file} mine={mine} stamp={<MessageTime iso={created_at} />} />
        ))}
      {cards.map((card, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a card keeps its place while its text gets the record's id
        <InlineCard key={place} text={card} workspaceId={workspaceId} people={people} />
      ))}
      {onConfirm &&
        proposals.map((action) => (
          <ActionCard key={action.id} action={action} onConfirm={onConfirm} heavyNames={heavyNames} />
        ))}
    </div>
  );
});
