import Camera from 'lucide-react/icons/camera';
import FileUp from 'lucide-react/icons/file-up';
import ImageIcon from 'lucide-react/icons/image';
import Trash from 'lucide-react/icons/trash-2';
import { type ReactNode, type RefObject, useEffect, useEffectEvent } from 'react';
import { useLanguage } from '../../../core/i18n/useLanguage.ts';
import { ChatComposer } from '../../../ui/chat/ChatComposer.tsx';
import { ComposerField } from '../../../ui/chat/ComposerField.tsx';
import { SendButton } from '../../../ui/chat/SendButton.tsx';
import { FilePicker } from '../../../ui/files/FilePicker.tsx';
import { PendingFiles } from '../../../ui/files/PendingFiles.tsx';
import { usePendingFiles } from '../../../ui/files/usePendingFiles.ts';
import { stickerMarker } from '../../../ui/stickers/stickerMarker.ts';
import { useToast } from '../../../ui/toast/useToast.ts';
import { HoldToTalkButton } from '../../../ui/voice/HoldToTalkButton.tsx';
import { RecordingMeter } from '../../../ui/voice/RecordingMeter.tsx';
import { useHoldToTalkRecorder } from '../../../ui/voice/useHoldToTalkRecorder.ts';
import type { ActionGateContext } from '../../engine/actions/gate.ts';
import type { ChatStateStore } from '../chatState.ts';
import { prepareChatAttachment } from '../pipeline/chatAttachments.ts';
import { useChatState } from '../thread/useChatSession.ts';
import { ComposerFiles } from './ComposerFiles.tsx';
import { QuickTools } from './QuickTools.tsx';

interface AssistantComposerProps {
  chat: ChatStateStore;
  active: boolean;
  /** Where picked files are stored. */
  workspaceId: string | null;
  field: RefObject<HTMLTextAreaElement | null>;
  placeholder: string;
  /** Shows the commonest requests that these rights allow above an empty field. */
  quickTools?: ActionGateContext;
  /** Without a text, what the composer holds is to be sent; with one, that text alone. */
  onSend: (text?: string) => void;
  /** False when the recording went nowhere: the composer then keeps it. */
  onVoice: (recording: File) => Promise<boolean>;
  /** The user records or attaches something. */
  onBegin?: () => void;
  onFocus?: () => void;
  onClear?: () => void;
}

