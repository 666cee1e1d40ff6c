import type { Answer, Statements } from './types.ts';

/** For work on all rows of a table, before anybody else is let in. */
export const DAY = 24 * 3_600_000;

export const TRANSACTION_LIMIT = 30_000;

/**
 * A transaction holds locks, and on the embedded database everybody else. One whose work waits for something that
 * never comes is given up and rolled back, and whatever it still sends afterwards is refused.
 */
export async function withinLimit<Result>(
  statements: Statements,
  work: (statements: Statements) => Promise<Result>,
  limit = TRANSACTION_LIMIT,
): Promise<Result> {
  let open = true;
  const guarded: Statements = {
    async query<Row>(sql: string, values?: unknown[]): Promise<Answer<Row>> {
      if (!open) throw new Error('This transaction has ended already');
      return statements.query<Row>(sql, values);
    },
  };
  let timer: NodeJS.Timeout | undefined;
  const tooLong = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`A transaction took longer than ${limit} ms`)), limit);
  });
  try {
    return await Promise.race([work(guarded), tooLong]);
  } finally {
    open = false;
    clearTimeout(timer);
  }
}
