/*
 * Draws the place where a comment is written: chips for its kind, the text, the attached files and
 * the buttons to add files and send. All state lives in the form hook; this component only shows
 * it and passes events on. Picked files go to the hook, appear as pending while they upload and
 * then move to the list of attachments. Sending stays disabled until a kind is chosen, there is
 * text or a file, and no upload is running.
 */
import Camera from 'lucide-react/icons/camera';
import Images from 'lucide-react/icons/images';
import Paperclip from 'lucide-react/icons/paperclip';
import SendHorizontal from 'lucide-react/icons/send-horizontal';
import X from 'lucide-react/icons/x';
import type { KeyboardEvent } from 'react';
import { attachmentKindLabel } from '../../../core/files/kinds.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { COMMENT_KIND_LABELS, COMMENT_KINDS } from '../../../core/tasks/commentKinds.ts';
import type { CardComment, CommentedCard } from '../../../core/tasks/comments.ts';
import { mergeClassNames } from '../../../ui/controls/classNames.ts';
import { IconButton } from '../../../ui/controls/IconButton.tsx';
import { TextArea } from '../../../ui/controls/TextArea.tsx';
import { isImeComposing } from '../../../ui/controls/typingProfiles.ts';
import { FilePicker } from '../../../ui/files/FilePicker.tsx';
import { PendingFiles } from '../../../ui/files/PendingFiles.tsx';
import { CHIP_ACTIVE_CLASS, CHIP_CLASS } from '../../../ui/layout/surfaceClasses.ts';
import { useCommentForm } from './useCommentForm.ts';

interface CommentComposerProps {
  card: CommentedCard;
  onSent: (comment: CardComment) => void;
}

/**
 * Whatever is left beside label and icon is spread onto the file picker, so a new property here
 * reaches it directly. The first source asks a phone for its rear camera and takes one file at a
 * time; the last sets no type filter, so it offers every file.
 */
const FILE_SOURCES = [
  { label: 'Фото', icon: Camera, accept: 'image/*', capture: 'environment' },
  { label: 'Галерея', icon: Images, accept: 'image/*', multiple: true },
  { label: 'Документ', icon: Paperclip, multiple: true },
] as const;

/** A comment says first what it is: the proof of important work is judged by it. */
export function CommentComposer({ card, onSent }: CommentComposerProps) {
  const form = useCommentForm(card, onSent);
  const onKeyDown = (event: KeyboardEvent) => {
    // Shift+Enter keeps its usual meaning of a new line. While an input method is composing, Enter
    // confirms the word being built and must not send half a sentence.
    if (event.key !== 'Enter' || event.shiftKey || isImeComposing(event)) return;
    // Stops the line break that Enter would add. This happens even if the form then refuses to
    // send, for instance because no kind is chosen yet.
    event.preventDefault();
    // The promise can be dropped, since the form reports a failed send itself and puts the text
    // back.
    void form.send();
  };

  // Attachments are keyed and removed by their stored path rather than their name, so two files
  // with the same name stay apart.
  return (
    <div data-keep-together className="flex flex-col gap-2 scroll-mb-4">
      <div className="flex flex-wrap gap-2 py-1">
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
        placeholder={tx(form.kind ? 'Почему так…' : 'Сначала тип: решение / вывод / не решено')}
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
      <PendingFiles queue={form.pending} />
      <div className="flex items-center">
        {FILE_SOURCES.map(({ label, icon: Icon, ...choice }) => (
          <FilePicker key={label} {...choice} onFiles={form.attach}>
            {(open) => (
              <IconButton label={tx(label)} hint disabled={form.pending.isUploading} onClick={open}>
                <Icon size={20} aria-hidden />
              </IconButton>
            )}
          </FilePicker>
        ))}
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
