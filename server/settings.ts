import { join, resolve, sep } from 'node:path';

export interface Settings {
  /** 0 lets the system choose a free one. */
  port: number;
  /** Database, files, mails and keys of this installation. */
  dataDir: string;
  /** Without it the database lives in `dataDir`. */
  databaseUrl?: string;
  /** Holds config.toml, migrations and functions. */
  backendDir: string;
  /** The built application that this server hands out. */
  pagesDir: string;
  /** Signs all tokens; without it `dataDir` keeps one. */
  jwtSecret?: string;
  /** Without it mails are kept in `dataDir`, readable from this machine. */
  smtpUrl?: string;
  /** Sender of all mails. */
  mailFrom: string;
  /** Where people open the application, when a proxy stands before this server. */
  appOrigin?: string;
  /** A proxy on this machine writes each visitor's address at the end of `X-Forwarded-For`. */
  trustProxy: boolean;
  /** The pages ask it for exchange rates; without it they use their built-in ones. */
  exchangeRatesUrl?: string;
}

/** All that the server of `npm run dev` hands out, beside `public`. */
export const SERVED_SOURCES = ['index.html', 'src', 'node_modules'];

export function readSettings(environment: NodeJS.ProcessEnv): Settings {
  const dataDir = readDataDir(environment.DATA_DIR || '.data');
  return {
    port: readPort(environment.PORT || '5173'),
    dataDir,
    databaseUrl: environment.DATABASE_URL || undefined,
    backendDir: resolve(environment.BACKEND_DIR || 'supabase'),
    pagesDir: join(dataDir, 'pages'),
    jwtSecret: environment.JWT_SECRET || undefined,
    smtpUrl: environment.SMTP_URL || undefined,
    mailFrom: environment.MAIL_FROM || 'Duroz <duroz@localhost>',
    appOrigin: environment.APP_ORIGIN?.replace(/\/+$/, '') || undefined,
    trustProxy: environment.TRUST_PROXY === '1',
    exchangeRatesUrl: environment.EXCHANGE_RATES_URL?.replace(/\/+$/, '') || undefined,
  };
}

function readPort(text: string): number {
  const port = Number(text);
  if (!Number.isInteger(port) || port < 0 || port > 65_535) throw new Error(`PORT is no port number: ${text}`);
  return port;
}

function readDataDir(text: string): string {
  const folder = resolve(text);
  const served = [...SERVED_SOURCES, 'public', 'dist'].find((name) => (folder + sep).startsWith(resolve(name) + sep));
  if (served) throw new Error(`DATA_DIR may not lie in ${served}, whose files are served to everybody: ${text}`);
  return folder;
}
