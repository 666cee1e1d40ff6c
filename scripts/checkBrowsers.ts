/*
 * Builds the pages, then searches each built `.js` file and the scripts inside `index.html` for
 * patterns that older browsers refuse. Faults go to stderr, and one is enough for exit code 1.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { buildPages } from '../server/pages/buildPages.ts';
import { inlineScripts } from '../server/pages/inlineScripts.ts';
import { findUnreadablePatterns } from './checks/browsers.ts';

const folder = await buildPages();
const read = (path: string) => readFileSync(join(folder, path), 'utf8');
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((path) => path.endsWith('.js'));
const faults = [
  ...files.flatMap((path) => findUnreadablePatterns(path, read(path))),
  ...inlineScripts(read('index.html')).flatMap((script) => findUnreadablePatterns('index.html', script)),
];
for (const fault of faults) console.error(fault);
console.log(`Older browsers: ${files.length} built files, ${faults.length} faults`);
// The code is set without `process.exit`, which could cut off output that is still being written.
process.exitCode = faults.length > 0 ? 1 : 0;
