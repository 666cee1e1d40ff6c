/*
 * Shows the signed-in person's photo, name, contact and invite code, with ways to edit the profile
 * and invite others. It owns the nickname form and passes it to the edit dialog, which is mounted
 * here and opens through `form.open`. The photo uploads come from the parent and are shared with
 * that dialog, so a busy upload shows on both pictures.
 */
import Pencil from 'lucide-react/icons/pencil';
import UserPlus from 'lucide-react/icons/user-plus';
import { useAuth } from '../../core/auth/authContext.ts';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { personDisplayName } from '../../core/people/names.ts';
import { formatPhoneNumber } from '../../core/text/formatPhoneNumber.ts';
import { AvatarButton } from '../../ui/avatar/AvatarButton.tsx';
import { Button } from '../../ui/controls/Button.tsx';
import { CopyButton } from '../../ui/controls/CopyButton.tsx';
import { IconButton } from '../../ui/controls/IconButton.tsx';
import { SURFACE_CLASS } from '../../ui/layout/surfaceClasses.ts';
import { ProfileEditDialog } from './ProfileEditDialog.tsx';
import type { AvatarUploads } from './useAvatarUploads.tsx';
import { useNickname } from './useNickname.ts';

/** A longer name would be a narrow column beside the photo. */
const LONG_NAME = 32;

interface IdentityCardProps {
  /**
   * May be empty: the copy button then shows a dash in place of the code.
   */
  inviteCode: string;
  photos: AvatarUploads;
  onInvite: () => void;
}

/**
 * A name of more than 32 characters moves to a full-width row of its own below the `sm`
 * breakpoint; a shorter one does so only on screens narrower than 20rem.
 */
export function IdentityCard({ inviteCode, photos, onInvite }: IdentityCardProps) {
  const { tx } = useLanguage();
  const { user, profile } = useAuth();
  const form = useNickname();
  const displayName = personDisplayName(profile, tx('Профиль'));
  // The nickname wins only when it is switched on and not blank. Otherwise the trimmed full name
  // is used, then the general display name. With the nickname on but holding only spaces, "Anna"
  // as full name gives "Anna".
  const name = (profile?.use_nickname && profile.nickname?.trim()) || profile?.full_name?.trim() || displayName;
  return (
    <section aria-label={tx('Ваш профиль')} className={SURFACE_CLASS}>
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2 py-4 pr-1 pl-3">
        <AvatarButton
          of={{ name: displayName, avatar_url: profile?.avatar_url }}
          size={64}
          busy={photos.isOwnBusy}
          onPick={photos.crop}
        />
        <div
          className={`min-w-0 flex-1 ${name.length > LONG_NAME ? 'max-sm:order-last max-sm:basis-full' : 'max-[20rem]:order-last max-[20rem]:basis-full'}`}
        >
          <h3 className="font-semibold text-title leading-tight wrap-anywhere">{name}</h3>
          <p className="truncate text-muted text-small">{user?.email || formatPhoneNumber(user?.phone ?? '')}</p>
        </div>
        <IconButton label={tx('Редактировать профиль')} onClick={form.open}>
          <Pencil size={18} aria-hidden />
        </IconButton>
      </div>
      <div className="flex flex-wrap items-center justify-between gap-x-3 border-border border-t px-3">
        <fieldset aria-label={tx('Мой код')} className="relative">
          <span className="pointer-events-none absolute top-2 text-caption text-muted">{tx('Мой код')}</span>
          <CopyButton
            value={inviteCode}
            copyLabel={`ID · ${inviteCode || '—'}`}
            className="min-h-14 pt-4 text-body text-text"
          />
        </fieldset>
        <Button
          size="sm"
          aria-label={tx('Пригласить в чат')}
          onClick={onInvite}
          className="my-2.5 bg-accent/12 text-accent-text"
        >
          <UserPlus size={18} aria-hidden />
          {tx('Пригласить')}
        </Button>
      </div>
      <ProfileEditDialog form={form} photos={photos} />
    </section>
  );
}
