import { AsyncLocalStorage } from 'node:async_hooks';
import { TokenRefused } from './caller.ts';
import { BodyRefused } from './requestBody.ts';

export interface Failure {
  status: number;
  code: string;
  message: string;
  details?: string | null;
  hint?: string | null;
}

/** Of the disk that holds records and files. */
export const NO_ROOM = 'На сервере закончилось место. Сообщите его владельцу.';

/** For an error that its API has no words of its own for. */
export function failureOf(error: unknown): Failure {
  if (error instanceof TokenRefused) return error;
  if (error instanceof BodyRefused) return { status: error.status, code: 'PGRST102', message: error.message };
  // Not the whole error: that of a database holds the values of the statement.
  console.error((error as Error).stack);
  return { status: 500, code: 'XX000', message: 'Internal error' };
}

interface Connection {
  destroy(): unknown;
}

const served = new AsyncLocalStorage<Connection>();

/** An error that no answer has taken up ends the connection that it belongs to, and never the server. */
export const endAtError = (connection: Connection, work: () => unknown): Promise<void> =>
  served.run(connection, async () => {
    try {
      await work();
    } catch (error) {
      end(connection, error);
    }
  });

function end(connection: Connection, error: unknown): void {
  console.error(`A connection was ended. ${error}`);
  connection.destroy();
}

// Of a stream or a timer, which no promise hears of. What belongs to no connection is an error of the server itself.
process.on('uncaughtException', (error) => {
  const connection = served.getStore();
  if (!connection) throw error;
  end(connection, error);
});

/** In the form that the client library reads. */
export function describeFailure({ code, details = null, hint = null, message }: Failure) {
  return { code, details, hint, message };
}
