import { supabase } from '../backend/client.ts';
import { isBrowserOffline } from '../offline/connectivity.ts';
import { getSnapshot, putSnapshot, snapshotKey } from '../offline/snapshots.ts';
import { parseJsonObject } from '../records/parseJsonObject.ts';
import { deviceValues } from '../storage/storedValues.ts';
import { normalizeText } from './normalizeText.ts';
import { isReportStopWord, type JargonMap } from './searchTerms.ts';

/**
 * The slang of a workspace. The device's copy is the truth on the device; the server's row brings every member the
 * words of the others.
 */
const JARGON_MEMORY_TITLE = 'doroz:jargon';

type WorkspaceId = string | null | undefined;

const deviceKey = (workspaceId: string): string => `doroz_jargon_${workspaceId}`;
const cacheKey = (workspaceId: string): string => snapshotKey(['jargon', workspaceId]);
/** Words taught or forgotten on this device that the server may not know of; "*" stands for all it has. */
const unsentKey = (workspaceId: string): string => `doroz_jargon_unsent_${workspaceId}`;

export function getWorkspaceJargon(workspaceId: WorkspaceId): JargonMap {
  return workspaceId ? toJargonMap(deviceValues.read(deviceKey(workspaceId))) : {};
}

function writeLocalJargon(workspaceId: WorkspaceId, map: JargonMap): void {
  if (!workspaceId) return;
  deviceValues.writeJson(deviceKey(workspaceId), map);
  void putSnapshot(cacheKey(workspaceId), map);
}

async function readCachedJargon(workspaceId: WorkspaceId): Promise<JargonMap> {
  return workspaceId ? toJargonMap((await getSnapshot(cacheKey(workspaceId)))?.data) : {};
}

/** The dictionary of a workspace, with the words that other members taught meanwhile. */
export async function loadJargon(workspaceId: WorkspaceId): Promise<JargonMap> {
  if (!workspaceId) return {};
  const shared = isBrowserOffline() ? null : await readServerJargon(workspaceId);
  const own = await deviceJargon(workspaceId);
  if (!shared) return own;

  const unsent = readUnsent(workspaceId);
  const merged = { ...withoutWords(shared, unsent), ...own };
  writeLocalJargon(workspaceId, merged);
  if (unsent.length > 0) await saveJargonToServer(workspaceId, merged);
  return merged;
}

async function deviceJargon(workspaceId: string): Promise<JargonMap> {
  const local = getWorkspaceJargon(workspaceId);
  if (Object.keys(local).length > 0) return local;
  const cached = await readCachedJargon(workspaceId);
  if (Object.keys(cached).length > 0) writeLocalJargon(workspaceId, cached);
  return cached;
}

/** Null when it can't be read: a save would then wipe the words of the others. */
async function readServerJargon(workspaceId: string): Promise<JargonMap | null> {
  const { data, error } = await supabase
    .from('memory_events')
    .select('description')
    .eq('workspace_id', workspaceId)
    .eq('title', JARGON_MEMORY_TITLE)
    .maybeSingle();
  if (error) return null;
  const map = parseJsonObject(data?.description ?? '{}');
  return map && toJargonMap(map);
}

/** Best effort: a failed save is made up for at the next load. */
async function saveJargonToServer(workspaceId: WorkspaceId, map: JargonMap): Promise<void> {
  if (!workspaceId || isBrowserOffline()) return;
  // The backend keeps one such row for each workspace: an insert beside it changes it.
  const { error } = await supabase.from('memory_events').insert({
    workspace_id: workspaceId,
    title: JARGON_MEMORY_TITLE,
    description: JSON.stringify(map),
    note: 'jargon',
    event_type: 'note',
  });
  if (!error) writeUnsent(workspaceId, changedWords(map, getWorkspaceJargon(workspaceId)));
}

let lastSave = Promise.resolve();

/** One save after another, each with the words of its moment: an older dictionary must not arrive last. */
function saveInTurn(workspaceId: string): void {
  lastSave = lastSave
    .then(() => saveJargonToServer(workspaceId, getWorkspaceJargon(workspaceId)))
    .catch(() => undefined);
}

/** Teaches one word. A word that every report request holds, or that means itself, is none. */
export function rememberJargon(workspaceId: WorkspaceId, slang: string, canonical: string): void {
  const word = normalizeText(slang);
  const name = canonical.trim();
  if (!workspaceId || !word || !name || word === normalizeText(name) || isReportStopWord(word)) return;
  writeUnsent(workspaceId, [...readUnsent(workspaceId), word]);
  writeLocalJargon(workspaceId, { ...getWorkspaceJargon(workspaceId), [word]: name });
  saveInTurn(workspaceId);
}

/** Forgets one word, or all with "*"; tells whether there was anything to forget. */
export function forgetJargon(workspaceId: WorkspaceId, slang: string): boolean {
  const map = getWorkspaceJargon(workspaceId);
  const words = slang === '*' ? Object.keys(map) : [normalizeText(slang)].filter((word) => Object.hasOwn(map, word));
  if (!workspaceId || words.length === 0) return false;

  const rest = withoutWords(map, words);
  writeUnsent(workspaceId, [...readUnsent(workspaceId), ...(slang === '*' ? ['*'] : words)]);
  writeLocalJargon(workspaceId, rest);
  saveInTurn(workspaceId);
  return true;
}

function toJargonMap(value: unknown): JargonMap {
  const words = Object.entries(parseJsonObject(value) ?? {}).filter(([, name]) => typeof name === 'string');
  return Object.fromEntries(words) as JargonMap;
}

function withoutWords(map: JargonMap, words: readonly string[]): JargonMap {
  if (words.includes('*')) return {};
  return Object.fromEntries(Object.entries(map).filter(([word]) => !words.includes(word)));
}

const changedWords = (before: JargonMap, now: JargonMap): string[] =>
  Object.keys({ ...before, ...now }).filter((word) => before[word] !== now[word]);

function readUnsent(workspaceId: string): string[] {
  const words = deviceValues.readJson(unsentKey(workspaceId));
  return Array.isArray(words) ? words.map(String) : [];
}

function writeUnsent(workspaceId: string, words: readonly string[]): void {
  if (words.length > 0) deviceValues.writeJson(unsentKey(workspaceId), [...new Set(words)]);
  else deviceValues.remove(unsentKey(workspaceId));
}
