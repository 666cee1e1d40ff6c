import type { Statements } from './types.ts';

/** Whether an earlier start or another backend folder has made it. The name comes with its schema. */
export async function hasTable(statements: Statements, name: string): Promise<boolean> {
  const { rows } = await statements.query<{ exists: boolean }>('select to_regclass($1) is not null as exists', [name]);
  return rows[0].exists;
}
