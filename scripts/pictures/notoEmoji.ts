import { chars, icons } from '@iconify-json/noto';

/** A colour drawing of Noto Emoji. `code`: its Unicode numbers in lower case, joined by "_", without FE0F. */
export function drawNotoEmoji(code: string): string {
  const name = Object.entries(chars).find(([key]) => key.replaceAll('-fe0f', '') === code.replaceAll('_', '-'))?.[1];
  const icon = name && icons.icons[name];
  if (!icon) throw new Error(`Noto Emoji has no ${code}`);
  const box = `0 0 ${icon.width ?? icons.width} ${icon.height ?? icons.height}`;
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="${box}">${icon.body}</svg>`;
}
