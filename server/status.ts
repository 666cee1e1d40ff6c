import { readFacts } from './runningServer.ts';
import { readSettings } from './settings.ts';

try {
  const { dataDir } = readSettings(process.env);
  const facts = readFacts(dataDir);
  if (!facts) throw new Error(`No server has worked in ${dataDir} yet. Start it with: npm start`);
  for (const [name, value] of Object.entries(facts)) console.log(`${name}=${value}`);
} catch (error) {
  console.error((error as Error).message);
  process.exitCode = 1;
}
