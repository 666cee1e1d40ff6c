interface KeptToken {
  token: Promise<string>;
  until: number;
}

const LIFETIME = 40 * 60_000;
const kept = new Map<string, KeptToken>();

/**
 * What a push service knows us by, the same for many runs of the job: Apple refuses a new one that comes within 20 minutes,
 * and all are valid for an hour.
 */
export function keptToken(settings: string, make: () => Promise<string>): Promise<string> {
  const known = kept.get(settings);
  if (known && known.until > Date.now()) return known.token;
  const token = make();
  kept.set(settings, { token, until: Date.now() + LIFETIME });
  token.catch(() => kept.delete(settings));
  return token;
}
