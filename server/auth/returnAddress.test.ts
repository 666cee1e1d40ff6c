/*
 * Checks where `chooseReturnAddress` sends a browser, as a table of asked and chosen addresses.
 * Whatever is not allowed has to end at `HOME`, never in an error.
 */
import { expect, test } from 'vitest';
import { chooseReturnAddress } from './returnAddress.ts';

const HOME = 'https://duroz.example';
/**
 * The second entry needs the slash before `**`, so the bare origin has an entry of its own. The
 * single `*` covers one label such as `phone`, without dots or slashes.
 */
const ALLOWED = ['http://localhost:5173', 'http://localhost:5173/**', 'https://*.duroz.example/in'];

test.each([
  [undefined, HOME],
  ['https://duroz.example/?type=recovery', 'https://duroz.example/?type=recovery'],
  ['http://localhost:5173/', 'http://localhost:5173'],
  ['http://localhost:5173/?type=signup', 'http://localhost:5173/?type=signup'],
  ['https://phone.duroz.example/in', 'https://phone.duroz.example/in'],
  ['https://evil.example/?next=https://duroz.example', HOME],
  ['https://duroz.example.evil.example/', HOME],
  ['https://duroz.example@evil.example/', HOME],
  ['https://duroz-example/', HOME],
  ['https://evil.example/x.duroz.example/in', HOME],
  ['javascript:alert(1)//https://duroz.example/', HOME],
  ['https://duroz.example/storage/v1/object/public/avatars/1/page.html', HOME],
  ['https://duroz.example/assets/..//storage/v1/object/public/avatars/1/page.html', HOME],
  ['https://duroz.example/%73torage/v1/object/public/avatars/1/page.html?type=recovery', HOME],
  ['http://localhost:5173/storage/v1/object/sign/a.html?token=1', HOME],
  ['https://duroz.example//evil.example/', HOME],
  ['not an address', HOME],
])('%s', (asked, chosen) => expect(chooseReturnAddress(asked, HOME, ALLOWED)).toBe(chosen));
