/*
 * Reads the sources under `src`, prints what breaks the order of layers and exits with 1 if
 * anything does.
 */
import { findLayerFaults } from './checks/layers.ts';
import { readSources } from './checks/sources.ts';

const sources = readSources();
const faults = findLayerFaults(sources);
for (const fault of faults) console.error(fault);
console.log(`Import order: ${sources.size} files, ${faults.length} faults`);
process.exitCode = faults.length > 0 ? 1 : 0;
