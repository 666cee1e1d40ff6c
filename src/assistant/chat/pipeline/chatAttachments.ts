/*
 * Prepares a picked file, uploads it and returns the attachment for a request to the assistant.
 * Images and audio go on with `dataUrl`, other files with their extracted text.
 */
import { describeError } from '../../../core/errors/describeError.ts';
import { extractFileText } from '../../../core/files/text/extractFileText.ts';
import { uploadWorkspaceFile } from '../../../core/files/uploadWorkspaceFile.ts';
import { tx } from '../../../core/i18n/translate.ts';
import { type PreparedUpload, prepareImageUpload } from '../../../core/images/compressImage.ts';
import type { RequestAttachment } from '../../engine/orchestrator/requestTypes.ts';

/** Stores a picked file in the workspace: a photo re-encoded, a document with its text. Rejects in the user's words. */
export async function prepareChatAttachment(file: File, workspaceId: string | null): Promise<RequestAttachment> {
  // A failed preparation doesn't reject: the picked file is uploaded as it is and counts as no
  // image, so even a photo then takes the text path below.
  const { blob, mime, name, isImage, dataUrl } = await prepareImageUpload(file).catch(
    (): PreparedUpload => ({
      blob: file,
      mime: file.type || 'application/octet-stream',
      name: file.name,
      isImage: false,
    }),
  );
  const upload = await uploadWorkspaceFile(blob, 'chat', name, workspaceId);
  if (upload.error !== undefined) {
    throw new Error(
      tx('Не удалось загрузить «{name}»: {error}', { name: file.name, error: describeError(upload.error) }),
    );
  }
  const attachment = { url: upload.path, name, type: mime, size: blob.size };
  if (isImage || mime.startsWith('audio/')) return { ...attachment, dataUrl };
  // Read from the picked `file`, not from the uploaded blob; an empty result gives way to a note
  // with the name.
  const text = (await extractFileText(file)) || `Файл «${name}», текст не извлечён — суди по имени и типу.`;
  return { ...attachment, text };
}
