/*
 * Runs a `turnserver` process on a free loopback port for one test and points `TURN_URLS` and
 * `TURN_SECRET` at it once it accepts connections. The cleanup is registered right after the
 * start, so a relay that never answers is ended too. The caller gets two functions that suspend
 * and resume the process.
 */
import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { type AddressInfo, connect, createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished, vi } from 'vitest';

/** A real TURN server for the running test, which the function `call-ice` hands out passwords for. */
export async function startRelay() {
  const [port, secret, folder] = [await freePort(), randomUUID(), mkdtempSync(join(tmpdir(), 'relay-'))];
  const options = `-n --listening-ip=127.0.0.1 --relay-ip=127.0.0.1 --listening-port=${port} --realm=test
    --use-auth-secret --static-auth-secret=${secret} --allow-loopback-peers --no-tls --no-dtls --no-cli --log-file=stdout`;
  const files = [`--pidfile=${folder}/pid`, `--userdb=${folder}/db`];
  const relay = spawn('turnserver', [...options.split(/\s+/), ...files], { stdio: 'ignore' });
  onTestFinished(() => {
    // SIGKILL also ends a relay that `freeze` has stopped; a milder signal would wait until it is
    // resumed.
    relay.kill('SIGKILL');
    vi.unstubAllEnvs();
    rmSync(folder, { recursive: true, force: true });
  });
  await vi.waitFor(() => knock(port));
  vi.stubEnv('TURN_URLS', `turn:127.0.0.1:${port}`);
  vi.stubEnv('TURN_SECRET', secret);
  return { freeze: () => relay.kill('SIGSTOP'), thaw: () => relay.kill('SIGCONT') };
}

/**
 * Port 0 lets the system choose. The probe is closed before the number is returned, because the
 * relay has to bind that port itself.
 */
async function freePort(): Promise<number> {
  const probe = createServer().listen(0, '127.0.0.1');
  await once(probe, 'listening');
  const { port } = probe.address() as AddressInfo;
  await once(probe.close(), 'close');
  return port;
}

async function knock(port: number): Promise<void> {
  const socket = connect(port, '127.0.0.1');
  // A refused connection makes `once` reject, and `vi.waitFor` then knocks again.
  await once(socket, 'connect');
  socket.destroy();
}
