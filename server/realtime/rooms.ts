import { randomUUID } from 'node:crypto';
import type { ServerContext } from '../context.ts';
import type { Caller } from '../database/types.ts';
import { lineOfEach } from '../waitingLine.ts';
import type { ChannelRights } from './channelRights.ts';
import { JoinRefused } from './joinRequest.ts';
import { describeChange, listPresences, type Presence } from './presence.ts';
import type { RowBinding } from './rowBinding.ts';
import { RowListeners } from './rowListeners.ts';

interface Room {
  /** Name of the channel, without the `realtime:` before it. */
  channel: string;
  isPrivate: boolean;
}

/** One joined channel of one connection. */
export interface Member extends Room {
  caller: Caller;
  rights: ChannelRights;
  hearsOwnBroadcasts: boolean;
  presenceKey: string;
  wantsPresence: boolean;
  presence?: Presence;
  rows: RowBinding[];
  /** `payload` is JSON text: it is written once for all who get it. */
  send(event: string, payload: string): void;
  /** Ends the channel with an error, after which the page joins it again by itself. */
  interrupt(reason: string): void;
}

export interface Broadcast {
  event: string;
  payload: unknown;
}

const DEVICES_OF_ONE = 30;

/** Who listens where. */
export class Rooms {
  readonly rowListeners = new RowListeners();
  /** Telling a full room takes a while, and requests of others get in between. */
  readonly turnOf = lineOfEach(() => ({
    atOnce: 1,
    mostWaiting: 10_000,
    turnAway: () => new JoinRefused('Too many messages are waiting already'),
  }));
  readonly #rooms = new Map<string, Set<Member>>();

  /** A public channel never meets the private one of the same name, where members have been checked. */
  #key({ channel, isPrivate }: Room): string {
    return `${isPrivate ? 'private' : 'public'}:${channel}`;
  }

  #members(room: Room): Iterable<Member> {
    return this.#rooms.get(this.#key(room)) ?? [];
  }

  enter(member: Member): void {
    const key = this.#key(member);
    const room = this.#rooms.get(key) ?? new Set();
    this.#rooms.set(key, room.add(member));
    this.rowListeners.add(member);
    if (hearsPresence(member)) member.send('presence_state', JSON.stringify(listPresences(this.#present(member))));
  }

  leave(member: Member): void {
    this.rowListeners.remove(member);
    const key = this.#key(member);
    const room = this.#rooms.get(key);
    room?.delete(member);
    if (room?.size === 0) this.#rooms.delete(key);
    const { presence, caller } = member;
    if (!presence) return;
    // A page may leave a hundred rooms at once, and a person with many pages thousands.
    const tell = async () =>
      this.#tellPresence(member, presence.key, [...this.#present(member, presence.key), presence]);
    this.turnOf(caller)
      .run(tell)
      .catch(() => {});
  }

  broadcast(room: Room, { event, payload }: Broadcast, sender?: Member): void {
    const text = JSON.stringify({ type: 'broadcast', event, payload });
    for (const member of this.#members(room)) {
      if (member === sender && !member.hearsOwnBroadcasts) continue;
      if (member.rights.read.includes('broadcast')) member.send('broadcast', text);
    }
  }

  /** The pages join again by themselves, if they still may. */
  interrupt(reason: string, isMeant: (member: Member) => boolean): void {
    const members = [...this.#rooms.values()].flatMap((room) => [...room]);
    for (const member of members.filter(isMeant)) member.interrupt(reason);
  }

  /**
   * Shows the member to the others, in the place of what it showed before; without `meta` it vanishes. Each change tells
   * of all devices of its key, so further ones are not shown.
   */
  track(member: Member, meta: Record<string, unknown> | undefined): void {
    if (!member.presence && !meta) return;
    const key = member.presenceKey;
    const before = this.#present(member, key);
    if (!member.presence && before.length >= DEVICES_OF_ONE) return;
    member.presence = meta && { key, ref: randomUUID(), meta };
    this.#tellPresence(member, key, before);
  }

  #tellPresence(room: Room, key: string, before: Presence[]): void {
    const text = JSON.stringify(describeChange(key, before, this.#present(room, key)));
    for (const other of this.#members(room)) {
      if (hearsPresence(other)) other.send('presence_diff', text);
    }
  }

  #present(room: Room, key?: string): Presence[] {
    return [...this.#members(room)]
      .flatMap(({ presence }) => presence ?? [])
      .filter((presence) => key === undefined || presence.key === key);
  }
}

function hearsPresence({ wantsPresence, rights }: Member): boolean {
  return wantsPresence && rights.read.includes('presence');
}

const roomsByServer = new WeakMap<ServerContext, Rooms>();

/** The websocket and the HTTP endpoint of one server reach the same people. */
export function roomsOf(context: ServerContext): Rooms {
  const rooms = roomsByServer.get(context) ?? new Rooms();
  roomsByServer.set(context, rooms);
  return rooms;
}
