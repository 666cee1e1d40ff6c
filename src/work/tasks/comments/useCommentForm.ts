import { useRef, useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import { extractFileText } from '../../../core/files/text/extractFileText.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import type { FileAttachment } from '../../../core/tasks/cardThread.ts';
import type { CommentKind } from '../../../core/tasks/commentKinds.ts';
import { type CardComment, type CommentedCard, sendComment } from '../../../core/tasks/comments.ts';
import { useReentryLock } from '../../../ui/controls/useReentryLock.ts';
import { useToast } from '../../../ui/toast/useToast.ts';

export const COMMENT_ATTACHMENT_MAX_BYTES = 10 * 1024 * 1024;

/** A comment while it is written. */
export function useCommentForm(card: CommentedCard, onSent: (comment: CardComment) => void) {
  const { user, profile } = useAuth();
  const toast = useToast();
  const lock = useReentryLock();
  const [kind, setKind] = useState<CommentKind | null>(null);
  const [text, setText] = useState('');
  const [attachments, setAttachments] = useState<readonly FileAttachment[]>([]);
  const [isUploading, setIsUploading] = useState(false);
  const canSend = kind !== null && !isUploading && Boolean(text.trim() || attachments.length > 0);

  const attach = async (files: readonly File[]) => {
    setIsUploading(true);
    for (const file of files) {
      if (file.size > COMMENT_ATTACHMENT_MAX_BYTES) {
        toast.error(tx('Файл слишком большой'), tx('Максимум 10 МБ'));
        continue;
      }
      const stored = await uploadWorkspaceFile(file, 'chat', undefined, card.workspaceId);
      if (stored.error !== undefined) {
        toast.error(tx('Не удалось загрузить'), file.name);
        continue;
      }
      const said = await extractFileText(file);
      const type = file.type || 'application/octet-stream';
      const attachment = { url: stored.path, name: file.name, type, size: file.size, ...(said && { text: said }) };
      setAttachments((present) => [...present, attachment]);
    }
    setIsUploading(false);
  };

  const lastSend = useRef({ id: '', said: {} });
  const send = async () => {
    if (!kind || !canSend || !lock.tryLock()) return;
    const said = { kind, content: text, attachments };
    // What failed may have arrived all the same: said again, it keeps its id and stands there once.
    if (!isSameValue(said, lastSend.current.said)) lastSend.current = { id: newUuid(), said };
    setText('');
    setAttachments([]);
    const author = { id: user?.id ?? null, name: profile?.full_name || user?.email || 'Участник' };
    try {
      onSent(await sendComment(card, { id: lastSend.current.id, ...said, author }));
      lastSend.current = { id: '', said: {} };
    } catch (failure) {
      // Something may have been typed meanwhile.
      setText((typed) => [text, typed].filter(Boolean).join('\n'));
      setAttachments((added) => [...attachments, ...added]);
      setKind(kind);
      toast.error(tx('Не удалось отправить комментарий'), describeError(failure));
    } finally {
      lock.unlock();
    }
  };

  const detach = (url: string) => setAttachments((present) => present.filter((file) => file.url !== url));
  return { kind, setKind, text, setText, attachments, attach, detach, isUploading, canSend, send };
}
