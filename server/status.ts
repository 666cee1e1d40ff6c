import { readFacts } from './runningServer.ts';
import { readSettings } from './settings.ts';

const { dataDir } = readSettings(process.env);
const facts = readFacts(dataDir);
if (facts) {
  for (const [name, value] of Object.entries(facts)) console.log(`${name}=${value}`);
} else {
  console.error(`No server has worked in ${dataDir} yet. Start it with: npm start`);
  process.exitCode = 1;
}
