interface Room {
  atOnce: number;
  /** Whoever comes when so many are waiting is turned away. */
  mostWaiting: number;
  turnAway(): Error;
}

/** Work that would hold up others if all of it began at once. */
export class WaitingLine {
  #working = 0;
  readonly #waiting: (() => void)[] = [];

  constructor(readonly room: Room) {}

  get isEmpty(): boolean {
    return this.#working === 0;
  }

  async run<Result>(work: () => Promise<Result>): Promise<Result> {
    const { atOnce, mostWaiting, turnAway } = this.room;
    if (this.#working < atOnce) this.#working++;
    else if (this.#waiting.length >= mostWaiting) throw turnAway();
    else await new Promise<void>((begin) => this.#waiting.push(begin));
    try {
      return await work();
    } finally {
      // Not at once: the requests of others that have arrived meanwhile are read in between.
      setImmediate(() => this.#letIn());
    }
  }

  #letIn(): void {
    const next = this.#waiting.shift();
    if (next) next();
    else this.#working--;
  }
}
