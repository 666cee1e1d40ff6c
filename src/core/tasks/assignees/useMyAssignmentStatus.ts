import { supabase } from '../../backend/client.ts';
import { useLoader } from '../../live/useLoader.ts';
import type { AssigneeState, AssignmentStatus } from './assigneeStates.ts';

interface MyAssignment {
  entityType: string;
  entityId: string | null | undefined;
  currentUserId: string | null | undefined;
  handshakeRows: readonly AssigneeState[];
  canEdit: boolean;
  /** The card was opened from an invitation. */
  handshakeOnly?: boolean;
}

/** The signed-in person's own answer on a card, and whether they may write there. */
export function useMyAssignmentStatus({
  entityType,
  entityId,
  currentUserId,
  handshakeRows,
  canEdit,
  handshakeOnly = false,
}: MyAssignment) {
  const { data: known, change } = useLoader<AssignmentStatus | null>({
    key: entityId && currentUserId ? `assignment-${entityType}-${entityId}-${currentUserId}` : null,
    read: () => readStatus(entityType, String(entityId), String(currentUserId)),
    // The answer may be given on another device.
    tables: [{ table: 'entity_assignees', filter: `entity_id=eq.${entityId}` }],
  });

  const listed = handshakeRows.find(({ userId }) => userId === currentUserId)?.status;
  // An accepted row in the list can stand for a task that was never offered.
  const fromList = listed === 'accepted' ? null : (listed ?? null);
  const myStatus = known ?? fromList;
  return {
    myStatus,
    canDiscuss: canDiscussCard({ canEdit, handshakeOnly, myStatus }),
    vudoAccepted: () => change(() => 'accepted'),
  };
}

/** Whether somebody may write on a card: not before they have answered its invitation. */
function canDiscussCard(card: {
  canEdit: boolean;
  handshakeOnly: boolean;
  myStatus: AssignmentStatus | null;
}): boolean {
  if (card.handshakeOnly && card.myStatus === 'pending') return false;
  return card.canEdit || card.myStatus === 'accepted';
}

const STATUSES: AssignmentStatus[] = ['pending', 'accepted', 'declined'];

async function readStatus(entityType: string, entityId: string, userId: string): Promise<AssignmentStatus | null> {
  const { data, error } = await supabase
    .from('entity_assignees')
    .select('status')
    .eq('entity_type', entityType)
    .eq('entity_id', entityId)
    .eq('user_id', userId)
    .maybeSingle();
  // The last known answer holds on.
  if (error) throw error;
  return STATUSES.find((status) => status === data?.status) ?? null;
}
