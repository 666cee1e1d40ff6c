/**
 * What other parts of the application undo when a person leaves. The session is gone from the device by then; a step
 * that asks the backend for the leaving person sends that person's token itself:
 * `supabase.from('push_tokens').delete().eq(…).setHeader('Authorization', `Bearer ${accessToken}`)`.
 * The person's stored values can be read until the step's first `await`.
 */
export type SignOutStep = (leaving: { userId: string; accessToken: string }) => unknown;

const steps = new Set<SignOutStep>();

export function onSignOut(step: SignOutStep): void {
  steps.add(step);
}

/** Runs all steps; one that fails keeps nobody signed in. */
export async function runSignOutSteps(leaving: Parameters<SignOutStep>[0]): Promise<void> {
  await Promise.allSettled([...steps].map(async (step) => step(leaving)));
}
