/*
 * Puts together the card for the user's own space of one purpose, family or team. A switch changes
 * the purpose in the shared view, and the space prop is expected to match it. With a space, the
 * card offers its chat, description, join code, invitations, applications and members; without
 * one, a form to create it. Invitations from others appear in both cases.
 */
import MessageCircle from 'lucide-react/icons/message-circle';
import { useLanguage } from '../../core/i18n/useLanguage.ts';
import { openTeamChat } from '../../core/navigation/openChat.ts';
import type { Workspace } from '../../core/workspace/workspaceContext.ts';
import { Button } from '../../ui/controls/Button.tsx';
import { FieldLabel } from '../../ui/controls/FieldLabel.tsx';
import { Segments } from '../../ui/controls/Segments.tsx';
import { ListLabel } from '../../ui/layout/ListLabel.tsx';
import type { AvatarUploads } from '../identity/useAvatarUploads.tsx';
import { Divider, Hint, ProfileCard } from '../ProfileCard.tsx';
import type { Ask } from '../useQuestion.tsx';
import { ApplicationsList } from './ApplicationsList.tsx';
import { InvitationsBlock } from './InvitationsBlock.tsx';
import { InviteSheet } from './InviteSheet.tsx';
import { JoinCodeRow } from './JoinCodeRow.tsx';
import { MemberList } from './MemberList.tsx';
import { NewSpaceForm } from './NewSpaceForm.tsx';
import { OwnSpaceHeader } from './OwnSpaceHeader.tsx';
import { SpaceDescriptionEditor } from './SpaceDescriptionEditor.tsx';
import { PURPOSE_TEXTS, purposeOptions } from './spacePurposes.ts';
import type { Cabinet } from './useCabinet.ts';
import type { SpacesView } from './useSpacesView.ts';

interface OwnSpaceCardProps {
  /** The user's own space of the chosen purpose, if there is one. */
  space: Workspace | undefined;
  /**
   * Passed on to MemberList, where it holds back the sheet that opens by itself.
   */
  active: boolean;
  cabinet: Cabinet;
  /**
   * Kept outside this card, so the folded lists and the member search are not lost by the remount
   * that a change of purpose causes below. The code in InviteSheet and the name in NewSpaceForm
   * are local state and do start afresh.
   */
  view: SpacesView;
  photos: AvatarUploads;
  ask: Ask;
}

/**
 * The header is keyed by the space's id, so it is built anew when another space takes its place.
 * The keyed wrapper below uses the "contents" class, which gives it no box of its own, so its
 * children are laid out as if they stood directly in the card.
 */
export function OwnSpaceCard({ space, active, cabinet, view, photos, ask }: OwnSpaceCardProps) {
  const { tx } = useLanguage();
  const texts = PURPOSE_TEXTS[view.purpose];
  // With no space there are no rows, so the header counts zero active members.
  const rows = space ? cabinet.rowsOf(space.id) : [];
  // The same rows are split by status. Of five rows with three active, one invited and one
  // applied, the header counts 3, this list holds 1, and MemberList, which leaves out just the
  // applied, shows 4.
  const applications = rows.filter(({ status }) => status === 'applied');
  return (
    <ProfileCard>
      <OwnSpaceHeader
        key={space?.id}
        space={space}
        activeCount={rows.filter(({ status }) => status === 'active').length}
        photos={photos}
      />
      <div>
        <FieldLabel>{tx('Мои пространства')}</FieldLabel>
        <Segments
          tall
          label={tx('Мои пространства')}
          value={view.purpose}
          options={purposeOptions()}
          onChange={(purpose) => view.change({ purpose })}
        />
      </div>
      <Hint>
        {tx(texts.explanation)}{' '}
        {tx('Семья и команда доступны одновременно. У каждого пространства свой чат, участники и дела.')}
      </Hint>
      {/* What was typed or opened for one purpose is not carried over to the other. */}
      <div key={view.purpose} className="contents">
        {space ? (
          <>
            <Button variant="secondary" onClick={() => openTeamChat(space.id)}>
              <MessageCircle size={18} aria-hidden />
              {tx(texts.openChat)}
            </Button>
            <SpaceDescriptionEditor space={space} />
          </>
        ) : (
          <NewSpaceForm purpose={view.purpose} />
        )}
        <InvitationsBlock cabinet={cabinet} />
        {space && (
          <>
            <Divider />
            <JoinCodeRow space={space} ask={ask} />
            <InviteSheet workspaceId={space.id} onInvited={cabinet.reload} />
            <div>
              <ListLabel
                title={tx('Поданные заявки ({n})', { n: applications.length })}
                open={view.showsApplications}
                onToggle={() => view.change({ showsApplications: !view.showsApplications })}
              />
              {view.showsApplications && applications.length === 0 && (
                <Hint>{tx('Пока никто не подал заявку по коду пространства.')}</Hint>
              )}
              {view.showsApplications && <ApplicationsList applications={applications} cabinet={cabinet} />}
            </div>
            <MemberList workspaceId={space.id} active={active} cabinet={cabinet} view={view} ask={ask} />
          </>
        )}
      </div>
    </ProfileCard>
  );
}
