import { createHash } from 'node:crypto';

const INLINE_SCRIPT = /<script(?![^>]*\ssrc=)[^>]*>([\s\S]*?)<\/script>/g;

export const inlineScripts = (page: string): string[] =>
  Array.from(page.matchAll(INLINE_SCRIPT), ([, script]) => script);

/** Lets the page run the scripts that stand in it, by their fingerprints, and no others that somebody might get into it. */
export function allowInlineScripts(page: string): string {
  const fingerprints = inlineScripts(page).map(
    (script) => `'sha256-${createHash('sha256').update(script).digest('base64')}'`,
  );
  return page.replace(/script-src [^;]*/, (rule) =>
    [rule, ...fingerprints.filter((fingerprint) => !rule.includes(fingerprint))].join(' '),
  );
}
