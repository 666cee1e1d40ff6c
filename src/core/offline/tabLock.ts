/** Runs the work once no other tab of this device holds the name. A tab that closes lets go of it. */
export function withTabLock<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  if (!globalThis.navigator?.locks) return work();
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
  else while (await isAnswered(name));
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
  let isHeld = false;
  channel.addEventListener('message', ({ data }) => {
    isHeld ||= data.held === name;
  });
  channel.postMessage({ asked: name });
  await new Promise((resolve) => setTimeout(resolve, ANSWER_MS));
  channel.close();
  return isHeld;
}
