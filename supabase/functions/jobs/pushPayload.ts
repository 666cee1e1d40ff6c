/** A row of `notifications`. */
export interface Notice {
  id: string;
  type: string;
  entity_type: string | null;
  entity_id: string | null;
  workspace_id: string | null;
  title: string;
  body: string;
  created_at: string;
}

/** Who rings. */
export interface CallingPerson {
  id: string;
  name: string;
  avatar: string | null;
}

export const RINGING_SECONDS = 45;

const CONVERSATION_TYPES = ['direct_chat', 'team_chat', 'dm_call_audio', 'dm_call_video'];

/** Push services take 4 kB, so texts are cut and a picture that is no plain address stays out. */
const TITLE_LENGTH = 100;
const BODY_LENGTH = 300;
const AVATAR_ADDRESS = /^https?:\/\/\S{1,500}$/;

/** Of a notice and of its payload alike. */
export function isCall({ type }: { type: string }): boolean {
  return type === 'dm_call';
}

/** What a device receives. Keys that only a call has make a client ring, so nothing else may carry them. */
export function pushPayload(notice: Notice, caller: CallingPerson | null) {
  const title = cut(notice.title, TITLE_LENGTH);
  const body = cut(notice.body, BODY_LENGTH);
  const { type, entity_type, entity_id, workspace_id, created_at } = notice;
  return {
    type,
    entity_type,
    entity_id,
    workspace_id,
    notification_id: notice.id,
    title,
    body,
    created_at,
    notification: { title, body, entity_type, entity_id, navigate: '/' },
    ...(CONVERSATION_TYPES.includes(entity_type ?? '') && { conversationId: entity_id }),
    ...(isCall(notice) && callDetails(notice, caller)),
  };
}

export type PushPayload = ReturnType<typeof pushPayload>;

function callDetails(notice: Notice, caller: CallingPerson | null) {
  return {
    kind: notice.entity_type === 'dm_call_video' ? 'video' : 'audio',
    fromId: caller?.id,
    fromName: cut(caller?.name ?? notice.title, TITLE_LENGTH),
    fromAvatar: pictureOf(caller),
    expires_at: Date.parse(notice.created_at) + RINGING_SECONDS * 1000,
  };
}

/** The database names a picture of our own storage without its host. */
function pictureOf(caller: CallingPerson | null): string | undefined {
  const address = caller?.avatar?.replace(/^\//, `${process.env.APP_ORIGIN ?? process.env.SUPABASE_URL}/`);
  return address && AVATAR_ADDRESS.test(address) ? address : undefined;
}

function cut(text: string, length: number): string {
  const signs = [...text];
  return signs.length <= length ? text : `${signs.slice(0, length - 1).join('')}…`;
}
