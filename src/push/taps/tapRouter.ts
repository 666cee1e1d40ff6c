import { loadCalls } from '../../calls/signals/callRows.ts';
import { dispatchIncomingCall } from '../../calls/signals/incomingBus.ts';
import { parseIncomingCall } from '../../calls/signals/invites.ts';
import { supabase } from '../../core/backend/client.ts';
import { withFallbackTimeout } from '../../core/backend/withTimeout.ts';
import { emit } from '../../core/events/windowEvents.ts';
import {
  isAppUpdateNotification,
  isCallNotificationType,
  isHandshakeNotificationType,
  looksLikeCallText,
  type NotificationPlace,
  notificationSpec,
} from '../../core/navigation/notificationKinds.ts';
import { openTeamChat } from '../../core/navigation/openChat.ts';
import { openEntity, openTaskFromNotification } from '../../core/navigation/openRequests.ts';
import { normalizePushPayload, type PushPayload } from '../../core/navigation/pushPayload.ts';
import { navigate } from '../../core/navigation/views.ts';
import { openDirectChatFromTap } from './openDirectChat.ts';

const CALL_STATE_LIMIT_MS = 3000;

interface NotificationTapRoute {
  matches: (tap: PushPayload) => boolean;
  open: (tap: PushPayload) => unknown;
}

/** These don't wait for a tap while the application is in front. */
const URGENT_ROUTES: NotificationTapRoute[] = [
  { matches: isCall, open: ring },
  { matches: (tap) => isAppUpdateNotification(tap.type), open: () => emit('app-update-prompt') },
];

interface PlaceRoute {
  /** Pushes may name what they are about and not their own type. */
  entityTypes: string[];
  open: (tap: PushPayload) => unknown;
}

/** The first place that a notice's type or its `entity_type` names decides. */
const PLACES: Record<NotificationPlace, PlaceRoute> = {
  'direct chat': { entityTypes: ['direct_chat', 'chat_invite'], open: openDirectChatFromTap },
  'team chat': {
    entityTypes: ['team_chat'],
    open: async (tap) => openTeamChat(tap.workspace_id || (await findWorkspaceOfChat(tap.entity_id))),
  },
  // Problems have no screen.
  problem: { entityTypes: ['problem'], open: () => undefined },
  task: {
    entityTypes: ['task'],
    open: (tap) =>
      openTaskFromNotification(tap.entity_id, tap.workspace_id || undefined, isHandshakeNotificationType(tap.type)),
  },
  movement: {
    entityTypes: ['inventory_event'],
    open: (tap) => openEntity('event', tap.entity_id, tap.workspace_id || undefined),
  },
  invitations: {
    entityTypes: ['team_invite'],
    open() {
      emit('open-notification-bell');
      emit('profile-refresh');
    },
  },
  applications: {
    entityTypes: ['team_application'],
    open: (tap) => navigate({ view: 'profile', section: 'team', workspaceId: tap.workspace_id || undefined }),
  },
};

const ROUTES: NotificationTapRoute[] = [
  { matches: isCall, open: openCall },
  ...URGENT_ROUTES,
  ...Object.entries(PLACES).map(([place, { entityTypes, open }]) => ({
    matches: (tap: PushPayload) => notificationSpec(tap.type)?.opens === place || entityTypes.includes(tap.entity_type),
    open,
  })),
];

/** Opens the place that a push or an inbox row is about. Fails only when a direct chat doesn't open in time. */
export async function routeNotificationTap(payload: unknown): Promise<void> {
  const tap = normalizePushPayload(payload);
  const route = ROUTES.find(({ matches }) => matches(tap));
  if (route) await route.open(tap);
  else navigate('profile');
}

/** A push that the phone hands to the open application in place of showing it. */
export function routeForegroundPush(payload: unknown): void {
  const push = normalizePushPayload(payload);
  URGENT_ROUTES.find(({ matches }) => matches(push))?.open(push);
}

function ring(push: PushPayload): void {
  dispatchIncomingCall({ ...push, type: push.type || 'dm_call' });
}

/** A notification may be tapped hours after its call: then the chat tells what became of it. */
async function openCall(tap: PushPayload): Promise<void> {
  ring(tap);
  const ringing = await withFallbackTimeout(loadCalls(), CALL_STATE_LIMIT_MS, []);
  if (!ringing.some(({ conversation_id }) => conversation_id === tap.entity_id)) await openDirectChatFromTap(tap);
}

function isCall(tap: PushPayload): boolean {
  const { type, entity_type, title, body } = tap;
  return (
    isCallNotificationType(type, entity_type) || looksLikeCallText(title, body, type) || parseIncomingCall(tap) !== null
  );
}

async function findWorkspaceOfChat(conversationId: string): Promise<string | undefined> {
  if (!conversationId) return undefined;
  const { data } = await supabase
    .from('team_conversations')
    .select('workspace_id')
    .eq('id', conversationId)
    .maybeSingle();
  return data?.workspace_id ?? undefined;
}