export function AssistantComposer(props: AssistantComposerProps) {
  const { chat, active, workspaceId, field, placeholder, quickTools, onSend, onVoice, onBegin, onFocus, onClear } =
    props;
  const { tx } = useLanguage();
  const toast = useToast();
  const input = useChatState(chat, 'input');
  const attachments = useChatState(chat, 'attachments');
  const busy = useChatState(chat, 'busy');
  const isVoiceUploading = useChatState(chat, 'uploading');
  const picked = usePendingFiles((file) => attachFile(chat, file, workspaceId));
  const isUploading = picked.isUploading || isVoiceUploading;
  const isBlocked = busy || isUploading;

  const recorder = useHoldToTalkRecorder({
    disabled: isBlocked,
    async onVoiceReady(recording) {
      onBegin?.();
      if (!(await onVoice(recording))) await picked.add([recording]);
    },
    onError(text) {
      onBegin?.();
      toast.error(text);
      chat.setError(text);
    },
  });
  const cancelRecording = useEffectEvent(() => recorder.cancel());
  useEffect(() => {
    if (!active) cancelRecording();
  }, [active]);

  const hasDraft = input.trim() !== '' || attachments.length > 0;
  const setInput = (text: string) => chat.setState({ input: text });
  const send = (text?: string) => {
    if (!isBlocked && (text || hasDraft)) onSend(text);
  };
  const beginOrder = (text: string) => {
    setInput(text);
    field.current?.focus();
  };
  const addFiles = (files: File[]) => {
    onBegin?.();
    void picked.add(files);
  };

  return (
    <FilePickers onFiles={addFiles} onError={chat.setError}>
      {({ camera, gallery, files }) => (
        <div className="relative px-3 pb-1.5">
          <div data-tour="chat-input" className="mx-auto flex max-w-180 flex-col gap-0.5">
            {quickTools && !hasDraft && !recorder.recording && (
              <QuickTools gate={quickTools} disabled={isBlocked} onPhoto={camera} onBegin={beginOrder} onSend={send} />
            )}
            <PendingFiles queue={picked} />
            <ChatComposer
              inputRef={field}
              value={input}
              onChange={setInput}
              onSelectSticker={({ id }) => send(stickerMarker(id))}
              recording={recorder.recording}
              disabled={isBlocked || recorder.recording}
              attachments={
                <ComposerFiles files={attachments} onChange={(kept) => chat.setState({ attachments: kept })} />
              }
              tools={[
                { label: tx('Фото из галереи'), icon: <ImageIcon size={18} />, onClick: gallery },
                { label: tx('Снять на камеру'), icon: <Camera size={18} />, onClick: camera },
                { label: tx('Файл с устройства'), icon: <FileUp size={18} />, onClick: files },
                ...(onClear ? [{ label: tx('Очистка истории'), icon: <Trash size={18} />, onClick: onClear }] : []),
              ]}
              action={
                hasDraft ? (
                  <SendButton disabled={isBlocked} onClick={() => send()} />
                ) : (
                  <HoldToTalkButton
                    title={tx('Удерживайте, чтобы записать голосовое')}
                    disabled={isBlocked}
                    recording={recorder.recording}
                    canceling={recorder.canceling}
                    bind={recorder.bind}
                  />
                )
              }
            >
              {recorder.recording ? (
                <RecordingMeter
                  elapsedMs={recorder.elapsedMs}
                  levels={recorder.levels}
                  canceling={recorder.canceling}
                />
              ) : (
                <ComposerField
                  ref={field}
                  value={input}
                  onChange={setInput}
                  onSend={() => send()}
                  onFocus={onFocus}
                  placeholder={placeholder}
                />
              )}
            </ChatComposer>
            <p className="roomy-only mx-auto flex min-h-8 max-w-80 items-center text-center text-caption text-muted sm:min-h-6 sm:max-w-none">
              {isUploading
                ? tx('Загрузка файла...')
                : tx('Doroz может ошибаться. Проверяйте важные суммы, сроки и решения перед подтверждением.')}
            </p>
          </div>
        </div>
      )}
    </FilePickers>
  );
}

async function attachFile(chat: ChatStateStore, file: File, workspaceId: string | null): Promise<boolean> {
  try {
    const attachment = await prepareChatAttachment(file, workspaceId);
    chat.setState({ attachments: [...chat.getState().attachments, attachment], error: null });
    return true;
  } catch (failure) {
    chat.setError((failure as Error).message);
    return false;
  }
}

interface FilePickersProps {
  onFiles: (files: File[]) => void;
  onError: (text: string) => void;
  children: (open: Record<'camera' | 'gallery' | 'files', () => void>) => ReactNode;
}

function FilePickers({ onFiles, onError, children }: FilePickersProps) {
  const { tx } = useLanguage();
  // A phone's shell throws when it may not show the photos.
  const guarded = (open: () => void) => () => {
    try {
      open();
    } catch {
      onError(
        tx('Не удалось открыть выбор файлов. В настройках Android: Приложения → Duroz → Разрешения → Фото и видео.'),
      );
    }
  };
  return (
    <FilePicker onFiles={onFiles} accept="image/*" capture="environment" label={tx('Снять на камеру')}>
      {(camera) => (
        <FilePicker onFiles={onFiles} accept="image/*,video/*" label={tx('Фото из галереи')}>
          {(gallery) => (
            <FilePicker onFiles={onFiles} multiple label={tx('Файл с устройства')}>
              {(files) => children({ camera: guarded(camera), gallery: guarded(gallery), files: guarded(files) })}
            </FilePicker>
          )}
        </FilePicker>
      )}
    </FilePicker>
  );
}
