import { newUuid } from '../records/ids.ts';
import { deviceValues } from '../storage/storedValues.ts';

/** Runs the work once no other tab of this device holds the name. A tab that closes lets go of it. */
export function withTabLock<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  if (!globalThis.navigator?.locks) return inTurn(name, work);
  return navigator.locks.request(name, work) as Promise<Result>;
}

/** Holds the name until the returned function is called, or the tab closes. Others learn of that by `untilLetGo`. */
export function holdTabLock(name: string): () => void {
  if (!globalThis.navigator?.locks) return answerFor(name);
  let release = () => {};
  const end = new Promise<void>((resolve) => {
    release = resolve;
  });
  void withTabLock(name, () => end);
  return release;
}

/** Ends when no other tab holds the name any more. */
export async function untilLetGo(name: string): Promise<void> {
  if (globalThis.navigator?.locks) await withTabLock(name, async () => {});
  else while (await isAnswered(name)) await pause(ANSWER_MS);
}

/** Browsers have no locks on a page without https, as in a shop's own network: there the tabs ask each other. */
const openChannel = () => globalThis.BroadcastChannel && new BroadcastChannel('doroz-tab-locks');
/** A tab may be busy with a large file. */
const ANSWER_MS = 3000;

function answerFor(name: string): () => void {
  const channel = openChannel();
  channel?.addEventListener('message', ({ data }) => data.asked === name && channel.postMessage({ held: name }));
  return () => channel?.close();
}

async function isAnswered(name: string): Promise<boolean> {
  const channel = openChannel();
  if (!channel) return false;
  const isHeld = await new Promise<boolean>((resolve) => {
    channel.addEventListener('message', ({ data }) => data.held === name && resolve(true));
    channel.postMessage({ asked: name });
    setTimeout(resolve, ANSWER_MS, false);
  });
  channel.close();
  return isHeld;
}

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const TURN_MS = 50;

/** Asking takes seconds when nobody is there, so it is done only where a tab has noted that it holds the name. */
async function inTurn<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  const note = `doroz.lock.${name}`;
  const holder = newUuid();
  for (let other = deviceValues.read(note); other; other = deviceValues.read(note)) {
    if (await isAnswered(other)) await pause(TURN_MS);
    else if (deviceValues.read(note) === other) deviceValues.remove(note);
  }
  deviceValues.write(note, holder);
  const letGo = answerFor(holder);
  try {
    return await work();
  } finally {
    if (deviceValues.read(note) === holder) deviceValues.remove(note);
    letGo();
  }
}
