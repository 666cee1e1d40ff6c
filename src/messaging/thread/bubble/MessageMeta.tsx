/*
 * Shows the time of a message, whether it was edited and how far it has got.
 * `messageDeliveryStatus` judges the last from whose message it is, the number of peers and
 * whether it was read, and `DELIVERY_MARKS` turns the answer into an icon.
 */
import Check from 'lucide-react/icons/check';
import CheckCheck from 'lucide-react/icons/check-check';
import Clock from 'lucide-react/icons/clock';
import { tx } from '../../../core/i18n/translate.ts';
import { formatMessageTime } from '../../../core/time/messageTime.ts';
import { messageDeliveryStatus } from '../../data/messageRules.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';
import { useThread } from '../threadContext.ts';

/**
 * The labels pass through `tx` at render, not here, so they are not fixed to the language in force
 * when the module loads.
 */
const DELIVERY_MARKS = {
  pending: { Icon: Clock, label: 'Отправляется', look: 'p-0.5' },
  sent: { Icon: Check, label: 'Отправлено', look: '' },
  read: { Icon: CheckCheck, label: 'Прочитано', look: 'text-accent-text' },
};

export function MessageMeta({
  message,
  mine,
  readByPeer,
}: {
  message: ChatMessage;
  mine: boolean;
  readByPeer: boolean;
}) {
  const { peerCount } = useThread();
  const status = messageDeliveryStatus({ mine, peerCount, messageId: message.id, readByPeer });
  // `none` has no entry in the table; it gives false, and no icon is drawn.
  const mark = status !== 'none' && DELIVERY_MARKS[status];
  return (
    <span className="flex shrink-0 items-center gap-1 whitespace-nowrap font-normal text-caption text-muted not-italic leading-4">
      {message.edited && !message.deleted && `${tx('изм.')} `}
      {formatMessageTime(message.created_at, 'ru')}
      {mark && <mark.Icon size={16} role="img" aria-label={tx(mark.label)} className={mark.look} />}
    </span>
  );
}
