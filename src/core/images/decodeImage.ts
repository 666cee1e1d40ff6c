export interface DecodedImage {
  source: CanvasImageSource;
  width: number;
  height: number;
  /** Frees the pixels: call it on every path. */
  close(): void;
}

/** Rejects with "decode" for what the browser can't read. */
export async function decodeImage(file: Blob): Promise<DecodedImage> {
  try {
    const bitmap = await createImageBitmap(file);
    return { source: bitmap, width: bitmap.width, height: bitmap.height, close: () => bitmap.close() };
  } catch {
    // Some browsers show formats in an element that they make no bitmap of.
    return decodeInElement(file);
  }
}

async function decodeInElement(file: Blob): Promise<DecodedImage> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  const close = () => URL.revokeObjectURL(image.src);
  try {
    await image.decode();
    return { source: image, width: image.naturalWidth, height: image.naturalHeight, close };
  } catch {
    close();
    throw new Error('decode');
  }
}

/** The image at this size, on white: JPEG would turn what is transparent black. */
export function renderJpeg(image: DecodedImage, width: number, height: number, quality: number): Promise<Blob | null> {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const surface = canvas.getContext('2d');
  if (!surface) return Promise.resolve(null);
  surface.fillStyle = '#fff';
  surface.fillRect(0, 0, width, height);
  surface.drawImage(image.source, 0, 0, width, height);
  return new Promise((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
}
