import type { Caller, Statements } from './types.ts';

/**
 * Until the transaction ends, statements run with the caller's rights, and policies see the caller's claims. The offset
 * keeps the row out of the answer; it is computed all the same.
 */
export const TAKE_RIGHTS = "select set_config('request.jwt.claims', $1, true), set_config('role', $2, true) offset 1";

/** The values of `TAKE_RIGHTS`. */
export function rightsOf({ role, claims }: Caller): string[] {
  return [JSON.stringify({ ...claims, role }), role];
}

export async function takeRights(caller: Caller, statements: Statements): Promise<void> {
  await statements.query(TAKE_RIGHTS, rightsOf(caller));
}
