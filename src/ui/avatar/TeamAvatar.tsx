/*
 * Pictures a space by its own image if it has one, else by its people's faces.
 */
import type { TeamFace } from '../../core/people/teamFaces.ts';
import { Avatar } from './Avatar.tsx';
import { TeamFacesTile } from './TeamFacesTile.tsx';

interface TeamAvatarProps {
  name?: string | null;
  /** The space's own picture. */
  url?: string | null;
  faces: readonly TeamFace[];
  size: number;
  fallback: string;
}

export function TeamAvatar({ name, url, faces, size, fallback }: TeamAvatarProps) {
  // A url of blanks counts as none, and an empty name gives way to `fallback`.
  if (url?.trim()) return <Avatar name={name || fallback} url={url} size={size} />;
  return <TeamFacesTile faces={faces} size={size} fallback={fallback} />;
}
