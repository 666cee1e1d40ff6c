/*
 * Tiles up to four faces into one rounded square, or draws a plain avatar when there are fewer
 * than two.
 */
import type { TeamFace } from '../../core/people/teamFaces.ts';
import { Avatar } from './Avatar.tsx';

interface TeamFacesTileProps {
  faces: readonly TeamFace[];
  size?: number;
  /** Named where there is no face. */
  fallback: string;
}

const MOST_FACES = 4;

/** A shared space pictured by the faces of its people, which fill its square. */
export function TeamFacesTile({ faces, size = 48, fallback }: TeamFacesTileProps) {
  const shown = faces.slice(0, MOST_FACES);
  // A single face keeps its own name and picture; with no face the fallback names the avatar.
  if (shown.length < 2)
    return <Avatar name={shown[0]?.name || fallback} url={shown[0]?.url} size={size} className="rounded-[30%]!" />;
  // Of three faces the first spans both rows, so no cell stays empty. At size 48 each avatar is
  // given 23, but `size-full!` stretches it over its cell.
  return (
    <span
      aria-hidden
      className="inline-grid shrink-0 auto-rows-fr grid-cols-2 gap-px overflow-hidden rounded-[30%]"
      style={{ width: size, height: size }}
    >
      {shown.map((face, index) => (
        <Avatar
          key={face.id}
          name={face.name}
          url={face.url}
          size={Math.floor(size / 2) - 1}
          className={`size-full! min-h-0 rounded-none! ${index === 0 && shown.length === 3 ? 'row-span-2' : ''}`}
        />
      ))}
    </span>
  );
}
