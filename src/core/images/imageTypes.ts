const IMAGE_TYPES: Record<string, string> = {
  avif: 'image/avif',
  bmp: 'image/bmp',
  gif: 'image/gif',
  heic: 'image/heic',
  heif: 'image/heic',
  jpeg: 'image/jpeg',
  jpg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
};

/** Phones hand over photos without a name or a type; their first bytes tell. */
export async function sniffImageType(file: Blob): Promise<string | null> {
  const head = String.fromCharCode(...new Uint8Array(await file.slice(0, 32).arrayBuffer()));
  if (head.length < 12) return null;
  if (head.startsWith('\xFF\xD8\xFF')) return 'image/jpeg';
  if (head.startsWith('\x89PNG')) return 'image/png';
  if (head.startsWith('GIF')) return 'image/gif';
  const brand = head.slice(8, 12);
  if (head.startsWith('RIFF') && brand === 'WEBP') return 'image/webp';
  if (head.slice(4, 8) !== 'ftyp' || !/heic|heif|mif1|msf1|avif/i.test(brand)) return null;
  return /avif/i.test(brand) ? 'image/avif' : 'image/heic';
}

/** By the extension of a file name or an address. */
function imageMimeFromName(name: string): string | null {
  const extension =
    name
      .split(/[?#]/, 1)[0]
      .match(/\.([a-z]+)$/i)?.[1]
      .toLowerCase() ?? '';
  return Object.hasOwn(IMAGE_TYPES, extension) ? IMAGE_TYPES[extension] : null;
}

/** The declared type of a picture, else the one that its name or address tells; null for other files. */
export function imageMimeOf(type = '', name = '', url = ''): string | null {
  const declared = type.split(';', 1)[0].trim().toLowerCase();
  if (declared.startsWith('image/') && declared !== 'image/*') return declared;
  return imageMimeFromName(name) ?? imageMimeFromName(url);
}

export const isImageDataUrl = (url: string | undefined): url is string => /^data:image\//i.test(url ?? '');

export const isImageAttachment = ({ type, name, url }: { type?: string; name?: string; url?: string }): boolean =>
  isImageDataUrl(url) || imageMimeOf(type, name, url) !== null;

const imageExtensionFor = (type: string): string => type.match(/png|webp|gif/)?.[0] ?? 'jpg';

export const photoFileName = (type: string): string => `photo-${Date.now()}.${imageExtensionFor(type)}`;

/** A name that every file system takes, with an extension. */
export function safeImageFileName(name: string, type: string): string {
  const safe = name.replace(/[/\\?%*:|"<>]/g, '').trim();
  if (!safe) return photoFileName(type);
  return /\.[a-z\d]{2,8}$/i.test(safe) ? safe : `${safe}.${imageExtensionFor(type)}`;
}
