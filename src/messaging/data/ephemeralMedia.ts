import { supabase } from '../../core/backend/client.ts';
import { isEphemeralMedia } from '../../core/files/kinds.ts';
import { isVisualMedia } from './attachmentNames.ts';
import type { ChatMessageBody, ChatMessageRow } from './messageTypes.ts';

type EphemeralColumns = Pick<ChatMessageRow, 'ephemeral_mode' | 'ephemeral_ttl_seconds' | 'ephemeral_media_kind'>;

/** By these columns the backend times and burns a message; an ordinary one has none. */
export function ephemeralColumns({ viewOnce, timerSec, attachments, isVideoNote }: ChatMessageBody): EphemeralColumns {
  if (!isEphemeralMedia(viewOnce, timerSec)) return {};
  const media = attachments.find(isVisualMedia);
  const kind = isVideoNote ? 'video_note' : media?.type.startsWith('video/') ? 'video' : 'image';
  return {
    ephemeral_mode: viewOnce ? 'view_once' : 'timed',
    ephemeral_ttl_seconds: viewOnce ? null : timerSec,
    ephemeral_media_kind: media ? kind : null,
  };
}

export interface EphemeralOpening {
  opened_at: string | null;
  expires_at: string | null;
  consumed_at: string | null;
  /** This call was the one that opened the message. */
  first_open: boolean;
}

/** Until it is called the backend gives a recipient no file. */
export async function beginEphemeralMedia(messageId: string): Promise<EphemeralOpening> {
  const { data, error } = await supabase.rpc('begin_ephemeral_chat_media', { p_message_id: messageId });
  if (!data) throw new Error(error?.message || 'Не удалось открыть временное медиа');
  return data as EphemeralOpening;
}

/** Burns the message for everybody; gives the row as it is then. */
export async function consumeEphemeralMedia(messageId: string): Promise<ChatMessageRow> {
  const { data, error } = await supabase.rpc('consume_ephemeral_chat_media', { p_message_id: messageId });
  if (!data) throw new Error(error?.message || 'Не удалось закрыть временное медиа');
  return data;
}
