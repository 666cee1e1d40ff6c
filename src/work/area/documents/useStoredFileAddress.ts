import { attachmentStoragePath, isWebAddress } from '../../../core/files/attachmentPath.ts';
import { useSignedAttachmentUrl } from '../../../core/files/useSignedAttachmentUrl.ts';

/**
 * The signed address of a document's file; empty until it has arrived. A bare path would load the application into its own
 * frame, and any editor can write a foreign address into a row.
 */
export function useStoredFileAddress(reference: string): string {
  const path = attachmentStoragePath(reference) ?? '';
  const address = useSignedAttachmentUrl(path);
  return address !== path && isWebAddress(address) ? address : '';
}
