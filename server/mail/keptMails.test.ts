/*
 * Keeps two mails, puts an empty file among them, and checks that both can be read, the newest
 * first, with no .new file left over.
 */
import { mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { keepMail, readMails } from './keptMails.ts';

test('half a mail, as a full disk once left it, hides none of the others', () => {
  const dataDir = mkdtempSync(join(tmpdir(), 'duroz-mails-'));
  keepMail(dataDir, { to: 'anna@example.com', subject: 'Код', html: '<p>123456</p>' });
  // The year 2099 sorts this name last, so readMails comes to it first. Empty text is no JSON, and
  // the mail is skipped.
  writeFileSync(join(dataDir, 'mails/20990101000000000-half.json'), '');
  keepMail(dataDir, { to: 'boris@example.com', subject: 'Код', html: '<p>654321</p>' });
  expect(readMails(dataDir).map(({ to }) => to)).toEqual(['boris@example.com', 'anna@example.com']);
  expect(readdirSync(join(dataDir, 'mails')).filter((name) => name.endsWith('.new'))).toEqual([]);
  rmSync(dataDir, { recursive: true });
});
