import { useEffect, useState } from 'react';
import { resolveAttachmentUrl } from './signedUrl.ts';

/**
 * The address under which to show a file. Until the signed one arrives it is the reference itself, which may be a bare
 * storage path: draw only absolute addresses, never put the value into a link or frame before.
 */
export function useSignedAttachmentUrl(reference: string): string {
  const [url, setUrl] = useState(reference);

  useEffect(() => {
    let wanted = true;
    void resolveAttachmentUrl(reference).then((resolved) => {
      if (wanted) setUrl(resolved);
    });
    return () => {
      wanted = false;
    };
  }, [reference]);

  return url;
}
