/*
 * Sends letters to support as signed-in people and follows them into the table, the file storage,
 * the mail and the mail page. A local SMTP server parses what it receives into `mails`. Before
 * each test Anna and Boris sign up anew and that list is emptied, so letters and counted uses of
 * one test do not weigh on the next. The mailing test points the mail settings at the local server
 * and runs mailTickets itself.
 */
import { randomUUID } from 'node:crypto';
import type { AddressInfo } from 'node:net';
import { JSDOM } from 'jsdom';
import { type ParsedMail, simpleParser } from 'mailparser';
import { SMTPServer } from 'smtp-server';
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { connectClient, startTestServer } from '../../../server/testing/testServer.ts';
import { makeTeam, type Person, signUp } from '../../tests/people.ts';
import { stayWithinHour } from '../../tests/stayWithinHour.ts';
import { mailTickets } from '../jobs/mailTickets.ts';

stayWithinHour();
const server = await startTestServer();
const backend = connectClient(server, { key: server.serviceKey });

const mails: ParsedMail[] = [];
/**
 * The sender connects in plain text and without a login, so encryption is switched off and
 * authentication is optional.
 */
const mailServer = new SMTPServer({
  disabledCommands: ['STARTTLS'],
  authOptional: true,
  async onData(stream, _session, received) {
    mails.push(await simpleParser(stream));
    // Confirmed after parsing, so a mail that its sender knows to be accepted is already in the
    // list.
    received();
  },
});
// Port 0 lets the system pick a free one; the mailing test reads the chosen number back from the
// server's address.
await new Promise<void>((resolve) => mailServer.listen(0, '127.0.0.1', resolve));

afterAll(async () => {
  await new Promise<void>((resolve) => mailServer.close(resolve));
  await server.close();
});
afterEach(() => vi.unstubAllEnvs());

let anna: Person;
let boris: Person;
beforeEach(async () => {
  ({ Анна: anna, Борис: boris } = await signUp(server, 'Анна', 'Борис'));
  mails.length = 0;
});

/**
 * A form that passes every check, with `more` overriding single fields. Each call makes a new id
 * and so a new letter; to send the same letter again, a test must keep the form it got. The spaces
 * around the contact are there to be trimmed.
 */
const form = (more: Record<string, unknown> = {}) => ({
  id: randomUUID(),
  topic: 'bug',
  contact: ' anna@example.com ',
  message: 'Не открывается склад',
  workspaceId: null,
  diagnostics: { version: 'Doroz 1.0.0', platform: 'Firefox' },
  attachments: [{ name: 'экран.png', content: Buffer.from('picture').toString('base64') }],
  ...more,
});

/**
 * The body is turned into JSON here, so that null arrives as a JSON null. On an error status the
 * client hands over no data, and the answer has to be read from the response itself.
 */
async function send(person: Person, body: unknown): Promise<{ status: number; answer: Record<string, unknown> }> {
  const { data, error, response } = await person.client.functions.invoke('support-ticket', {
    body: JSON.stringify(body),
  });
  return { status: response?.status ?? 0, answer: error ? await response?.json() : data };
}

test('a letter is stored once, mailed once, and complete', async () => {
  vi.stubEnv('SMTP_HOST', '127.0.0.1');
  vi.stubEnv('SMTP_PORT', String((mailServer.server.address() as AddressInfo).port));
  vi.stubEnv('MAIL_FROM', 'duroz@example.com');
  vi.stubEnv('SUPPORT_EMAIL', 'support@example.com');
  const workspaceId = await makeTeam(anna);
  const letter = form({ workspaceId });
  // Two equal requests race for one row. The one that loses stores nothing and must look up the
  // number of the other, so both answers agree. The third request, sent later, finds the number
  // before anything is stored.
  const sent = await Promise.all([send(anna, letter), send(anna, letter)]);
  expect(sent[0]).toEqual({ status: 200, answer: { ok: true, ticketId: expect.stringMatching(/^D-\d+$/) } });
  expect(sent[1]).toEqual(sent[0]);
  expect(await send(anna, letter)).toEqual(sent[0]);

  // Two mailings at once and one afterwards must still send a single mail.
  await Promise.all([mailTickets(backend), mailTickets(backend)]);
  await mailTickets(backend);
  expect(mails).toHaveLength(1);
  const [mail] = mails;
  expect(mail.subject).toBe(`${sent[0].answer.ticketId}: Ошибка в работе`);
  expect(mail.text).toContain('Не открывается склад');
  expect(mail.text).toContain('Пространство: Стройка');
  expect(mail.replyTo?.text).toBe('anna@example.com');
  expect(mail.attachments.map(({ filename, content }) => [filename, content.toString()])).toEqual([
    ['экран.png', 'picture'],
  ]);
});

