/*
 * Sends one mail through the outbox to a real SMTP server on a free local port, which first puts
 * the recipient off with code 451 and then accepts. The connection is real, while the timer for
 * the next try is faked, so that nobody has to wait ten seconds.
 */
import type { AddressInfo } from 'node:net';
import { SMTPServer } from 'smtp-server';
import { afterEach, expect, test, vi } from 'vitest';
import type { Settings } from '../settings.ts';
import { openOutbox } from './outbox.ts';

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a mail that the mail server puts off goes out later, and the log names nobody', async () => {
  const log = vi.spyOn(console, 'error').mockReturnValue();
  const received: string[] = [];
  let isBusy = true;
  const server = new SMTPServer({
    authOptional: true,
    disabledCommands: ['STARTTLS'],
    // The refusal repeats the address, so the exact log line expected below shows that these words
    // stay out of it.
    onRcptTo: ({ address }, _session, answer) =>
      answer(isBusy ? Object.assign(new Error(`${address}: come back later`), { responseCode: 451 }) : null),
    onData(stream, _session, answer) {
      let text = '';
      stream.on('data', (chunk) => {
        text += chunk;
      });
      stream.on('end', () => {
        received.push(text);
        answer();
      });
    },
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.server.address() as AddressInfo;

  // Only the timeout functions are replaced; the sockets still need the rest of Node's clockwork.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const settings = { smtpUrl: `smtp://127.0.0.1:${port}`, mailFrom: 'Duroz <mail@duroz.example>' } as Settings;
  openOutbox(settings).post({ to: 'anna@example.com', subject: 'Код', html: '<p>123456</p>' });
  await vi.waitFor(() => expect(log).toHaveBeenCalledWith('A mail was not sent (451), next try in 10 s'));
  // This has to change before the clock moves on, or the second try would be put off as well and
  // log another line.
  isBusy = false;
  vi.advanceTimersByTime(10_000);
  await vi.waitFor(() => expect(received).toHaveLength(1));
  expect(received[0]).toContain('From: Duroz <mail@duroz.example>');
  expect(received[0]).toContain('<p>123456</p>');
  expect(log).toHaveBeenCalledTimes(1);
  await new Promise<void>((resolve) => server.close(resolve));
});
