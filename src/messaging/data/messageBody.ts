/*
 * Turns an untyped message body into a ChatMessageBody without letting one bad field spoil the
 * rest. The value is first reduced to an object, then the schema replaces or drops what doesn't
 * fit, while reactions, calls and invitations go through parsers of their own. Only a value that
 * is no object gives null.
 */
import * as v from 'valibot';
import { parseJsonObject } from '../../core/records/parseJsonObject.ts';
import { isExternalAttachmentPath } from './attachmentNames.ts';
import { parseCallEvent } from './callEvents.ts';
import { parseHockeyInvite } from './hockeyInvite.ts';
import type { ChatMessageBody, ReactionMap } from './messageTypes.ts';

/** A body is whatever another member's client wrote. A field of the wrong shape counts as missing. */
const text = v.fallback(v.string(), '');
const orNothing = <Schema extends v.GenericSchema>(schema: Schema) => v.fallback(v.optional(schema), undefined);
const flag = orNothing(v.boolean());
const measure = orNothing(v.pipe(v.number(), v.finite(), v.gtValue(0)));

/**
 * Each bad entry turns into undefined and is filtered out, so ['petr', 5] becomes ['petr'] instead
 * of an empty list.
 */
const listOf = <Schema extends v.GenericSchema>(entry: Schema) =>
  v.pipe(
    v.fallback(v.array(orNothing(entry)), []),
    v.transform((entries) => entries.filter((checked) => checked !== undefined)),
  );

/** Keeps "javascript:" and its like out of links and players. */
const isAttachmentPath = (path: string) => isExternalAttachmentPath(path) || /^[^:]+$/.test(path);

/**
 * The path is the one field without a fallback: an attachment without a usable path fails as a
 * whole, and listOf drops it.
 */
const attachment = v.object({
  name: text,
  type: text,
  size: v.fallback(v.pipe(v.number(), v.minValue(0)), 0),
  path: v.pipe(v.string(), v.check(isAttachmentPath)),
  nonce: text,
  width: measure,
  height: measure,
});

/**
 * Keys not named here are dropped. This keeps a body's own id or author_id from replacing the
 * row's when the two are merged.
 */
const bodySchema = v.object({
  text,
  attachments: v.fallback(listOf(attachment), () => []),
  opEventId: orNothing(v.string()),
  replyTo: orNothing(v.object({ id: v.string(), authorName: text, text, isVideo: flag })),
  forwardFrom: orNothing(v.object({ authorName: v.string(), originalId: orNothing(v.string()), hidden: flag })),
  timerSec: measure,
  viewOnce: flag,
  burnAt: v.optional(v.unknown()),
  isVideoNote: flag,
  videoDurationSec: measure,
  unavailable: flag,
});

/** Null when the value is no object at all. */
export function parseMessageBody(value: unknown, createdAt: string): ChatMessageBody | null {
  const body = parseJsonObject(value);
  if (!body) return null;
  return {
    ...v.parse(bodySchema, body),
    reactions: parseReactions(body.reactions),
    callEvent: parseCallEvent(body.callEvent),
    hockeyInvite: parseHockeyInvite(body.hockeyInvite, createdAt),
  };
}

const userIds = listOf(v.string());

/**
 * Undefined means there is no map at all, {} a map in which nobody is left. preferRowReactions
 * depends on that difference.
 */
export function parseReactions(value: unknown): ReactionMap | undefined {
  const reactions = parseJsonObject(value);
  if (!reactions) return undefined;
  const entries = Object.entries(reactions).map(([emoji, people]) => [emoji, v.parse(userIds, people)] as const);
  return Object.fromEntries(entries.filter(([, people]) => people.length > 0));
}
