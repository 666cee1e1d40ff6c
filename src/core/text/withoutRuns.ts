/**
 * A text as rules may search it. Patterns try every sign of a run as its beginning: thousands of blanks or hyphens would
 * hold them for minutes.
 */
export const withoutRuns = (text: string): string =>
  text.replace(RUN, (run, first = '') => first + (run.includes('\n') ? '\n' : ' '));

/** Lines that somebody draws between two paragraphs are shorter. */
const RUN = /\s{20,}|([^\p{L}\p{N}]{200})[^\p{L}\p{N}]+/gu;
