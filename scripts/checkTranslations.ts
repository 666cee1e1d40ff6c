/*
 * Compares the sources and the kept SQL file with the English dictionaries; the SQL is as current
 * as its last making.
 */
import { readFileSync } from 'node:fs';
import { readSources } from './checks/sources.ts';
import { findTranslationFaults } from './checks/translations.ts';
import { SCHEMA_FILE } from './describeSchema.ts';

const faults = findTranslationFaults(readSources(), readFileSync(SCHEMA_FILE, 'utf8'));
for (const fault of faults) console.error(fault);
console.log(`Translations: ${faults.length} faults`);
process.exitCode = faults.length > 0 ? 1 : 0;
