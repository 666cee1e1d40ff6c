const STEP_MS = 20;

/** When the page last had its turn; all lists that are mapped since then share one step. */
let stepBegan: number | null = null;

/** Maps a long list in short steps, between which the page answers its user. */
export async function pacedMap<Row, Result>(rows: readonly Row[], work: (row: Row) => Result): Promise<Result[]> {
  const results: Result[] = [];
  for (const row of rows) {
    if (performance.now() - currentStep() > STEP_MS) await nextTask();
    results.push(work(row));
  }
  return results;
}

function currentStep(): number {
  if (stepBegan === null) {
    stepBegan = performance.now();
    setTimeout(() => {
      stepBegan = null;
    });
  }
  return stepBegan;
}

export async function pacedFilter<Row>(rows: readonly Row[], test: (row: Row) => boolean): Promise<Row[]> {
  const passed = await pacedMap(rows, test);
  return rows.filter((_, index) => passed[index]);
}

export const nextTask = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