test('without a mail server a letter waits on the mail page, with its files', async () => {
  // The angle brackets must come through as text. If they were read as a tag, the word would be
  // missing from textContent below.
  const { answer } = await send(anna, form({ message: 'Не открывается <склад>' }));
  const address = `${server.url}/mail/${server.mailKey}`;
  const page = await (await fetch(`${address}?open=${answer.ticketId}`)).text();
  expect(page).toContain(`${answer.ticketId}: Ошибка в работе`);
  // The letter sits in the srcdoc attribute of an iframe. The outer parse unescapes the attribute,
  // and the inner one reads the letter as a document of its own.
  const letter = new JSDOM(new JSDOM(page).window.document.querySelector('iframe')?.srcdoc).window.document;
  expect(letter.body.textContent).toContain('Не открывается <склад>');
  const picture = letter.querySelector('a');
  expect([picture?.textContent, await (await fetch(picture?.href ?? '')).text()]).toEqual(['экран.png', 'picture']);
});

test('a letter names no space of other people', async () => {
  const { id } = form();
  // Boris does not belong to Anna's team. His letter is still accepted, but spaceOf returns
  // nothing for it, so both columns stay null.
  await send(boris, form({ id, workspaceId: await makeTeam(anna) }));
  const { data } = await backend.from('support_tickets').select('workspace_id, workspace_name').eq('id', id).single();
  expect(data).toEqual({ workspace_id: null, workspace_name: null });
});

test('a text cut in the middle of an emoji is a letter like others', async () => {
  // The emoji takes two UTF-16 units, so cutting one off leaves half a pair, which readTicket
  // replaces before the text is stored.
  expect((await send(anna, form({ message: 'Не работает 🙂'.slice(0, -1) }))).status).toBe(200);
});

test('a letter that could not be stored leaves no files', async () => {
  // Diagnostics are shortened but keep the half pair, so the insert fails after the file has been
  // uploaded. That leads into the branch of storeTicket which removes the files again.
  const { status } = await send(anna, form({ diagnostics: { version: 'Doroz \ud83d', platform: '' } }));
  expect(status).toBe(500);
  // File paths begin with the user's id, so this prefix covers whatever Anna has uploaded. No
  // column is selected because the number of rows is enough.
  const files = await server.database.query("select from storage.objects where name like $1 || '/%'", [anna.id]);
  expect(files.count).toBe(0);
});

describe('refused is', () => {
  // Sizes are those of the decoded content. In the last case 5,242,880 and 5,242,881 bytes add up
  // to 10,485,761, one more than the limit.
  const file = (size: number, name = 'a') => ({ name, content: Buffer.alloc(size).toString('base64') });
  test.each([
    ['no form', null],
    ['an id of one’s own making', form({ id: '1' })],
    ['an unknown topic', form({ topic: 'spam' })],
    ['no contact', form({ contact: ' ' })],
    ['a question that is too long', form({ message: 'я'.repeat(5001) })],
    ['a seventh file', form({ attachments: Array(7).fill(file(1)) })],
    ['an empty file', form({ attachments: [file(0)] })],
    ['a file without a name', form({ attachments: [file(1, '')] })],
    ['more than 10 MB', form({ attachments: [file(5_242_880), file(5_242_881)] })],
  ])('%s', async (_what, body) => {
    expect(await send(anna, body)).toEqual({
      status: 400,
      answer: { error: 'Проверьте обращение: заполните вопрос и контакт.' },
    });
  });

  test('the eleventh letter within an hour', async () => {
    const letters = Array.from({ length: 10 }, () => form({ attachments: [] }));
    const answers = await Promise.all(letters.map((letter) => send(anna, letter)));
    expect(new Set(answers.map(({ status }) => status))).toEqual(new Set([200]));
    expect(await send(anna, form())).toEqual({
      status: 429,
      answer: { error: 'Слишком много обращений. Попробуйте через час.' },
    });
    // A letter that is already stored gets its number before uses are counted, so it may be
    // repeated even when the hour is used up.
    expect((await send(anna, letters[0])).status).toBe(200);
  });
});
