/*
 * Builds the composer's tools for photos, the camera, files and the burn timer, and hands them to
 * `children` to be drawn. Each `FilePicker` passes down a function that opens its chooser, and the
 * nesting brings all three functions into scope where the list is made. Whatever is picked reaches
 * the same `onFiles`.
 */
import Camera from 'lucide-react/icons/camera';
import FileIcon from 'lucide-react/icons/file';
import Flame from 'lucide-react/icons/flame';
import Image from 'lucide-react/icons/image';
import type { ReactNode } from 'react';
import { tx } from '../../../core/i18n/translate.ts';
import type { ComposerTool } from '../../../ui/chat/ChatComposer.tsx';
import { FilePicker } from '../../../ui/files/FilePicker.tsx';

interface AttachmentToolsProps {
  onFiles: (files: File[]) => void;
  onTimer: () => void;
  onError: (text: string) => void;
  /**
   * Lights up the timer tool; the others keep the default `active` of false.
   */
  hasTimer: boolean;
  children: (tools: ComposerTool[]) => ReactNode;
}

/** The composer's tools, with the hidden fields that they open. */
export function AttachmentTools({ onFiles, onTimer, onError, hasTimer, children }: AttachmentToolsProps) {
  const tool = (label: string, Icon: typeof Camera, onClick: () => void, active = false) => ({
    label,
    icon: <Icon size={20} aria-hidden />,
    onClick,
    active,
  });
  // Reports an exception thrown while a chooser opens through `onError`, so that it doesn't escape
  // from the click handler. The inner function is needed because the tools want a handler to call
  // later, not a chooser opened during render.
  const guarded = (openChooser: () => void) => () => {
    try {
      openChooser();
    } catch {
      onError(tx('Не удалось открыть выбор файлов.'));
    }
  };
  return (
    <FilePicker onFiles={onFiles} accept="image/*" multiple label={tx('Фото')}>
      {(pickPhotos) => (
        <FilePicker onFiles={onFiles} accept="image/*" capture="environment" label={tx('Камера')}>
          {(takePhoto) => (
            <FilePicker onFiles={onFiles} multiple label={tx('Файл')}>
              {(pickFiles) =>
                children([
                  tool(tx('Фото'), Image, guarded(pickPhotos)),
                  tool(tx('Камера'), Camera, guarded(takePhoto)),
                  tool(tx('Файл'), FileIcon, guarded(pickFiles)),
                  tool(tx('Сгорит после просмотра'), Flame, onTimer, hasTimer),
                ])
              }
            </FilePicker>
          )}
        </FilePicker>
      )}
    </FilePicker>
  );
}
