const ATTEMPTS = 4;

/** Stores a new personal code and gives it; null when every one that was drawn belonged to somebody. */
export async function regenerateInviteCode(
  current: string,
  store: (code: string) => Promise<void>,
): Promise<string | null> {
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    const code = drawCode();
    if (code === current) continue;
    try {
      await store(code);
      return code;
    } catch (failure) {
      const { code: errorCode, message = '' } = failure as { code?: string; message?: string };
      if (errorCode !== '23505' && !/duplicate|unique/i.test(message)) throw failure;
    }
  }
  return null;
}

function drawCode(): string {
  const [number] = crypto.getRandomValues(new Uint32Array(1));
  return number.toString(16).padStart(8, '0').toUpperCase();
}
