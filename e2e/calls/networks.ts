import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, mkdtempSync, readFileSync, readlinkSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';
import type { TestServer } from '../../server/testing/testServer.ts';
import { findBrowser, findProgram } from '../findBrowser.ts';
import { FAKE_DEVICES, launchBrowser } from '../journey.ts';

/** A browser in a network of its own, which can change its address and fall asleep. */
export interface Device {
  browser: Browser;
  /** As when a phone leaves its Wi-Fi. */
  disconnect(): void;
  /** Under another address than before. */
  connect(): void;
  sleep(): void;
  wake(): void;
}

/** Root may make networks, where the machine allows it and has Debian's iproute2. */
export function canMakeNetworks(): boolean {
  try {
    if (!findProgram('ip')) return false;
    execFileSync('unshare', ['-n', 'ip', 'link', 'add', 'trial', 'type', 'bridge'], { stdio: 'ignore' });
    return true;
  } catch {
    return false;
  }
}

/**
 * Connects the server and the devices that are made by a switch, for the running test. The network of this machine stays
 * as it is: whenever it changes, the browsers of all other tests give up what they are about to load.
 */
export async function openNetwork(server: TestServer): Promise<() => Promise<Device>> {
  const subnet = `10.${100 + (process.pid % 100)}.${Math.floor(process.pid / 100) % 250}`;
  const folder = mkdtempSync(join(tmpdir(), 'network-'));
  const helpers: ChildProcess[] = [];
  const browsers: Browser[] = [];
  let addresses = 1;
  onTestFinished(async () => {
    await Promise.all(browsers.map((browser) => browser.close()));
    for (const helper of helpers) helper.kill('SIGKILL');
    rmSync(folder, { recursive: true, force: true });
  });

  /** A network lasts as long as the process that holds it. */
  async function holdNetwork(): Promise<number> {
    const holder = spawn('unshare', ['-n', 'sleep', 'infinity'], { stdio: 'ignore' });
    helpers.push(holder);
    await vi.waitFor(() => {
      if (networkOf(holder.pid!) === networkOf(process.pid)) throw new Error('The network is not there yet');
    });
    return holder.pid!;
  }

  async function handOver(network: number, from: string, to: string): Promise<void> {
    const program = [process.execPath, '--import', 'tsx', 'e2e/calls/handOver.ts', from, to];
    const helper = spawn('nsenter', ['-t', `${network}`, '-n', ...program], { stdio: ['ignore', 'pipe', 'inherit'] });
    helpers.push(helper);
    await once(helper.stdout, 'data');
  }

  const hub = await holdNetwork();
  run(hub, 'ip link add hub type bridge', `ip addr add ${subnet}.1/24 dev hub`, 'ip link set hub up');
  const [{ port }, passage] = [new URL(server.url), join(folder, 'passage')];
  await handOver(process.pid, passage, port);
  await handOver(hub, port, passage);

  return async function makeDevice() {
    const network = await holdNetwork();
    run(hub, `ip link add port${network} type veth peer name net netns ${network}`);
    run(hub, `ip link set port${network} master hub up`);
    run(network, 'ip link set lo up');
    const connect = () => run(network, 'ip link set net up', `ip addr add ${subnet}.${++addresses}/24 dev net`);
    connect();

    const [program, process] = [join(folder, `browser${network}`), join(folder, `pid${network}`)];
    writeFileSync(program, `#!/bin/sh\necho $$ > ${process}\nexec nsenter -t ${network} -n ${findBrowser()} "$@"\n`);
    chmodSync(program, 0o755);
    // Plain http has a microphone on "localhost" only.
    const browser = await launchBrowser({
      program,
      devices: [...FAKE_DEVICES, `--host-resolver-rules=MAP localhost ${subnet}.1`],
    });
    browsers.push(browser);
    const signal = (name: NodeJS.Signals) => globalThis.process.kill(-Number(readFileSync(process, 'utf8')), name);
    const wake = () => void signal('SIGCONT');
    return {
      browser,
      connect,
      disconnect: () => run(network, 'ip link set net down', 'ip addr flush dev net'),
      sleep() {
        signal('SIGSTOP');
        // Nothing else could end it.
        onTestFinished(wake);
      },
      wake,
    };
  };
}

const networkOf = (pid: number) => readlinkSync(`/proc/${pid}/ns/net`);

function run(network: number, ...commands: string[]): void {
  execFileSync('nsenter', ['-t', `${network}`, '-n', 'sh', '-ec', commands.join('\n')], {
    stdio: ['ignore', 'ignore', 'inherit'],
  });
}
