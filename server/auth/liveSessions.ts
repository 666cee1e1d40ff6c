import type { Database } from '../database/types.ts';

type SessionState = 'alive' | 'ended' | 'account deleted';

/** Which sessions are alive. The database is asked once for each, and tells when one ends, however that came about. */
export interface LiveSessions {
  stateOf(id: string): Promise<SessionState>;
  /** `isOver` holds for the session that has ended; for every one when the database could not tell which it was. */
  onEnd(hear: (isOver: (id: unknown) => boolean) => void): void;
  close(): Promise<void>;
}

const REMEMBERED = 10_000;

export async function watchSessions(database: Database): Promise<LiveSessions> {
  const answers = new Map<string, Promise<SessionState>>();
  const listeners = new Set<Parameters<LiveSessions['onEnd']>[0]>();

  function forget(isOver: (id: unknown) => boolean): void {
    for (const id of answers.keys()) if (isOver(id)) answers.delete(id);
    for (const hear of listeners) hear(isOver);
  }

  async function ask(id: string): Promise<SessionState> {
    const { rows } = await database.query<{ user_id: string | null }>(
      'select user_id from auth.sessions where id = $1',
      [id],
    );
    if (rows.length === 0) return 'ended';
    return rows[0].user_id ? 'alive' : 'account deleted';
  }

  const close = await database.listen(
    'ended_sessions',
    (ended) => forget((id) => id === ended),
    () => forget(() => true),
  );
  return {
    stateOf(id) {
      const known = answers.get(id);
      if (known) return known;
      // Kept before it arrives: a session that ends meanwhile takes it away again.
      const answer = ask(id);
      if (answers.size >= REMEMBERED) answers.clear();
      answers.set(id, answer);
      answer.catch(() => answers.delete(id));
      return answer;
    },
    onEnd: (hear) => void listeners.add(hear),
    close,
  };
}
