import { existsSync } from 'node:fs';
import { join, resolve, sep } from 'node:path';

/** All that the server of `npm run dev` hands out, beside `public`. */
export const SERVED_SOURCES = ['index.html', 'src', 'node_modules'];
const SERVED = [...SERVED_SOURCES, 'public', 'dist'];

type Rule = [name: string, isRight: (value: string) => boolean, form: string];

/** Of the settings that are set. A missing one is never wrong: it switches its feature off. */
const RULES: Rule[] = [
  ['PORT', (value) => isNumber(value, 0, 65_535), 'a port such as 5173'],
  ['DATA_DIR', isPrivateFolder, `a folder outside of ${SERVED.join(', ')}, which are served to everybody`],
  ['BACKEND_DIR', (value) => existsSync(join(value, 'migrations')), 'a folder with migrations in it, as supabase is'],
  ['DATABASE_URL', isAddress('postgres:', 'postgresql:'), 'postgres://user:password@host:5432/database'],
  ['JWT_SECRET', (value) => value.length >= 32, 'a random text of at least 32 characters: openssl rand -base64 32'],
  ['APP_ORIGIN', isOrigin, 'https://duroz.example.com, without a path'],
  ['TRUST_PROXY', (value) => ['0', '1'].includes(value), '1 or nothing'],
  [
    'SMTP_URL',
    isAddress('smtp:', 'smtps:'),
    'smtps://user:password@mail.example.com, with %40 for an @ in the password',
  ],
  ['MAIL_FROM', isSender, 'Duroz <mail@example.com>'],
  ['SUPPORT_EMAIL', isMailbox, 'support@example.com'],
  ['EXCHANGE_KEY', (value) => Buffer.from(value, 'base64').length === 32, 'the answer of: openssl rand -base64 32'],
  ['EXCHANGE_RATES_URL', isAddress('https:'), 'https://rates.example.com'],
  ['TURN_URLS', isList(/^turns?:[^\s/]+$/), 'turn:relay.example.com:3478, several separated by commas'],
  ['STUN_URLS', isList(/^stuns?:[^\s/]+$/), 'stun:relay.example.com:3478, several separated by commas'],
  ...['ASSISTANT', 'SPEECH', 'IMAGE'].map(
    (use): Rule => [`${use}_API_URL`, isAddress('https:', 'http:'), 'https://models.example.com/v1'],
  ),
  ...['ASSISTANT', 'SPEECH', 'IMAGE'].map(
    (use): Rule => [`${use}_LIMITS`, isCounts(2), 'requests in an hour and in a day, such as 300/2000'],
  ),
  ['FILE_LIMITS', isCounts(3), 'megabytes of one file, of an hour and of a day, such as 100/2000/5000'],
  ['ASSISTANT_CONTEXT_CHARS', (value) => isNumber(value, 1000, 1e9), 'a number such as 60000'],
  ['WEB_PUSH_PUBLIC_KEY', isKey(65), 'a public key of npx web-push generate-vapid-keys'],
  ['WEB_PUSH_PRIVATE_KEY', isKey(32), 'a private key of npx web-push generate-vapid-keys'],
  ['WEB_PUSH_SUBJECT', isAddress('https:', 'mailto:'), 'https://duroz.example.com or mailto:mail@example.com'],
  [
    'FCM_SERVICE_ACCOUNT',
    isServiceAccount,
    'the JSON of a service account, with project_id, client_email and private_key',
  ],
  ['ANDROID_CALLS', (value) => value === 'data', 'data or nothing'],
  [
    'APNS_KEY',
    (value) => value.includes('-----BEGIN PRIVATE KEY-----'),
    'the text of the .p8 file, with its line breaks',
  ],
];

/** One line for each wrong setting. The values are not repeated: some are secret. */
export function findFaults(environment: NodeJS.ProcessEnv): string[] {
  return RULES.flatMap(([name, isRight, form]) => {
    const value = environment[name];
    return value && !isRight(value) ? `${name} is wrong. It should be ${form}` : [];
  });
}

function isNumber(value: string, least: number, most: number): boolean {
  return /^\d+$/.test(value) && Number(value) >= least && Number(value) <= most;
}

function isCounts(length: number) {
  return (value: string): boolean => /^\d{1,9}(\/\d{1,9})+$/.test(value) && value.split('/').length === length;
}

function isPrivateFolder(value: string): boolean {
  return !SERVED.some((name) => (resolve(value) + sep).startsWith(resolve(name) + sep));
}

function isAddress(...protocols: string[]) {
  return (value: string): boolean => URL.canParse(value) && protocols.includes(new URL(value).protocol);
}

function isOrigin(value: string): boolean {
  return isAddress('https:', 'http:')(value) && new URL(value).origin === value.replace(/\/+$/, '').toLowerCase();
}

function isMailbox(value: string): boolean {
  return /^[^\s@<>,]+@[^\s@<>,]+$/.test(value);
}

function isSender(value: string): boolean {
  return isMailbox(value.match(/<(.*)>$/)?.[1] ?? value);
}

function isList(form: RegExp) {
  return (value: string): boolean => value.split(',').every((item) => form.test(item.trim()));
}

function isKey(length: number) {
  return (value: string): boolean => Buffer.from(value, 'base64url').length === length;
}

function isServiceAccount(value: string): boolean {
  try {
    const account = JSON.parse(value);
    return [account.project_id, account.client_email, account.private_key].every((part) => typeof part === 'string');
  } catch {
    return false;
  }
}
