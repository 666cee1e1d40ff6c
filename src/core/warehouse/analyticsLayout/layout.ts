/*
 * Defines the layout of the warehouse overview and keeps it on the device, per workspace and user.
 * Loading gives what was stored, or null; merging then fits that, or the default in its place, to
 * the sections that exist now. Loading does not merge by itself, so its result can still hold
 * deleted sections and old titles. A successful save is announced by an event that carries the
 * workspace and the user.
 */
import { emit } from '../../events/windowEvents.ts';
import { inSortOrder } from '../../records/inSortOrder.ts';
import { deviceValues } from '../../storage/storedValues.ts';
import type { AssetSection } from '../warehouseTypes.ts';

export interface AnalyticsCard {
  id: string;
  kind: 'tasks' | 'section' | 'ops' | 'budget';
  title?: string;
  sectionId?: string;
  /** The items and item statuses that a shelf is limited to; null for all. */
  assetIds?: string[] | null;
  statusKeys?: string[] | null;
  hidden?: boolean;
}

/** Which blocks a warehouse overview shows, in which order, and which movements count. */
export interface AnalyticsLayout {
  /**
   * `readLayout` ignores a stored value with any other number here.
   */
  v: 1;
  cards: AnalyticsCard[];
  eventIds?: string[] | null;
  eventTypes?: string[] | null;
}

export type LayoutSection = Pick<AssetSection, 'id' | 'name'> & { sort_order?: number | null };

/**
 * Copied wherever it enters a layout, so that no two layouts share the object.
 */
const TASKS_CARD: AnalyticsCard = { id: 'tasks', kind: 'tasks', title: 'Задачи' };
const OPS_CARD: AnalyticsCard = { id: 'ops', kind: 'ops', title: 'Последние операции' };

const sharedAnalyticsLayoutKey = (workspaceId: string): string => `doroz_analytics_layout:${workspaceId}`;

/**
 * Without a user this is the shared key itself, so such a save changes what users with no layout
 * of their own will get.
 */
const analyticsLayoutKey = (workspaceId: string, userId?: string | null): string =>
  userId ? `${sharedAnalyticsLayoutKey(workspaceId)}:${userId}` : sharedAnalyticsLayoutKey(workspaceId);

/** A former key: nothing reads it, it is only cleared away. */
const legacyAnalyticsUiKey = (workspaceId: string): string => `doroz_analytics_ui:${workspaceId}`;

const sectionCard = ({ id, name }: LayoutSection): AnalyticsCard => ({
  id: `section:${id}`,
  kind: 'section',
  sectionId: id,
  title: name,
  assetIds: null,
});

export const defaultAnalyticsLayout = (sections: readonly LayoutSection[]): AnalyticsLayout => ({
  v: 1,
  cards: [{ ...TASKS_CARD }, ...inSortOrder(sections).map(sectionCard), { ...OPS_CARD }],
});

/** The layout that the user made, else the one that the workspace shares. */
export function loadAnalyticsLayout(workspaceId: string | null, userId?: string | null): AnalyticsLayout | null {
  if (!workspaceId) return null;
  const ownKey = analyticsLayoutKey(workspaceId, userId);
  const own = readLayout(ownKey);
  if (own) return own;

  const shared = readLayout(sharedAnalyticsLayoutKey(workspaceId));
  // From now on the user has a copy, and later changes to the shared layout no longer reach them.
  if (shared) deviceValues.writeJson(ownKey, shared);
  else deviceValues.remove(legacyAnalyticsUiKey(workspaceId));
  return shared;
}

export function saveAnalyticsLayout(workspaceId: string | null, layout: AnalyticsLayout, userId?: string | null): void {
  if (!workspaceId) return;
  // A write that did not succeed is not announced, so listeners do not reload an unchanged layout.
  if (deviceValues.writeJson(analyticsLayoutKey(workspaceId, userId), layout))
    emit('analytics-layout', { workspaceId, userId });
}

/** Fits a stored layout to the sections of today: deleted ones leave it, new ones stand before the operations. */
export function mergeAnalyticsLayout(
  layout: AnalyticsLayout | null,
  sections: readonly LayoutSection[],
): AnalyticsLayout {
  // A layout with no cards at all counts as none, though its movement filters are still kept
  // below.
  const base = layout?.cards.length ? layout : defaultAnalyticsLayout(sections);
  const names = new Map(sections.map(({ id, name }) => [id, name]));
  const cards = base.cards.flatMap((card): AnalyticsCard[] => {
    if (card.kind === 'budget') return [];
    if (card.kind === 'tasks') return [{ ...card, title: TASKS_CARD.title }];
    if (card.kind !== 'section') return [card];
    // The section was deleted, and its card goes with it.
    if (!card.sectionId || !names.has(card.sectionId)) return [];
    // An empty section name leaves the stored title in place.
    return [{ ...card, title: names.get(card.sectionId) || card.title }];
  });

  const known = new Set(cards.map(({ sectionId }) => sectionId));
  const added = inSortOrder(sections.filter(({ id }) => !known.has(id))).map(sectionCard);
  // Found before the tasks card is put in front, which would shift it by one.
  const opsIndex = cards.findIndex(({ kind }) => kind === 'ops');
  // Without an operations card the new shelves go to the end, and the operations are added after
  // them.
  cards.splice(opsIndex < 0 ? cards.length : opsIndex, 0, ...added);
  if (!cards.some(({ kind }) => kind === 'tasks')) cards.unshift({ ...TASKS_CARD });
  if (opsIndex < 0) cards.push({ ...OPS_CARD });
  // Filters come from the stored layout and not from `base`; null means no limit.
  return { v: 1, cards, eventIds: layout?.eventIds ?? null, eventTypes: layout?.eventTypes ?? null };
}

function readLayout(key: string): AnalyticsLayout | null {
  const value = deviceValues.readJson(key) as AnalyticsLayout | undefined;
  // Anything of another shape reads as nothing stored, so loading goes on to the shared layout and
  // merging to the default.
  return value?.v === 1 && Array.isArray(value.cards) ? value : null;
}
