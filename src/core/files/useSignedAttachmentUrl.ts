import { useLoader } from '../live/useLoader.ts';
import { resolveAttachmentUrl } from './signedUrl.ts';

/**
 * The address under which to show a file. Until the signed one arrives it is the reference itself, which may be a bare
 * storage path: draw only absolute addresses, never put the value into a link or frame before.
 */
export function useSignedAttachmentUrl(reference: string): string {
  const { data } = useLoader({ key: reference, read: () => resolveAttachmentUrl(reference), worksOffline: true });
  return data ?? reference;
}
