import type { TeamFace } from '../../core/people/teamFaces.ts';
import { Avatar } from './Avatar.tsx';

interface TeamFacesTileProps {
  faces: readonly TeamFace[];
  size?: number;
  /** Named where there is no face. */
  fallback: string;
}

const MOST_FACES = 4;

/** A shared space pictured by the faces of its people. */
export function TeamFacesTile({ faces, size = 48, fallback }: TeamFacesTileProps) {
  const shown = faces.slice(0, MOST_FACES);
  if (shown.length < 2) return <Avatar name={shown[0]?.name || fallback} url={shown[0]?.url} size={size} />;
  return (
    <span
      aria-hidden
      className="inline-grid shrink-0 grid-cols-2 place-content-center place-items-center gap-px rounded-[32%] bg-sunken"
      style={{ width: size, height: size }}
    >
      {shown.map((face) => (
        <Avatar key={face.id} name={face.name} url={face.url} size={Math.floor(size / 2) - 1} />
      ))}
    </span>
  );
}
