/*
 * Composes the profile screen: hooks supply the data and the current section, and the markup draws
 * a sticky heading with the matching section below it. Which section is open is decided in
 * useProfileScreen, so cards and buttons navigate by calling its functions. The cabinet, the
 * spaces view and the photo uploads are created at this level and handed down, so they outlast a
 * change of section. The dialogs sit outside the scrolling region.
 */
import ArrowLeft from 'lucide-react/icons/arrow-left';
import { useState } from 'react';
import { useLanguage } from '../core/i18n/useLanguage.ts';
import { ChatPeopleModal } from '../messaging/screens/people/ChatPeopleModal.tsx';
import { IconButton } from '../ui/controls/IconButton.tsx';
import { Loader } from '../ui/controls/Loader.tsx';
import { PageShell } from '../ui/layout/PageShell.tsx';
import { IntegrationsSection } from './exchange/IntegrationsSection.tsx';
import { HelpSection } from './HelpSection.tsx';
import { IdentityCard } from './identity/IdentityCard.tsx';
import { useAvatarUploads } from './identity/useAvatarUploads.tsx';
import { ProfileOverview } from './ProfileOverview.tsx';
import { PROFILE_SECTIONS } from './profileSections.ts';
import { SecuritySection } from './security/SecuritySection.tsx';
import { SettingsSection } from './settings/SettingsSection.tsx';
import { SpacesSection } from './spaces/SpacesSection.tsx';
import { useCabinet } from './spaces/useCabinet.ts';
import { useSpacesView } from './spaces/useSpacesView.ts';
import { SupportDialog } from './support/SupportDialog.tsx';
import { useProfileScreen } from './useProfileScreen.ts';

interface ProfileViewProps {
  active: boolean;
  /** Each increase opens the section with the person's spaces. */
  openSpaceRequest: number;
}

/** The person's own place: their name, the people they share spaces with, and how the application looks and sounds. */
export default function ProfileView({ active, openSpaceRequest }: ProfileViewProps) {
  const { tx } = useLanguage();
  const cabinet = useCabinet(active);
  const spacesView = useSpacesView(openSpaceRequest);
  const photos = useAvatarUploads();
  // Not ready until the cabinet has loaded, because up to then the loader is returned below and
  // the element that screen.region refers to is not in the page.
  const screen = useProfileScreen({ active, openSpaceRequest, isReady: !cabinet.isLoading });
  // One value for two dialogs, so at most one of them is open. Both stay mounted and are told
  // through their open flag.
  const [dialog, setDialog] = useState<'people' | 'support' | null>(null);
  // The section is compared with fixed ids below: 'overview' draws the cards without a back
  // button, while other values get the button. The heading is looked up in PROFILE_SECTIONS and
  // falls back to a general title when no entry has that id.
  const { section, openProfileSection } = screen;
  // Shared by the identity card and the security section, which open the same dialog.
  const invite = () => setDialog('people');
  // Has to stay below the hooks, since React needs them to run in the same order on each render.
  // It also keeps the markup from reading cabinet.own and cabinet.invitations while they are still
  // loading.
  if (cabinet.isLoading) return <Loader />;

  return (
    <PageShell>
      <section
        ref={screen.region}
        aria-label={tx('Профиль и настройки')}
        className="min-h-0 flex-1 scroll-pt-12 overflow-y-auto overscroll-contain px-4 pb-[max(1.5rem,env(safe-area-inset-bottom))] lg:scroll-pt-16"
      >
        <div className={`mx-auto flex flex-col gap-3 ${section === 'overview' ? 'max-w-2xl' : 'max-w-xl'}`}>
          <div data-bar className="sticky top-0 z-2 -mb-2 flex min-h-11 items-center gap-1 bg-bg lg:min-h-15 lg:pt-4">
            {section !== 'overview' && (
              <IconButton label={tx('Назад в профиль')} onClick={screen.backToOverview} className="-ml-2.5">
                <ArrowLeft size={22} aria-hidden />
              </IconButton>
            )}
            <h2 tabIndex={-1} className="font-bold text-heading tracking-tight outline-none">
              {tx(PROFILE_SECTIONS.find(({ id }) => id === section)?.label ?? 'Профиль')}
            </h2>
          </div>
          {section === 'overview' && (
            <>
              <IdentityCard inviteCode={cabinet.own.invite_code} photos={photos} onInvite={invite} />
              <ProfileOverview
                invitationCount={cabinet.invitations.length}
                onOpen={openProfileSection}
                onOpenSpace={(purpose) => {
                  // A space card needs two steps: the purpose goes into spacesView, which
                  // SpacesSection receives as its view, and then the section is opened. Both calls
                  // use the same purpose, so the view and the requested target agree. Without this
                  // one the section would open with the purpose chosen before.
                  spacesView.change({ purpose });
                  openProfileSection('team', `space-${purpose}`);
                }}
              />
            </>
          )}
          {section === 'team' && <SpacesSection active={active} cabinet={cabinet} view={spacesView} photos={photos} />}
          {section === 'settings' && <SettingsSection />}
          {section === 'security' && <SecuritySection cabinet={cabinet} onInvite={invite} />}
          {section === 'integrations' && <IntegrationsSection />}
          {section === 'help' && <HelpSection onWriteToSupport={() => setDialog('support')} />}
        </div>
      </section>
      {photos.cropDialog}
      <ChatPeopleModal open={dialog === 'people'} onClose={() => setDialog(null)} />
      <SupportDialog open={dialog === 'support'} onClose={() => setDialog(null)} />
    </PageShell>
  );
}
