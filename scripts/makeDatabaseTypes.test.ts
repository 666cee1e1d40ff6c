/*
 * Makes both files in memory and compares them with the kept ones, so a migration without newly
 * made files fails here.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { describeMigrations } from './makeDatabaseTypes.ts';

test('the types and the overview of the database follow the migrations (npm run types makes them anew)', async () => {
  const made = await describeMigrations();
  const kept = Object.keys(made).map((file) => [file, readFileSync(file, 'utf8')]);
  expect(Object.fromEntries(kept)).toEqual(made);
});
