import { baseMimeType, isVideoNoteName } from './attachmentNames.ts';

/** Without the codecs: players refuse a file whose type names them. */
export function videoMimeOf(type: string | null | undefined): string {
  const base = baseMimeType(type);
  return base.startsWith('video/') ? base : 'video/webm';
}

export const videoFileExtension = (type: string): 'mp4' | 'webm' => (/mp4/i.test(type) ? 'mp4' : 'webm');

const WEBM_TYPES = ['video/webm;codecs=vp8,opus', 'video/webm'];

/** The type in which this browser records a video note; empty when it knows none of them. */
export function pickVideoNoteMime(isSupported: (type: string) => boolean, userAgent: string): string {
  const isApple = /iPhone|iPad|iPod|Macintosh/.test(userAgent) && !/Chrome|Chromium|Android/.test(userAgent);
  const types = isApple ? ['video/mp4', ...WEBM_TYPES] : [...WEBM_TYPES, 'video/mp4'];
  return types.find((type) => isSupported(type)) ?? '';
}

/** Makes a video that is not playing show its first frame. */
export const withFirstFrameHint = (url: string): string =>
  !url || url.startsWith('blob:') || url.includes('#t=') ? url : `${url}#t=0.1`;

export function retypeMediaBlob(blob: Blob, name: string, type?: string | null): Blob {
  const known = type || blob.type;
  const wanted = isVideoNoteName(name) || known.startsWith('video/') ? videoMimeOf(known) : known;
  return !wanted || wanted === blob.type ? blob : new Blob([blob], { type: wanted });
}
