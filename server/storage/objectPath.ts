import { badKey, badRequest } from './refusal.ts';

export interface ObjectPath {
  bucket: string;
  name: string;
}

/** What the hosted platform takes in a name. Files lie elsewhere under names of their own, so this keeps both alike. */
const NAME = /^[\w/!\-.*'() &$@=;:+,?]{1,1024}$/;

/** The parts of the address behind `prefix`: the bucket and the name, which has slashes of its own. */
export function readObjectPath(address: string, prefix: string): ObjectPath {
  const encoded = new URL(address).pathname.split(prefix, 2)[1] ?? '';
  const path = decode(encoded);
  const [, bucket, name] = path.match(/^([^/]+)\/(.+)$/s) ?? [];
  if (!bucket || !name) throw badRequest('The address must name a bucket and a file');
  if (!NAME.test(name) || name.split('/').some((part) => part === '..' || part === '.' || part === '')) {
    throw badKey(name);
  }
  return { bucket, name };
}

function decode(encoded: string): string {
  try {
    return decodeURIComponent(encoded);
  } catch {
    throw badKey(encoded);
  }
}
