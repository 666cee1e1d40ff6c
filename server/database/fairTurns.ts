/** Whoever has cost more than this of late is costly. In milliseconds, as all times here. */
const FREE = 1000;
/** Shorter statements cost less than their time: others get in between. */
const LONG = 100;
/** One of so many is forgotten. */
const FORGETS = 20;
/** After a costly person's statement, the next one waits for so many times what it cost. */
const REST = 2;
const REMEMBERED = 1000;

interface Person {
  running: number;
  waiting: (() => void)[];
  /** What his statements have cost, as it was at `spentAt`. */
  spent: number;
  spentAt: number;
  askedAt: number;
}

export type Begin = (worker?: 'database' | 'server') => void;

interface Room {
  /** Whoever comes when so many of his own are waiting is turned away. */
  mostWaiting: number;
  turnAway(): Error;
}

/**
 * Shares a database among people by the time that they cost it. Costly ones come one at a time, after all others, and
 * while others ask they have no more than a third of the time together, however many accounts they are.
 */
export class FairTurns {
  readonly #people = new Map<string, Person>();
  /** Whoever was served longest ago stands first. */
  readonly #waiting = new Set<Person>();
  #running = 0;
  #lastCostly = { began: 0, restUntil: 0 };
  #wakeUp: NodeJS.Timeout | undefined;
  /** How long the server itself has worked for people. Meanwhile it hears no answer of the database. */
  #worked = 0;

  constructor(readonly atOnce: number) {}

  /** `work` calls `begin` when the database has taken it up, or when the server itself begins to work. */
  async run<Result>(
    name: string,
    { mostWaiting, turnAway }: Room,
    work: (begin: Begin) => Promise<Result>,
  ): Promise<Result> {
    const person = this.#find(name);
    person.askedAt = performance.now();
    if (person.waiting.length >= mostWaiting) throw turnAway();
    await new Promise<void>((letIn) => {
      person.waiting.push(letIn);
      this.#waiting.add(person);
      this.#letIn();
    });
    let began = Number.POSITIVE_INFINITY;
    let workedBefore = 0;
    let byServer = false;
    try {
      return await work((worker) => {
        began = performance.now();
        workedBefore = this.#worked;
        byServer = worker === 'server';
      });
    } finally {
      const time = Math.max(0, performance.now() - began);
      if (byServer) this.#worked += time;
      // What the server did for others before it heard the answer is theirs.
      this.#charge(person, began, byServer ? time : costOfStatement(time - (this.#worked - workedBefore)));
      // Not at once: the requests of others that have arrived meanwhile are read in between.
      setImmediate(() => {
        person.running--;
        this.#running--;
        this.#letIn();
      });
    }
  }

  #find(name: string): Person {
    const known = this.#people.get(name);
    if (known) return known;
    if (this.#people.size >= REMEMBERED) this.#forgetIdle();
    const person: Person = { running: 0, waiting: [], spent: 0, spentAt: 0, askedAt: 0 };
    this.#people.set(name, person);
    return person;
  }

  #forgetIdle(): void {
    for (const [name, person] of this.#people) {
      if (person.running + person.waiting.length === 0 && !isCostly(person)) this.#people.delete(name);
    }
  }

  #charge(person: Person, began: number, cost: number): void {
    const now = performance.now();
    person.spent = spentBy(person) + cost;
    person.spentAt = now;
    if (!isCostly(person)) return;
    const restUntil = Math.max(this.#lastCostly.restUntil, now + REST * cost);
    this.#lastCostly = { began, restUntil };
  }

  #letIn(): void {
    for (let next = this.#chooseNext(); next; next = this.#chooseNext()) {
      const begin = next.waiting.shift();
      this.#waiting.delete(next);
      if (next.waiting.length > 0) this.#waiting.add(next);
      next.running++;
      this.#running++;
      begin?.();
    }
  }

  #chooseNext(): Person | undefined {
    const free = this.atOnce - this.#running;
    // Nobody takes the last free places with statements that may last.
    const able = [...this.#waiting].filter(({ running }) => 2 * running < free);
    return able.find((person) => !isCostly(person)) ?? this.#chooseCostly(able);
  }

  #chooseCostly(able: Person[]): Person | undefined {
    if (able.length === 0) return undefined;
    const people = [...this.#people.values()];
    if (people.some((person) => person.running > 0 && isCostly(person))) return undefined;
    const { began, restUntil } = this.#lastCostly;
    const rest = restUntil - performance.now();
    if (rest > 0 && people.some((person) => person.askedAt > began && !isCostly(person))) {
      clearTimeout(this.#wakeUp);
      this.#wakeUp = setTimeout(() => this.#letIn(), rest).unref();
      return undefined;
    }
    return able.reduce((least, person) => (spentBy(person) < spentBy(least) ? person : least));
  }
}

function costOfStatement(time: number): number {
  return time > 0 ? time * Math.min(1, time / LONG) : 0;
}

function spentBy({ spent, spentAt }: Person): number {
  return Math.max(0, spent - (performance.now() - spentAt) / FORGETS);
}

function isCostly(person: Person): boolean {
  return spentBy(person) > FREE;
}
