import { useSignedAttachmentUrl } from '../../../core/files/useSignedAttachmentUrl.ts';

/** The address at which a file can be shown; empty while it is still a bare storage path. */
export function useShownUrl(reference: string): string {
  const url = useSignedAttachmentUrl(reference);
  return /^(?:https?:|data:|blob:|\/)/i.test(url) ? url : '';
}
