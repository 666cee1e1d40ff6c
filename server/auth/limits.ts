import { GrowingPauses } from '../growingPauses.ts';
import { siteOf } from './networkAddress.ts';
import { mailTooSoon, tooManyTries } from './refusal.ts';

const MINUTE = 60_000;

/**
 * Nobody has an address mailed twice in a while, whether it has an account or not, nor many mails sent at once. What others
 * ask for does not count, or a stranger could keep an address from ever signing up; only a crowd of them is slowed down.
 */
export class MailPace {
  readonly #sent = new Map<string, number>();
  readonly #interval: number;
  readonly #senders = new GrowingPauses({ atOnce: 30, forgets: 2 * MINUTE, longestPause: 10 * MINUTE });
  readonly #addresses: GrowingPauses;

  constructor(seconds: number) {
    this.#interval = seconds * 1000;
    this.#addresses = new GrowingPauses({ atOnce: 10, forgets: this.#interval, longestPause: 10 * MINUTE });
  }

  /** `sender` is the network or the account that asks for the mail. */
  claim(kind: string, address: string, sender: string): void {
    const now = Date.now();
    const isOver = (time: number) => Math.abs(now - time) >= this.#interval;
    for (const [key, time] of this.#sent) if (isOver(time)) this.#sent.delete(key);

    const key = `${kind} ${address} ${sender}`;
    const last = this.#sent.get(key);
    if (last !== undefined) throw mailTooSoon(Math.ceil((last + this.#interval - now) / 1000));
    const pause = Math.max(this.#senders.pauseOf(sender), this.#addresses.pauseOf(address));
    if (pause > 0) throw mailTooSoon(Math.ceil(pause / 1000));
    this.#senders.count(sender);
    this.#addresses.count(address);
    this.#sent.set(key, now);
  }
}

/** Each new password costs a tenth of a second of a whole thread, so they are counted before it is spent. */
export const NEW_PASSWORDS = { atOnce: 30, forgets: MINUTE, longestPause: 10 * MINUTE };

/** An office or a mobile network is many people behind one address. */
const OF_NETWORK = { atOnce: 30, forgets: MINUTE, longestPause: 15 * MINUTE };
/** From one network: whoever guesses there keeps nobody out elsewhere. */
const OF_ACCOUNT = { atOnce: 10, forgets: 20 * MINUTE, longestPause: 15 * MINUTE };
/** From all networks together, which a handful of them never reaches. The pause is short, since it may meet the owner. */
const OF_CROWD = { atOnce: 200, forgets: MINUTE, longestPause: MINUTE };

/** Wrong passwords and codes, by the network that they come from and by the account that they are meant for. */
export class WrongTries {
  readonly #networks = new GrowingPauses(OF_NETWORK);
  readonly #accounts = new GrowingPauses(OF_ACCOUNT);
  readonly #crowds = new GrowingPauses(OF_CROWD);
  /** Where an account has been opened from. However many others guess, its owner gets in there. */
  readonly #homes = new Set<string>();

  async guard<Result>(network: string, account: string, attempt: () => Promise<Result>): Promise<Result> {
    const place = `${siteOf(network)} ${account}`;
    const counts: [GrowingPauses, string][] = [[this.#networks, network]];
    if (account) counts.push([this.#accounts, place]);
    if (account && !this.#homes.has(place)) counts.push([this.#crowds, account]);
    if (counts.some(([pauses, key]) => pauses.pauseOf(key) > 0)) throw tooManyTries();
    const takeBack = counts.map(([pauses, key]) => pauses.count(key));
    const result = await attempt();
    for (const take of takeBack) take();
    if (account) this.#homes.add(place);
    return result;
  }
}
