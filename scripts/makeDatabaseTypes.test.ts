import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { describeMigrations, TYPES_FILE } from './makeDatabaseTypes.ts';

test('the types of the database follow the migrations (npm run types makes them anew)', async () => {
  expect(readFileSync(TYPES_FILE, 'utf8')).toBe(await describeMigrations());
});
