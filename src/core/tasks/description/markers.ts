/**
 * A task's description is the visible text, followed directly by hidden comments that the system keeps there: planned
 * materials, the object and client, and the note of a failed stock write.
 */
const MARKER_OPENINGS = { resources: '<!--zv:', context: '<!--ztc:1:', failure: '<!--zv-fail:' } as const;
const CLOSING = '-->';

export type MarkerKind = keyof typeof MARKER_OPENINGS;

const ALL_OPENINGS = Object.values(MARKER_OPENINGS);

interface Marker {
  start: number;
  end: number;
  content: string;
}

/** In one pass: where nothing closes any more, the openings that are left are ordinary text. */
function findMarkers(text: string, openings: readonly string[]): Marker[] {
  const opening = new RegExp(openings.join('|'), 'g');
  const markers: Marker[] = [];
  for (let found = opening.exec(text); found; found = opening.exec(text)) {
    const closing = text.indexOf(CLOSING, opening.lastIndex);
    if (closing < 0) break;
    const end = closing + CLOSING.length;
    markers.push({ start: found.index, end, content: text.slice(opening.lastIndex, closing) });
    opening.lastIndex = end;
  }
  return markers;
}

/** The contents of all markers of a kind, in their order. */
export const readMarkers = (description: string | null | undefined, kind: MarkerKind): string[] =>
  findMarkers(description ?? '', [MARKER_OPENINGS[kind]]).map(({ content }) => content);

/** The description without the markers of a kind; a blank rest is empty. */
export const removeMarkers = (description: string | null | undefined, kinds: readonly MarkerKind[]): string =>
  withoutMarkers(
    description,
    kinds.map((kind) => MARKER_OPENINGS[kind]),
  );

function withoutMarkers(description: string | null | undefined, openings: readonly string[]): string {
  const text = description ?? '';
  const markers = findMarkers(text, openings);
  const rest = [...markers, { start: text.length }]
    .map(({ start }, place) => text.slice(markers[place - 1]?.end ?? 0, start))
    .join('');
  return rest.trim() ? rest : '';
}

export const formatMarker = (kind: MarkerKind, content: string): string =>
  `${MARKER_OPENINGS[kind]}${content}${CLOSING}`;

/** What people read and edit. */
export const stripTaskMarkers = (description: string | null | undefined): string =>
  withoutMarkers(description, ALL_OPENINGS);

/** The same without any other hidden comment, for papers. */
export const stripComments = (description: string): string => withoutMarkers(description, ['<!--']);

/** A new visible text with the markers that the old description had. */
export function replaceVisibleDescription(description: string | null | undefined, text: string): string {
  const markers = findMarkers(description ?? '', ALL_OPENINGS).map(({ start, end }) => description?.slice(start, end));
  return stripTaskMarkers(text) + markers.join('');
}
