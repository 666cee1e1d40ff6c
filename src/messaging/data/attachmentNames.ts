/*
 * Sorts chat attachments by name, type, path and nonce. The name of a video note outranks its
 * type, so such a recording is visual media and never a voice note.
 */
import { isWebAddress } from '../../core/files/attachmentPath.ts';
import type { ChatAttachment } from './messageTypes.ts';

/** "video/webm;codecs=vp8" without its codecs. */
export const baseMimeType = (type: string | null | undefined): string =>
  (type ?? '').split(';')[0].trim().toLowerCase();

export const isVideoNoteName = (name: string | null | undefined, isVideoNote?: boolean): boolean =>
  Boolean(isVideoNote) || /videonote/i.test(name ?? '');

/**
 * "voice_1.webm" typed "video/webm" passes by its name, while "videonote_1.webm" typed
 * "audio/webm" is turned down first.
 */
export const isVoiceNote = (name: string | null | undefined, type: string | null | undefined): boolean =>
  !isVideoNoteName(name) && (baseMimeType(type).startsWith('audio/') || /^voice(?:_|-|note)/i.test(name ?? ''));

export const isVisualMedia = ({ name, type }: Pick<ChatAttachment, 'name' | 'type'>): boolean =>
  /^(?:image|video)\//.test(type) || isVideoNoteName(name);

/** The file lies outside the bucket. */
export const isExternalAttachmentPath = (path: string): boolean =>
  path.startsWith('/') || path.startsWith('blob:') || isWebAddress(path);

/**
 * A missing nonce counts as unencrypted, and an external path does so whatever the nonce says.
 */
export const isPlainAttachment = ({ nonce, path }: Pick<ChatAttachment, 'nonce' | 'path'>): boolean =>
  !nonce || nonce === 'plain' || isExternalAttachmentPath(path);
