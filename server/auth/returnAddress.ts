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
 * Below them stand files that anybody may have uploaded, under our own address. A page needs no encoded signs, and the path
 * `//evil.example` leads elsewhere when it is followed alone.
 */
const NO_PAGE = /^\/(rest|auth|storage|realtime|functions)\/|%|\/\//i;

/**
 * Where a mailed link or Google leads back to. The address carries the right to enter the account, so one that the
 * settings do not name gives way to the application's own.
 */
export function chooseReturnAddress(asked: string | undefined, home: string, allowed: string[]): string {
  const address = asked && tidy(asked);
  if (!address || NO_PAGE.test(new URL(address).pathname)) return home;
  return [home, `${home}/**`, ...allowed].some((entry) => toPattern(entry).test(address)) ? address : home;
}
