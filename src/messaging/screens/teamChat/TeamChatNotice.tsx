/*
 * A bar that points to the assistant's separate chat until it is dismissed. Two values on the
 * device decide: one for the whole device, written on dismissal, and one per space that brings the
 * bar back. Following the link counts as dismissing it.
 */
import { useState } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { navigate } from '../../../core/navigation/views.ts';
import { deviceValues } from '../../../core/storage/storedValues.ts';
import { DorozAvatar } from '../../../ui/avatar/DorozAvatar.tsx';
import { CloseButton } from '../../../ui/dialogs/CloseButton.tsx';

const DISMISSED_KEY = 'doroz_split_chat_notice_v1';

/** Says once, and again in a space that the user has just joined, that the assistant has a chat of its own. */
export function TeamChatNotice({ spaceId }: { spaceId: string }) {
  const joinedKey = `doroz_team_chat_hint:${spaceId}`;
  // Read once, when the component mounts. With '1' under both keys the bar shows, because the hint
  // of the space outweighs an earlier dismissal.
  const [isShown, setIsShown] = useState(
    () => deviceValues.read(joinedKey) === '1' || deviceValues.read(DISMISSED_KEY) !== '1',
  );
  if (!isShown) return null;

  const dismiss = () => {
    // Both keys have to change: a hint left behind would show the bar again at the next mount,
    // whatever the other key says.
    deviceValues.remove(joinedKey);
    deviceValues.write(DISMISSED_KEY, '1');
    setIsShown(false);
  };
  const openAssistant = () => {
    dismiss();
    navigate('chat');
  };
  return (
    <div data-bar className="flex shrink-0 items-center gap-3 border-border border-b bg-card pr-2 pl-4 text-small">
      <DorozAvatar size={28} alt="" online />
      <button
        type="button"
        onClick={openAssistant}
        className="flex min-h-12 flex-1 flex-wrap content-center gap-x-2 py-1.5 text-left"
      >
        <span>{tx('Duroz пишет вам отдельно.')}</span>{' '}
        <span className="font-semibold text-accent-text">{tx('Открыть чат с Dudedu')}</span>
      </button>
      <CloseButton onClick={dismiss} />
    </div>
  );
}
