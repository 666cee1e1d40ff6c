/** How browsers say that a part of the application could not be fetched: no network, or a newer version is out. */
const MODULE_LOAD_FAILURES =
  /failed to fetch dynamically imported module|importing a module script failed|loading chunk \d+ failed|error loading dynamically imported module/i;

export function isModuleLoadFailure(error: unknown): boolean {
  return MODULE_LOAD_FAILURES.test(messageOf(error));
}

export function messageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  const message = (error as { message?: unknown } | null)?.message;
  return typeof message === 'string' ? message : String(error);
}
