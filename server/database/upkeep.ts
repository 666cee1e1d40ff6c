import type { Statements } from './types.ts';

const EVERY = 5 * 60_000;

/** Tables of which a fifth is dead rows, or a tenth has changed since the planner last looked at them. */
const NEGLECTED = `
  select format('%I.%I', schemaname, usage.relname) as name
  from pg_stat_user_tables usage join pg_class on pg_class.oid = relid
  where n_dead_tup > 50 + 0.2 * greatest(reltuples, 0) or n_mod_since_analyze > 50 + 0.1 * greatest(reltuples, 0)`;

/**
 * An ordinary Postgres has processes for this, the embedded one leaves it to us: without checkpoints its log grows for
 * ever, without vacuum its tables do.
 */
export async function tidyUp(statements: Statements): Promise<void> {
  const { rows } = await statements.query<{ name: string }>(NEGLECTED, []);
  for (const { name } of rows) await statements.query(`vacuum (analyze) ${name}`);
  await statements.query('checkpoint');
}

/** Answers what ends it. */
export function keepTidy(statements: Statements): () => void {
  const timer = setInterval(() => {
    tidyUp(statements).catch((error) => console.error('Upkeep of the database failed:', error));
  }, EVERY);
  timer.unref();
  return () => clearInterval(timer);
}
