/**
 * The function, asked once for each object: long lists are searched and compared with every key. Rows are replaced and
 * never changed, so what was read from one holds.
 */
export function onceForEach<Row extends object, Result extends {}>(read: (row: Row) => Result): (row: Row) => Result {
  const known = new WeakMap<Row, Result>();
  return (row) => {
    const held = known.get(row);
    if (held !== undefined) return held;
    const result = read(row);
    known.set(row, result);
    return result;
  };
}
