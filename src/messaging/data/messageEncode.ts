import { messagePreviewText } from './messagePreview.ts';
import type { MessageContent, MessageExtras } from './messageTypes.ts';

/** In the order in which they are stored. */
const EXTRA_FIELDS = [
  'opEventId',
  'replyTo',
  'forwardFrom',
  'reactions',
  'timerSec',
  'viewOnce',
  'burnAt',
  'isVideoNote',
  'videoDurationSec',
] as const satisfies (keyof MessageExtras)[];

export interface EncodedMessage {
  ciphertext: string;
  nonce: 'plain';
  notify_preview: string;
}

/** The body is stored in clear, whatever its column is called. */
export function encodeMessageBody(message: MessageContent & MessageExtras): EncodedMessage {
  const { text, attachments, isVideoNote } = message;
  const extras = EXTRA_FIELDS.filter((field) => message[field]).map((field) => [field, message[field]]);
  return {
    ciphertext: JSON.stringify({ text, attachments, ...Object.fromEntries(extras) }),
    nonce: 'plain',
    notify_preview: messagePreviewText({ text, attachments, isVideoNote }),
  };
}
