/*
 * Offers an audio and a video call to the other person in a direct chat. It reads the state of the
 * chat request for the conversation and shows nothing while that is unknown, pending or declined.
 */
import Phone from 'lucide-react/icons/phone';
import Video from 'lucide-react/icons/video';
import { tx } from '../../../core/i18n/translate.ts';
import { useLoader } from '../../../core/live/useLoader.ts';
import { type CallInfo, type CallKind, useCall } from '../../../core/navigation/callContext.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { loadChatRequestState } from '../../data/chatRequests.ts';

/** Nobody is rung by a stranger: they appear once the invitation is accepted. */
export function CallButtons(callee: Omit<CallInfo, 'kind' | 'outgoing'>) {
  const { conversationId } = callee;
  const call = useCall();
  const request = useLoader({
    key: call && `chat-request:${conversationId}`,
    read: () => loadChatRequestState(conversationId),
    tables: [{ table: 'direct_chat_requests', filter: `conversation_id=eq.${conversationId}` }],
  });
  // Waiting for the data keeps the buttons from flashing up before it is known whether a request
  // is still open.
  if (!call || !request.data || request.data.request || request.data.isDeclined) return null;

  // Both buttons are disabled during any call, so neither can start a second one.
  const button = (kind: CallKind) => ({
    disabled: call.phase !== 'idle',
    // The callee comes without a kind; the button pressed adds it.
    onClick: () => void call.startCall({ ...callee, kind }),
  });
  return (
    <>
      <IconButton hint label={tx('Позвонить')} {...button('audio')}>
        <Phone size={20} aria-hidden />
      </IconButton>
      <IconButton hint label={tx('Видеозвонок')} {...button('video')}>
        <Video size={21} aria-hidden />
      </IconButton>
    </>
  );
}
