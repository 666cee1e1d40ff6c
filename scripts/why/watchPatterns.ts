import { relative } from 'node:path';
import { fileURLToPath } from 'node:url';

/** A pattern that found something in a text. */
export interface Hit {
  /** The line that asked for it. */
  line: string;
  words: string;
  /** The functions that were at work. */
  callers: string;
}

/** Runs the work and tells which patterns found something meanwhile. */
export function watchPatterns<Result>(work: () => Result): { result: Result; hits: Hit[] } {
  const hits: Hit[] = [];
  const find = RegExp.prototype.exec;
  const frames = Error.stackTraceLimit;
  Error.stackTraceLimit = 60;
  RegExp.prototype.exec = function (text) {
    const match = find.call(this, text);
    const words = match?.[0].trim();
    if (words) {
      RegExp.prototype.exec = find;
      hits.push(describeHit(words, new Error().stack ?? ''));
      RegExp.prototype.exec = watched;
    }
    return match;
  };
  const watched = RegExp.prototype.exec;
  try {
    return { result: work(), hits };
  } finally {
    RegExp.prototype.exec = find;
    Error.stackTraceLimit = frames;
  }
}

function describeHit(words: string, callers: string): Hit {
  const frame = callers.split('\n').find((line) => /\/src\/(?!core\/text\/)/.test(line)) ?? '';
  const [, file = '', line = ''] = frame.match(/(file:.+?|\/.+?):(\d+):\d+\)?$/) ?? [];
  const path = file.startsWith('file:') ? fileURLToPath(file) : file;
  return { line: `${relative('src', path)}:${line}`, words, callers };
}
