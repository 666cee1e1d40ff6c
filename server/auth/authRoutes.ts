/*
 * Turns HTTP requests into calls of the account service and its failures into answers a client can
 * act on. A request first passes the middleware, which puts signed-in callers in a line, and then
 * its route, which reads the body, the network or the owner as needed. Routes throw instead of
 * building error answers; the handler at the end translates what they throw through toRefusal.
 */
import { type Context, Hono } from 'hono';
import { getCookie, setCookie } from 'hono/cookie';
import { ACCOUNT_DELETED, readCaller, SESSION_ENDED, TOKEN_EXPIRED, TokenRefused } from '../caller.ts';
import type { OnNode, ServerContext } from '../context.ts';
import { lineOfEach } from '../waitingLine.ts';
import { createAccountService } from './accountService.ts';
import { type Account, describeAccount, findAccount } from './accounts.ts';
import { changeAccount } from './changeAccount.ts';
import { googleRoutes } from './googleRoutes.ts';
import { readBody, readText } from './input.ts';
import { networkOf, readNetworkAddress } from './networkAddress.ts';
import { accountDeleted, addressTaken, badInput, badToken, Refusal, sessionEnded, tooManyTries } from './refusal.ts';
import { endSessions, renewSession, type SignOutScope } from './sessions.ts';
import { signInWithPassword, verifyMail } from './signIn.ts';
import { type MailSender, recover, resend, signUp } from './signUp.ts';

const RECEIPT_COOKIE = 'duroz-sign-up';
/**
 * Typed as plain strings so that includes accepts whatever the query holds, while satisfies still
 * checks that each entry is a real scope.
 */
const SCOPES: string[] = ['local', 'global', 'others'] satisfies SignOutScope[];

/** The account service, at /auth/v1. */
export function authRoutes(context: ServerContext): Hono<OnNode> {
  const service = createAccountService(context);
  const routes = new Hono<OnNode>();
  const lineOf = lineOfEach(() => ({ atOnce: 2, mostWaiting: 100, turnAway: tooManyTries }));

  // Visitors may be anybody: what they try has limits of its own.
  routes.use(async (request, next) => {
    // A missing or refused token must not stop the request here, because signing in and renewing
    // have to work without a valid one. Routes that need an owner read the token again and refuse
    // it themselves.
    const caller = await readCaller(request.env.incoming, context).catch(() => undefined);
    return caller?.claims.sub ? lineOf(caller).run(next) : next();
  });

  async function readOwner(request: Context<OnNode>): Promise<{ account: Account; sessionId: string }> {
    const { claims } = await readCaller(request.env.incoming, context);
    const sessionId = claims.session_id;
    // A token can be valid and still name no user or session; such a caller owns nothing here.
    if (typeof claims.sub !== 'string' || typeof sessionId !== 'string') throw badToken('missing sub claim');
    // A token can outlive its account, so the row is looked up on each request.
    const account = await findAccount(context.database, claims.sub);
    if (!account) throw accountDeleted();
    return { account, sessionId };
  }

  /** Whoever is signed in where the request comes from. A token that has run out has to be renewed first. */
  async function readVisitor(request: Context<OnNode>): Promise<string | undefined> {
    // Other refusals end as undefined, which means nobody is signed in. An expired token is passed
    // on, so that its holder isn't mistaken for a visitor.
    const caller = await readCaller(request.env.incoming, context).catch((error: TokenRefused) => {
      if (error.code === TOKEN_EXPIRED) throw error;
    });
    return caller?.claims.sub as string | undefined;
  }

  const networkAt = (request: Context<OnNode>) => networkOf(readNetworkAddress(request, context.settings));
  const senderOf = (request: Context<OnNode>): MailSender => ({
    network: networkAt(request),
    redirectTo: request.req.query('redirect_to'),
  });

  routes.post('/signup', async (request) => {
    const { user, receipt } = await signUp(service, await readBody(request), senderOf(request));
    // A form on somebody else's page can't send the header, and so can't plant the receipt of a password that it chose.
    if (request.req.header('apikey')) {
      // The receipt travels in this cookie and not in the body, out of reach of page scripts. The
      // path covers /verify, which reads it back, and 86,400 seconds keep it for one day.
      setCookie(request, RECEIPT_COOKIE, receipt, {
        httpOnly: true,
        sameSite: 'Strict',
        path: '/auth/v1',
        maxAge: 86_400,
      });
    }
    return request.json(user);
  });
  routes.post('/resend', async (request) => {
    await resend(service, await readBody(request), senderOf(request));
    return request.json({});
  });
  routes.post('/recover', async (request) => {
    await recover(service, await readBody(request), senderOf(request));
    return request.json({});
  });
  routes.post('/verify', async (request) => {
    const network = networkAt(request);
    const receipt = getCookie(request, RECEIPT_COOKIE);
    // Comes before verifyMail, so a request with an expired token fails before the mail's code is
    // looked at and can be repeated after renewal.
    const visitor = await readVisitor(request);
    return request.json(await verifyMail(service, await readBody(request), { network, receipt, visitor }));
  });

  routes.post('/token', async (request) => {
    const body = await readBody(request);
    // The grant type is taken from the query, the credentials from the body.
    switch (request.req.query('grant_type')) {
      case 'password':
        return request.json(await signInWithPassword(service, body, networkAt(request)));
      case 'refresh_token':
        return request.json(await renewSession(service, readText(body, 'refresh_token')));
      default:
        throw badInput('unsupported_grant_type');
    }
  });

  routes.get('/user', async (request) => request.json(describeAccount((await readOwner(request)).account)));
  routes.put('/user', async (request) => {
    const owner = await readOwner(request);
    return request.json(await changeAccount(service, owner, await readBody(request), request.req.query('redirect_to')));
  });

  routes.post('/logout', async (request) => {
    const { account, sessionId } = await readOwner(request);
    // Without a scope, signing out is global.
    const scope = request.req.query('scope') ?? 'global';
    if (!SCOPES.includes(scope)) throw badInput('Unsupported scope');
    await endSessions(context.database, account.id, sessionId, scope as SignOutScope);
    return request.body(null, 204);
  });

  // Hono tries routes in the order they were added, so the catch-all has to stay behind these and
  // all the others.
  routes.route('/', googleRoutes(service));
  routes.all('*', () => {
    throw new Refusal(404, 'not_found', 'There is no such operation');
  });
  routes.onError((error, request) => {
    const refusal = toRefusal(error);
    // What toRefusal doesn't know is thrown on, and leaves this router as a real fault.
    if (!refusal) throw error;
    return request.json(refusal.body, refusal.status);
  });
  return routes;
}

/** The client takes a 5xx for a bad connection and tries again, so only real faults may end as one. */
function toRefusal(error: Error & { code?: unknown }): Refusal | undefined {
  if (error instanceof Refusal) return error;
  // The two special codes have to be tested before the general TokenRefused case, which would
  // otherwise report them as an invalid token.
  if (error instanceof TokenRefused && error.code === SESSION_ENDED) return sessionEnded();
  if (error instanceof TokenRefused && error.code === ACCOUNT_DELETED) return accountDeleted();
  if (error instanceof TokenRefused) return badToken(`invalid JWT: ${error.message}`);
  const sqlState = typeof error.code === 'string' ? error.code : '';
  // PostgreSQL's code for a broken unique constraint. It covers the case where two requests pass
  // an earlier check together and the database stops the second.
  if (sqlState === '23505') return addressTaken();
  // Class 22: the database can't hold the value, for example a text with a zero byte.
  if (/^22...$/.test(sqlState)) return badInput('The request holds characters that cannot be stored');
  return undefined;
}
