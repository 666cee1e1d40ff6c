import { randomBytes } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { generateVAPIDKeys } from 'web-push';
import { readSecrets } from './secrets.ts';
import { readSettings } from './settings.ts';

const push = generateVAPIDKeys();
const account = JSON.stringify({ project_id: 'duroz', client_email: 'push@example.com', private_key: 'key' });

/** Name, what works, what is told at the start. */
test.each<[string, string[], string[]]>([
  ['PORT', ['0', '5173'], ['http', '70000', '-1', '51.5']],
  ['DATA_DIR', ['.data', '/srv/duroz', 'source'], ['public/data', 'src/.data', 'dist']],
  ['BACKEND_DIR', ['supabase', 'server/testing/backend'], ['supabasse', 'src']],
  [
    'DATABASE_URL',
    ['postgres://duroz:a%40b@localhost/duroz', 'postgresql:///duroz?host=/run/postgresql'],
    ['localhost', 'mysql://localhost/duroz'],
  ],
  ['JWT_SECRET', [randomBytes(32).toString('base64')], ['x', 'secret']],
  [
    'APP_ORIGIN',
    ['https://duroz.example.com', 'https://duroz.example.com/', 'http://192.168.0.7:5173'],
    ['duroz.example.com', 'duroz.example.com:443', 'https://example.com/duroz'],
  ],
  ['TRUST_PROXY', ['1', '0'], ['yes', 'true']],
  [
    'SMTP_URL',
    ['smtp://localhost:25', 'smtps://a%40b:c@mail.example.com'],
    ['mail.example.com', 'https://mail.example.com', 'mail.example.com:465'],
  ],
  ['MAIL_FROM', ['mail@example.com', 'Duroz <mail@example.com>'], ['Duroz', 'Duroz <mail>']],
  ['SUPPORT_EMAIL', ['support@example.com'], ['support', 'a@example.com, b@example.com']],
  ['EXCHANGE_KEY', [randomBytes(32).toString('base64')], ['x', randomBytes(16).toString('base64')]],
  ['EXCHANGE_RATES_URL', ['https://rates.example.com/'], ['rates.example.com', 'http://rates.example.com']],
  [
    'TURN_URLS',
    ['turn:relay.example.com:3478', 'turn:a.example:3478?transport=udp, turns:a.example'],
    ['relay.example.com', 'turn://relay.example.com', 'turn:a.example;turn:b.example x'],
  ],
  [
    'ASSISTANT_API_URL',
    ['https://models.example.com/v1', 'http://localhost:11434/v1'],
    ['models.example.com', 'localhost:11434'],
  ],
  ['ASSISTANT_LIMITS', ['300/2000'], ['300', '300/2000/1', 'many']],
  ['FILE_LIMITS', ['100/2000/5000'], ['100/2000', '100 MB']],
  ['ASSISTANT_CONTEXT_CHARS', ['60000'], ['60k', '0']],
  ['WEB_PUSH_PUBLIC_KEY', [push.publicKey], [push.privateKey]],
  ['WEB_PUSH_PRIVATE_KEY', [push.privateKey], [push.publicKey]],
  ['WEB_PUSH_SUBJECT', ['mailto:mail@example.com'], ['mail@example.com']],
  ['FCM_SERVICE_ACCOUNT', [account], ['{', '{}', 'null', './account.json']],
  ['APNS_KEY', ['-----BEGIN PRIVATE KEY-----\nMIG\n-----END PRIVATE KEY-----'], ['AuthKey.p8']],
])('%s', (name, right, wrong) => {
  for (const value of ['', ...right]) expect(() => readSettings({ [name]: value })).not.toThrow();
  for (const value of wrong) expect(() => readSettings({ [name]: value }), value).toThrow(`${name} is wrong`);
});

test('all wrong settings are told at once, without their values', () => {
  const wrong = () => readSettings({ JWT_SECRET: 'my secret', TRUST_PROXY: 'yes' });
  expect(wrong).toThrow(/^JWT_SECRET.*\nTRUST_PROXY.*$/);
  expect(wrong).not.toThrow('my secret');
});

test.each([
  ['damaged', 'secrets.json', ''],
  ['damaged', 'secrets.json', '{"jwtSecret":'],
  ['damaged', 'secrets.json', '{}'],
  ['damaged', 'secrets.json', 'null'],
  ['missing', 'database-id', 'of the database that was signed with them'],
])('a %s file of keys is told, not replaced: %s holds %j', async (state, name, text) => {
  const dataDir = mkdtempSync(join(tmpdir(), 'duroz-keys-'));
  writeFileSync(join(dataDir, name), text);
  await expect(readSecrets(dataDir)).rejects.toThrow(`secrets.json is ${state}`);
  writeFileSync(join(dataDir, 'secrets.json'), '{"jwtSecret": "new"}');
  expect((await readSecrets(dataDir)).jwtSecret).toBe('new');
  rmSync(dataDir, { recursive: true });
});
