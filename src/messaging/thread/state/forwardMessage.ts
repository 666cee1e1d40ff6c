/*
 * Refuses the whole batch if one of its messages burns. Otherwise each message in turn has its
 * files fetched while its author's share block is looked up, and both go into a new message. The
 * caller's envelope decides in which chat and under whose name the copy appears.
 */
import { peekConversationKey } from '../../../core/chatKeys/resolveKey.ts';
import { isEphemeralMedia } from '../../../core/files/kinds.ts';
import { downloadChatAttachment } from '../../data/attachments.ts';
import { buildForwardFrom } from '../../data/forwardFrom.ts';
import type { ChatMessage } from '../../data/messageTypes.ts';
import { type SendMessageInput, sendConversationMessage } from '../../data/sendMessage.ts';
import { loadShareBlockedUsers } from '../../data/shareBlock.ts';

type Envelope = Pick<SendMessageInput, 'id' | 'conversationId' | 'workspaceId' | 'authorId' | 'authorName'>;

/**
 * Media that was already consumed is refused too, whatever its `viewOnce` and `timerSec` say.
 */
const burns = ({ ephemeralConsumed, viewOnce, timerSec }: ChatMessage): boolean =>
  ephemeralConsumed === true || isEphemeralMedia(viewOnce, timerSec);

/** Sends copies of messages, one after another. When one of them may not be forwarded, none is. */
export async function forwardMessages(
  messages: readonly ChatMessage[],
  envelopeOf: (message: ChatMessage) => Envelope,
): Promise<void> {
  if (messages.some(burns)) throw new Error('Не удалось переслать сообщение');
  // Waiting for each send keeps the order of the input. A failure ends the loop, and the copies
  // sent before it stay.
  for (const message of messages) await forwardMessage(message, envelopeOf(message));
}

/** The files are stored anew, since the other chat's members may not read this one's. */
async function forwardMessage(message: ChatMessage, envelope: Envelope): Promise<void> {
  const key = peekConversationKey(message.conversation_id);
  // One failed download rejects the whole step, so no copy goes out with part of its files.
  const [blocked, files] = await Promise.all([
    loadShareBlockedUsers([message.author_id]),
    Promise.all(
      message.attachments.map(async (attachment) => {
        const { blob, name } = await downloadChatAttachment(key, attachment);
        return new File([blob], name, { type: blob.type });
      }),
    ),
  ]);
  const { text, isVideoNote, videoDurationSec, author_name, id } = message;
  const forwardFrom = buildForwardFrom({ hidden: blocked.size > 0, authorName: author_name, originalId: id });
  await sendConversationMessage({ ...envelope, text, files, isVideoNote, videoDurationSec, forwardFrom });
}
