/*
 * Draws the source of a forward and a quote of the answered message, each only if it is present. A
 * press on the quote scrolls the thread by the id of that message, while the name and text shown
 * come from the reference that the reply carries.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { hiddenAccountLabel } from '../../data/forwardFrom.ts';
import { messagePreviewText } from '../../data/messagePreview.ts';
import type { MessageExtras } from '../../data/messageTypes.ts';
import { useThread } from '../threadContext.ts';

/** Whom a message was forwarded from, and which message it answers. */
export function MessageOrigin({ forwardFrom, replyTo }: Pick<MessageExtras, 'forwardFrom' | 'replyTo'>) {
  const { scrollToMessage } = useThread();
  // A hidden source is shown by the general label even if `authorName` is filled, and a quote with
  // empty text is worded as a deleted message.
  return (
    <>
      {forwardFrom && (
        <p className="wrap-anywhere mb-0.5 font-medium text-accent-text text-small">
          {tx('Переслано от: {name}', { name: forwardFrom.hidden ? hiddenAccountLabel() : forwardFrom.authorName })}
        </p>
      )}
      {replyTo && (
        <button
          type="button"
          onClick={() => scrollToMessage(replyTo.id)}
          className="mt-px mb-1.25 block w-full min-w-44 rounded-[8px] border-accent border-l-3 bg-accent/9 py-1 pr-2.5 pl-2 text-left text-small leading-4.5"
        >
          <span className="block truncate font-semibold text-accent-text">{replyTo.authorName}</span>
          <span className="block truncate">
            {replyTo.text ? messagePreviewText({ text: replyTo.text }) : tx('Сообщение удалено')}
          </span>
        </button>
      )}
    </>
  );
}
