export const FORBIDDEN_IN_FILE_NAMES = /[<>:"/\\|?*]/g;

const ADDRESS_LIFETIME_MS = 60_000;

/** Saves the bytes on the user's device. */
export function downloadBlob(blob: Blob, name: string): void {
  const address = URL.createObjectURL(blob);
  const link = document.createElement('a');
  link.href = address;
  link.download = name.replace(FORBIDDEN_IN_FILE_NAMES, '_').trim() || 'document';
  link.rel = 'noopener';
  document.body.append(link);
  link.click();
  link.remove();
  // Some browsers begin to read only after the click has returned.
  setTimeout(() => URL.revokeObjectURL(address), ADDRESS_LIFETIME_MS);
}

export function blobToDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error ?? new Error('read failed'));
    reader.readAsDataURL(blob);
  });
}
