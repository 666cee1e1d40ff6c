/*
 * Gives a call its ICE servers: the STUN addresses from the settings, merged with the relays that
 * the backend function names. The list is kept in the module's `cache` and shared by all calls of
 * the page. A backend that fails counts as naming no relay, so the caller still gets the STUN
 * servers.
 */
import { supabase } from '../../core/backend/client.ts';
import { readSettings } from '../../core/backend/settings.ts';

/** The relay's passwords hold much longer. Without a relay the backend is asked again soon: it may have been down. */
const ICE_CACHE_TURN_MS = 50 * 60_000;
const ICE_CACHE_STUN_MS = 15_000;
const TURN_URL = /^turns?:/i;

let cache: { servers: RTCIceServer[]; at: number } | null = null;

export function fetchIceServers(): Promise<RTCIceServer[]> {
  return getIceServers(async () => {
    const { data, error } = await supabase.functions.invoke('call-ice');
    if (error) throw error;
    return Array.isArray(data?.iceServers) ? data.iceServers : [];
  });
}

export async function getIceServers(fetchRelays: () => Promise<RTCIceServer[]>): Promise<RTCIceServer[]> {
  if (cache && Date.now() - cache.at < (hasTurnServer(cache.servers) ? ICE_CACHE_TURN_MS : ICE_CACHE_STUN_MS)) {
    return cache.servers;
  }
  const relays = await fetchRelays().catch(() => []);
  // The age counts from the reply, not from the request.
  cache = { servers: mergeIceServers(defaultStunServers(), relays), at: Date.now() };
  return cache.servers;
}

function defaultStunServers(): RTCIceServer[] {
  const urls = readSettings().stunUrls.split(',');
  return urls.map((url) => ({ urls: url.trim() }));
}

export function mergeIceServers(...lists: RTCIceServer[][]): RTCIceServer[] {
  const merged = new Map<string, RTCIceServer>();
  for (const server of lists.flat()) {
    const urls = iceServerUrls(server);
    // Sorting makes the order of addresses irrelevant. The username is part of the key, so two
    // accounts on one relay both stay.
    const key = `${urls.toSorted().join(',')}|${server.username ?? ''}`;
    if (urls.length === 0 || merged.has(key)) continue;
    merged.set(key, urls.length > 1 || server.username ? { ...server, urls: expandTurnUrls(urls) } : server);
  }
  return [...merged.values()];
}

/** A relay is tried over UDP and over TCP, since many office networks let only one of them out. */
function expandTurnUrls(urls: string[]): string[] {
  const forms = (url: string) =>
    TURN_URL.test(url) && !/\?transport=/i.test(url) ? [url, `${url}?transport=udp`, `${url}?transport=tcp`] : [url];
  // The set drops forms that were listed already: `turn:a` and `turn:a?transport=udp` give three
  // addresses, not four.
  return [...new Set(urls.flatMap((url) => forms(url.trim())))].filter(Boolean);
}

/**
 * `urls` may be one string or a list; both become a list without empty strings.
 */
const iceServerUrls = ({ urls }: RTCIceServer): string[] => [urls].flat().filter(Boolean);
const hasTurnServer = (servers: RTCIceServer[]) => servers.flatMap(iceServerUrls).some((url) => TURN_URL.test(url));
