/*
 * Renders the letter tiles and the share picture through the browser canvas and writes them under
 * public/. A tile is described in shares of its size, so one piece of HTML serves from 48 to 512
 * pixels. The canvas stays open for the caller, and the target folders have to exist, since
 * nothing here creates them.
 */
import { writeFile } from 'node:fs/promises';
import type { BrowserCanvas } from './browserCanvas.ts';
import { icoFile } from './icoFile.ts';

/**
 * The closing slash matters: without it, names would resolve against the parent folder.
 */
const PUBLIC = new URL('../../public/', import.meta.url);

/** The application's icons, its mark for notifications, and the picture that messengers show beside a link to it. */
export async function makeIcons(canvas: BrowserCanvas): Promise<void> {
  // The look is spread last, so it overrides the usual proportions. At 192 pixels those give a
  // corner radius of 42.24 and a letter of 107.52 pixels.
  const icon = (size: number, look: Partial<IconLook> = {}) =>
    canvas.draw({ width: size, height: size, html: iconHtml({ size, corner: 0.22, letter: 0.56, ...look }) });

  await save('icons/icon-192.png', await icon(192));
  await save('icons/icon-512.png', await icon(512));
  // Systems cut these to a shape of their own.
  await save('icons/icon-maskable-512.png', await icon(512, { corner: 0, letter: 0.44 }));
  await save('icons/apple-touch-icon.png', await icon(180, { corner: 0 }));
  // The two sizes must agree, since icoFile writes the number into its directory without looking
  // at the PNG. It has one byte there.
  await save('favicon.ico', icoFile(await icon(48), 48));
  // Phones take only the shape of this one.
  await save('icons/doroz-vudo.png', await icon(96, { ground: 'none', letter: 0.86 }));
  // This size repeats the one written in sharePicture; a larger viewport would leave a transparent
  // edge, a smaller one would cut the picture.
  await save('share.png', await canvas.draw({ width: 1734, height: 907, html: sharePicture() }));
}

function save(name: string, content: Buffer): Promise<void> {
  return writeFile(new URL(name, PUBLIC), content);
}

/**
 * The corner and the letter are shares of the size; the ground is any CSS background, and "none"
 * leaves just the white letter on transparency.
 */
interface IconLook {
  size: number;
  corner: number;
  letter: number;
  ground: string;
}

function iconHtml({
  size,
  corner,
  letter,
  ground = 'rgb(var(--app-accent))',
}: Partial<IconLook> & { size: number }): string {
  const style = `width:${size}px;height:${size}px;border-radius:${size * (corner ?? 0)}px;background:${ground}`;
  const font = `font:700 ${size * (letter ?? 0.5)}px/1 var(--font-display);color:#fff`;
  return `<div style="${style};${font};display:grid;place-items:center"><span>D</span></div>`;
}

/**
 * Cards add their own declarations after this one, and the later declaration wins: that is how the
 * first card gets its green ground and its uneven corners.
 */
const CARD =
  'background:#fff;border-radius:28px;padding:28px 32px;box-shadow:0 24px 60px rgb(4 32 28/.28);color:#11201d';
const MUTED = 'color:#546662;font-size:25px;margin-top:8px';

/**
 * Both columns are placed by hand. The text spans 120 to 920 pixels and the cards 1024 to 1624, so
 * 104 pixels stay free between them. Margins of 60 pixels on opposite sides set the request apart
 * from the replies, as in a chat.
 */
function sharePicture(): string {
  return `<div style="width:1734px;height:907px;background:linear-gradient(150deg, #12978c, #0a6a63);color:#fff;position:relative;overflow:hidden">
    <div style="position:absolute;left:120px;top:250px;width:800px">
      <h1 style="font:700 120px/1.1 var(--font-display)">Duroz</h1>
      <p style="font:500 54px/1.3 var(--font-text);margin-top:32px">Все дела в&nbsp;одном месте</p>
      <p style="font:400 34px/1.45 var(--font-text);margin-top:28px;opacity:.85">Задачи, склад, деньги и&nbsp;переписка.<br>Скажите обычными словами, что нужно сделать.</p>
    </div>
    <div style="position:absolute;right:110px;top:150px;width:600px;display:grid;gap:28px;font-size:31px">
      <div style="${CARD};background:#d9efec;border-radius:36px 36px 12px 36px;margin-left:60px">Спиши 3&nbsp;мешка цемента на&nbsp;Лесную и&nbsp;поставь Петру задачу отвезти их&nbsp;завтра</div>
      <div style="${CARD};margin-right:60px"><b>Списать со&nbsp;склада</b><div style="${MUTED}">Цемент М500 · 3&nbsp;мешка · останется 11</div></div>
      <div style="${CARD};margin-right:60px;display:flex;gap:24px;align-items:center">
        <span style="width:48px;height:48px;border-radius:50%;border:4px solid #5c6e6a;flex:none"></span>
        <div><b>Отвезти цемент на&nbsp;Лесную</b><div style="${MUTED}">завтра, 10:00 · Пётр</div></div>
      </div>
    </div>
  </div>`;
}
