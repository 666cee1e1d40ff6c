import type { Caller, Statements } from './types.ts';

/** Until the transaction ends, statements run with the caller's rights, and policies see his claims. */
export async function takeRights(caller: Caller, statements: Statements): Promise<void> {
  const claims = JSON.stringify({ ...caller.claims, role: caller.role });
  await statements.query("select set_config('request.jwt.claims', $1, true), set_config('role', $2, true)", [
    claims,
    caller.role,
  ]);
}
