import { supabase } from '../backend/client.ts';
import { readSettings } from '../backend/settings.ts';
import { tx } from '../i18n/translate.ts';
import { distinctIds } from '../records/ids.ts';

/** The bucket takes nothing larger. */
const AVATAR_MAX_BYTES = 3_145_728;

const BUCKET = 'avatars';
const PUBLIC_PREFIX = `/storage/v1/object/public/${BUCKET}/`;

/** Where a picture is loaded from: those in our storage are named without its host. */
export function avatarAddress(url: string | null | undefined): string {
  const address = url?.trim() ?? '';
  return address.startsWith('/') ? readSettings().backendUrl + address : address;
}

/** Stores a person's picture and gives its new address. */
export async function uploadUserAvatar(userId: string, file: File): Promise<string> {
  const url = await storePicture(`${userId}/avatar.${avatarFileExtension(file.type)}`, file);
  await setUserAvatar(userId, url);
  return url;
}

export async function removeUserAvatar(userId: string, currentUrl: string | null | undefined): Promise<void> {
  const path = currentUrl?.split(PUBLIC_PREFIX)[1]?.split('?')[0];
  if (path) await supabase.storage.from(BUCKET).remove([path]);
  await setUserAvatar(userId, null);
}

export async function uploadWorkspaceAvatar(workspaceId: string, file: File): Promise<string> {
  const url = await storePicture(workspaceAvatarPath(workspaceId, file.type), file);
  const { error } = await supabase.rpc('set_workspace_avatar', { p_workspace_id: workspaceId, p_url: url });
  if (error) throw error;
  return url;
}

function workspaceAvatarPath(workspaceId: string, mimeType: string): string {
  return `ws/${workspaceId}/avatar.${avatarFileExtension(mimeType)}`;
}

/** Addresses of people's pictures by person; null for whoever has none, and no entry for whom can't be read. */
export async function fetchAvatarUrls(
  userIds: readonly (string | null | undefined)[],
): Promise<Map<string, string | null>> {
  const ids = distinctIds(userIds);
  if (ids.length === 0) return new Map();
  const { data } = await supabase.from('profiles').select('id, avatar_url').in('id', ids);
  return new Map((data ?? []).map((profile) => [profile.id, profile.avatar_url || null]));
}

export function canSetWorkspaceAvatar(rights: {
  type?: string;
  ownerId?: string | null;
  userId?: string | null;
  memberCanEdit?: boolean;
}): boolean {
  if (!rights.userId || (rights.type && rights.type !== 'team')) return false;
  return rights.ownerId === rights.userId || rights.memberCanEdit === true;
}

/** Each upload gets a new address, or caches would go on showing the old picture. */
async function storePicture(path: string, file: File): Promise<string> {
  if (!file.type.startsWith('image/')) throw new Error(tx('Нужно изображение'));
  if (file.size > AVATAR_MAX_BYTES) throw new Error(tx('Файл больше 3 МБ'));
  const bucket = supabase.storage.from(BUCKET);
  const { error } = await bucket.upload(path, file, { upsert: true, contentType: file.type, cacheControl: '3600' });
  if (error) throw error;
  return `${bucket.getPublicUrl(path).data.publicUrl}?t=${Date.now()}`;
}

async function setUserAvatar(userId: string, url: string | null): Promise<void> {
  const { error } = await supabase.from('profiles').update({ avatar_url: url }).eq('id', userId);
  if (error) throw error;
}

function avatarFileExtension(mimeType: string): string {
  return ['png', 'webp', 'gif'].find((type) => mimeType.includes(type)) ?? 'jpg';
}
