import type { Fields } from '../otherSystem.ts';

export interface PeerAnswer {
  status: number;
  json: unknown;
}

/** What a test does to a peer's records, in our names and codes. */
export interface Peer {
  form: Record<string, string>;
  certificate: string;
  records(): Fields[];
  add(data: Fields): void;
  edit(title: string, data: Fields): void;
  remove(title: string): void;
  trouble: Trouble;
  close(): Promise<void>;
}

export interface Trouble {
  /** This many of the next writes are carried out, but their answer is a gateway's. */
  lostAnswers: number;
  /** Writes of the records whose titles begin so get this status. */
  failing?: { title: string; status: number };
  /** Runs just before the next write: somebody edits between our read and our write. */
  beforeWrite?: () => void;
}

export function writeInTrouble(trouble: Trouble, title: unknown, write: () => PeerAnswer): PeerAnswer {
  const { failing } = trouble;
  if (failing && String(title).startsWith(failing.title)) {
    return { status: failing.status, json: { error: 'ERROR_CORE', error_description: 'Заполните поле<br>' } };
  }
  const answer = write();
  return trouble.lostAnswers-- > 0 ? { status: 504, json: undefined } : answer;
}

export function meddle(trouble: Trouble): void {
  const { beforeWrite } = trouble;
  trouble.beforeWrite = undefined;
  beforeWrite?.();
}
