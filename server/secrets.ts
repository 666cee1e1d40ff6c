import { createHmac, randomBytes } from 'node:crypto';
import { chmodSync, existsSync, mkdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { SignJWT } from 'jose';
import * as v from 'valibot';
import { generateVAPIDKeys } from 'web-push';
import { writeWhole } from './writeWhole.ts';

const text = v.pipe(v.string(), v.nonEmpty());

/** Earlier versions kept fewer of them. */
const KeptFile = v.looseObject({
  jwtSecret: text,
  webPushPublicKey: v.optional(text),
  webPushPrivateKey: v.optional(text),
  exchangeKey: v.optional(text),
});

type KeptSecrets = Required<v.InferOutput<typeof KeptFile>>;

export interface Secrets extends KeptSecrets {
  /** Tokens of the roles `anon` and `service_role`, the two keys of the client library. */
  anonKey: string;
  serviceKey: string;
  /** The unguessable part in the address of the mail page. */
  mailKey: string;
}

/** Made at the first start. A signing key from the settings goes first, so that issued keys survive a move. */
export async function readSecrets(dataDir: string, jwtSecret?: string): Promise<Secrets> {
  const kept = completeKept(dataDir, readKept(dataDir));
  const secret = jwtSecret ?? kept.jwtSecret;
  return {
    ...kept,
    jwtSecret: secret,
    anonKey: await signKey('anon', secret),
    serviceKey: await signKey('service_role', secret),
    mailKey: createHmac('sha256', secret).update('mail page').digest('hex').slice(0, 32),
  };
}

/** Has no times in it: the same signing key gives the same keys at every start. */
function signKey(role: string, secret: string): Promise<string> {
  return new SignJWT({ iss: 'duroz', role })
    .setProtectedHeader({ alg: 'HS256', typ: 'JWT' })
    .sign(new TextEncoder().encode(secret));
}

function fileIn(dataDir: string): string {
  return join(dataDir, 'secrets.json');
}

/** A first start writes these after the secrets. */
const SIGNS_OF_WORK = ['database', 'database-id', 'rows'];

function readKept(dataDir: string): Partial<KeptSecrets> {
  const file = fileIn(dataDir);
  const isThere = existsSync(file);
  if (!isThere && !SIGNS_OF_WORK.some((name) => existsSync(join(dataDir, name)))) return {};
  try {
    return v.parse(KeptFile, JSON.parse(readFileSync(file, 'utf8')));
  } catch (cause) {
    throw new Error(
      `${file} is ${isThere ? 'damaged' : 'missing'}. Put it back from a copy: new keys would end all sign-ins, and ` +
        `cut off pushes and exchange. Should there be no copy, write {"jwtSecret": "<a long random text>"} into it.`,
      { cause },
    );
  }
}

/** A folder from an earlier version gets the secrets that it lacks. */
function completeKept(dataDir: string, kept: Partial<KeptSecrets>): KeptSecrets {
  const push = generateVAPIDKeys();
  const made = {
    jwtSecret: randomBytes(32).toString('base64url'),
    webPushPublicKey: push.publicKey,
    webPushPrivateKey: push.privateKey,
    exchangeKey: randomBytes(32).toString('base64'),
    ...kept,
  };
  if (Object.keys(made).every((name) => name in kept)) return made;
  mkdirSync(dataDir, { recursive: true });
  chmodSync(dataDir, 0o700);
  writeWhole(fileIn(dataDir), JSON.stringify(made, null, 2));
  return made;
}
