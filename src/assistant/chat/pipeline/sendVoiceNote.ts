/*
 * Turns a recording into a chat message: a placeholder is shown while the words and the uploaded
 * file are fetched side by side, then `sendChatMessage` sends what was obtained.
 */
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { transcribeVoice } from '../../../ui/voice/transcribeVoice.ts';
import { isMeaningfulTranscript } from '../../../ui/voice/transcriptFilter.ts';
import type { ChatSession } from '../chatSession.ts';
import { newMessage } from '../thread/storeMessage.ts';
import { prepareChatAttachment } from './chatAttachments.ts';
import { sendChatMessage } from './sendChatMessage.ts';

/** Sends a recording with its words. False when neither could be had: the caller must then keep the recording. */
export async function sendVoiceNote(session: ChatSession, recording: File): Promise<boolean> {
  const { thread, toast } = session;
  const { name, type, size } = recording;
  const url = URL.createObjectURL(recording);
  const attachments = [{ url, name, type: type || 'audio/webm', size }];
  // The temporary id is used to take the placeholder out again; the message that is really sent
  // gets its own.
  const placeholder = newMessage(thread, { id: `tmp-${newUuid()}`, role: 'user', content: '', attachments });
  thread.append(placeholder);
  session.setState({ uploading: true });

  // Each half catches its own failure, so losing the words does not lose the file, nor the other
  // way round.
  const [heard, attachment] = await Promise.all([
    transcribeVoice(recording).catch(() => ''),
    prepareChatAttachment(recording, session.personalWorkspaceId ?? session.gate.workspaceId).catch(() => null),
  ]);
  session.setState({ uploading: false });
  thread.remove(placeholder.id);
  URL.revokeObjectURL(url);

  const words = isMeaningfulTranscript(heard) ? heard : '';
  // Words alone will do unless another send is running: `sendChatMessage` puts only files back
  // into the composer, so bare words would be lost there.
  if (!attachment && (!words || session.memory.isSending)) {
    toast.error(tx('Не удалось отправить голосовое'));
    return false;
  }
  if (!words) toast.info(tx('Речь не распозналась — отвечу по записи, если получится.'));
  await sendChatMessage(session, words, attachment ? [attachment] : []);
  return true;
}
