import type { Member } from './rooms.ts';

export interface Presence {
  key: string;
  /** Tells the devices of one person apart, and an entry from its newer form. */
  ref: string;
  meta: Record<string, unknown>;
}

type Shown = Pick<Member, 'isPrivate' | 'caller' | 'presenceKey'>;

/** In a private channel a page shows its own user and nobody else, whatever it asks for. */
export function presenceKeyOf({ isPrivate, caller, presenceKey }: Shown): string {
  return isPrivate && typeof caller.claims.sub === 'string' ? caller.claims.sub : presenceKey;
}

/** The application repeats the user in the entry itself. */
export function ownMeta(member: Shown, meta: Record<string, unknown>): Record<string, unknown> {
  return member.isPrivate && 'user_id' in meta ? { ...meta, user_id: presenceKeyOf(member) } : meta;
}

type PresenceList = Record<string, { metas: Record<string, unknown>[] }>;

const describe = ({ ref, meta }: Presence) => ({ ...meta, phx_ref: ref });

/** People by key, with an entry for each of their devices, as the client keeps them. */
export function listPresences(presences: Presence[]): PresenceList {
  const list: PresenceList = Object.create(null);
  for (const presence of presences) {
    list[presence.key] ??= { metas: [] };
    list[presence.key].metas.push(describe(presence));
  }
  return list;
}

/**
 * The change of one key, for pages that know its former entries. While it tells its listeners, the client library strips the
 * refs from all entries of the key and later finds them no more: old ones would pile up. So each change brings the whole
 * list anew, and names an entry without a ref among those that left, which takes the stripped ones away.
 */
export function describeChange(key: string, before: Presence[], now: Presence[]) {
  const left = before.filter((entry) => !now.includes(entry)).map(describe);
  return {
    joins: listPresences(now),
    leaves: before.length > 0 ? { [key]: { metas: [...left, {}] } } : {},
  };
}
