import { readSources } from './checks/sources.ts';
import { findTranslationFaults } from './checks/translations.ts';

const faults = findTranslationFaults(readSources('src'));
for (const fault of faults) console.error(fault);
console.log(`Translations: ${faults.length} faults`);
process.exitCode = faults.length > 0 ? 1 : 0;
