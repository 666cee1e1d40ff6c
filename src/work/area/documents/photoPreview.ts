import { supabase } from '../../../core/backend/client.ts';
import { ATTACHMENT_BUCKET, attachmentStoragePath, isWebAddress } from '../../../core/files/attachmentPath.ts';
import { resolveAttachmentUrl } from '../../../core/files/signedUrl.ts';
import { decodeImage, renderJpeg } from '../../../core/images/decodeImage.ts';
import { useLoader } from '../../../core/live/useLoader.ts';

/** Enough for the thumbnail of a sharp screen. */
const LONGEST_SIDE = 240;
/** A smaller photo is its own preview; the pixels of a larger one may not fit into a phone's memory. */
const SHRUNK_BYTES = { min: 100_000, max: 15_000_000 };

/** A small copy lies beside each photo, since a list of whole ones would load megabytes for every row. */
export const previewPathOf = (path: string): string => `${path}.preview.jpg`;

/** Never fails: without a preview the row shows the photo itself. */
export async function storePreview(photo: File, path: string): Promise<void> {
  if (photo.size < SHRUNK_BYTES.min || photo.size > SHRUNK_BYTES.max) return;
  const preview = await shrink(photo).catch(() => null);
  const bucket = supabase.storage.from(ATTACHMENT_BUCKET);
  if (preview) await bucket.upload(previewPathOf(path), preview, { contentType: preview.type }).catch(() => null);
}

async function shrink(photo: File): Promise<Blob | null> {
  const image = await decodeImage(photo);
  try {
    const scale = Math.min(1, LONGEST_SIDE / Math.max(image.width, image.height));
    return await renderJpeg(image, Math.ceil(image.width * scale), Math.ceil(image.height * scale), 0.7);
  } finally {
    image.close();
  }
}

/** Photos that are small, or came from elsewhere: a long list would ask for each of them again and again. */
const withoutPreview = new Set<string>();

/** The signed address of what a thumbnail shows; empty until it has arrived. */
export function usePreviewAddress(reference: string): string {
  const path = attachmentStoragePath(reference) ?? '';
  const { data = '' } = useLoader({
    key: path ? `preview-${path}` : null,
    read: async () => {
      const preview = withoutPreview.has(path) ? '' : await resolveAttachmentUrl(previewPathOf(path));
      if (isWebAddress(preview)) return preview;
      const address = await resolveAttachmentUrl(path);
      if (!isWebAddress(address)) return '';
      withoutPreview.add(path);
      return address;
    },
    worksOffline: true,
  });
  return data;
}
