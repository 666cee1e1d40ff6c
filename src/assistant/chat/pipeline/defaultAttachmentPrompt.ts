/*
 * Picks the prompt from the MIME type prefixes of the attachments. Other files don't change the
 * choice: a photo with a PDF gets the photo prompt.
 */
import type { FileAttachment } from '../../../core/files/fileAttachment.ts';

/** What the model is asked when a message has files and no words. */
export function defaultAttachmentPrompt(attachments: readonly FileAttachment[]): string {
  const hasImage = attachments.some(({ type }) => type.startsWith('image/'));
  const hasAudio = attachments.some(({ type }) => type.startsWith('audio/'));
  // Has to come before the single checks, or a photo with a voice message would get the photo
  // prompt alone.
  if (hasImage && hasAudio) {
    return 'Слушай голосовое и смотри фото. Ответь по смыслу сказанного и по тому, что видно на кадре.';
  }
  if (hasImage) {
    return 'Посмотри на фото. Если это доска или журнал выдач/приходов — разбери строки и зафиксируй операции. Если обычный кадр — скажи, что видно.';
  }
  if (hasAudio) {
    return 'Это голосовое сообщение. Расшифруй смысл и ответь по сути. Если речь неразборчива — скажи об этом и попроси коротко повторить текстом.';
  }
  return 'Посмотри вложения и помоги разобраться.';
}
