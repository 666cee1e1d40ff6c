import { isMoneyAccount } from '../../../src/core/money/ledger.ts';
import { nameStems } from '../../../src/core/text/matchNames.ts';
import type { Asset } from '../../../src/core/warehouse/warehouseTypes.ts';
import type { WorkspaceRecords } from './records.ts';

/** Counts and lists of a space, as the language model gets them. */
export interface Summary {
  counts: Record<string, unknown>;
  lists: Record<string, unknown[]>;
}

/** What the model may know of the space: full ids, so that it can name records, and of a large stock what matters now. */
export function summarize(records: WorkspaceRecords, message: string): Summary {
  const { tasks, assets, sections, events, documents, notes, people, slang } = records;
  const meant = [message, ...slang.map(({ means }) => means)].join(' ');
  return {
    counts: {
      tasks: { newest: tasks.length, by_status: countBy(tasks, 'status'), by_priority: countBy(tasks, 'priority') },
      resources: {
        total: assets.length,
        by_status: countBy(assets, 'status'),
        by_category: countBy(assets, 'category'),
      },
    },
    lists: {
      people,
      slang,
      notes: notes.filter(({ event_type }) => event_type === 'doroz_fact').map(({ id, title }) => ({ id, title })),
      sections,
      tasks,
      resources: assetsThatMatter(assets, meant).map(
        ({ id, name, kind, quantity, unit, status, category, section_id }) => ({
          id,
          name,
          kind,
          quantity,
          unit: unit || 'шт',
          status,
          category,
          section_id,
        }),
      ),
      recent_movements: events,
      documents,
    },
  };
}

const NEWEST = 80;
const MOST_NAMED = 100;

/** Those that the message may mean come first, since a list is cut at its end. */
function assetsThatMatter(assets: readonly Asset[], message: string): Asset[] {
  const said = new Set(wordsOf(message));
  const named = assets.filter(({ name }) => wordsOf(name).some((word) => said.has(word))).slice(0, MOST_NAMED);
  const money = assets.filter(isMoneyAccount);
  const newest = assets.toSorted((a, b) => b.updated_at.localeCompare(a.updated_at)).slice(0, NEWEST);
  return [...new Set([...named, ...money, ...newest])];
}

/** Without their endings: «цемента» means the item «Цемент». */
const wordsOf = (text: string): string[] =>
  nameStems(text)
    .split(' ')
    .filter((word) => word.length >= 3);

function countBy<Row extends object>(rows: readonly Row[], field: keyof Row): Record<string, number> {
  const counts = new Map<string, number>();
  for (const row of rows) {
    const value = String(row[field] || 'unknown');
    counts.set(value, (counts.get(value) ?? 0) + 1);
  }
  return Object.fromEntries(counts);
}

/** The summary as text of at most so many characters: the longest list loses its end first. */
export function writeSummary({ counts, lists }: Summary, limit: number): string {
  const written = Object.entries(lists).map(([name, rows]) => ({ name, rows: rows.map((row) => JSON.stringify(row)) }));
  const sizes = written.map(({ rows }) => rows.reduce((size, row) => size + row.length + 1, 0));
  const head = JSON.stringify(counts);
  let size = head.length + sizes.reduce((sum, next) => sum + next, 0);
  while (size > limit) {
    const longest = sizes.indexOf(Math.max(...sizes));
    const last = written[longest].rows.pop();
    if (last === undefined) break;
    sizes[longest] -= last.length + 1;
    size -= last.length + 1;
  }
  return [head, ...written.map(({ name, rows }) => `${name}: [${rows.join(',')}]`)].join('\n');
}
