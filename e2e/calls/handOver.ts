import { connect, createServer } from 'node:net';
import { pipeline } from 'node:stream';

/** Hands connections over to another place. Each of the two is a port, or a file, which processes of all networks see. */
const [from, to] = process.argv.slice(2);

createServer((caller) => {
  // Whichever side ends or breaks, the other hears of it.
  pipeline(caller, connect(to!), caller, () => {});
}).listen(from, () => console.log('Open'));
