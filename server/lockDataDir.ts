import { mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { connect } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { isAlive } from './runningServer.ts';

const ATTEMPTS = 5;

/**
 * Two servers in one folder would destroy the database. Each puts down its claim first and looks for others then, so
 * of two that start together at least one sees the other. If both step back, chance decides the next attempt.
 * `port` is one that this server listens on already. Answers what lifts the lock.
 */
export async function lockDataDir(dataDir: string, port: number): Promise<() => void> {
  const folder = join(dataDir, 'claims');
  const claim = join(folder, `${process.pid}-${port}`);
  const withdraw = () => rmSync(claim, { force: true });
  mkdirSync(folder, { recursive: true, mode: 0o700 });

  for (let attempt = 1; ; attempt++) {
    writeFileSync(claim, '');
    const rival = await findRival(folder, port);
    if (!rival) return withdraw;
    withdraw();
    if (attempt === ATTEMPTS) {
      throw new Error(`The server at port ${rival} works in ${dataDir} already. Stop it, or name another DATA_DIR.`);
    }
    await wait(Math.random() * 200);
  }
}

/** The port of another living server. One that was killed leaves its claim, but neither its process nor its port. */
async function findRival(folder: string, ownPort: number): Promise<number | undefined> {
  for (const name of readdirSync(folder).filter((name) => /^\d+-\d+$/.test(name))) {
    const [pid, port] = name.split('-').map(Number);
    if (pid === process.pid && port === ownPort) continue;
    if (port !== ownPort && (pid === process.pid || isAlive(pid)) && (await answers(port))) return port;
    rmSync(join(folder, name), { force: true });
  }
  return undefined;
}

function answers(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const socket = connect(port, 'localhost');
    socket.once('connect', () => resolve(true)).once('error', () => resolve(false));
    socket.once('connect', () => socket.destroy());
  });
}
