import { isVisualMedia } from '../../data/attachmentNames.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';
import { VIEW_ONCE } from '../ephemeral/burnTimer.ts';
import type { OutgoingMessage } from './optimisticMessage.ts';

/** A send that got no answer. It may have been stored all the same. */
export interface FailedSend {
  outgoing: OutgoingMessage;
  /** The composer that is still trying, in this tab or another. */
  sender?: string;
  /** What went back into the draft; a sticker doesn't. */
  text: string;
  /** The message that it answers. */
  replyTarget: ChatMessage | null;
}

/** What the user had chosen for the photo or video in it, as the composer keeps it. */
export const timerOf = ({ outgoing }: FailedSend): number => (outgoing.viewOnce ? VIEW_ONCE : (outgoing.timerSec ?? 0));

export type Content = Pick<OutgoingMessage, 'text' | 'files' | 'videoDurationSec'>;

export interface Draft {
  draft: string;
  files: File[];
}

/** What the user has written in one conversation and the backend has not confirmed. */
export interface KeptDraft extends Draft {
  timer: number;
  replyTarget: ChatMessage | null;
  /** Their texts and files stand in the draft, unless somebody is still sending them. */
  failed: FailedSend[];
}

/** The draft with a failed send put back: after those that were written before it, before what was typed since. */
export function giveBack({ draft, files }: Draft, failed: FailedSend, earlier: readonly FailedSend[]): Draft {
  const lines: string[] = [];
  let typed = draft;
  for (const { text } of earlier) {
    if (!text || !`${typed}\n`.startsWith(`${text}\n`)) continue;
    lines.push(text);
    typed = typed.slice(text.length + 1);
  }
  return {
    draft: [...lines, failed.text, typed].filter(Boolean).join('\n'),
    files: [...new Set([...failed.outgoing.files, ...files])],
  };
}

/** The draft without a send that was put back. Lines that the user has changed since stay. */
export function takeBack({ draft, files }: Draft, { text, outgoing }: FailedSend): Draft {
  return {
    draft: text ? `\n${draft}\n`.replace(`\n${text}\n`, '\n').slice(1, -1) : draft,
    files: files.filter((file) => !outgoing.files.includes(file)),
  };
}

/** Whether it still waits to be sent again: the user may have thrown it away meanwhile, or a part of it. */
export function isStillIn({ draft, files }: Draft, { text, outgoing }: FailedSend): boolean {
  const hasText = !text || `\n${draft}\n`.includes(`\n${text}\n`);
  return hasText && outgoing.files.every((file) => files.includes(file)) && Boolean(text || outgoing.files.length);
}

/**
 * The messages that a draft stands for. Each failed send that is still whole in it goes out again as itself, and so
 * under its own id: joined to other lines it would be a new message, and doubled if it had been stored after all.
 */
export function splitDraft(whole: Draft, failedSends: readonly FailedSend[]): Content[] {
  const messages: Content[] = [];
  let rest = whole;
  for (const failed of failedSends) {
    const { text, files, videoDurationSec } = failed.outgoing;
    const hasText = !text || (failed.text !== '' && `${rest.draft}\n`.startsWith(`${text}\n`));
    if (!hasText || !files.every((file) => rest.files.includes(file))) continue;
    messages.push({ text, files, videoDurationSec });
    rest = takeBack(rest, failed);
  }
  const text = rest.draft.trim();
  return text || rest.files.length > 0 ? [...messages, { text, files: rest.files }] : messages;
}

export function isRepeatOf({ outgoing }: FailedSend, { text, files }: Content): boolean {
  return (
    outgoing.text === text &&
    outgoing.files.length === files.length &&
    files.every((file) => outgoing.files.includes(file))
  );
}

/** What burns goes out one by one: whichever photo is closed first takes all of its message along. */
export function partToBurn(content: Content): Content[] {
  const [first, ...others] = content.files.filter(isVisualMedia);
  if (!first) return [content];
  const papers = content.files.filter((file) => !isVisualMedia(file));
  return [
    { ...content, files: [first] },
    ...others.map((file) => ({ text: '', files: [file] })),
    ...(papers.length > 0 ? [{ text: '', files: papers }] : []),
  ];
}
