import type { Member } from './rooms.ts';
import { type RowBinding, type RowChange, wantsChange } from './rowBinding.ts';

/** Who waits for changes of which rows. Most bindings name one id, so a change meets only those that can want it. */
export class RowListeners {
  readonly #byKey = new Map<string, Set<Member>>();

  add(member: Member): void {
    for (const key of member.rows.flatMap(keysOf))
      this.#byKey.set(key, (this.#byKey.get(key) ?? new Set()).add(member));
  }

  remove(member: Member): void {
    for (const key of member.rows.flatMap(keysOf)) {
      const members = this.#byKey.get(key);
      members?.delete(member);
      if (members?.size === 0) this.#byKey.delete(key);
    }
  }

  /** Whether they may see the row is still to be asked. */
  of(change: RowChange): Member[] {
    const table = `${change.schema}.${change.table}`;
    const keys = [table, ...Object.entries(change.values).map(([column, value]) => `${table} ${column} ${value}`)];
    const members = new Set(keys.flatMap((key) => [...(this.#byKey.get(key) ?? [])]));
    return [...members].filter(({ rows }) => rows.some((binding) => wantsChange(binding, change)));
  }

  all(): Set<Member> {
    return new Set([...this.#byKey.values()].flatMap((members) => [...members]));
  }
}

function keysOf({ tables, filter }: RowBinding): string[] {
  return tables.flatMap(({ schema, table }) =>
    filter?.ids ? filter.ids.map((id) => `${schema}.${table} ${filter.column} ${id}`) : `${schema}.${table}`,
  );
}
