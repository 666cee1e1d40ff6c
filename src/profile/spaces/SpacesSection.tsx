/*
 * Finds the space that the user owns for the purpose chosen in the view, and lays out its card
 * above the card for joining others. Both cards get the same `ask`, so their questions appear in
 * the single dialog rendered here.
 */
import { useWorkspace } from '../../core/workspace/workspaceContext.ts';
import type { AvatarUploads } from '../identity/useAvatarUploads.tsx';
import { useQuestion } from '../useQuestion.tsx';
import { JoinCard } from './JoinCard.tsx';
import { OwnSpaceCard } from './OwnSpaceCard.tsx';
import { purposeOf } from './spacePurposes.ts';
import type { Cabinet } from './useCabinet.ts';
import type { SpacesView } from './useSpacesView.ts';

interface SpacesSectionProps {
  active: boolean;
  cabinet: Cabinet;
  view: SpacesView;
  photos: AvatarUploads;
}

/** The person's own family or team, and the spaces of others that they belong to. */
export function SpacesSection({ active, cabinet, view, photos }: SpacesSectionProps) {
  const { workspaces } = useWorkspace();
  const { ask, dialog } = useQuestion();
  // Undefined when the user owns none of this purpose; a space of the same purpose owned by
  // somebody else does not count.
  const space = workspaces.find((known) => known.owner_id === cabinet.userId && purposeOf(known) === view.purpose);
  const shared = { cabinet, photos, ask };
  return (
    <>
      <OwnSpaceCard {...shared} space={space} view={view} active={active} />
      <JoinCard {...shared} />
      {dialog}
    </>
  );
}
