/*
 * Reads what `config.toml` says of accounts and puts a default in place of each value that is not
 * written. The mail templates that it names are read at the same time, so later changes to these
 * files don't reach settings that were already read.
 */
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { parse } from 'smol-toml';

export type MailKind = 'confirmation' | 'recovery' | 'email_change';

interface MailTemplate {
  subject: string;
  html: string;
}

/** The part of the backend folder's `config.toml` that speaks of accounts. Times are in seconds. */
export interface AccountSettings {
  sessionLifetime: number;
  passwordLength: number;
  codeLength: number;
  codeLifetime: number;
  mailInterval: number;
  returnAddresses: string[];
  templates: Record<MailKind, MailTemplate>;
}

/**
 * The parsed file is cast to this shape without a check, so a value of the wrong type would pass
 * unnoticed.
 */
interface ConfigFile {
  auth?: {
    jwt_expiry?: number;
    minimum_password_length?: number;
    additional_redirect_urls?: string[];
    email?: {
      otp_length?: number;
      otp_expiry?: number;
      max_frequency?: string;
      template?: Record<string, { subject?: string; content_path?: string } | undefined>;
    };
  };
}

/**
 * The link goes on with `&`, so `RedirectTo` must already contain a `?`.
 */
const PLAIN_TEMPLATE: MailTemplate = {
  subject: 'Duroz',
  html: '<p>{{ .Token }}</p><p><a href="{{ .RedirectTo }}&token_hash={{ .TokenHash }}">{{ .RedirectTo }}</a></p>',
};

/** `env(NAME)` stands for a value of the environment; one that is not set counts as not written. */
function fillFromEnvironment(value: string): string {
  // The whole value has to have this form: `env(SITE)` is replaced, `my-env(SITE)` stays as it is.
  return value.replace(/^env\((\w+)\)$/, (_, name: string) => process.env[name] ?? '');
}

/** "1m30s" in seconds. */
function readDuration(text: string): number {
  // "1m30s" gives 1 * 60 + 30 * 1 = 90, and a text without any such pair gives 0.
  const seconds = { h: 3600, m: 60, s: 1 };
  return [...text.matchAll(/(\d+)([hms])/g)].reduce(
    (sum, [, count, unit]) => sum + Number(count) * seconds[unit as keyof typeof seconds],
    0,
  );
}

export function readAccountSettings(backendFolder: string): AccountSettings {
  const path = join(backendFolder, 'config.toml');
  // A missing file means defaults throughout, but one that is no valid TOML throws.
  const auth = (existsSync(path) ? (parse(readFileSync(path, 'utf8')) as ConfigFile) : {}).auth ?? {};
  const email = auth.email ?? {};

  // Paths in the file begin at the folder that holds the backend folder.
  const projectFolder = dirname(resolve(backendFolder));
  function readTemplate(kind: MailKind): MailTemplate {
    const template = email.template?.[kind];
    // Without a path to the text the plain template is taken whole, even if a subject is written.
    if (!template?.content_path) return PLAIN_TEMPLATE;
    const html = readFileSync(resolve(projectFolder, template.content_path), 'utf8');
    return { subject: template.subject ?? PLAIN_TEMPLATE.subject, html };
  }

  // `??` keeps a written 0; only a value that is absent gets its default.
  return {
    sessionLifetime: auth.jwt_expiry ?? 3600,
    passwordLength: auth.minimum_password_length ?? 6,
    codeLength: email.otp_length ?? 6,
    codeLifetime: email.otp_expiry ?? 3600,
    mailInterval: readDuration(email.max_frequency ?? '1m0s'),
    returnAddresses: (auth.additional_redirect_urls ?? []).map(fillFromEnvironment).filter(Boolean),
    templates: {
      confirmation: readTemplate('confirmation'),
      recovery: readTemplate('recovery'),
      email_change: readTemplate('email_change'),
    },
  };
}
