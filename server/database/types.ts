/** On whose behalf a statement runs: the role and the claims of the request's token. */
export interface Caller {
  role: 'anon' | 'authenticated' | 'service_role';
  claims: Record<string, unknown>;
}

export interface Statement {
  sql: string;
  values: string[];
}

export interface Answer<Row> {
  rows: Row[];
  /** Rows that the statement returned or changed. */
  count: number;
}

export interface Statements {
  query<Row = Record<string, unknown>>(sql: string, values?: unknown[]): Promise<Answer<Row>>;
}

/** The embedded Postgres or a pool of connections to another one: both answer alike. */
export interface Database extends Statements {
  /** One transaction with all rights. It is given up after half a minute, or the `limit` in milliseconds. */
  transaction<Result>(work: (statements: Statements) => Promise<Result>, limit?: number): Promise<Result>;
  /** One transaction under the caller's role, so that row access applies. */
  asCaller<Result>(caller: Caller, work: (statements: Statements) => Promise<Result>): Promise<Result>;
  /** One statement as such a transaction: the quickest way. `onBegin`: nothing else stands before it any more. */
  queryAs<Row>(caller: Caller, statement: Statement, onBegin?: () => void): Promise<Answer<Row>>;
  /** Hears `notify channel, payload`; the answer ends the listening. `onGap`: it was cut, and listens again. */
  listen(channel: string, hear: (payload: string) => void, onGap?: () => void): Promise<() => Promise<void>>;
  close(): Promise<void>;
}
