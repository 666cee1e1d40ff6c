/*
 * Shows the picture of a space or a person and, where it may be changed, lays a button over it
 * that opens the file picker. The picked file goes straight to `onPick`; saving it is the caller's
 * part, and the caller reports that work back through `busy`. A space is told from a person by
 * having `owner_id`, which selects the component that draws the picture.
 */
import Camera from 'lucide-react/icons/camera';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';
import { InlineLoader } from '../controls/Loader.tsx';
import { FilePicker } from '../files/FilePicker.tsx';
import { Avatar } from './Avatar.tsx';
import { WorkspaceAvatar } from './WorkspaceAvatar.tsx';

export const AVATAR_TYPES = 'image/jpeg,image/png,image/webp,image/gif';

interface AvatarButtonProps {
  /** A space, or a person by name and picture. */
  of: Workspace | { name: string; avatar_url: string | null | undefined };
  size: number;
  /**
   * When false, the picture stands alone, without picker or button.
   */
  canSet?: boolean;
  /**
   * Disables the button and puts a loader in place of the camera; the picture stays in view.
   */
  busy: boolean;
  onPick: (file: File) => void;
}

export function AvatarButton({ of, size, canSet = true, busy, onPick }: AvatarButtonProps) {
  const { tx } = useLanguage();
  // An empty address counts as no photo, just like null and undefined.
  const label = tx(of.avatar_url ? 'Сменить фото' : 'Добавить фото');
  // Shrinks the badge, not the target: at 59 the camera is 11 pixels wide, at 60 it is 14, and the
  // button covers the whole span in both cases.
  const isSmall = size < 60;
  return (
    <span className="relative grid min-h-11 min-w-11 shrink-0 place-items-center">
      {'owner_id' in of ? (
        <WorkspaceAvatar workspace={of} size={size} />
      ) : (
        <Avatar name={of.name} url={of.avatar_url} size={size} />
      )}
      {canSet && (
        <FilePicker accept={AVATAR_TYPES} onFiles={([file]) => onPick(file)}>
          {(open) => (
            <button
              type="button"
              aria-label={label}
              title={label}
              disabled={busy}
              onClick={open}
              className="absolute inset-0 rounded-full"
            >
              <span
                className={`absolute -right-1 -bottom-1 grid place-items-center rounded-full border-2 border-card ${isSmall ? 'size-5.5' : 'size-7'} ${busy ? 'bg-card' : 'bg-accent text-on-accent'}`}
              >
                {busy ? <InlineLoader size={14} /> : <Camera size={isSmall ? 11 : 14} aria-hidden />}
              </span>
            </button>
          )}
        </FilePicker>
      )}
    </span>
  );
}
