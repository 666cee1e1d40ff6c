import { listenTo } from '../../../src/assistant/engine/actions/meant/heard.ts';
import { saysCode } from '../../../src/assistant/engine/orchestrator/codeWords.ts';
import { matchByName, nameStems, roughStem } from '../../../src/core/text/matchNames.ts';
import { normalizeForMatch, normalizeText } from '../../../src/core/text/normalizeText.ts';
import { INVENTORY_EVENT_LABELS } from '../../../src/core/warehouse/stockVocabulary.ts';
import type { WorkspaceRecords } from './records.ts';

const SHORTEST = 3;
const KINDS = ['inventory_events', 'assets', 'tasks', 'documents', 'comments', 'debt'];
const MOVEMENTS = Object.values(INVENTORY_EVENT_LABELS).map(nameStems);

/** «Расходы на рекламу»: only one of the words can tell records apart. */
export const tellingWords = (words: string): string[] =>
  normalizeText(words)
    .split(' ')
    .filter((word) => word.length >= SHORTEST || /\d/.test(word))
    .filter((word) => !MOVEMENTS.includes(nameStems(word)) && !KINDS.some((code) => saysCode(word, code)));

/** The texts that say most of the words, and whether they say all: «Фотобумага глянец» by «глянцевая бумага». */
export function textsSaying(words: string, texts: readonly string[]): { texts: string[]; isWhole: boolean } {
  const wanted = tellingWords(words).map((word) => ({ part: roughStem(word), heard: listenTo(word) }));
  const scoreOf = (text: string): number => {
    const written = wanted.filter(({ part }) => normalizeText(text).includes(part));
    // «Красная краска» says one word of «Краска белая», though both sound like it.
    const taken = written.flatMap(({ heard }) => heard(text));
    const alike = wanted.flatMap((word) => (written.includes(word) ? [] : word.heard(text)));
    // «Картридж» only begins like «Карта».
    return written.length * 1.01 + new Set(alike.filter((word) => !taken.includes(word))).size;
  };
  const scored = [...new Set(texts)].map((text) => ({ text, score: scoreOf(text) }));
  const best = scored.reduce((most, { score }) => Math.max(most, score), 0);
  const said = scored.flatMap(({ text, score }) => (score > 0 && score === best ? text : []));
  if (said.length > 0) return { texts: said, isWhole: best >= wanted.length };
  // «рабизина» with a letter too many
  const alike = matchByName(texts, words, (text) => text);
  return { texts: alike, isWhole: alike.length > 0 };
}

/**
 * A search compares letters, and «красителей» stands in no name: what the words share with the texts that are meant, and
 * with as few others as possible. Null when no text finds them all, or when the words only say what kind of record is
 * asked for.
 */
export function searchFor(words: string, meant: readonly string[], all: readonly string[]): string | null {
  const isIn = (part: string) => (text: string) => normalizeText(text).includes(part);
  if (meant.length > 0 && meant.every(isIn(normalizeText(words)))) return words;
  const telling = tellingWords(words);
  if (meant.length === 0 && telling.length > 0) return roughStem(telling.length === 1 ? telling[0] : words);
  const sharedOf = (spoken: readonly string[]) =>
    spoken.flatMap((word) => beginningsOf(word).find((part) => meant.every(isIn(part))) ?? []);
  const heard = listenTo(telling.join(' '));
  // «Самсунг» is written «Samsung».
  const written = normalizeForMatch(meant[0])
    .split(' ')
    .filter((word) => heard(word).length > 0);
  const shared = [sharedOf(telling), sharedOf(written)].find((parts) => parts.length > 0) ?? [];
  const hits = (part: string) => all.filter(isIn(part)).length;
  const [best = null] = shared.toSorted((one, other) => hits(one) - hits(other) || other.length - one.length);
  return best;
}

/** The same for names: the only one that is meant stands for itself. */
export const searchForNames = (words: string, meant: readonly string[], all: readonly string[]): string | null =>
  new Set(meant).size === 1 ? meant[0] : searchFor(words, meant, all);

/** The longest first. A number has none: «350» is not «35». */
const beginningsOf = (word: string): string[] =>
  /\d/.test(word)
    ? [word]
    : Array.from({ length: Math.max(0, word.length - SHORTEST + 1) }, (_, cut) => word.slice(0, word.length - cut));

/** What all records are called that a question may name. */
export const allNames = ({ assets, tasks, documents }: Pick<WorkspaceRecords, 'assets' | 'tasks' | 'documents'>) => [
  ...assets.map(({ name }) => name),
  ...[...tasks, ...documents].map(({ title }) => title),
];
