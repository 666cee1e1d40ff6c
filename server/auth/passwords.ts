import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';
import { WaitingLine } from '../waitingLine.ts';
import { tooManyTries } from './refusal.ts';

// About a tenth of a second and 16 MB for each password.
const COST = { N: 2 ** 14, r: 8, p: 5 };
const LENGTH = 32;

/** Node has four threads for this, and the same ones read and write all files. */
const line = new WaitingLine({ atOnce: 2, mostWaiting: 100, turnAway: tooManyTries });

function stretch(password: string, salt: Buffer, cost: ScryptOptions): Promise<Buffer> {
  const options = { ...cost, maxmem: 64 * 2 ** 20 };
  return line.run(
    () =>
      new Promise((resolve, reject) => {
        scrypt(password.normalize('NFKC'), salt, LENGTH, options, (error, key) =>
          error ? reject(error) : resolve(key),
        );
      }),
  );
}

/** The cost stands in the text, so that it can rise later without locking anybody out. */
export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await stretch(password, salt, COST);
  return ['scrypt', COST.N, COST.r, COST.p, salt.toString('base64url'), key.toString('base64url')].join('$');
}

/** Takes as long without a stored password, so that nobody can measure which addresses have an account. */
export async function matchesPassword(password: string, stored: string | null | undefined): Promise<boolean> {
  const [, N, r, p, salt, key] = (stored ?? '').split('$');
  if (!salt || !key) {
    await stretch(password, Buffer.alloc(16), COST);
    return false;
  }
  const tried = await stretch(password, Buffer.from(salt, 'base64url'), { N: Number(N), r: Number(r), p: Number(p) });
  return timingSafeEqual(tried, Buffer.from(key, 'base64url'));
}
