/*
 * Lays out the start page of the profile as two lists: quick access to the spaces, and the
 * settings sections. It keeps no state and only reports what was picked, a section through onOpen
 * or a purpose through onOpenSpace. The rows come from PROFILE_SECTIONS and the cards from
 * SPACE_PURPOSES, so a new entry there shows up here without a change to the markup.
 */
import { useLanguage } from '../core/i18n/useLanguage.ts';
import { Tag } from '../ui/controls/Tag.tsx';
import { LinkRow } from '../ui/layout/LinkRow.tsx';
import { ListLabel } from '../ui/layout/ListLabel.tsx';
import { ListSurface } from '../ui/layout/ListSurface.tsx';
import { PROFILE_SECTIONS, type ProfileSectionId } from './profileSections.ts';
import { SpaceCard } from './spaces/SpaceCard.tsx';
import { SPACE_PURPOSES, type SpacePurpose } from './spaces/spacePurposes.ts';

interface ProfileOverviewProps {
  /**
   * Zero gives false in place of a Tag; 3 gives a tag whose text is filled with n = 3.
   */
  invitationCount: number;
  onOpen: (section: ProfileSectionId) => void;
  onOpenSpace: (purpose: SpacePurpose) => void;
}

export function ProfileOverview({ invitationCount, onOpen, onOpenSpace }: ProfileOverviewProps) {
  const { tx } = useLanguage();
  // The order of PROFILE_SECTIONS matters: its first entry becomes the row under the space cards,
  // with the invitation badge, and the others become settings rows. Another section put first
  // would take over that place.
  const [spaces, ...settings] = PROFILE_SECTIONS;
  return (
    <nav aria-label={tx('Разделы профиля')} className="flex flex-col gap-3">
      <div>
        <ListLabel title={tx('Быстрый доступ')} />
        <ListSurface>
          <div className="grid grid-cols-2 divide-x divide-border">
            {SPACE_PURPOSES.map((purpose) => (
              <SpaceCard key={purpose} purpose={purpose} onClick={() => onOpenSpace(purpose)} />
            ))}
          </div>
          <LinkRow
            link={spaces.id}
            label={tx(spaces.label)}
            badge={invitationCount > 0 && <Tag tone="accent">{tx('Приглашений: {n}', { n: invitationCount })}</Tag>}
            onClick={() => onOpen(spaces.id)}
          />
        </ListSurface>
      </div>
      <div>
        <ListLabel title={tx('Настройки приложения')} />
        <ListSurface>
          {settings.map(({ id, label, description, icon: Icon }) => (
            <LinkRow
              key={id}
              link={id}
              label={tx(label)}
              description={tx(description)}
              icon={<Icon size={18} aria-hidden />}
              onClick={() => onOpen(id)}
            />
          ))}
        </ListSurface>
      </div>
    </nav>
  );
}
