/*
 * Readies attachments for a model that gets no access to the storage: recordings are put inline,
 * videos get a note in place of their frames, and pictures are left to prepareVisionAttachments.
 */
import { attachmentAsDataUrl } from '../../../core/files/attachmentAsDataUrl.ts';
import { resolveAttachmentUrl } from '../../../core/files/signedUrl.ts';
import { prepareVisionAttachments } from '../../../core/images/prepareVision.ts';
import type { RequestAttachment } from '../../engine/orchestrator/requestTypes.ts';

const VIDEO_ATTACHMENT_NOTE =
  'Видео приложено. Кадры модели недоступны — ответьте по тексту пользователя или попросите скриншот.';

/** Pictures and recordings go as data: the model can't open the storage. */
export async function prepareForModel(attachments: readonly RequestAttachment[]): Promise<RequestAttachment[]> {
  const prepared = attachments.map(async (file) => {
    // If the recording can't be read as data, its resolved address is sent instead.
    if (file.type.startsWith('audio/')) {
      return {
        ...file,
        url: (await attachmentAsDataUrl(file.url, file.type)) ?? (await resolveAttachmentUrl(file.url)),
      };
    }
    if (!file.type.startsWith('video/')) return file;
    // The note goes behind any text the file already has.
    return { ...file, text: [file.text, VIDEO_ATTACHMENT_NOTE].filter(Boolean).join('\n') };
  });
  return prepareVisionAttachments(await Promise.all(prepared));
}

/**
 * Files without text yield no block at all.
 */
export const fileTextBlocks = (attachments: readonly RequestAttachment[]): string[] =>
  attachments.flatMap(({ name, text }) => (text ? `[Текст файла «${name}»]:\n${text}` : []));
