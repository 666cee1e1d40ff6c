import { randomUUID } from 'node:crypto';
import { asObject } from '../json.ts';
import type { PublishedTable } from './publishedTables.ts';
import { type RowBinding, readRowBinding } from './rowBinding.ts';

export interface JoinRequest {
  isPrivate: boolean;
  token: string | undefined;
  hearsOwnBroadcasts: boolean;
  wantsPresence: boolean;
  presenceKey: string;
  rows: RowBinding[];
  /** The row changes as they were asked for, numbered. The client compares them with its own list, word for word. */
  answer: Record<string, unknown>[];
}

const MOST_BINDINGS = 30;
const LONGEST_PRESENCE_KEY = 256;

export class JoinRefused extends Error {}

/** What a page wants of the channel that it joins. Whatever cannot be read counts as not asked for. */
export function readJoinRequest(payload: Record<string, unknown>, tables: PublishedTable[]): JoinRequest {
  const config = asObject(payload.config);
  const presence = asObject(config.presence);
  const asked = Array.isArray(config.postgres_changes) ? config.postgres_changes.map(asObject) : [];
  if (asked.length > MOST_BINDINGS) throw new JoinRefused(`A channel hears at most ${MOST_BINDINGS} kinds of changes`);
  if (String(presence.key).length > LONGEST_PRESENCE_KEY) throw new JoinRefused('The presence key is too long');
  return {
    isPrivate: config.private === true,
    token: typeof payload.access_token === 'string' ? payload.access_token : undefined,
    hearsOwnBroadcasts: asObject(config.broadcast).self === true,
    wantsPresence: presence.enabled === true,
    presenceKey: typeof presence.key === 'string' && presence.key ? presence.key : randomUUID(),
    rows: asked.flatMap((binding, index) => readRowBinding(binding, index + 1, tables) ?? []),
    answer: asked.map((binding, index) => ({ ...binding, id: index + 1 })),
  };
}
