/*
 * Holds a comment while it is written, uploads its files and sends it. Kind, text and attachments
 * start from a saved draft and are passed back to it as they change; uploaded files join the
 * attachments one by one. Sending empties the form at once and restores it on failure, so that the
 * user can go on typing meanwhile.
 */
import { useMemo, useRef, useState } from 'react';
import { useAuth } from '../../../core/auth/authContext.ts';
import { describeError } from '../../../core/errors/describeError.ts';
import type { FileAttachment } from '../../../core/files/fileAttachment.ts';
import { readFileText } from '../../../core/files/text/extractFileText.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { cardDraftKey, readCardDraft, useCardDraft } from '../../../core/records/cardDraft.ts';
import { newUuid } from '../../../core/records/ids.ts';
import { isSameValue } from '../../../core/records/sameValue.ts';
import type { CommentKind } from '../../../core/tasks/commentKinds.ts';
import { type CardComment, type CommentedCard, sendComment } from '../../../core/tasks/comments.ts';
import { useReentryLock } from '../../../ui/controls/useReentryLock.ts';
import { usePendingFiles } from '../../../ui/files/usePendingFiles.ts';
import { warnOfUnreadFiles } from '../../../ui/files/warnOfUnreadFiles.ts';
import { useToast } from '../../../ui/toast/useToast.ts';

export const COMMENT_ATTACHMENT_MAX_BYTES = 10 * 1024 * 1024;

interface CommentDraft {
  kind: CommentKind | null;
  text: string;
  attachments: readonly FileAttachment[];
}

/** A comment while it is written. It waits there when its card was left meanwhile. */
export function useCommentForm(card: CommentedCard, onSent: (comment: CardComment) => void) {
  const { user, profile } = useAuth();
  const toast = useToast();
  const lock = useReentryLock();
  const draftKey = cardDraftKey(user?.id ?? '', card.workspaceId, 'comment', card.entityId);
  // Read on the first render only; a later change of key does not load another draft into the
  // fields.
  const [restored] = useState(() => readCardDraft<CommentDraft>(draftKey));
  const [kind, setKind] = useState(restored?.kind ?? null);
  const [text, setText] = useState(restored?.text ?? '');
  const [attachments, setAttachments] = useState(restored?.attachments ?? []);
  // A chosen kind alone is not content; spaces and line breaks are not either.
  const hasContent = Boolean(text.trim() || attachments.length > 0);
  const draft = useMemo(() => ({ kind, text, attachments }), [kind, text, attachments]);
  useCardDraft(draftKey, draft, hasContent);

  const pending = usePendingFiles(async (file) => {
    const stored = await uploadWorkspaceFile(file, 'chat', undefined, card.workspaceId);
    if (stored.error !== undefined) {
      toast.error(tx('Не удалось загрузить'), file.name);
      return false;
    }
    const said = await readFileText(file);
    // A file whose text cannot be read is still attached; the user is only warned.
    if (said === null) warnOfUnreadFiles(toast, [file]);
    const type = file.type || 'application/octet-stream';
    const attachment = { url: stored.path, name: file.name, type, size: file.size, ...(said && { text: said }) };
    // Built on the current list, since other files may have been added or removed during the
    // upload.
    setAttachments((present) => [...present, attachment]);
    return true;
  }, `${draftKey}:files`);
  const attach = (files: readonly File[]) => {
    // Files that are too large are left out with one message for them all, and the rest are still
    // uploaded.
    const fitting = files.filter((file) => file.size <= COMMENT_ATTACHMENT_MAX_BYTES);
    if (fitting.length < files.length) toast.error(tx('Файл слишком большой'), tx('Максимум 10 МБ'));
    return pending.add(fitting);
  };
  const canSend = kind !== null && !pending.isUploading && hasContent;

  // The id and content of the last attempt. The empty object matches no real comment, so the first
  // send always gets a new id.
  const lastSend = useRef({ id: '', said: {} });
  const send = async () => {
    // The lock stops a second press that comes before the next render has disabled sending. It is
    // tried last, because a refusal after taking it would never reach the unlock below.
    if (!kind || !canSend || !lock.tryLock()) return;
    const said = { kind, content: text, attachments };
    // What failed may have arrived all the same: said again, it keeps its id and stands there once.
    if (!isSameValue(said, lastSend.current.said)) lastSend.current = { id: newUuid(), said };
    setText('');
    setAttachments([]);
    const author = { id: user?.id ?? null, name: profile?.full_name || user?.email || 'Участник' };
    try {
      onSent(await sendComment(card, { id: lastSend.current.id, ...said, author }));
      // Forgotten after success, so the same words sent again on purpose become a new comment.
      lastSend.current = { id: '', said: {} };
    } catch (failure) {
      // Something may have been typed meanwhile.
      setText((typed) => [text, typed].filter(Boolean).join('\n'));
      // Files of the failed comment go first, before any added since.
      setAttachments((added) => [...attachments, ...added]);
      // Another kind may have been picked while waiting; the restored comment gets its own back.
      setKind(kind);
      toast.error(tx('Не удалось отправить комментарий'), describeError(failure));
    } finally {
      lock.unlock();
    }
  };

  // Takes the file off the comment only; the uploaded copy is not deleted here.
  const detach = (url: string) => setAttachments((present) => present.filter((file) => file.url !== url));
  return { kind, setKind, text, setText, attachments, attach, detach, pending, canSend, send };
}
