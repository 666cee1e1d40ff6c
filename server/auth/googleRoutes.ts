/*
 * Serves both ends of the Google sign-in as Hono routes. `/authorize` settles the page to return
 * to, leaves a nonce in a cookie and redirects to Google; `/callback` matches that cookie with the
 * nonce in the signed state, then opens the session. Success and `GoogleRefusal` alike travel back
 * to the page in the fragment of a redirect, while other errors are thrown on.
 */
import { type Context, Hono } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import type { OnNode } from '../context.ts';
import type { AccountService } from './accountService.ts';
import { beginGoogleSignIn, endGoogleSignIn, GoogleRefusal, readState } from './google.ts';
import { chooseReturnAddress } from './returnAddress.ts';

const STATE_COOKIE = 'duroz-google-sign-in';

/** The way to Google and back. The page that began it hears how it ended. */
export function googleRoutes(service: AccountService): Hono<OnNode> {
  const { appOrigin } = service.context;
  const routes = new Hono<OnNode>();

  routes.get('/authorize', async (request) => {
    const asked = request.req.query('redirect_to');
    const outOfReach = pageOutOfReach(request, appOrigin);
    // A page out of reach skips the list of allowed addresses, but it hears only a refusal: the
    // check below throws before the redirect to Google.
    const returnTo = outOfReach ?? chooseReturnAddress(asked, appOrigin, service.settings.returnAddresses);
    try {
      if (request.req.query('provider') !== 'google')
        throw new GoogleRefusal('invalid_request', 'Unsupported provider');
      // Runs before the check of `outOfReach`, so missing keys are reported first; the state made
      // here is then dropped.
      const { address, nonce } = await beginGoogleSignIn(service, returnTo);
      if (outOfReach) {
        throw new GoogleRefusal('invalid_request', 'По этому адресу войти через Google нельзя. Войдите с паролем.');
      }
      // The 600 seconds match the ten minutes of the state. `Lax` still lets the cookie come along
      // when Google sends the browser back by a top-level GET. A second start overwrites the
      // nonce, so the first can no longer be finished.
      setCookie(request, STATE_COOKIE, nonce, { httpOnly: true, sameSite: 'Lax', path: '/auth/v1', maxAge: 600 });
      return request.redirect(address);
    } catch (error) {
      return returnRefused(request, returnTo, error);
    }
  });

  routes.get('/callback', async (request) => {
    const state = await readState(service, request.req.query('state') ?? '');
    const returnTo = state?.returnTo ?? appOrigin;
    try {
      if (!state || state.nonce !== getCookie(request, STATE_COOKIE)) {
        throw new GoogleRefusal('invalid_request', 'Вход через Google начат в другом окне. Попробуйте ещё раз.');
      }
      const code = request.req.query('code');
      if (!code) throw new GoogleRefusal(request.req.query('error') ?? 'access_denied', 'Вход через Google отменён.');
      const session = await endGoogleSignIn(service, code);
      return returnWith(request, returnTo, {
        access_token: session.access_token,
        refresh_token: session.refresh_token,
        expires_in: String(session.expires_in),
        token_type: session.token_type,
      });
    } catch (error) {
      return returnRefused(request, returnTo, error);
    }
  });

  return routes;
}

/**
 * The address of the page that asks, if it has this server under another name than Google returns to. That name may
 * lead a phone nowhere, and the browser sends no cookie of this one there.
 */
function pageOutOfReach(request: Context, appOrigin: string): string | undefined {
  const { host, hostname } = new URL(request.req.url);
  const page = [`http://${host}`, `https://${host}`].find((origin) => origin === request.req.query('redirect_to'));
  return hostname === new URL(appOrigin).hostname ? undefined : page;
}

/** The answer stands behind the #, which browsers send to no server. */
function returnWith(request: Context, returnTo: string, answer: Record<string, string>): Response {
  return request.redirect(`${returnTo}#${new URLSearchParams(answer)}`);
}
function returnRefused(request: Context, returnTo: string, error: unknown): Response {
  if (!(error instanceof GoogleRefusal)) throw error;
  return returnWith(request, returnTo, { error: error.reason, error_description: error.message });
}
