/** Holds the name until the returned function is called, or the tab closes. */
export function holdTabLock(name: string): () => void {
  let release = () => {};
  const end = new Promise<void>((resolve) => {
    release = resolve;
  });
  void withTabLock(name, () => end);
  return release;
}

/** Runs the work once no other tab of this device holds the name. A tab that closes lets go of it. */
export function withTabLock<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
  if (!globalThis.navigator?.locks) return work();
  return navigator.locks.request(name, work) as Promise<Result>;
}
