import { randomUUID } from 'node:crypto';
import { type Cast, ROLES, type Role } from './cast.ts';

export type Row = Record<string, unknown>;
export const OPERATIONS = ['select', 'insert', 'update', 'delete'] as const;
export type Operation = (typeof OPERATIONS)[number];

/** Who may do what with the rows of one table. An operation that is not named is nobody's. */
export interface TableRights extends Partial<Record<Operation, readonly Role[]>> {
  table: string;
  /** A new row of the space as `writer` sends it. The row that people try to reach is the owner's. */
  row?: (cast: Cast, writer: Role) => Row | Promise<Row>;
  /** What an update changes. */
  change?: Row;
  /** Columns that find the row again. */
  key?: string[];
}

/** Who gets a row back from this operation: screens take a write without an answer for a failure. */
export async function whoCan(operation: Operation, rights: TableRights, cast: Cast): Promise<Role[]> {
  const able: Role[] = [];
  for (const role of ROLES) {
    if (await can(role, operation, rights, cast)) able.push(role);
  }
  return able;
}

async function can(role: Role, operation: Operation, rights: TableRights, cast: Cast): Promise<boolean> {
  const { table, row = () => ({}), change = {}, key = ['id'] } = rights;
  const { client } = cast[role];
  if (operation === 'insert') {
    const { data } = await client
      .from(table)
      .insert(await row(cast, role))
      .select();
    for (const written of data ?? []) await cast.service.from(table).delete().match(pick(written, key));
    return (data ?? []).length === 1;
  }

  const standing = await cast.service
    .from(table)
    .insert(await row(cast, 'owner'))
    .select()
    .single();
  if (standing.error) throw new Error(`${table}: ${standing.error.message}`);
  const found = pick(standing.data, key);
  const answers = {
    select: () => client.from(table).select().match(found),
    update: () => client.from(table).update(change).match(found).select(),
    delete: () => client.from(table).delete().match(found).select(),
  };
  const { data } = await answers[operation]();
  const { data: left } = await cast.service.from(table).select().match(found);
  await cast.service.from(table).delete().match(found);

  const done = (data ?? []).length === 1;
  const changed = JSON.stringify(left?.[0]) !== JSON.stringify(standing.data);
  if (operation !== 'select' && done !== changed) throw new Error(`${table}: ${role} was told otherwise than it went`);
  return done;
}

function pick(row: Row, columns: string[]): Row {
  return Object.fromEntries(columns.map((column) => [column, row[column]]));
}

/** A new task of the space, for rows that belong to one. */
export async function addTask({ service, spaceId }: Cast): Promise<string> {
  const id = randomUUID();
  const { error } = await service.from('tasks').insert({ id, workspace_id: spaceId, title: 'Покрасить забор' });
  if (error) throw new Error(error.message);
  return id;
}
