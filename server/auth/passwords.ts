import { randomBytes, type ScryptOptions, scrypt, timingSafeEqual } from 'node:crypto';

// About a tenth of a second and 16 MB for each password.
const COST = { N: 2 ** 14, r: 8, p: 5 };
const LENGTH = 32;

function stretch(password: string, salt: Buffer, cost: ScryptOptions): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    scrypt(password.normalize('NFKC'), salt, LENGTH, { ...cost, maxmem: 64 * 2 ** 20 }, (error, key) =>
      error ? reject(error) : resolve(key),
    );
  });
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
