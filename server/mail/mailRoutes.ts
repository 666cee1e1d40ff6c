/*
 * Serves one HTML page that lists waiting mails beside the one that is open. A request has to pass
 * the checks of network address, host name and key before anything is read. The list joins two
 * sources: mails kept in the data folder, used only without a mail server, and support letters
 * from the database, used when the mail server or the support address is missing. Each request
 * reads them afresh, and the query parameter open chooses the mail to show.
 */
import { timingSafeEqual } from 'node:crypto';
import { Hono } from 'hono';
import { html, raw } from 'hono/html';
import { isThisMachine, readNetworkAddress } from '../auth/networkAddress.ts';
import type { ServerContext } from '../context.ts';
import { type KeptMail, readMails } from './keptMails.ts';
import { readSupportLetters } from './supportLetters.ts';

/**
 * Written as URL.hostname gives them: without a port, and with square brackets around an IPv6
 * address.
 */
const THIS_MACHINE = ['localhost', '127.0.0.1', '[::1]'];

/**
 * The mails that no mail server has taken, at /mail/<key>. They hold the way into accounts, so only this machine sees
 * them, and only with the key: behind a proxy every visitor comes from this machine.
 */
export function mailRoutes(context: ServerContext): Hono {
  const { settings, secrets } = context;
  const routes = new Hono();
  routes.get('/:key?', async (request) => {
    // A page elsewhere could lead its own name here; the browser would then still send that name.
    const host = new URL(request.req.url).hostname;
    const isLocal = isThisMachine(readNetworkAddress(request, settings)) && THIS_MACHINE.includes(host);
    // A missing key counts as an empty one and goes through the same comparison. Whichever check
    // fails, the answer is the same, so it does not tell which one it was.
    if (!isLocal || !isSameKey(request.req.param('key') ?? '', secrets.mailKey)) return request.notFound();

    const isSending = Boolean(settings.smtpUrl);
    const mails = isSending ? [] : readMails(settings.dataDir);
    // With a mail server but no support address the page holds support letters alone; with both it
    // stays empty. Without a mail server it holds kept mails and letters together.
    if (!isSending || !settings.supportEmail) mails.push(...(await readSupportLetters(context)));
    // The two sources are joined one after the other, so they need a common order. Both give
    // sentAt as an ISO time in UTC, which sorts as text just as it does as time.
    mails.sort((one, other) => other.sentAt.localeCompare(one.sentAt));
    // An unknown or missing id falls back to the newest mail. Only an empty list leaves this
    // undefined.
    const open = mails.find((mail) => mail.id === request.req.query('open')) ?? mails[0];
    // The frame with the mail inherits this policy, so a mail can use inline styles but cannot
    // load images or anything else from outside.
    request.header('Content-Security-Policy', "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'");
    request.header('Cache-Control', 'no-store');
    // The key is part of this page's address, and a link followed from a mail must not pass that
    // address on.
    request.header('Referrer-Policy', 'no-referrer');
    return request.html(mailPage(mails, open, isSending));
  });
  return routes;
}

function isSameKey(given: string, key: string): boolean {
  // timingSafeEqual throws when the lengths differ, so they are compared first. The given text is
  // counted in bytes, since one é has length 1 but takes 2 bytes; the key has to be plain ASCII
  // for its length to mean the same.
  return Buffer.byteLength(given) === key.length && timingSafeEqual(Buffer.from(given), Buffer.from(key));
}

function mailPage(mails: KeptMail[], open: KeptMail | undefined, isSending: boolean) {
  const state = isSending
    ? 'Письма уходят через почтовый сервер. Здесь ждут лишь обращения в поддержку, пока не задан SUPPORT_EMAIL.'
    : 'Почтовый сервер не подключён: письма остаются на этом компьютере.';
  const hint = 'Писем пока нет. Зарегистрируйтесь в приложении, и код для входа появится здесь.';
  // The html tag escapes what is put into it, except for the results of html and raw. The styles
  // need raw, because a style element would not turn escaped quotes back.
  return html`<!doctype html>
<html lang="ru">
  <head>
    <meta charset="utf-8">
    <meta name="viewport" content="width=device-width, initial-scale=1">
    <title>Почта Duroz</title>
    <style>${raw(STYLE)}</style>
  </head>
  <body>
    <header><h1>Почта</h1><p>${state}</p></header>
    ${open ? html`<main><nav>${mails.map((mail) => entry(mail, mail === open))}</nav>${letter(open)}</main>` : ''}
    ${open || isSending ? '' : html`<p class="empty">${hint}</p>`}
  </body>
</html>`;
}

function entry(mail: KeptMail, isOpen: boolean) {
  const time = new Date(mail.sentAt).toLocaleString('ru-RU', { dateStyle: 'medium', timeStyle: 'short' });
  // The link consists of a query alone, so the browser keeps the path, and with it the key.
  return html`<a href="?open=${mail.id}" ${isOpen ? raw('aria-current="true"') : ''}>
    <strong>${mail.subject}</strong><span>${mail.to}</span><time>${time}</time>
  </a>`;
}

/** A mail may hold anything, so it is shown without scripts; its links open in place of this page. */
function letter(mail: KeptMail) {
  // The base element aims links at the whole window, and the one sandbox permission lets a click
  // take them there. The inner text is a plain string, so it is escaped as a whole for the
  // attribute, and the browser undoes that when it reads the frame.
  return html`<iframe title="${mail.subject}" sandbox="allow-top-navigation-by-user-activation"
    srcdoc="${`<base target="_top">${mail.html}`}"></iframe>`;
}

const STYLE = `
  :root { color-scheme: light dark; --bg: #f3f6f5; --card: #fff; --border: #d7e0dd; --text: #11201d; --muted: #546662; --accent: #08645d; }
  @media (prefers-color-scheme: dark) {
    :root { --bg: #101715; --card: #18211f; --border: #2b3835; --text: #e8f0ee; --muted: #a0b2ad; --accent: #5ed6c7; }
  }
  * { box-sizing: border-box; }
  body { display: flex; flex-direction: column; min-height: 100vh; margin: 0; padding: 24px 16px; background: var(--bg); color: var(--text); font: 15px/1.45 "Onest Variable", system-ui, sans-serif; }
  header, main, .empty { width: 100%; max-width: 1040px; margin: 0 auto; }
  h1 { margin: 0; font-size: 22px; }
  header p { margin: 4px 0 20px; color: var(--muted); font-size: 13px; }
  main { display: grid; grid-template-columns: 300px 1fr; gap: 16px; flex: 1; }
  nav { display: flex; flex-direction: column; gap: 8px; max-height: calc(100vh - 120px); overflow: auto; }
  nav a { display: block; padding: 12px; border: 1px solid var(--border); border-radius: 16px; background: var(--card); color: inherit; text-decoration: none; }
  nav a:hover, nav a[aria-current] { border-color: var(--accent); }
  nav strong, nav span, nav time { display: block; overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
  nav span, nav time { color: var(--muted); font-size: 13px; }
  iframe { width: 100%; min-height: 520px; height: 100%; border: 1px solid var(--border); border-radius: 16px; background: #f3f6f5; }
  .empty { padding: 48px 24px; border: 1px dashed var(--border); border-radius: 16px; color: var(--muted); text-align: center; }
  @media (max-width: 760px) { main { grid-template-columns: 1fr; grid-template-rows: auto 1fr; } nav { max-height: 240px; } }
`;
