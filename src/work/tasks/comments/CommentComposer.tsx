import Camera from 'lucide-react/icons/camera';
import Images from 'lucide-react/icons/images';
import Paperclip from 'lucide-react/icons/paperclip';
import SendHorizontal from 'lucide-react/icons/send-horizontal';
import X from 'lucide-react/icons/x';
import { type KeyboardEvent, type ReactNode, useRef } from 'react';
import { attachmentKindLabel } from '../../../core/files/kinds.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { COMMENT_KIND_LABELS, COMMENT_KINDS } from '../../../core/tasks/commentKinds.ts';
import type { CardComment, CommentedCard } from '../../../core/tasks/comments.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { InlineLoader } from '../../../ui/controls/Loader.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import { isImeComposing } from '../../../ui/controls/typingProfiles.ts';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { useCommentForm } from './useCommentForm.ts';

interface CommentComposerProps {
  card: CommentedCard;
  onSent: (comment: CardComment) => void;
}

/** A comment says first what it is: the proof of important work is judged by it. */
export function CommentComposer({ card, onSent }: CommentComposerProps) {
  const form = useCommentForm(card, onSent);
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || isImeComposing(event)) return;
    event.preventDefault();
    void form.send();
  };

  return (
    <div className="flex flex-col gap-2 rounded-card border border-border bg-card p-3">
      <div className="flex flex-wrap gap-x-2 gap-y-3 py-1.5">
        {COMMENT_KINDS.map((kind) => (
          <button
            key={kind}
            type="button"
            aria-pressed={kind === form.kind}
            onClick={() => form.setKind(kind)}
            className={mergeClassNames(CHIP_CLASS, kind === form.kind && CHIP_ACTIVE_CLASS)}
          >
            {tx(COMMENT_KIND_LABELS[kind])}
          </button>
        ))}
      </div>
      <TextArea
        aria-label={tx('Комментарий')}
        rows={2}
        value={form.text}
        onChange={form.setText}
        onKeyDown={onKeyDown}
        placeholder={form.kind ? 'Почему так…' : 'Сначала тип: решение / вывод / не решено'}
      />
      {form.attachments.length > 0 && (
        <ul className="flex flex-wrap gap-2">
          {form.attachments.map(({ url, name, type }) => (
            <li key={url} className="flex items-center rounded-chip bg-sunken pl-3 font-medium text-small">
              {tx(attachmentKindLabel(type, name))}
              <IconButton label={tx('Удалить файл {name}', { name })} onClick={() => form.detach(url)}>
                <X size={16} aria-hidden />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
      <div className="flex items-center">
        <FilePick label="Фото" accept="image/*" isCamera disabled={form.isUploading} onFiles={form.attach}>
          <Camera size={20} aria-hidden />
        </FilePick>
        <FilePick label="Галерея" accept="image/*" multiple disabled={form.isUploading} onFiles={form.attach}>
          <Images size={20} aria-hidden />
        </FilePick>
        <FilePick label="Документ" multiple disabled={form.isUploading} onFiles={form.attach}>
          <Paperclip size={20} aria-hidden />
        </FilePick>
        {form.isUploading && <InlineLoader />}
        <IconButton
          label={tx('Отправить')}
          disabled={!form.canSend}
          onClick={form.send}
          className="ml-auto bg-accent text-on-accent hover:bg-accent"
        >
          <SendHorizontal size={20} aria-hidden />
        </IconButton>
      </div>
    </div>
  );
}

interface FilePickProps {
  /** Russian. */
  label: string;
  accept?: string;
  multiple?: boolean;
  isCamera?: boolean;
  disabled: boolean;
  onFiles: (files: File[]) => void;
  children: ReactNode;
}

function FilePick({ label, isCamera = false, disabled, onFiles, children, ...choice }: FilePickProps) {
  const picker = useRef<HTMLInputElement>(null);
  return (
    <>
      <input
        {...choice}
        ref={picker}
        type="file"
        hidden
        capture={isCamera ? 'environment' : undefined}
        onChange={(event) => {
          onFiles([...(event.target.files ?? [])]);
          // The same file can be chosen again.
          event.target.value = '';
        }}
      />
      <IconButton label={tx(label)} hint disabled={disabled} onClick={() => picker.current?.click()}>
        {children}
      </IconButton>
    </>
  );
}
