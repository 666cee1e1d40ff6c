import type { HttpBindings } from '@hono/node-server';
import type { LiveSessions } from './auth/liveSessions.ts';
import type { SharedDatabase } from './database/takingTurns.ts';
import type { Secrets } from './secrets.ts';
import type { Settings } from './settings.ts';

/** What every API of the server works with. */
export interface ServerContext {
  database: SharedDatabase;
  settings: Settings;
  secrets: Secrets;
  sessions: LiveSessions;
  /** Address of this server on this machine, with the port that it got. */
  url: string;
  /** Where people open the application; equals `url` unless APP_ORIGIN says otherwise. */
  appOrigin: string;
}

/** Routes that reach the request as Node has it. */
export interface OnNode {
  Bindings: HttpBindings;
}
