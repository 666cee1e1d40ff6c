import { join, resolve } from 'node:path';
import { findFaults } from './settingRules.ts';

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
  /** Takes what people write to support; without it their letters wait on the mail page. */
  supportEmail?: string;
  /** Where people open the application, when a proxy stands before this server. */
  appOrigin?: string;
  /** A proxy on this machine writes each visitor's address at the end of `X-Forwarded-For`. */
  trustProxy: boolean;
  /** The pages ask it for exchange rates; without it they use their built-in ones. */
  exchangeRatesUrl?: string;
  /** Megabytes of one file, and of all that an account uploads in an hour and in a day. */
  fileLimits?: number[];
}

/** The settings of the server itself. Those of the functions are checked too: a wrong one would show itself much later. */
export function readSettings(environment: NodeJS.ProcessEnv): Settings {
  const faults = findFaults(environment);
  if (faults.length > 0) throw new Error(faults.join('\n'));
  const dataDir = resolve(environment.DATA_DIR || '.data');
  return {
    port: Number(environment.PORT || 5173),
    dataDir,
    databaseUrl: environment.DATABASE_URL || undefined,
    backendDir: resolve(environment.BACKEND_DIR || 'supabase'),
    pagesDir: join(dataDir, 'pages'),
    jwtSecret: environment.JWT_SECRET || undefined,
    smtpUrl: environment.SMTP_URL || undefined,
    mailFrom: environment.MAIL_FROM || 'Duroz <duroz@localhost>',
    supportEmail: environment.SUPPORT_EMAIL || undefined,
    appOrigin: environment.APP_ORIGIN?.replace(/\/+$/, '') || undefined,
    trustProxy: environment.TRUST_PROXY === '1',
    exchangeRatesUrl: environment.EXCHANGE_RATES_URL?.replace(/\/+$/, '') || undefined,
    fileLimits: environment.FILE_LIMITS ? environment.FILE_LIMITS.split('/').map(Number) : undefined,
  };
}
