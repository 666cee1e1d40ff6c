import { useEffect, useRef, useState } from 'react';
import { useHardwareBack } from '../ui/dialogs/hardwareBack.ts';
import { topmostDialog } from '../ui/dialogs/topmostDialog.ts';
import type { ProfileSectionId } from './profileSections.ts';

/** Which section is shown. A section opens with the focus on its heading, and gives it back to the link that led there. */
export function useProfileScreen({
  active,
  isReady,
  openSpaceRequest,
}: {
  active: boolean;
  isReady: boolean;
  openSpaceRequest: number;
}) {
  const [section, setSection] = useState<ProfileSectionId>('overview');
  const region = useRef<HTMLElement>(null);
  const opener = useRef<string>(null);
  const previous = useRef(section);
  const backToOverview = () => setSection('overview');

  useEffect(() => {
    if (openSpaceRequest !== 0) setSection('team');
  }, [openSpaceRequest]);

  useEffect(() => {
    if (!isReady) return;
    // The overview is built anew each time, so its link is looked up and not kept.
    const target =
      section === 'overview' ? `[data-profile-link="${opener.current ?? previous.current}"]` : 'h2[tabindex]';
    region.current?.scrollTo(0, 0);
    region.current?.querySelector<HTMLElement>(target)?.focus({ preventScroll: true });
    previous.current = section;
  }, [section, isReady]);

  useHardwareBack(active && section !== 'overview', () => topmostDialog() || backToOverview());

  function openProfileSection(id: ProfileSectionId, link: string = id) {
    opener.current = link;
    setSection(id);
  }

  return { section, region, openProfileSection, backToOverview };
}
