import { blobToDataUrl } from '../files/downloadBlob.ts';
import { decodeImage, renderJpeg } from './decodeImage.ts';
import { imageMimeOf, photoFileName, safeImageFileName, sniffImageType } from './imageTypes.ts';

export const PHOTO_UNREADABLE_MESSAGE = 'Не получилось разобрать фото. Отправьте снимок ещё раз.';
export const VISION_IMAGE_BYTES_MAX = 900_000;
const VISION_MAX_SIDE = 1280;

/** Tried in turn until the picture is small enough. */
const ENCODINGS: readonly [quality: number, size: number][] = [
  [0.82, 1],
  [0.7, 1],
  [0.58, 1],
  [0.46, 1],
  [0.34, 1],
  [0.72, 0.75],
  [0.6, 0.75],
];

export interface PreparedUpload {
  blob: Blob;
  mime: string;
  name: string;
  isImage: boolean;
  /** Only of a picture that was re-encoded. */
  dataUrl?: string;
}

/** A JPEG small enough to send and to be read by a model. */
export async function compressImageForVision(file: Blob, name = ''): Promise<Omit<PreparedUpload, 'isImage'>> {
  const image = await decodeImage(file);
  try {
    const scale = Math.min(1, VISION_MAX_SIDE / Math.max(image.width, image.height, 1));
    let blob: Blob | null = null;
    for (const [quality, size] of ENCODINGS) {
      const side = (pixels: number) => Math.max(1, Math.round(Math.round(pixels * scale) * size));
      blob = (await renderJpeg(image, side(image.width), side(image.height), quality)) ?? blob;
      if (blob && blob.size <= VISION_IMAGE_BYTES_MAX) break;
    }
    if (!blob) throw new Error('compress');
    return { blob, mime: 'image/jpeg', name: safeImageFileName(name, 'image/jpeg').replace(/\.[^.]+$/, '.jpg') };
  } finally {
    image.close();
  }
}

/** A picked file as it is uploaded: pictures re-encoded, all else unchanged. Rejects for a photo nobody could see. */
export async function prepareImageUpload(file: File): Promise<PreparedUpload> {
  const imageType = imageMimeOf(file.type, file.name) ?? (await sniffImageType(file));
  const mime = imageType ?? (file.type || 'application/octet-stream');
  const name = file.name || (imageType ? photoFileName(imageType) : `file-${Date.now()}`);
  if (!imageType) return { blob: file, mime, name, isImage: false };
  try {
    const jpeg = await compressImageForVision(file, name);
    return { ...jpeg, isImage: true, dataUrl: await blobToDataUrl(jpeg.blob) };
  } catch {
    if (file.size === 0 || /hei[cf]/.test(mime) || /\.hei[cf]$/i.test(name)) throw new Error(PHOTO_UNREADABLE_MESSAGE);
    return { blob: file, mime, name, isImage: true };
  }
}
