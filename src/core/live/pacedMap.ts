const STEP_MS = 30;

/** Maps a long list in short steps, between which the page answers its user. */
export async function pacedMap<Row, Result>(rows: readonly Row[], work: (row: Row) => Result): Promise<Result[]> {
  const results: Result[] = [];
  let stepBegan = performance.now();
  for (const row of rows) {
    if (performance.now() - stepBegan > STEP_MS) {
      await nextTask();
      stepBegan = performance.now();
    }
    results.push(work(row));
  }
  return results;
}

export const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
