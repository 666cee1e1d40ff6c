/*
 * Renders the input row of a thread and turns typing, picked files, stickers and recordings into
 * calls on the thread's composer store. The draft, files, edit, reply target and timer live in
 * that store and arrive through useSyncExternalStore, so they don't depend on this component
 * staying mounted. Text with its files goes out through sendDraft, while stickers and recorded
 * notes go through sendAside with content of their own. The slot for the main button holds either
 * the send button or the record button, depending on what there is to send and whether a recording
 * runs.
 */
import { type RefObject, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import { useOfflineStatus } from '../../../core/offline/useOfflineStatus.ts';
import { ChatComposer } from '../../../ui/chat/ChatComposer.tsx';
import { ComposerField } from '../../../ui/chat/ComposerField.tsx';
import { SendButton } from '../../../ui/chat/SendButton.tsx';
import { stickerMarker } from '../../../ui/stickers/stickerMarker.ts';
import { HoldToTalkButton } from '../../../ui/voice/HoldToTalkButton.tsx';
import { RecordingMeter } from '../../../ui/voice/RecordingMeter.tsx';
import { BurnTimerSheet } from '../ephemeral/BurnTimerSheet.tsx';
import type { ComposerStore, Sender } from '../state/composerStore.ts';
import type { FeedHandle } from '../ThreadFeed.tsx';
import { useThread } from '../threadContext.ts';
import { useTypingSignal } from '../typing.ts';
import { VideoNoteRecordingOverlay } from '../videoNote/VideoNoteRecordingOverlay.tsx';
import { AttachmentTools } from './AttachmentTools.tsx';
import { ComposerChips } from './ComposerChips.tsx';
import { useNoteRecorders } from './useNoteRecorders.ts';

interface ThreadComposerProps {
  sender: Sender;
  placeholder: string;
  feed: RefObject<FeedHandle | null>;
}

const RECORD_BUTTON_TITLES = {
  audio: 'Удерживайте для голосового, нажмите для переключения в режим кружка',
  video: 'Удерживайте для записи кружка, нажмите для переключения на микрофон',
};

export function ThreadComposer({ sender, placeholder, feed }: ThreadComposerProps) {
  const { thread, composer } = useThread();
  const state = useSyncExternalStore(composer.subscribe, composer.getState);
  const { draft, files, editingId, replyTarget, timer, savingEdit } = state;
  const field = useRef<HTMLTextAreaElement>(null);
  const [isTimerSheetOpen, setIsTimerSheetOpen] = useState(false);
  const isOffline = useOfflineStatus();
  const sendTypingState = useTypingSignal(thread, sender.authorName);
  // Wider than the flag given to the recorders below, which leaves out the lost connection.
  const isDisabled = savingEdit || isOffline;

  // The draft keeps the text as typed, but the typing signal looks at the trimmed text: three
  // spaces are stored and still count as not typing.
  const write = (text: string) => {
    composer.set({ draft: text });
    sendTypingState(text.trim() !== '');
  };
  const showError = (error: string) => composer.set({ error });
  // Typing is signalled as over before the message goes out. A new message scrolls the feed to its
  // end; a saved edit leaves the feed where the reader is, since the edited message may stand far
  // above.
  const sendDraft = () => {
    sendTypingState(false);
    if (!editingId) feed.current?.scrollToEnd();
    void composer.sendDraft(sender);
  };
  // The promise is returned because the recorders' onNote expects one; the sticker handler drops
  // it with void.
  const sendAside = (content: Parameters<ComposerStore['sendAside']>[1]) => {
    feed.current?.scrollToEnd();
    return composer.sendAside(sender, content);
  };
  // Not disabled by a lost connection: the note being spoken fails to send and waits among the files.
  const { mode, voice, video, current } = useNoteRecorders({
    disabled: savingEdit,
    onNote: sendAside,
    onError: showError,
  });

  // An edit takes precedence over a reply. The effect depends on the id, so going from one reply
  // target to another focuses the field again, while typing does not.
  const concerned = editingId ?? replyTarget?.id;
  useEffect(() => {
    if (concerned) field.current?.focus({ preventScroll: true });
  }, [concerned]);

  // An edit counts as sendable even with an empty draft. This keeps the send button in place
  // during an edit, so no recording can be started from here until it ends.
  const canSend = draft.trim() !== '' || files.length > 0 || editingId !== null;
  // A running recording keeps its button even if canSend turns true meanwhile, because the gesture
  // handlers in bind sit on that button and would go away with it. For the same reason it isn't
  // disabled when the connection drops in mid-recording; before a recording starts, being offline
  // does disable it.
  const action =
    canSend && !current.recording ? (
      <SendButton onClick={sendDraft} disabled={isDisabled} busy={savingEdit} />
    ) : (
      <HoldToTalkButton
        mode={mode}
        title={tx(RECORD_BUTTON_TITLES[mode])}
        disabled={isDisabled && !current.recording}
        recording={current.recording}
        canceling={current.canceling}
        bind={current.bind}
      />
    );

  // Picked files are appended to the list read from the store at that moment, not to the one from
  // this render, so two quick picks don't overwrite each other. A voice recording replaces the
  // text field with its meter, whereas a video recording leaves the field there, disabled, and
  // adds an overlay. Focusing the field pins the feed one animation frame later.
  return (
    <>
      {mode === 'video' && !canSend && !video.recording && (
        <p className="text-center text-caption text-muted">
          {tx('Зажмите камеру — кружок. Короткий тап — обратно на микрофон')}
        </p>
      )}
      <AttachmentTools
        onFiles={(picked) => composer.set({ files: [...composer.getState().files, ...picked] })}
        onTimer={() => setIsTimerSheetOpen(true)}
        onError={showError}
        hasTimer={timer !== 0}
      >
        {(tools) => (
          <ChatComposer
            inputRef={field}
            value={draft}
            onChange={write}
            onSelectSticker={editingId ? undefined : ({ id }) => void sendAside({ text: stickerMarker(id) })}
            disabled={isDisabled}
            recording={current.recording}
            attachments={<ComposerChips state={state} onOpenTimer={() => setIsTimerSheetOpen(true)} />}
            tools={editingId ? [] : tools}
            action={action}
          >
            {voice.recording ? (
              <RecordingMeter elapsedMs={voice.elapsedMs} levels={voice.levels} canceling={voice.canceling} />
            ) : (
              <ComposerField
                ref={field}
                value={draft}
                onChange={write}
                onSend={sendDraft}
                placeholder={isOffline ? tx('Нет сети — чат не отправляется') : placeholder}
                disabled={isDisabled || video.recording}
                onFocus={() => requestAnimationFrame(() => feed.current?.pin())}
              />
            )}
          </ChatComposer>
        )}
      </AttachmentTools>
      {video.stream && (
        <VideoNoteRecordingOverlay
          stream={video.stream}
          elapsedMs={video.elapsedMs}
          canceling={video.canceling}
          disappearingSec={timer}
        />
      )}
      <BurnTimerSheet
        open={isTimerSheetOpen}
        onClose={() => setIsTimerSheetOpen(false)}
        selectedSec={timer}
        onSelectSec={(sec) => composer.set({ timer: sec })}
      />
    </>
  );
}
