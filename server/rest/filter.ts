/*
 * Turns the conditions in a request's address into a tree of `Filter`. `readFilter` takes one key
 * and its text: the keys `and` and `or` open a group, any other key is a column with a single
 * condition. Whatever stands in brackets goes through `LogicReader`, which moves one position
 * forward through the text, and `condition` builds the leaves for both ways. Columns and values
 * stay plain text here, and what cannot be read throws.
 */
import { malformed } from './refusal.ts';

const COMPARISONS = ['eq', 'neq', 'gt', 'gte', 'lt', 'lte', 'like', 'ilike'] as const;
const STATES = ['null', 'not_null', 'true', 'false', 'unknown'] as const;

export type Comparison = (typeof COMPARISONS)[number];
type State = (typeof STATES)[number];

/** A condition of the address: `status=eq.open`, `id=not.in.(1,2)`, `or=(a.eq.x,and(b.is.null,c.lt.3))`. */
export type Filter =
  | { kind: 'compare'; not: boolean; column: string; operator: Comparison; value: string }
  | { kind: 'in'; not: boolean; column: string; values: string[] }
  | { kind: 'is'; not: boolean; column: string; state: State }
  | { kind: 'all' | 'any'; not: boolean; parts: Filter[] };

/** Deeper nesting than any screen needs; rubbish must not exhaust the stack. */
const MAX_DEPTH = 30;

export function readFilter(key: string, text: string): Filter {
  const group = key.match(/^(not\.)?(and|or)$/);
  if (group) return new LogicReader(text).readWholeGroup(group[2], Boolean(group[1]));

  const match = text.match(/^(not\.)?([a-z]+)\.(.*)$/s);
  if (!match) throw malformed('filter', text);
  const [, not, operator, value] = match;
  // Only `in` reads brackets here. For other operators the rest is the value as it stands, so
  // `eq.a,b` means the text a,b, while inside a group the comma would end it.
  const list = operator === 'in' ? new LogicReader(value).readWholeList() : undefined;
  return condition(key, Boolean(not), operator, list ?? value, text);
}

/**
 * An `is` with an unknown state falls through to the comparisons, which lack `is`, and so ends as
 * malformed.
 */
function condition(column: string, not: boolean, operator: string, value: string | string[], text: string): Filter {
  if (Array.isArray(value)) return { kind: 'in', not, column, values: value };
  if (operator === 'is') {
    const state = STATES.find((state) => state === value.toLowerCase());
    if (state) return { kind: 'is', not, column, state };
  }
  const comparison = COMPARISONS.find((comparison) => comparison === operator);
  if (!comparison) throw malformed('filter', text);
  return { kind: 'compare', not, column, operator: comparison, value };
}

/** Reads what stands in brackets, from left to right. */
class LogicReader {
  /**
   * Next letter to read. It moves only on a match, so a failed attempt leaves the place for
   * another.
   */
  private position = 0;

  constructor(private readonly text: string) {}

  readWholeGroup(join: string, not: boolean): Filter {
    const group = this.readGroup(join, not, 0);
    this.expectEnd();
    return group;
  }

  readWholeList(): string[] {
    const values = this.readList();
    this.expectEnd();
    return values;
  }

  private readGroup(join: string, not: boolean, depth: number): Filter {
    // The outermost group has depth 0, so 31 groups inside one another still pass.
    if (depth > MAX_DEPTH) throw this.fault();
    const parts: Filter[] = [];
    this.expect('(');
    do parts.push(this.readPart(depth));
    while (this.take(','));
    this.expect(')');
    return { kind: join === 'and' ? 'all' : 'any', not, parts };
  }

  private readPart(depth: number): Filter {
    // The bracket is only looked at, not taken: `readGroup` expects it, and a column called `or`,
    // as in `or.eq.1`, is left to the next pattern.
    const group = this.takePattern(/(not\.)?(and|or)(?=\()/y);
    if (group) return this.readGroup(group[2], Boolean(group[1]), depth + 1);

    const head = this.takePattern(/([^.,()]+)\.(not\.)?([a-z]+)\./y);
    if (!head) throw this.fault();
    const [, column, not, operator] = head;
    const value = operator === 'in' ? this.readList() : this.readValue();
    return condition(column, Boolean(not), operator, value, this.text);
  }

  private readList(): string[] {
    this.expect('(');
    // Without this `()` would become a list of one empty text.
    if (this.take(')')) return [];
    const values: string[] = [];
    do values.push(this.readValue());
    while (this.take(','));
    this.expect(')');
    return values;
  }

  /** In quotes when it holds a comma or bracket. A quote that does not close before one of them is an ordinary letter. */
  private readValue(): string {
    // `"a,b"` gives a,b and `"a\"b"` gives a"b.
    const quoted = this.takePattern(/"((?:[^"\\]|\\.)*)"(?=[,)]|$)/sy);
    if (quoted) return quoted[1].replace(/\\(.)/gs, '$1');
    return this.takePattern(/[^,)]*/y)?.[0] ?? '';
  }

  /**
   * Patterns need the `y` flag, which ties a match to `lastIndex`; without it letters could be
   * skipped unnoticed.
   */
  private takePattern(pattern: RegExp): RegExpExecArray | null {
    pattern.lastIndex = this.position;
    const match = pattern.exec(this.text);
    if (match) this.position = pattern.lastIndex;
    return match;
  }

  private take(letter: string): boolean {
    if (this.text[this.position] !== letter) return false;
    this.position++;
    return true;
  }

  private expect(letter: string): void {
    if (!this.take(letter)) throw this.fault();
  }

  /**
   * Refuses leftovers, such as the x in `(a.eq.1)x`.
   */
  private expectEnd(): void {
    if (this.position < this.text.length) throw this.fault();
  }

  private fault(): Error {
    return malformed('logic tree', this.text);
  }
}
