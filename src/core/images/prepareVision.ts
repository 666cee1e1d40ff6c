/*
 * Turns the pictures among a message's attachments into data URLs and passes other files through.
 * A small inline picture is taken as it is; a larger one, or one that has only an address, is read
 * into a blob and compressed. Whatever goes wrong on the way ends in the same message for the
 * user.
 */
import { base64ToBytes } from '../chatKeys/base64.ts';
import { readAttachmentFile } from '../files/attachmentAsDataUrl.ts';
import { blobToDataUrl } from '../files/downloadBlob.ts';
import type { FileAttachment } from '../files/fileAttachment.ts';
import { compressImageForVision, PHOTO_UNREADABLE_MESSAGE, VISION_IMAGE_BYTES_MAX } from './compressImage.ts';
import { isImageAttachment, isImageDataUrl } from './imageTypes.ts';

const VISION_DATA_URL_MAX = 3_670_016;

type Attachment = FileAttachment & { dataUrl?: string };

/**
 * Every picture as a compact data URL. The model is never given an address, so none of a private network can reach it.
 * Rejects when one picture can't be had.
 */
export function prepareVisionAttachments(attachments: readonly Attachment[]): Promise<Attachment[]> {
  // Keeps the order of the attachments.
  return Promise.all(
    attachments.map(async (attachment) => {
      if (!isImageAttachment(attachment)) return attachment;
      const dataUrl = await visionDataUrlFor(attachment).catch(() => null);
      // Compression gives back its last attempt even when that is still too big, so the length is
      // checked here, in characters of the whole URL.
      if (!dataUrl || dataUrl.length > VISION_DATA_URL_MAX) throw new Error(PHOTO_UNREADABLE_MESSAGE);
      return { ...attachment, url: dataUrl, type: dataUrlMime(dataUrl), dataUrl };
    }),
  );
}

async function visionDataUrlFor({ dataUrl, url, name }: Attachment): Promise<string | null> {
  // `dataUrl` wins over `url`, but is passed over when it holds no image.
  const inline = [dataUrl, url].find(isImageDataUrl);
  if (inline && dataUrlByteLength(inline) <= VISION_IMAGE_BYTES_MAX) return inline;
  const file = inline ? dataUrlToBlob(inline) : await readAttachmentFile(url);
  return file && blobToDataUrl((await compressImageForVision(file, name)).blob);
}

const payloadOf = (dataUrl: string): string => dataUrl.slice(dataUrl.indexOf(',') + 1);

const dataUrlMime = (dataUrl: string): string => dataUrl.match(/^data:([^;,]+)/)?.[1] ?? 'image/jpeg';

/**
 * Four base64 characters carry three bytes: 1,200,000 of them make 900,000. Padding is counted
 * too, so the result can be up to two bytes too high.
 */
const dataUrlByteLength = (dataUrl: string): number => Math.floor((payloadOf(dataUrl).length * 3) / 4);

const dataUrlToBlob = (dataUrl: string): Blob =>
  new Blob([base64ToBytes(payloadOf(dataUrl))], { type: dataUrlMime(dataUrl) });
