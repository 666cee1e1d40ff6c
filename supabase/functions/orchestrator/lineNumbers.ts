import type { Line, Lines } from './textLines.ts';

/** «2)» and «4.1.»: the chapter, and the number in it. */
const NUMBER = /^((?:\d+\.)*)(\d+)(?=[.)]\s)/;

/** Lines that are counted one after the other. */
interface Count {
  chapter: string;
  next: number;
}

function countFrom({ mark }: Line): Count | null {
  const [, chapter = '', number] = mark.match(NUMBER) ?? [];
  return number ? { chapter, next: Number(number) } : null;
}

/** A new line is marked as the one beside it, unless it opens a chapter or belongs to another one. */
export function markBeside(beside: Line, added: Line): string {
  const [there, own] = [beside, added].map(countFrom);
  return there && own && there.chapter !== own.chapter ? added.mark : beside.mark;
}

/** Remembers how the lines of a text are counted. What it returns counts them so again, also those that came since. */
export function keepCount({ lines }: Lines): () => void {
  const counts = new Map<Line, Count>();
  const last = new Map<string, Count & { count: Count }>();
  for (const line of lines) {
    const own = countFrom(line);
    if (!own) continue;
    const before = last.get(own.chapter);
    const count = before?.next === own.next - 1 ? before.count : { ...own };
    counts.set(line, count);
    last.set(own.chapter, { ...own, count });
  }
  return () => {
    const chapters = new Map<string, string>();
    for (const [at, line] of lines.entries()) {
      const own = countFrom(line);
      if (!own) continue;
      const { chapter, next } = own;
      const near = () => [...lines.slice(0, at).reverse(), ...lines.slice(at)].map((one) => counts.get(one));
      const count = counts.get(line) ?? near().find((one) => one?.chapter === chapter) ?? own;
      const number = `${chapters.get(chapter) ?? chapter}${count.next}`;
      if (counts.has(line)) chapters.set(`${chapter}${next}.`, `${number}.`);
      counts.set(line, count);
      count.next += 1;
      line.mark = line.mark.replace(NUMBER, number);
    }
  };
}
