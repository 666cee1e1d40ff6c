/**
 * A task's description is the visible text, followed directly by hidden comments that the system keeps there: planned
 * materials, the object and client, and the note of a failed stock write.
 */
const MARKER_OPENINGS = { resources: '<!--zv:', context: '<!--ztc:1:', failure: '<!--zv-fail:' } as const;
const CLOSING = '-->';

export type MarkerKind = keyof typeof MARKER_OPENINGS;

const pattern = (kinds: readonly MarkerKind[]): RegExp =>
  new RegExp(`(?:${kinds.map((kind) => MARKER_OPENINGS[kind]).join('|')})([\\s\\S]*?)${CLOSING}`, 'g');

const ALL_KINDS = Object.keys(MARKER_OPENINGS) as MarkerKind[];

const textOf = (description: string | null | undefined): string => description ?? '';

/** The contents of all markers of a kind, in their order. */
export const readMarkers = (description: string | null | undefined, kind: MarkerKind): string[] =>
  [...textOf(description).matchAll(pattern([kind]))].map(([, content]) => content);

/** The description without the markers of a kind; a blank rest is empty. */
export function removeMarkers(
  description: string | null | undefined,
  kinds: readonly MarkerKind[] = ALL_KINDS,
): string {
  const rest = textOf(description).replace(pattern(kinds), '');
  return rest.trim() ? rest : '';
}

export const formatMarker = (kind: MarkerKind, content: string): string =>
  `${MARKER_OPENINGS[kind]}${content}${CLOSING}`;

/** What people read and edit. */
export const stripTaskMarkers = (description: string | null | undefined): string => removeMarkers(description);

/** A new visible text with the markers that the old description had. */
export function replaceVisibleDescription(description: string | null | undefined, text: string): string {
  const markers = textOf(description).match(pattern(ALL_KINDS)) ?? [];
  return stripTaskMarkers(text) + markers.join('');
}
