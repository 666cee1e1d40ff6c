/*
 * Checks `placeOfToasts` against a table of layouts, each expecting one edge, `top` or `bottom`,
 * as a coordinate. The cases start from a page, a dialog or a side bar and override what sets them
 * apart.
 */
import { expect, test } from 'vitest';
import { placeOfToasts } from './placeOfToasts.ts';

const HEADER = { top: 0, bottom: 48 };
const DOCK = { top: 764, bottom: 844 };
/**
 * Toasts 76 high that end at 756, which is 8 above the dock, begin at 680.
 */
const PAGE = { height: 76, window: { top: 0, bottom: 844 }, isDialog: false, bars: [HEADER, DOCK], inUse: [] };
const DIALOG = { ...PAGE, isDialog: true, bars: [] };
/** Its menu, and under it the sections. */
const SIDE_BAR = {
  ...PAGE,
  height: 100,
  window: { top: 0, bottom: 650 },
  bars: [],
  inUse: [{ top: 106, bottom: 590 }],
};

// A bottom edge stays 8 clear of what lies below it (704 gives 696, 440 gives 432), while a top
// edge is flush: 48 under the header, 0 without one. The top is expected where something in use
// meets the bottom place: in the side bar, toasts 100 high ending at 642 would begin at 542, above
// the 590 where its sections end.
test.each([
  ['over the dock of a list', PAGE, { bottom: 756 }],
  ['over the buttons that stand there', { ...PAGE, bars: [HEADER, { top: 704, bottom: 764 }, DOCK] }, { bottom: 696 }],
  ['under the header of a chat', { ...PAGE, inUse: [{ top: 680, bottom: 716 }] }, { top: 48 }],
  ['clear of a menu that opens there', { ...PAGE, inUse: [{ top: 500, bottom: 740 }] }, { top: 48 }],
  ['at the head of a dialog', { ...DIALOG, inUse: [{ top: 160, bottom: 204 }] }, { top: 0 }],
  [
    'at the end of a dialog that begins with its field',
    { ...DIALOG, inUse: [{ top: 20, bottom: 64 }] },
    { bottom: 836 },
  ],
  ['at the foot of a side bar', { ...SIDE_BAR, window: { top: 0, bottom: 900 } }, { bottom: 892 }],
  ['over the name in a side bar that fills its window', SIDE_BAR, { top: 0 }],
  ['above the keyboard', { ...PAGE, window: { top: 0, bottom: 440 }, bars: [HEADER] }, { bottom: 432 }],
])('%s', (_, surroundings, place) => expect(placeOfToasts(surroundings)).toEqual(place));
