/**
 * Defines the one error type for requests that the account service turns down, and a maker for
 * each known case. A maker builds a new `Refusal` but does not throw it, so callers write `throw
 * tooManyTries()` or hand the function itself to a `WaitingLine`. The status is kept beside a
 * fixed text code, and `body` joins both with the message into the JSON answer.
 */
type Status = 400 | 401 | 403 | 404 | 422 | 429;

/** An answer of the account service that is no fault of the server: the client words it for the user by its code. */
export class Refusal extends Error {
  constructor(
    readonly status: Status,
    readonly code: string,
    message: string,
    readonly details: Record<string, unknown> = {},
  ) {
    super(message);
  }

  /**
   * `code` holds the HTTP status here, while the text code goes out as `error_code`. Details are
   * spread last, so one with the same name would replace a standard field.
   */
  get body(): Record<string, unknown> {
    return { code: this.status, error_code: this.code, msg: this.message, ...this.details };
  }
}

export const badInput = (message: string) => new Refusal(400, 'validation_failed', message);
export const badToken = (message: string) => new Refusal(403, 'bad_jwt', message);
export const wrongPassword = () => new Refusal(400, 'invalid_credentials', 'Invalid login credentials');
export const notConfirmed = () => new Refusal(400, 'email_not_confirmed', 'Email not confirmed');
export const codeExpired = () => new Refusal(403, 'otp_expired', 'Token has expired or is invalid');
export const samePassword = () =>
  new Refusal(422, 'same_password', 'New password should be different from the old password.');
export const addressTaken = () =>
  new Refusal(422, 'email_exists', 'A user with this email address has already been registered');
export const sessionEnded = () =>
  new Refusal(403, 'session_not_found', 'Session from session_id claim in JWT does not exist');
export const accountDeleted = () => new Refusal(403, 'user_not_found', 'User from sub claim in JWT does not exist');
export const othersLink = (address: string) =>
  new Refusal(403, 'link_of_another_account', `The link was mailed to ${address}, and somebody else is signed in`);
/**
 * `renewSession` throws this for a forged token, for a session that is gone and for a token that
 * is too old, so the answer does not tell which it was.
 */
export const refreshTokenUnknown = () =>
  new Refusal(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
export const tooManyTries = () => new Refusal(429, 'over_request_rate_limit', 'Request rate limit reached');
/**
 * Expects whole seconds: `MailPace` rounds up, so a pause of 1500 ms is told as 2 and nobody is
 * asked back too early.
 */
export const mailTooSoon = (seconds: number) =>
  new Refusal(
    429,
    'over_email_send_rate_limit',
    `For security purposes, you can only request this after ${seconds} seconds.`,
  );
export const weakPassword = (length: number) =>
  new Refusal(422, 'weak_password', `Password should be at least ${length} characters.`, {
    weak_password: { reasons: ['length'] },
  });
