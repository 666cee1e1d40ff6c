/** In an allowed address `*` stands for any part between slashes and dots, `**` for anything. */
function toPattern(allowed: string): RegExp {
  const parts = allowed.split(/(\*\*?)/).map((part) => {
    if (part === '**') return '.*';
    if (part === '*') return '[^./]*';
    return part.replace(/[\\^$.|?+()[\]{}]/g, '\\$&');
  });
  return new RegExp(`^${parts.join('')}$`, 'i');
}

function tidy(address: string): string | undefined {
  if (!URL.canParse(address)) return undefined;
  const url = new URL(address);
  return url.href === `${url.origin}/` ? url.origin : url.href;
}

/**
 * Where a mailed link or Google leads back to. The address carries the right to enter the account, so one that the
 * settings do not name gives way to the application's own.
 */
export function chooseReturnAddress(asked: string | undefined, home: string, allowed: string[]): string {
  const address = asked && tidy(asked);
  if (!address) return home;
  return [home, `${home}/**`, ...allowed].some((entry) => toPattern(entry).test(address)) ? address : home;
}
