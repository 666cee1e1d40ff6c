import { mailTooSoon, tooManyTries } from './refusal.ts';

/** Each address gets one mail of a kind in a while, whether it has an account or not. */
export class MailPace {
  readonly #sent = new Map<string, number>();
  readonly #interval: number;

  constructor(seconds: number) {
    this.#interval = seconds * 1000;
  }

  claim(kind: string, address: string): void {
    const now = Date.now();
    const isOver = (time: number) => Math.abs(now - time) >= this.#interval;
    for (const [key, time] of this.#sent) if (isOver(time)) this.#sent.delete(key);

    const key = `${kind} ${address}`;
    const last = this.#sent.get(key);
    if (last !== undefined) throw mailTooSoon(Math.ceil((last + this.#interval - now) / 1000));
    this.#sent.set(key, now);
  }
}

const TRIES = 30;
const TRY_WINDOW = 5 * 60_000;

/** Wrong passwords and codes of one network address. */
export class WrongTries {
  readonly #tries = new Map<string, number[]>();

  /** A try counts from its beginning: many at the same time would otherwise all pass. */
  async guard<Result>(networkAddress: string, attempt: () => Promise<Result>): Promise<Result> {
    const began = Date.now();
    const recent = (this.#tries.get(networkAddress) ?? []).filter((time) => began - time < TRY_WINDOW);
    if (recent.length >= TRIES) throw tooManyTries();
    this.#tries.set(networkAddress, [...recent, began]);
    this.#forgetOld(began);

    const result = await attempt();
    const tries = this.#tries.get(networkAddress) ?? [];
    const own = tries.indexOf(began);
    this.#tries.set(
      networkAddress,
      tries.filter((_, index) => index !== own),
    );
    return result;
  }

  #forgetOld(now: number): void {
    for (const [address, tries] of this.#tries) {
      if (tries.every((time) => now - time >= TRY_WINDOW)) this.#tries.delete(address);
    }
  }
}
